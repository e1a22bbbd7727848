#pragma once

#include "goods_list.h"

class OperatorExchange;
class QWidget;

/// The participant's product cards, as they have just come from the operator.
struct GoodsList {
    QStringList titles = {};
    std::vector<GridModel::Row> rows = {};
    /// For the user: why there are no rows, or what is wrong with them. Empty without rows when he
    /// has given up himself.
    QString message = {};
};

/// Asks for the cards of the current product group and saves them as the list that orders and
/// labels take product data from. A list saved earlier stays when not all of the new one comes.
GoodsList requestGoods(QWidget *asking, OperatorExchange &exchange, Cards cards);

/// The same for commands that go on with the saved list; they need only the published cards.
void requestSavedGoods(QWidget *asking, OperatorExchange &exchange);
