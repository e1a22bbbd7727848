/*
 * Keeps the descriptions of product groups in one list, built on first use, and looks groups up in
 * it by key or by customs code. Lookups hand out references to static objects, so callers may keep
 * them. Customs codes are weighed across the whole list, so a new beginning in one group can take
 * goods from another.
 */
#include "group_description.h"

#include "all_groups.h"

#include <algorithm>

namespace
{
/// How many digits speak for the group.
qsizetype sharedDigits(const GroupDescription &group, const QString &code)
{
    qsizetype most = 0;
    for (const QString &beginning : group.customsCodes) {
        // Either side may be the shorter: "6112311000" shares four digits with the beginning
        // "6112", and "61" shares two. An empty code gives 0.
        if (code.startsWith(beginning) || beginning.startsWith(code))
            most = std::max(most, std::min(code.size(), beginning.size()));
    }
    return most;
}
} // namespace

int CardList::columnOf(CardRole role) const
{
    // The first entry is column 2, so an entry at index 5 is column 7.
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
    // An unknown key gets this default description, whose own key is empty.
    static const GroupDescription usual;
    return found == groups.end() ? usual : *found;
}

const GroupDescription &descriptionOf(const ProductGroup &group)
{
    return descriptionOf(group.key);
}

bool belongsTo(const GroupDescription &group, const QString &code)
{
    const qsizetype own = sharedDigits(group, code);
    // Ties go to both: "6112" gives 4 for lp and for lp3v. "6112311000" gives 4 for lp but 10 for
    // lp3v, so lp loses it. A group without customs codes has 0 and is refused.
    return own > 0 && std::none_of(groupDescriptions().begin(), groupDescriptions().end(),
                                   [&](const GroupDescription &other) {
                                       return sharedDigits(other, code) > own;
                                   });
}
