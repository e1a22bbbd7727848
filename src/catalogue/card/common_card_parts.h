#pragma once

#include "workbench_group.h"

// What cards of all groups tell in the same words, for their descriptions to put together.

/// Permits with their dates.
QVector<TableColumn> permitColumns();
/// Producer, importer, and the supplier's own code of the goods.
QVector<TableColumn> partyColumns();

CardAttribute articleAttribute();
QVector<CardAttribute> permitAttributes();
QVector<CardAttribute> partyAttributes();
