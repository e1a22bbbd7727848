#pragma once

#include "workbench_group.h"

// One function a group, in its own folder.
WorkbenchGroup tyresWorkbench();
WorkbenchGroup clothingWorkbench();
WorkbenchGroup antisepticWorkbench();
WorkbenchGroup thirdWaveWorkbench();
WorkbenchGroup bioWorkbench();
WorkbenchGroup medicalWorkbench();
WorkbenchGroup toysWorkbench();
WorkbenchGroup autofluidsWorkbench();
WorkbenchGroup chemistryWorkbench();
