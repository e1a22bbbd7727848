#include "workbench_groups.h"

#include <algorithm>

const QVector<WorkbenchGroup> &workbenchGroups()
{
    static const QVector<WorkbenchGroup> groups{};
    return groups;
}

const WorkbenchGroup *workbenchOf(const QString &key)
{
    const QVector<WorkbenchGroup> &groups = workbenchGroups();
    const auto found = std::find_if(groups.begin(), groups.end(),
                                    [&](const WorkbenchGroup &group) { return group.key == key; });
    return found == groups.end() ? nullptr : &*found;
}
