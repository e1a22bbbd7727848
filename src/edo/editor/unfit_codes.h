#pragma once

#include <QSet>
#include <QString>

class CodeTable;

/// Codes that an invoice must not list, after a check of their status.
struct UnfitCodes {
    QSet<QString> identifiers;
    QString told; ///< a line for each reason, "Коды выбыли из оборота (3 шт.)"
};
UnfitCodes unfitCodes(const CodeTable &table, const QString &ownerInn);
