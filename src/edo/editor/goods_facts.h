#pragma once

#include "upd_document.h"

#include <functional>

class CodeTable;
class OperatorExchange;

/// Told what is being asked for, how much of it is done, and of how much.
using GoodsProgress = std::function<void(const QString &text, int done, int total)>;

/// Completes the lines of a new invoice: names, prices and rates from the participant's cards, and
/// names that are still missing from the saved list of his goods, then from the operator's
/// services.
void describeGoods(QVector<UpdLine> &lines, OperatorExchange &exchange, const QString &buyerInn,
                   const GoodsProgress &progress);

/// What the participant's own card tells of goods. What it doesn't tell is empty or 0.
struct GoodsCard {
    QString name = {};
    QString vatRate = {};
    qint64 price = 0; ///< without VAT
    std::optional<qint64> priceWithVat = {};

    bool operator==(const GoodsCard &) const = default;
};
GoodsCard goodsCard(const QString &gtin, OperatorExchange &exchange);
/// Brings into the line what the card tells otherwise than before.
void takeCard(UpdLine &line, const GoodsCard &card, const GoodsCard &before = {});

/// Keeps the prices and rates of what has gone to a buyer and, for Ozon, its ids in the
/// participant's cards, where the next invoice finds them.
void rememberPrices(const QVector<UpdLine> &lines, OperatorExchange &exchange,
                    const QString &buyerInn);
