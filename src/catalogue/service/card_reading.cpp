/*
 * Reads the participant's cards from the catalogue in two stages. listCards walks the list page by
 * page and keeps the goods whose code belongs to the group; its ListedCard entries can then go to
 * readCards, which asks for the attributes in batches and matches them back by the catalogue's id.
 * readOneCard stands apart and fetches a single card by its GTIN. Failures come back inside the
 * results, as text or as cards marked unread. The status words made by listedStatus are what
 * mayBeModerated and mayBeSigned test.
 */
#include "card_reading.h"

#include "card_json.h"
#include "escaping.h"
#include "group_description.h"
#include "operator_exchange.h"
#include "product_card.h"
#include "service_failure.h"

#include <QHash>

using namespace CardFields;
using namespace std::chrono_literals;

namespace
{
// Has to equal the limit that CatalogueClient::cardList writes into its path: listCards steps its
// offset by this much, so a larger value would skip cards and a smaller one would list some twice.
constexpr int PageSize = 1000;
constexpr int TooManyCards = 413;

ListedCard listedCard(const Json &good, const WorkbenchGroup &group)
{
    // Split at the first space: the date is what stands before it, the time is all the rest.
    // Without a space the time stays empty.
    const QString updated = textOf(good, "updated_date");
    return {.gtin = textOf(good, "gtin"),
            .name = XMLtoString(textOf(good, "good_name")),
            .brand = XMLtoString(textOf(good, "brand_name")),
            .status = listedStatus(textOf(good, "good_status")),
            .detailedStatus =
                listedStatus(textOf(good, "good_detailed_status"), group.listsAllStatuses),
            .goodId = textOf(good, "good_id"),
            .date = updated.section(u' ', 0, 0),
            .time = updated.section(u' ', 1)};
}

// Goods of other groups are dropped here, so the listing may hold fewer cards than the catalogue's
// total. Offsets and progress in listCards count the goods before this filter.
void addPage(CardListing &listing, const Json &result, const WorkbenchGroup &group)
{
    const GroupDescription &description = descriptionOf(group.key);
    for (const Json &good : memberOf(result, "goods")) {
        if (belongsTo(description, textOf(good, "tnved")))
            listing.cards << listedCard(good, group);
    }
}

/// Why the first page didn't come.
void refuse(CardListing &listing, const HttpReply &reply)
{
    const Json answer = readAnswer(reply);
    const Json &result = memberOf(answer, "result");
    QString description;
    for (const Json &error : memberOf(result, "errors"))
        description += textOf(error, "message") + "\r\n";
    // Without a list of errors the reason may be the `error` member of a structured result, or the
    // result itself when it is plain text.
    if (description.isEmpty())
        description = result.is_structured() ? textOf(result, "error") : textOf(result);
    listing.tooMany = reply.code == TooManyCards;
    listing.message =
        listing.tooMany
            ? description + "Количество Ваших карточек в Национальном каталоге " +
                  textOf(result, "total") +
                  "\r\nИзмените диапазон дат запроса в настройках и повторите запрос"
            : catalogueFailure(reply, " при запросе карточек. ", {}) + "\r\n" + description;
}

/// What the list knew of a card whose attributes didn't come.
CatalogueCard unreadCard(const ListedCard &listed)
{
    CatalogueCard card;
    // Lets users of the card tell it from a full one; exportToGoodsList leaves such cards out.
    card.unread = true;
    card.set(Gtin, listed.gtin);
    card.set(Name, listed.name);
    card.set(Brand, listed.brand);
    card.set(GoodId, listed.goodId);
    card.set(Status, listed.detailedStatus);
    return card;
}
} // namespace

bool mayBeModerated(const ListedCard &card)
{
    // The plain status is a single word and is compared whole, while the detailed one may be
    // several words joined by commas, so it is searched. An archived card is ruled out whatever
    // its detailed status says.
    return card.status != Archived &&
           (card.detailedStatus.contains(Draft) || card.detailedStatus.contains(WantsChanges));
}

bool mayBeSigned(const ListedCard &card)
{
    return card.status != Archived && card.detailedStatus.contains(WaitsForSignature);
}

QString listedStatus(const QString &codes, bool all)
{
    // The order is a precedence when one word is wanted: codes with both draft and notsigned give
    // "Черновик" alone, or "Черновик, Ожидает подписания" with `all`. The words must stay equal to
    // the constants in the header, since mayBeModerated and mayBeSigned look for those.
    const std::pair<const char *, QString> words[] = {
        {"draft", "Черновик"},           {"moderation", "На модерации"},
        {"errors", "Требует изменений"}, {"notsigned", "Ожидает подписания"},
        {"published", "Опубликована"},   {"archived", "В архиве"},
    };
    QStringList found;
    for (const auto &[code, word] : words) {
        if (codes.contains(QLatin1StringView(code)))
            found << word;
    }
    if (found.isEmpty())
        return "Неизвестный статус";
    return all ? found.join(", ") : found.first();
}

CardListing listCards(CatalogueClient &client, const CatalogueClient::CardListQuery &query,
                      const WorkbenchGroup &group, const ReadingProgress &progress)
{
    CardListing listing;
    const HttpReply first = client.cardList(query, 0);
    if (first.code == 0) {
        listing.message = failureText(Service::Catalogue, first);
        return listing;
    }
    if (first.code != 200) {
        refuse(listing, first);
        return listing;
    }
    // Set before the body is parsed, so an unreadable answer still counts as one, unlike code 0 or
    // a refusal above.
    listing.isAnswered = true;
    const std::optional<Json> answer = parseJson(first.body);
    if (!answer || !memberOf(*answer, "result").is_object()) {
        listing.message = unreadable(Service::Catalogue);
        return listing;
    }
    const Json &result = memberOf(*answer, "result");
    addPage(listing, result, group);
    // Taken from the first page and not updated later. A total of 2500 leads to requests at 1000
    // and 2000; a total of 1000 or less, or one that isn't a number, leads to no more requests.
    const int total = textOf(result, "total").toInt();
    for (int offset = PageSize; offset < total; offset += PageSize) {
        if (!progress(offset, total)) {
            listing.message =
                QString("Чтение остановлено: просмотрено карточек %1 из %2").arg(offset).arg(total);
            return listing;
        }
        const HttpReply reply = client.cardList(query, offset);
        const Json page = readAnswer(reply);
        // A later page that fails costs its own cards only: the failure is added to the message
        // and the next page is still asked for.
        if (reply.code != 200 || !memberOf(page, "result").is_object()) {
            listing.message +=
                catalogueFailure(reply, " при запросе карточек. Описание: ", {}) + "\r\n";
            continue;
        }
        addPage(listing, memberOf(page, "result"), group);
        client.pause(1000ms);
    }
    if (!listing.message.isEmpty())
        listing.message += "Показаны не все карточки";
    return listing;
}

ReadCards readCards(CatalogueClient &client, const QVector<ListedCard> &listed,
                    const WorkbenchGroup &group, int batch, const ReadingProgress &progress)
{
    QHash<QString, CatalogueCard> read; // by the catalogue's id
    // `batch` must be above zero, or the loop would not advance. With 250 cards and a batch of 100
    // it starts at 0, 100 and 200, and mid() cuts the last one to 50. A stop by `progress` or a
    // failed request leaves the cards concerned out of `read`.
    for (int from = 0; from < listed.size() && progress(from, int(listed.size())); from += batch) {
        QStringList gtins;
        for (const ListedCard &card : listed.mid(from, batch)) {
            if (!card.gtin.trimmed().isEmpty())
                gtins << card.gtin;
        }
        if (gtins.isEmpty())
            continue;
        const HttpReply reply = client.attributes(gtins);
        if (reply.code != 200)
            continue;
        const Json answer = readAnswer(reply);
        for (const Json &json : memberOf(answer, "result")) {
            const CatalogueCard card = readCard(json, group);
            read.insert(card[GoodId], card);
        }
    }
    // Built from the listed cards and not from the answers, which keeps their order and number
    // even where the catalogue told nothing.
    ReadCards result;
    for (const ListedCard &card : listed) {
        const auto found = read.constFind(card.goodId);
        if (found == read.constEnd()) {
            result.cards << unreadCard(card);
            ++result.unread;
            continue;
        }
        result.cards << *found;
        // Overwrites the GTIN of the answer, so the card carries the one it was listed with.
        result.cards.last().set(Gtin, card.gtin);
    }
    return result;
}

// Gives either a card or a message, not both. Codes 0 and 429 have words of their own and are
// dealt with before the general refusal.
OneCard readOneCard(CatalogueClient &client, const QString &gtin, const WorkbenchGroup &group,
                    Whose whose)
{
    const HttpReply reply = whose == Whose::Own ? client.ownCard(gtin) : client.anyCard(gtin);
    if (reply.code == 0)
        return {{},
                failureText(Service::Catalogue, reply,
                            {.unanswered = "Не удалось получить карточку. Национальный каталог не "
                                           "доступен"})};
    if (reply.code == 429) {
        const std::optional<int> seconds = retryAfter(reply);
        return {{},
                "Информация по GTIN, не принадлежащих производителю, ограничена со стороны GS1" +
                    (seconds ? QString("\r\nСледующую карточку получится создать через %1 сек.")
                                   .arg(*seconds)
                             : QString())};
    }
    if (reply.code != 200)
        return {{},
                QString("Ошибка (%1). ").arg(reply.code) +
                    (reply.code == 401 ? refusalReason(reply) : HttpStatusText(reply.code))};
    const Json answer = readAnswer(reply);
    if (isUnknownProduct(answer))
        return {{}, "GTIN " + gtin + " не найден в системе. Попробуйте повторить запрос позже"};
    const Json &cards = memberOf(answer, "result");
    // back() needs a non-empty array, so the checks run in this order. When several cards come,
    // the last one is taken.
    if (!cards.is_array() || cards.empty() || !cards.back().is_object())
        return {{}, "Ошибка в структуре принятых данных"};
    return {readCard(cards.back(), group, CardAnswer::Alone), {}};
}
