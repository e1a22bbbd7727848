/*
 * Puts cards into the catalogue and words the outcome for the user. sendCards builds one feed,
 * sends it once and sorts the reply into confirmed, refused or unknown; the feed id it returns is
 * what feedStatus later asks about. moderateCard and moderateCards work on cards that already have
 * an id in the catalogue and share the local moderate(), which accepts a card as sent when the
 * answer names its id. Confirmed feeds and the errors of rejected ones are also noted in the
 * journal.
 */
#include "feed_sending.h"

#include "catalogue_client.h"
#include "dates.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"

#include <QHash>

namespace
{
const QString LookFirst = "\r\nКарточки могли попасть в каталог. Прежде чем отправлять их снова, "
                          "запросите карточки из ГС1 Rus";

/// Support staff look up past feeds there. A file that can't be written tells so itself; the feed
/// is sent all the same.
void note(CatalogueClient &client, const QString &section, const QString &what,
          const QString &value)
{
    IniFile journal(client.exchange().state().folder.file("feed.ini"));
    // The key is the time to the second with `what` behind it, as in
    // "dd.MM.yyyy_hh:mm:ss__feed_id", so entries of different times stand side by side in a
    // section.
    journal.WriteString(section, now().toString("dd.MM.yyyy_hh:mm:ss") + what, value);
}

// The words start with a space because catalogueFailure puts them right behind "Ошибка (code)".
// The last argument replaces the whole text when nothing came back.
QString failureMessage(const HttpReply &reply, FeedSource source, bool moderation)
{
    if (source == FeedSource::Editor)
        return catalogueFailure(reply,
                                moderation ? QString(" при отправке на модерацию. ")
                                           : QString(" при сохранении черновика. "),
                                "Не удалось создать карточку. Национальный каталог не доступен");
    return catalogueFailure(
        reply,
        moderation ? QString(" при отправке на модерацию. ")
                   : QString(" при сохранении черновиков. "),
        "Национальный каталог не доступен или отсутствует интернет. Попробуйте позже");
}

/// The catalogue may have taken the cards without saying so.
FeedOutcome unconfirmed(const QString &why)
{
    return {.message = why + LookFirst, .mayExist = true};
}

QString successMessage(FeedSource source, bool moderation)
{
    const QString texts[][2] = {
        {"Черновики карточек товаров успешно созданы. Присвоен feed_id ",
         "Карточки товаров успешно отправлены на модерацию. Присвоен feed_id "},
        {"Черновик карточки товара создан успешно. Присвоен feed_id ",
         "Карточка товара успешно создана и отправлена на модерацию. Присвоен feed_id "}};
    // The flags serve as indexes: the second row is for the editor's single card, the second
    // column for moderation. Each text ends in a space, as sendCards appends the feed id.
    return texts[source == FeedSource::Editor][moderation];
}

struct Moderated {
    QString goodId;  ///< as the catalogue confirms it
    QString failure; ///< why it doesn't
};

// Fills either goodId or failure, and callers tell success by an empty failure. A reply with code
// 200 isn't enough: the body must be there, hold no error and name the card's id.
Moderated moderate(CatalogueClient &client, const QString &goodId, const QString &failureWords,
                   const QString &emptyAnswer)
{
    const HttpReply reply = client.moderate(goodId);
    if (reply.code != 200)
        return {{}, catalogueFailure(reply, failureWords, {})};
    if (reply.body.isEmpty())
        return {{}, emptyAnswer};
    const Json answer = readAnswer(reply);
    const Json &result = memberOf(answer, "result");
    if (const QString error = textOf(result, "error"); !error.isEmpty())
        return {{}, error};
    const QString confirmed = textOf(result, "good_id");
    return {confirmed, confirmed.isEmpty() ? unreadable(Service::Catalogue) : QString()};
}
} // namespace

FeedOutcome sendCards(CatalogueClient &client, const QVector<CatalogueCard> &cards,
                      const WorkbenchGroup &group, FeedSource source, bool moderation)
{
    const CardFeed feed = cardFeed(cards, group, source, moderation);
    // Nothing has been sent yet, so mayExist stays false and the user can correct the cards and
    // try again.
    if (!feed.fault.isEmpty())
        return {.message = feed.fault};
    const bool one = source == FeedSource::Editor;
    const HttpReply reply = client.sendFeed(feed.body, one ? CatalogueClient::Cards::One
                                                           : CatalogueClient::Cards::Many);
    if (!isSuccess(reply.code)) {
        const QString failure = failureMessage(reply, source, moderation);
        // A code that leaves the outcome open sets mayExist and warns the user to look first,
        // because sending again could create the cards twice. Other failures are plain refusals.
        return isUncertain(reply.code) ? unconfirmed(failure) : FeedOutcome{.message = failure};
    }
    if (reply.body.isEmpty())
        return unconfirmed(
            one ? QString("Пришел пустой ответ при создании карточки. Попробуйте позже")
                : QString("Пришел пустой ответ при создании карточек. Попробуйте позже"));
    const Json answer = readAnswer(reply);
    const Json &result = memberOf(answer, "result");
    const QString id = textOf(result, "feed_id");
    // Without an id, an error text counts as a refusal. With neither of them it is unknown whether
    // the cards were taken, so the outcome is unconfirmed, as with the empty body above.
    if (id.isEmpty()) {
        const QString error = textOf(result, "error");
        return error.isEmpty() ? unconfirmed(unreadable(Service::Catalogue))
                               : FeedOutcome{.message = error};
    }
    note(client, "active feed", "__feed_id", id);
    return {.feedId = id, .message = successMessage(source, moderation) + id};
}

QString moderateCard(CatalogueClient &client, const QString &goodId)
{
    const Moderated card = moderate(client, goodId, " отправки карточки на модерацию. Описание: ",
                                    "Пришел пустой ответ при отправке карточки. Попробуйте позже");
    // The "c" is Latin, as users' notes and searches have it.
    return card.failure.isEmpty()
               ? "Карточка c ID " + card.goodId + " успешно отправлена на модерацию"
               : card.failure;
}

QString moderateCards(CatalogueClient &client, const QStringList &goodIds,
                      const std::function<bool(int done)> &goesOn)
{
    QString sent;
    QString failures;
    for (int i = 0; i < goodIds.size(); ++i) {
        // Asked before each card, with the number already tried, failed ones included. A stop at i
        // = 2 of 5 reports 3 cards as not sent; the results of the first two are kept.
        if (!goesOn(i)) {
            failures += QString("Отправка остановлена, не отправлено карточек: %1\r\n")
                            .arg(goodIds.size() - i);
            break;
        }
        const Moderated card =
            moderate(client, goodIds.at(i), " ",
                     "Пришел пустой ответ при отправке карточек. Попробуйте позже.");
        // Sent cards are listed by the id that the catalogue confirmed, failed ones by the id that
        // was asked for, since a failure brings no confirmed id.
        if (card.failure.isEmpty())
            sent += card.goodId + "\r\n";
        else
            failures += goodIds.at(i) + ": " + card.failure + "\r\n";
    }
    // Also reached with an empty list of ids; then there are no failures to add and the sentence
    // stands alone.
    if (sent.isEmpty())
        return "Ни одна из карточек не отправлена на модерацию" +
               (failures.isEmpty() ? QString() : "\r\n" + failures);
    return failures.isEmpty() ? "Карточки товаров успешно отправлены на модерацию\r\n" + sent
                              : sent + failures;
}

FeedStatus feedStatus(CatalogueClient &client, const QString &feedId)
{
    static const QHash<QString, QString> texts = {{"Received", "На модерации"},
                                                  {"Moderated", "Прошел модерацию"},
                                                  {"Signed", "Подписан"},
                                                  {"Rejected", "Запрос отклонен"}};
    const HttpReply reply = client.feedStatus(feedId);
    if (reply.code == 0)
        return {
            failureText(Service::Catalogue, reply,
                        {.unanswered =
                             "Не удалось получить статус фида. Национальный каталог не доступен"}),
            {}};
    // An empty message tells the caller that there is nothing to say, so these codes pass without
    // a text for the user.
    if (reply.code != 200)
        return {};
    const std::optional<Json> answer = parseJson(reply.body);
    if (!answer)
        return {unreadable(Service::Catalogue), {}};
    const Json &result = memberOf(*answer, "result");
    const QString word = textOf(result, "status");
    // A status that is missing or not in the table is told as waiting for processing. Only a
    // rejection goes on to the details below.
    if (word != "Rejected")
        return {"Статус фида: " + texts.value(word, "Ожидает обработки"), {}};

    const Json &details = memberOf(result, "error_details");
    FeedStatus status;
    QString errors; // a line each
    for (const Json &item : memberOf(details, "items")) {
        const QString gtin = textOf(item, "gtin");
        for (const Json &error : memberOf(item, "errors")) {
            const QString text = textOf(error, "text");
            errors += gtin + "  " + text + "\r\n";
            // operator[] makes an empty entry for a new GTIN, and the reference lets the next line
            // extend it in place. Errors A and B of one GTIN become "A; B", even if they come from
            // different items.
            QString &faults = status.faults[gtin];
            faults += (faults.isEmpty() ? QString() : QString("; ")) + text;
        }
    }
    // The journal gets the errors on one line. replace() changes the string it is called on, so it
    // works on a copy and `errors` keeps its line breaks for the message below. Lines a and b
    // become "a; b;".
    note(client, "errors", "__error", QString(errors).replace("\r\n", "; ").trimmed());
    status.message =
        "Запрос отклонен по причине: \r\n" + textOf(details, "commonError") + "\r\n" + errors;
    return status;
}
