/*
 * Gathers the workbenches of the groups into one list, built on the first call and shared
 * afterwards.
 */
#include "workbench_groups.h"

const QVector<WorkbenchGroup> &workbenchGroups()
{
    static const QVector<WorkbenchGroup> groups{
        tyresWorkbench(),     clothingWorkbench(),   antisepticWorkbench(),
        thirdWaveWorkbench(), bioWorkbench(),        medicalWorkbench(),
        toysWorkbench(),      autofluidsWorkbench(), chemistryWorkbench()};
    return groups;
}
