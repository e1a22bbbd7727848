#pragma once

#include "goods_set.h"

#include <QList>

#include <functional>

class OperatorExchange;
struct HttpReply;

/// Asks the national catalogue what the sets hold. Sets of one GTIN that follow each other cost one
/// request. Returns why the catalogue told nothing of some, for the user; "" when it did of all.
/// `progress` is told how many are done, and ends the questions with false.
QString lookUpSets(OperatorExchange &exchange, QList<GoodsSet> &sets,
                   const std::function<bool(int done)> &progress);

/// Writes into the set what the catalogue's answer tells of it.
void describeSet(GoodsSet &set, const HttpReply &reply);

/// Asks the operator whether sets can be formed under these codes. Returns what stands in the way,
/// for the user; "" when nothing does.
QString askSetCodes(OperatorExchange &exchange, const QStringList &codes,
                    const std::function<void(int done)> &progress);
