#pragma once

#include "code_layout.h"

/// Whether this program calls a column of codes so. Tables of people have titles of their own.
bool isTitleOfCodes(const QString &title);

/// What the columns of a table tell that was read with these titles. The first three are known by
/// theirs, else they are number, code and check part. Behind them stand groups: what a file or
/// document has told, texts of the user's own, and what checks and fillings have added. A group is
/// known by most of its titles, with none against it; whatever fits no group tells nothing.
CodeLayout layoutWithTitles(const QStringList &titles);

/// Looks for check parts where titles don't tell: older versions saved those of packages and their
/// contents without one, and people have other things in their place.
void findCheckParts(CodeLayout &layout, const std::vector<GridModel::Row> &rows);

/// What a table with these columns holds. Reports of all marketplaces have the same.
TableSource sourceOf(const CodeLayout &layout);
