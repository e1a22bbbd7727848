/*
 * Reads what sets consist of from catalogue cards: readSetCards applies readSetCard to each card
 * of an answer.
 */
#include "set_card.h"

#include "json_flag.h"
#include "text.h"

#include <algorithm>

SetCard readSetCard(const Json &card)
{
    SetCard set{.isSet = isTrue(card, "is_set"), .name = textOf(card, "good_name")};
    const Json &parts = memberOf(card, "set_gtins");
    if (!set.isSet || !parts.is_array())
        return set;
    // A part without a GTIN is left out; one without a quantity stays, with an empty text.
    for (const Json &part : parts) {
        const QString gtin = trimmedText(textOf(part, "gtin"));
        if (!gtin.isEmpty())
            set.parts << SetCard::Part{gtin, trimmedText(textOf(part, "quantity"))};
    }
    return set;
}

std::optional<QList<SetCard>> readSetCards(const Json &answer)
{
    const Json &cards = memberOf(answer, "result");
    // An empty array is still an answer and gives an empty list.
    if (!cards.is_array())
        return {};
    QList<SetCard> sets;
    std::transform(cards.begin(), cards.end(), std::back_inserter(sets), readSetCard);
    return sets;
}
