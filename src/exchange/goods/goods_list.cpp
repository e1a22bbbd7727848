/*
 * Turns an answer about products into rows for one product group. goodsRows drops cards by status
 * and by isListed, then fills a cell for each column in the group's description through textFor.
 * goodsTitles walks the same columns behind the same two fixed ones, which keeps titles and cells
 * aligned.
 */
#include "goods_list.h"

#include "group_description.h"
#include "product_card.h"

#include <algorithm>

namespace
{
// The first flag that is set wins, so the order decides for a card with several. One with both
// isSet and isTechGtin is "Набор" as a rule, but "Техническая карточка" with techFirst.
QString cardKind(const Json &card, bool techFirst)
{
    std::vector<std::pair<const char *, QString>> kinds = {
        {"isSet", "Набор"}, {"isKit", "Комплект"}, {"isTechGtin", "Техническая карточка"}};
    if (techFirst)
        std::reverse(kinds.begin(), kinds.end());
    for (const auto &[flag, text] : kinds) {
        if (textOf(card, flag) == "true")
            return text;
    }
    return "Единица товара";
}

QString textFor(const CardColumn &column, const Json &card)
{
    switch (column.text) {
    case CardText::Member:
        return textOf(card, column.member);
    case CardText::Status:
        return CardStatusText(textOf(card, "goodStatus"));
    case CardText::TechKit:
        return cardKind(card, true);
    case CardText::SetKit:
        return cardKind(card, false);
    }
    return {};
}

bool isListed(const GroupDescription &group, const Json &card)
{
    const CardList &list = group.cards;
    // An empty productGroupId in the description switches this test off.
    if (!list.productGroupId.isEmpty() && textOf(card, "productGroupId") != list.productGroupId)
        return false;
    const QString code = textOf(card, "tnVedCode10");
    const QString heading = textOf(card, "tnVedCode");
    switch (list.filter) {
    case CardList::None:
        return true;
    case CardList::ByHeading:
        // A card without a heading is judged by the first four digits of its full code:
        // "1234567890" counts as "1234".
        return belongsTo(group, heading.isEmpty() ? code.left(4) : heading);
    case CardList::ByCode:
        // Codes in passedOver are left out even though they belong to the group.
        return belongsTo(group, code) && !list.passedOver.contains(code);
    }
    return false;
}
} // namespace

QStringList goodsTitles(const ProductGroup &group)
{
    QStringList titles = {"№", "GTIN"};
    for (const CardColumn &column : descriptionOf(group).cards.columns)
        titles << column.title;
    return titles;
}

std::vector<GridModel::Row> goodsRows(const Json &answer, const ProductGroup &group, Cards cards)
{
    const GroupDescription &description = descriptionOf(group);
    const CardList &list = description.cards;
    std::vector<GridModel::Row> rows;
    const Json &results = memberOf(answer, "results");
    // An answer without a list of results, or a group that describes no columns, gives no rows.
    if (!results.is_array() || list.columns.isEmpty())
        return rows;
    for (const Json &card : results) {
        const QString status = textOf(card, "goodStatus");
        // Published demands exactly that status. Otherwise everything but "archived" passes, a
        // card without a status included.
        const bool isWanted =
            cards == Cards::Published ? status == "published" : status != "archived";
        if (!isWanted || !isListed(description, card))
            continue;
        GridModel::Row row = {{}, textOf(card, "gtin")};
        for (const CardColumn &column : list.columns)
            row << textFor(column, card);
        rows.push_back(row);
    }
    return rows;
}
