#pragma once

#include "turnover_document.h"

#include <QStringList>

class CodeTable;

/// The statuses from which the operator takes codes into a document of this type. Empty where he
/// takes any, and where the codes don't come from the code table.
const QStringList &fittingStatuses(TurnoverDocument::Type type);
/// The same for an invoice.
const QStringList &invoicedStatuses();

/// How the codes of a document fit it, as far as the code table knows their statuses.
struct CodeFitness {
    int unfit = 0;
    QStringList wrongStatuses = {}; ///< of those
    int unknown = 0;                ///< codes whose status nobody has asked for, or told
    bool isAnyKnown = false;

    /// "Не подходит статус: 3 кода (ВЫБЫЛ). Статус не проверен: 2 кода"; empty when all fit.
    QString text() const;
};
CodeFitness codeFitness(const CodeTable &table, const QStringList &codes,
                        const QStringList &fitting);
