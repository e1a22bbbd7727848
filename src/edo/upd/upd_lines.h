#pragma once

#include "upd_document.h"

/// Cost, VAT and sum of a line after its price, quantity or rate changed. A line without price or
/// quantity stays as it is.
void computeLine(UpdLine &line);

/// Whether prices are given without VAT, as the titles of an invoice say, or with it, as a
/// marketplace's notice of buyout has them.
enum class PriceKind { WithoutVat, WithVat };

/// Puts a price that somebody has given into the line. What follows from it is computed.
void setPrice(UpdLine &line, qint64 price, PriceKind kind);

/// Documents tell prices without VAT. This is the one with VAT that a line of theirs was agreed at:
/// nothing else makes its sum, or it is the one that was known before, or whole roubles.
std::optional<qint64> agreedPriceWithVat(const UpdLine &line, std::optional<qint64> known);

/// Sums over the lines; amounts that are missing are passed over.
UpdTotals totalsOf(const QVector<UpdLine> &lines);
