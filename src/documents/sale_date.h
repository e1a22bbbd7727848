#pragma once

#include <QDate>

/// The day of a sale as marketplaces write it: "15.03.2024" or "2024-03-15", some with a time
/// behind. Today for what can't be read.
QDate saleDate(const QString &text);
