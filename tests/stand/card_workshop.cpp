/*
 * Plays the goods card catalogue for the practice server. Requests pass through serve, which takes
 * the mutex, works out the INN of the caller and hands both to a member function. Cards lie in
 * m_cards beside their owner's INN. A feed creates or changes them, moderation makes them ready to
 * sign, and publishing checks the signed document before entering the card in the operator's
 * books. The request handlers and the helpers own, nextGtin and refusal take no lock themselves
 * and rely on the one held by their caller.
 */
#include "card_workshop.h"

#include "check_digits.h"
#include "sign_in_service.h"
#include "signature_check.h"

#include <QDirIterator>

#include <algorithm>

namespace
{
PracticeReply result(const Json &json)
{
    return {200, toBytes({{"apiversion", 3}, {"result", json}})};
}

// The error sits inside "result", where a successful answer has its data, so a client has to look
// there even when the HTTP code is 200.
PracticeReply refused(int code, const QString &why)
{
    return {code, toBytes({{"result", {{"error", why}}}})};
}

/// The catalogue is sent the ids of categories and tells their names. They stand in the program's
/// lists of kinds.
QString categoryName(const QString &id)
{
    // The lists are read once, on the first call, and kept for the life of the process.
    static const QHash<QString, QString> names = [] {
        QHash<QString, QString> found;
        const QStringList lists = {"kinds.txt"};
        QDirIterator files(CATALOGUE_LISTS, lists, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext()) {
            QFile file(files.next());
            file.open(QIODevice::ReadOnly);
            const QStringList lines = QString::fromUtf8(file.readAll()).split(u'\n');
            for (const QString &line : lines) {
                // Lines indented with a tab are passed over. The others are cut at the first ": "
                // only, so "30: A: B" gives the id "30" and the name "A: B".
                if (!line.startsWith(u'\t'))
                    found.insert(line.section(": ", 0, 0), line.section(": ", 1));
            }
        }
        return found;
    }();
    // An unknown id gives an empty name.
    return names.value(id);
}

/// What the catalogue keeps of a card in a feed.
void takeOver(Json &card, const Json &sent)
{
    // The first name is the one in the feed, the second the one in the card; they differ only for
    // the brand. Fields that were not sent keep their old values in the card.
    const std::pair<const char *, const char *> names[] = {{"good_name", "good_name"},
                                                           {"brand", "brand_name"},
                                                           {"tnved", "tnved"},
                                                           {"gtin", "gtin"},
                                                           {"set_gtins", "set_gtins"}};
    for (const auto &[from, to] : names) {
        if (sent.contains(from))
            card[to] = sent[from];
    }
    for (const char *flag : {"is_kit", "is_set", "is_tech_gtin"}) {
        if (sent.contains(flag))
            card[flag] = true;
    }
    // Replaced as a whole on each feed. The member must exist, since reading a missing key of a
    // constant Json is undefined; takeFeed checks this beforehand.
    card["good_attrs"] = sent["good_attrs"];
    if (sent.contains("categories")) {
        card["categories"] = Json::array();
        for (const Json &id : sent["categories"])
            card["categories"].push_back({{"cat_id", id}, {"cat_name", categoryName(textOf(id))}});
    }
    if (sent.contains("gtin"))
        card["identified_by"] = Json::array({{{"type", "gtin"}, {"value", sent["gtin"]}}});
}

/// What the operator's other services know of it. Only tyres stand in their lists of goods.
ProductCard publishedCard(const Json &card, const QString &inn)
{
    // A shorter number is filled up with zeros on the left, so the 13 digits made by
    // nextGtin("460999") become 14.
    return {.gtin = textOf(card, "gtin").rightJustified(14, '0'),
            .name = textOf(card, "good_name"),
            .productGroup = textOf(card, "tnved").startsWith("4011") ? QString("tires") : QString(),
            .brand = textOf(card, "brand_name"),
            .ownerInn = inn};
}

// Built afresh from the card each time. documents hands it out and publish builds it again to
// compare, so a card renamed in between no longer matches the document that was signed.
QString documentOf(const Json &card)
{
    // With line ends and quotes, as the signature has to cover them untouched.
    return "<?xml version=\"1.0\"?>\r\n<card id=\"" + textOf(card, "good_id") + "\">" +
           textOf(card, "good_name").toHtmlEscaped() + "</card>\n";
}
} // namespace

CardWorkshop::CardWorkshop(PracticeServer &server, const SignInService &signIn,
                           CatalogueService &catalogue, OperatorBooks &books)
    : m_server(server)
    , m_signIn(signIn)
    , m_catalogue(catalogue)
    , m_books(books)
{
    // The last argument says whether an API key can stand in for a bearer token. Routes with false
    // answer 401 to a caller who has only a key.
    serve("POST", "/v3/generate-gtins", &CardWorkshop::generateGtins, true);
    serve("POST", "/v3/feed", &CardWorkshop::takeFeed, true);
    serve("GET", "/v3/feed-status", &CardWorkshop::feedStatus, false);
    serve("GET", "/v3/feed-moderation", &CardWorkshop::moderate, false);
    serve("GET", "/v4/product-list", &CardWorkshop::list, true);
    serve("GET", "/v3/feed-product", &CardWorkshop::describe, false);
    serve("POST", "/v3/feed-product-document", &CardWorkshop::documents, true);
    serve("POST", "/v3/feed-product-sign-pkcs", &CardWorkshop::publish, false);
    serve("POST", "/v4/rd-info", &CardWorkshop::permits, false);
}

void CardWorkshop::serve(const QByteArray &method, const QString &path, Answer answer,
                         bool keyWillDo)
{
    m_server.handle(method, path, [this, answer, keyWillDo](const PracticeRequest &request) {
        // Held until the answer is ready, so requests change the cards, feeds and counters one at
        // a time.
        const QMutexLocker lock(&m_mutex);
        QString inn = m_signIn.bearerInn(request);
        // The token goes first and the key is tried only without one. An unknown key leaves the
        // INN empty, which ends in 401.
        if (inn.isEmpty() && keyWillDo)
            inn = m_keys.value(request.parameter("apikey"));
        return inn.isEmpty() ? refused(401, "Нет токена") : (this->*answer)(inn, request);
    });
}

void CardWorkshop::giveApiKey(const QString &key, const QString &inn)
{
    const QMutexLocker lock(&m_mutex);
    m_keys.insert(key, inn);
}

// From now on cards whose name contains the part are refused with this reason. An empty part or an
// empty reason turns refusals off, because refusal then returns an empty string.
void CardWorkshop::refuseNames(const QString &part, const QString &reason)
{
    const QMutexLocker lock(&m_mutex);
    m_refusedPart = part;
    m_refusalReason = reason;
}

void CardWorkshop::stopGtins()
{
    const QMutexLocker lock(&m_mutex);
    m_hasGtins = false;
}

// The card is stored as given, without an id or a status being added, so the caller has to supply
// whatever members later lookups need.
void CardWorkshop::enter(const QString &inn, const Json &card)
{
    const QMutexLocker lock(&m_mutex);
    m_cards << std::pair(inn, card);
}

// Searches the cards of all owners and returns a copy, which stays valid after the lock is
// released. The result is a null Json if no card has the id.
Json CardWorkshop::card(const QString &goodId) const
{
    const QMutexLocker lock(&m_mutex);
    for (const auto &[inn, card] : m_cards) {
        if (textOf(card, "good_id") == goodId)
            return card;
    }
    return {};
}

// Finds the caller's first card with this value, or returns null. The pointer leads into m_cards,
// so it must not be used after another card is appended. An empty value finds nothing; otherwise
// it would match a card whose member reads as empty.
Json *CardWorkshop::own(const QString &inn, const QString &member, const QString &value)
{
    const auto found = std::find_if(m_cards.begin(), m_cards.end(), [&](const auto &entry) {
        return entry.first == inn && !value.isEmpty() &&
               textOf(entry.second, member.toLatin1().constData()) == value;
    });
    return found == m_cards.end() ? nullptr : &found->second;
}

PracticeReply CardWorkshop::generateGtins(const QString &, const PracticeRequest &request)
{
    // This refusal is an ordinary 200 answer with an empty list and the error beside it, unlike
    // those made by refused.
    if (!m_hasGtins)
        return result({{"drafts", Json::array()}, {"error", "Нет договора с ГС1 РУС"}});
    Json drafts = Json::array();
    // A quantity of 250 yields 100 numbers; a missing or unreadable one counts as 0 and yields an
    // empty list.
    for (int i = std::clamp(request.parameter("quantity").toInt(), 0, 100); i > 0; --i)
        drafts.push_back({{"gtin", nextGtin("460999")}});
    return result({{"drafts", drafts}});
}

QString CardWorkshop::nextGtin(const QString &beginning)
{
    // Six digits of beginning and six of the counter make 12, and the check digit follows: a
    // counter of 1 after "460999" gives 460999000001 before it. All beginnings share the counter.
    const QString digits = beginning + QString::number(++m_lastGtin).rightJustified(6, '0');
    return digits + CheckDigitGS1(digits);
}

QString CardWorkshop::refusal(const Json &card) const
{
    const bool isRefused =
        !m_refusedPart.isEmpty() && textOf(card, "good_name").contains(m_refusedPart);
    return isRefused ? m_refusalReason : QString();
}

PracticeReply CardWorkshop::takeFeed(const QString &inn, const PracticeRequest &request)
{
    // A body that cannot be parsed becomes a null Json, which fails the array check below.
    const Json cards = parseJson(request.body).value_or(Json());
    if (!cards.is_array() || cards.empty() || cards.size() > 500)
        return refused(400, "Ожидается от 1 до 500 карточек");
    Feed feed{inn, Json::array()};
    for (const Json &sent : cards) {
        const bool isKnown = sent.contains("good_id");
        // Every card needs its attributes and a name; a card without good_id counts as new and
        // needs brand and tnved too.
        if (!memberOf(sent, "good_attrs").is_array() || !sent.contains("good_name") ||
            (!isKnown && (!sent.contains("brand") || !sent.contains("tnved"))))
            return refused(400, "В карточке нет обязательных полей");
        // Without good_id the card is looked up by gtin, so sending the same gtin again changes
        // the existing card instead of adding a second one.
        Json *card = isKnown ? own(inn, "good_id", textOf(sent, "good_id"))
                             : own(inn, "gtin", textOf(sent, "gtin"));
        if (isKnown && !card)
            return refused(403, "Чужая карточка");
        if (!card) {
            m_cards << std::pair(inn, Json{{"good_id", ++m_lastId},
                                           {"updated_date", "2026-12-25 10:00:00"},
                                           {"good_img", m_server.url("/site/picture")}});
            // Taken after the append, since appending may move the cards and spoil earlier
            // pointers.
            card = &m_cards.last().second;
        }
        takeOver(*card, sent);
        // Has to follow takeOver, which would otherwise put the sent gtin over the generated one.
        if (sent.contains("is_tech_gtin")) {
            (*card)["gtin"] = nextGtin("029000");
            (*card)["identified_by"] =
                Json::array({{{"type", "gtin"}, {"value", (*card)["gtin"]}}});
        }
        // Judged after takeOver, so the new name counts and not the old one.
        const QString reason = refusal(*card);
        QString status = "draft";
        // Only a card sent for moderation can become "notsigned" or "errors". A draft with a
        // refused name stays a draft, but its reason still goes into the feed's errors.
        if (textOf(sent, "moderation") == "1")
            status = reason.isEmpty() ? QString("notsigned") : QString("errors");
        (*card)["good_status"] = status;
        (*card)["good_detailed_status"] = status;
        if (!reason.isEmpty())
            feed.errors.push_back(
                {{"gtin", textOf(*card, "gtin")}, {"errors", Json::array({{{"text", reason}}})}});
    }
    // Feeds and cards draw their ids from one counter, so a feed never shares an id with a card
    // made here.
    const QString id = QString::number(++m_lastId);
    m_feeds.insert(id, feed);
    return result({{"feed_id", m_lastId}});
}

PracticeReply CardWorkshop::feedStatus(const QString &inn, const PracticeRequest &request)
{
    const auto feed = m_feeds.constFind(request.parameter("feed_id"));
    // Another owner's feed gets the same answer as one that does not exist.
    if (feed == m_feeds.constEnd() || feed->inn != inn)
        return refused(404, "Нет такого фида");
    // The outcome was settled when the feed was taken, so the first request already gets the final
    // status.
    if (feed->errors.empty())
        return result({{"status", "Moderated"}});
    return result({{"status", "Rejected"},
                   {"error_details", {{"commonError", "Есть ошибки"}, {"items", feed->errors}}}});
}

PracticeReply CardWorkshop::moderate(const QString &inn, const PracticeRequest &request)
{
    const QString id = request.parameter("good_id");
    Json *card = own(inn, "good_id", id);
    if (!card)
        return refused(404, "Нет такой карточки");
    // The reason comes with HTTP code 200, and the card keeps the status it had.
    if (const QString reason = refusal(*card); !reason.isEmpty())
        return refused(200, reason);
    (*card)["good_status"] = "notsigned";
    (*card)["good_detailed_status"] = "notsigned";
    return result({{"good_id", id}});
}

PracticeReply CardWorkshop::list(const QString &inn, const PracticeRequest &request)
{
    // Both dates must be present, but the selection below goes by owner and status alone.
    if (request.parameter("from_date").isEmpty() || request.parameter("to_date").isEmpty())
        return refused(400, "Не указан период");
    const QString status = request.parameter("good_status");
    Json all = Json::array();
    for (const auto &[owner, card] : m_cards) {
        if (owner == inn && (status.isEmpty() || textOf(card, "good_status") == status))
            all.push_back(card);
    }
    Json page = Json::array();
    const int from = request.parameter("offset").toInt();
    const int limit = request.parameter("limit").toInt();
    // The total counts all matches, not just the page: with 7 cards, offset 5 and limit 5, two
    // goods come with a total of 7. A missing limit reads as 0 and gives an empty page.
    for (int i = from; i < from + limit && i < int(all.size()); ++i)
        page.push_back(all[std::size_t(i)]);
    return result({{"total", all.size()}, {"goods", page}});
}

PracticeReply CardWorkshop::describe(const QString &inn, const PracticeRequest &request)
{
    QStringList gtins = request.parameter("gtins").split(u';', Qt::SkipEmptyParts);
    if (gtins.size() > 25)
        return refused(413, "Не больше 25 карточек");
    // Noted before the single gtin is added to the list, as the list is no longer empty
    // afterwards.
    const bool isOne = gtins.isEmpty();
    if (isOne)
        gtins << request.parameter("gtin");
    Json cards = Json::array();
    for (const QString &gtin : gtins) {
        if (const Json *card = own(inn, "gtin", gtin))
            cards.push_back(*card);
    }
    // A single gtin that is not among the caller's cards is passed on to the catalogue service. In
    // a request for several, unknown ones are just left out.
    return isOne && cards.empty() ? m_catalogue.tell(request, CatalogueService::Cards::Own)
                                  : result(cards);
}

PracticeReply CardWorkshop::documents(const QString &inn, const PracticeRequest &request)
{
    const Json body = parseJson(request.body).value_or(Json());
    const Json &gtins = memberOf(body, "gtins");
    if (!gtins.is_array() || gtins.size() > 10 || textOf(body, "publicationAgreement") != "true")
        return refused(400, "Ожидается до 10 карточек и согласие на публикацию");
    Json xmls = Json::array();
    Json errors = Json::array();
    for (const Json &gtin : gtins) {
        const Json *card = own(inn, "gtin", textOf(gtin));
        // A gtin that cannot be signed goes into the errors and does not hold up the others.
        if (card && textOf(*card, "good_status") == "notsigned")
            xmls.push_back({{"goodId", (*card)["good_id"]}, {"xml", documentOf(*card)}});
        else
            errors.push_back({{"message", textOf(gtin) + " не ожидает подписания"}});
    }
    return result({{"xmls", xmls}, {"errors", errors}});
}

PracticeReply CardWorkshop::publish(const QString &inn, const PracticeRequest &request)
{
    const Json body = parseJson(request.body).value_or(Json());
    int published = 0;
    Json errors = Json::array();
    for (const Json &document : body) {
        Json *card = own(inn, "good_id", textOf(document, "goodId"));
        const QByteArray xml = QByteArray::fromBase64(textOf(document, "base64Xml").toLatin1());
        // The decoded bytes must equal the card's document exactly, so even a changed line end is
        // a fault. A missing card is ruled out first, before the pointer is used.
        QString fault = card && xml == documentOf(*card).toUtf8() ? QString() : "Не тот документ";
        if (fault.isEmpty()) {
            // Reached only when the document matches. The signature is checked over the decoded
            // bytes and then held against the caller's INN.
            fault =
                m_signIn.faultOf(checkDetached(textOf(document, "signature").toLatin1(), xml), inn);
        }
        if (!fault.isEmpty()) {
            errors.push_back(fault.toStdString());
            continue;
        }
        (*card)["good_status"] = "published";
        (*card)["good_detailed_status"] = "published";
        m_books.addCard(publishedCard(*card, inn));
        ++published;
    }
    return result({{"signed", published}, {"errors", errors}});
}

PracticeReply CardWorkshop::permits(const QString &, const PracticeRequest &request)
{
    Json body = parseJson(request.body).value_or(Json());
    // The body may be one request or an array of them; of an array only the first is answered.
    if (body.is_array() && !body.empty())
        body = Json(body.front());
    if (textOf(body, "attr_id").isEmpty() || textOf(body, "number").isEmpty())
        return refused(400, "Не указан документ");
    return result({{"number", body["number"]}, {"status", "Действует"}});
}
