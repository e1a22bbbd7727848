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

/// What the participant's card tells of the goods of a line. Nothing else in it changes.
void takeCard(UpdLine &line, OperatorExchange &exchange);

/// Keeps prices, rates and, for Ozon, its ids in the participant's cards, where the next invoice
/// finds them.
void rememberPrices(const QVector<UpdLine> &lines, OperatorExchange &exchange,
                    const QString &buyerInn);
