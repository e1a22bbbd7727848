#include "group_description.h"

#include "all_groups.h"

#include <algorithm>

int CardList::columnOf(CardRole role) const
{
    constexpr int first = 2;
    const auto found =
        std::find_if(columns.begin(), columns.end(),
                     [role](const CardColumn &column) { return column.role == role; });
    return found == columns.end() ? -1 : first + int(found - columns.begin());
}

const QList<GroupDescription> &groupDescriptions()
{
    static const QList<GroupDescription> groups = {
        lpGroup(),          lp3vGroup(),  shoesGroup(),      perfumeryGroup(),
        tiresGroup(),       bioGroup(),   bicycleGroup(),    wheelchairsGroup(),
        antisepticGroup(),  toysGroup(),  autofluidsGroup(), chemistryGroup(),
        milkGroup(),        waterGroup(), softdrinksGroup(), tobaccoGroup(),
        electronicsGroup(), otpGroup(),   ncpGroup(),
    };
    return groups;
}

const GroupDescription &descriptionOf(const QString &key)
{
    const QList<GroupDescription> &groups = groupDescriptions();
    const auto found = std::find_if(groups.begin(), groups.end(),
                                    [&](const GroupDescription &row) { return row.key == key; });
    static const GroupDescription usual;
    return found == groups.end() ? usual : *found;
}

const GroupDescription &descriptionOf(const ProductGroup &group)
{
    return descriptionOf(group.key);
}
