#include "publication.h"

#include "catalogue_client.h"
#include "json.h"
#include "operator_exchange.h"
#include "service_failure.h"

using namespace std::chrono_literals;

namespace
{
constexpr int CardsInBatch = 10;

QString errorLines(const Json &result)
{
    QString lines;
    for (const Json &error : memberOf(result, "errors"))
        lines += textOf(error, "message") + "\r\n";
    return lines;
}

struct SignedDocuments {
    QByteArray body = {}; ///< empty when nothing has to be signed
    int count = 0;
    QSet<QString> goodIds = {}; ///< of the cards that they are of
    QString failure = {};
};

/// The signatures cover exactly the bytes that the catalogue sent.
SignedDocuments signDocuments(OperatorExchange &exchange, const Json &answer)
{
    const Json &documents = memberOf(answer, "xmls");
    if (documents.is_null() && !errorLines(answer).isEmpty())
        return {}; // there the catalogue says why
    if (!documents.is_array())
        return {.failure = unreadable(Service::Catalogue)};
    SignedDocuments result;
    Json list = Json::array();
    for (const Json &document : documents) {
        const Json &xml = memberOf(document, "xml");
        if (!xml.is_string())
            return {.failure = unreadable(Service::Catalogue)};
        const QByteArray bytes = QByteArray::fromStdString(xml.get<std::string>());
        const Signature signature = exchange.CreateSign(bytes);
        if (signature.base64.isEmpty())
            return {.failure = signature.error};
        result.goodIds << textOf(document, "goodId");
        list.push_back({{"goodId", textOf(document, "goodId")},
                        {"base64Xml", bytes.toBase64().toStdString()},
                        {"signature", signature.base64.toStdString()}});
    }
    result.count = int(list.size());
    if (result.count > 0)
        result.body = toBytes(list);
    return result;
}

/// The catalogue lists texts, or only counts them.
QString inWords(const Json &errors)
{
    if (!errors.is_array())
        return textOf(errors);
    QStringList texts;
    for (const Json &error : errors)
        texts << (error.is_object() ? textOf(error, "message") : textOf(error));
    return texts.join("; ");
}

struct Sent {
    int published = 0;
    QString answer = {};
};

Sent sendSignatures(CatalogueClient &client, const SignedDocuments &documents)
{
    const HttpReply reply = client.sendSignatures(documents.body);
    if (reply.code != 200)
        return {.answer = catalogueFailure(reply, " ", {})};
    const Json answer = readAnswer(reply);
    const Json &result = memberOf(answer, "result");
    if (!result.is_object())
        return {.answer = unreadable(Service::Catalogue)};
    const Json &taken = memberOf(result, "signed");
    const int published = taken.is_structured() ? int(taken.size()) : textOf(taken).toInt();
    const QString errors = inWords(memberOf(result, "errors"));
    if (published == 0)
        return {.answer = "Карточки не подписаны: " + errors};
    return {.published = published,
            .answer = "Карточки успешно опубликованы, подписаны " + textOf(taken) +
                      (errors.isEmpty() ? QString() : "\r\n, с ошибками " + errors)};
}

/// Ends the run at a batch that failed. After the last one there is nothing to go on with.
void stopAtBatch(Publication &run, const QString &why, const QString &what)
{
    run.isStopped = true;
    run.answers << why;
    if (run.left.isEmpty())
        run.answers << "Ошибка при подписании карточек";
    else
        run.question = "ВНИМАНИЕ!!!\r\n" + what + "\r\nПродолжаем подписание?";
}

/// What the catalogue has against the card. Its errors name cards only in their texts.
QString errorOf(const ListedCard &card, const Json &result)
{
    for (const Json &error : memberOf(result, "errors")) {
        if (textOf(error, "message").contains(card.gtin))
            return textOf(error, "message");
    }
    const QString errors = errorLines(result).simplified();
    return errors.isEmpty() ? QString("Каталог не дал документа для подписания") : errors;
}
} // namespace

Publication publishCards(CatalogueClient &client, const QVector<ListedCard> &cards,
                         const std::function<bool(int done)> &goesOn)
{
    Publication run;
    for (qsizetype from = 0; from < cards.size(); from += CardsInBatch) {
        run.left = cards.mid(from);
        run.isStopped = !goesOn(int(from));
        if (run.isStopped)
            return run;
        run.left = cards.mid(from + CardsInBatch);
        const QVector<ListedCard> batch = cards.mid(from, CardsInBatch);
        QStringList gtins;
        for (const ListedCard &card : batch)
            gtins << card.gtin;
        const auto failed = [&](const QString &why) {
            for (const QString &gtin : std::as_const(gtins))
                run.faults.insert(gtin, why);
        };
        const HttpReply reply = client.documentsToSign(gtins, CatalogueClient::Cards::Many);
        if (reply.code != 200)
            failed(catalogueFailure(reply, " ", {}));
        if (reply.code == 0) {
            run.isStopped = true;
            run.answers << monitoringUnavailable + "\r\nПовторите попытку позднее";
            return run;
        }
        if (reply.code != 200) {
            stopAtBatch(run, catalogueFailure(reply, " ", {}),
                        QString("Ошибка %1 (%2) при получении xml карточек товаров")
                            .arg(reply.code)
                            .arg(catalogueStatusText(reply.code)));
            return run;
        }
        const Json answer = readAnswer(reply);
        const Json &result = memberOf(answer, "result");
        client.pause(500ms);
        const SignedDocuments documents = signDocuments(client.exchange(), result);
        if (!documents.failure.isEmpty()) {
            failed(documents.failure);
            stopAtBatch(run, documents.failure, "Не получилось подписать карточки");
            return run;
        }
        if (const QString errors = errorLines(result); !errors.isEmpty())
            run.answers << errors;
        Sent sent;
        if (documents.count > 0) {
            sent = sendSignatures(client, documents);
            run.published += sent.published;
            run.answers << sent.answer;
        }
        for (const ListedCard &card : batch) {
            if (!documents.goodIds.contains(card.goodId))
                run.faults.insert(card.gtin, errorOf(card, result));
            else if (sent.published == 0)
                run.faults.insert(card.gtin, sent.answer);
            else if (sent.published < documents.count) // it doesn't tell which
                run.faults.insert(card.gtin, "Возможно, не подписана: " + sent.answer);
        }
        client.pause(1000ms);
    }
    return run;
}

QString publicationOutcome(int published, int wanted, const QStringList &answers)
{
    if (published == wanted)
        return "Все карточки успешно подписаны";
    return QString("Подписано карточек: %1 из %2\r\n%3")
        .arg(published)
        .arg(wanted)
        .arg(answers.join("\r\n"));
}

Publication publishCard(CatalogueClient &client, const QString &gtin)
{
    const HttpReply reply = client.documentsToSign({gtin}, CatalogueClient::Cards::One);
    if (reply.code != 200)
        return {.message = catalogueFailure(reply, " ", {})};
    const Json answer = readAnswer(reply);
    const Json &result = memberOf(answer, "result");
    if (!result.is_object())
        return {.message = "Произошла ошибка при разборе ответа. Попробуйте позже."};
    Publication run;
    const SignedDocuments documents = signDocuments(client.exchange(), result);
    QStringList messages;
    if (!documents.failure.isEmpty()) {
        messages << documents.failure;
    } else if (documents.count > 0) {
        const Sent sent = sendSignatures(client, documents);
        run.published = sent.published;
        messages << sent.answer;
    }
    if (const QString errors = errorLines(result); !errors.isEmpty())
        messages << "Ошибки при подписании карточек: \r\n" + errors;
    run.message = messages.isEmpty() ? QString("Каталог не дал документа для подписания")
                                     : messages.join("\r\n");
    return run;
}
