#pragma once

#include "upd_lines.h"

/// What the user changes in all lines of an invoice at once.
struct LineChanges {
    std::optional<qint64> price = {}; ///< in kopecks
    bool onlyWherePriceIsZero = false;
    int percentOff = 0;         ///< in hundredths: 550 are 5,5 %
    QString vatRate = {};       ///< empty: stays
    bool isVatIncluded = false; ///< in the prices; heeded with a rate
};
/// Without a rate the price is of the kind that the invoice's lines show.
void apply(const LineChanges &changes, QVector<UpdLine> &lines, PriceKind kind);

// Prices go out to be filled in, and come back, in a workbook or as lines "GTIN;price". They are of
// the kind that the invoice's lines show; the workbook's title says which.

bool writePriceWorkbook(const QString &fileName, const QVector<UpdLine> &lines, PriceKind kind);
QByteArray priceList(const QVector<UpdLine> &lines);

/// How many lines got a price; nothing when the file is no workbook.
std::optional<int> readPriceWorkbook(const QString &fileName, QVector<UpdLine> &lines,
                                     PriceKind kind);
int readPriceList(const QString &text, QVector<UpdLine> &lines, PriceKind kind);
