/*
 * Turns the catalogue's reply about a set into order lines for its contents. Failures are sorted
 * out first, from no reply at all to a card that is no set's, and each returns its own text
 * without lines.
 */
#include "set_contents.h"

#include "operator_exchange.h"
#include "service_failure.h"
#include "set_card.h"

#include <algorithm>

SetContents readSetContents(const HttpReply &reply, int sets)
{
    if (reply.code == 0)
        return {.error = "Не удалось получить информацию о составе набора\r\n" +
                         unanswered(Service::Catalogue)};
    if (reply.code != 200)
        return {.error = "Ошибка получения информации о наборе (" + QString::number(reply.code) +
                         ")\r\nПопробуйте позже или добавьте коды единиц самостоятельно"};

    // Serves two cases: an answer without a readable card, and a set whose card lists no parts.
    const SetContents nothing{.error = "ОШИБКА!\r\nНе удалось получить информацию по наборам\r\n"
                                       "Попробуйте позже или добавьте коды единиц самостоятельно",
                              .isWrongCard = true};
    const std::optional<QList<SetCard>> cards = readSetCards(readAnswer(reply));
    if (!cards || cards->isEmpty())
        return nothing;
    const SetCard &card = cards->first();
    if (!card.isSet)
        return {.error = "ОШИБКА!\r\nВы добавляете ГТИН не от набора и он не содержит вложений\r\n"
                         "Выберите другой ГТИН для заказа наборов с вложениями",
                .isWrongCard = true};

    SetContents contents;
    for (const SetCard::Part &part : card.parts) {
        const int inOneSet = orderedQuantity(part.quantity);
        // With 3 pieces in a set and 5 sets ordered the line gets 15. A count of sets below 1 is
        // taken as 1, and a part quantity of 0 or one that can't be read gives 1. The product is
        // 64 bits wide because 150000 pieces times 20000 sets would overflow an int.
        const qint64 quantity = inOneSet > 0 ? qint64(inOneSet) * std::max(sets, 1) : 1;
        contents.lines << OrderLine{.gtin = part.gtin.rightJustified(14, '0'),
                                    .quantity = QString::number(quantity)};
    }
    return contents.lines.isEmpty() ? nothing : contents;
}
