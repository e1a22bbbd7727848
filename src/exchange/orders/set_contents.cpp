#include "set_contents.h"

#include "operator_exchange.h"
#include "service_failure.h"

#include <algorithm>

SetContents readSetContents(const HttpReply &reply, int sets)
{
    if (reply.code == 0)
        return {.error = "Не удалось получить информацию о составе набора\r\n" +
                         unanswered(Service::Catalogue)};
    if (reply.code != 200)
        return {.error = "Ошибка получения информации о наборе (" + QString::number(reply.code) +
                         ")\r\nПопробуйте позже или добавьте коды единиц самостоятельно"};

    const SetContents nothing{.error = "ОШИБКА!\r\nНе удалось получить информацию по наборам\r\n"
                                       "Попробуйте позже или добавьте коды единиц самостоятельно",
                              .isWrongCard = true};
    const Json answer = readAnswer(reply);
    const Json &cards = memberOf(answer, "result");
    if (!cards.is_array() || cards.empty())
        return nothing;
    const QString isSet = textOf(cards.front(), "is_set");
    if (isSet != "true" && isSet != "1")
        return {.error = "ОШИБКА!\r\nВы добавляете ГТИН не от набора и он не содержит вложений\r\n"
                         "Выберите другой ГТИН для заказа наборов с вложениями",
                .isWrongCard = true};

    SetContents contents;
    const Json &parts = memberOf(cards.front(), "set_gtins");
    for (const Json &part : parts.is_array() ? parts : Json::array()) {
        const int inOneSet = orderedQuantity(textOf(part, "quantity"));
        const qint64 quantity = inOneSet > 0 ? qint64(inOneSet) * std::max(sets, 1) : 1;
        contents.lines << OrderLine{.gtin = textOf(part, "gtin").rightJustified(14, '0'),
                                    .quantity = QString::number(quantity)};
    }
    return contents.lines.isEmpty() ? nothing : contents;
}
