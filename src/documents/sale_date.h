#pragma once

#include <QDateTime>

#include <optional>

/// When something was sold, as marketplaces write it: "15.03.2024" or "2024-03-15", some with a
/// time behind; without one it is midnight. Nothing for what can't be read.
std::optional<QDateTime> saleTime(const QString &text);

/// The day of it for a field that can't be empty: today for what can't be read. Documents go by
/// saleTime().
QDate saleDate(const QString &text);
