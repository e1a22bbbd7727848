#pragma once

#include "grid_model.h"

#include <optional>

struct ProgramState;

/// Where the list of the participant's described goods lies that the catalogue gave last:
/// "Gtin_tires_7701234567.txt".
QString gtinListFile(const ProgramState &state);

/// Its rows, the titles first; none when there is no such file, or it can't be read to its end.
std::vector<GridModel::Row> readGtinList(const QString &fileName);

/// What the user was told that the list lacks; "" when it is whole.
QString gtinListRemark(const QString &fileName);

/// Replaces the list. Without a remark the one of before stays: a list doesn't become whole by
/// cards that are added. False when it can't be written; the file is then as it was.
bool writeGtinList(const QString &fileName, const QStringList &titles,
                   const std::vector<GridModel::Row> &rows,
                   const std::optional<QString> &remark = {});
