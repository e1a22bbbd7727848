#include "workbench_groups.h"

#include <algorithm>

std::function<QStringList(const CatalogueCard &)> fixedList(const QStringList &entries)
{
    return [entries](const CatalogueCard &) { return entries; };
}

const QVector<WorkbenchGroup> &workbenchGroups()
{
    static const QVector<WorkbenchGroup> groups{tyresWorkbench(), clothingWorkbench()};
    return groups;
}

const WorkbenchGroup *workbenchOf(const QString &key)
{
    const QVector<WorkbenchGroup> &groups = workbenchGroups();
    const auto found = std::find_if(groups.begin(), groups.end(),
                                    [&](const WorkbenchGroup &group) { return group.key == key; });
    return found == groups.end() ? nullptr : &*found;
}
