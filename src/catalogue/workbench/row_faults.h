#pragma once

#include "workbench_group.h"

/// Why cards can't be sent as they stand in a table, a text for each; "" for those that can.
QStringList rowFaults(const QVector<CatalogueCard> &cards, const WorkbenchGroup &group);
