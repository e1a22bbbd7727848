#pragma once

#include "workbench_group.h"

struct ProgramState;

/// Puts the cards into the list of the participant's goods, from which orders, labels and the code
/// table take names; a card that is there already is replaced. Returns what went wrong, for the
/// user: the list is then as it was.
QString exportToGoodsList(ProgramState &state, const QVector<CatalogueCard> &cards,
                          const WorkbenchGroup &group);
