#pragma once

#include "workbench_group.h"

/// The card in the list of the participant's goods, without its place there: a text for each column
/// that the group's goods have.
QStringList goodsLine(const WorkbenchGroup &group, const CatalogueCard &card, const QString &inn);
