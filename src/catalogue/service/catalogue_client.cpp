/*
 * Turns questions to the catalogue into HTTP requests: the public methods set the path, the body,
 * the effect and the logging, and ask() adds the service's address and decides between API key and
 * operator token. The key and the flag m_keyBesideToken steer that decision, so they have to be
 * set before the requests they should apply to. Replies go back to the caller unparsed. The two
 * free functions at the end word the codes of such replies for the user.
 */
#include "catalogue_client.h"

#include "activity.h"
#include "hosts.h"
#include "json.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"

namespace
{
constexpr int LongKeepAlive = 300;
constexpr int ShortKeepAlive = 120;
constexpr int DeclarationAttribute = 23557;
constexpr int CertificateAttribute = 23561;

HttpRequest post(const QByteArray &body = {})
{
    HttpRequest request;
    request.method = "POST";
    request.body = body;
    request.keepAliveSeconds = LongKeepAlive;
    return request;
}

/// Changes nothing in the catalogue, although it is posted.
Json permitQuestion(int attribute, const QString &number, const QDate &date)
{
    return {{"attr_id", attribute}, {"number", number}, {"from_date", date.toString(Qt::ISODate)}};
}

// A post marked as having no effect, for requests that only ask. generateGtins, sendFeed and
// sendSignatures use plain post() instead, which leaves the effect at its default.
HttpRequest question(const QByteArray &body = {})
{
    HttpRequest request = post(body);
    request.effect = HttpRequest::Effect::None;
    return request;
}
} // namespace

HttpReply CatalogueClient::ask(const QString &path, Authorization authorization,
                               HttpRequest request)
{
    // With a key set, KeyOrToken sends the key alone, TokenAndKey sends both, and Token leaves the
    // key out. Without a key all three come down to the token.
    const bool withKey = !m_apiKey.isEmpty() && authorization != Authorization::Token;
    QString whole = path;
    // The path may already have a query: "/v3/feed" gets "?apikey=", while
    // "/v3/generate-gtins?exist=1" gets "&apikey=".
    if (withKey)
        whole += (path.contains(u'?') ? "&apikey=" : "?apikey=") + urlPart(m_apiKey);
    request.url = serviceUrl(m_exchange.state().settings, Service::Catalogue, whole);
    request.awaited = serviceName(Service::Catalogue);
    if (withKey && authorization == Authorization::KeyOrToken) {
        HttpReply reply = m_exchange.http().send(request);
        if (reply.code == 401) // to sign in would not help
            reply.error =
                "Каталог не принял API KEY производителя. Исправьте или сотрите его в настройках";
        return reply;
    }
    return m_exchange.askWithToken(request);
}

HttpReply CatalogueClient::ask(const QString &path, Authorization authorization)
{
    HttpRequest request;
    request.keepAliveSeconds = LongKeepAlive;
    return ask(path, authorization, request);
}

HttpReply CatalogueClient::generateGtins(int quantity)
{
    return ask("/v3/generate-gtins?quantity=" + QString::number(quantity),
               m_keyBesideToken ? Authorization::TokenAndKey : Authorization::KeyOrToken, post());
}

HttpReply CatalogueClient::freeGtins()
{
    return ask("/v3/generate-gtins?exist=1", Authorization::KeyOrToken, question());
}

HttpReply CatalogueClient::sendFeed(const QByteArray &body, Cards cards)
{
    HttpRequest request = post(body);
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    if (cards == Cards::Many)
        return ask("/v3/feed",
                   m_keyBesideToken ? Authorization::TokenAndKey : Authorization::KeyOrToken,
                   request);
    request.keepAliveSeconds = ShortKeepAlive;
    return ask("/v3/feed", Authorization::Token, request);
}

HttpReply CatalogueClient::moderate(const QString &goodId)
{
    // Not built by post(), so the lasting effect is marked by hand: the request puts the card to
    // moderation although it carries no body.
    HttpRequest request;
    request.effect = HttpRequest::Effect::Lasting;
    request.logged = HttpRequest::Logged::Never;
    return ask("/v3/feed-moderation?good_id=" + urlPart(goodId), Authorization::Token, request);
}

HttpReply CatalogueClient::feedStatus(const QString &feedId)
{
    return ask("/v3/feed-status?&feed_id=" + urlPart(feedId) + "&verbose=true",
               Authorization::TokenAndKey);
}

HttpReply CatalogueClient::cardList(const CardListQuery &query, int offset)
{
    // The days count whole: "%20" is an escaped space, followed by 00:00:00 for the first day and
    // 23:59:59 for the last. The limit is the page size that listCards steps by.
    QString path = "/v4/product-list?limit=1000&offset=" + QString::number(offset) +
                   "&from_date=" + query.from.toString(Qt::ISODate) +
                   "%2000:00:00&to_date=" + query.to.toString(Qt::ISODate) + "%2023:59:59";
    if (!query.status.isEmpty())
        path += "&good_status=" + query.status;
    return ask(path, Authorization::KeyOrToken);
}

HttpReply CatalogueClient::attributes(const QStringList &gtins)
{
    QStringList parts;
    // Each GTIN is escaped before joining, so the semicolons between them stay separators.
    for (const QString &gtin : gtins)
        parts << urlPart(gtin);
    return askForCards("/v3/feed-product?gtins=" + parts.join(u';'));
}

HttpReply CatalogueClient::ownCard(const QString &gtin)
{
    return askForCards("/v3/feed-product?gtin=" + urlPart(gtin));
}

HttpReply CatalogueClient::anyCard(const QString &gtin)
{
    return askForCards("/v3/product?gtin=" + urlPart(gtin));
}

HttpReply CatalogueClient::askForCards(const QString &path)
{
    HttpRequest request;
    request.keepAliveSeconds = ShortKeepAlive;
    return ask(path, Authorization::Token, request);
}

HttpReply CatalogueClient::documentsToSign(const QStringList &gtins, Cards cards)
{
    HttpRequest request =
        question(toBytes({{"gtins", arrayOf(gtins)}, {"publicationAgreement", true}}));
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    // The flag works the other way round than in sendFeed: there it sends the token along with the
    // key, here it leaves the key out.
    if (cards == Cards::Many)
        return ask("/v3/feed-product-document",
                   m_keyBesideToken ? Authorization::Token : Authorization::KeyOrToken, request);
    request.logged = HttpRequest::Logged::Never;
    return ask("/v3/feed-product-document", Authorization::Token, request);
}

HttpReply CatalogueClient::sendSignatures(const QByteArray &body)
{
    HttpRequest request = post(body);
    // The header only declares the encoding; the body is sent as it was given.
    request.headers = {"Content-encoding:base64"};
    request.bodyInLog = HttpRequest::BodyInLog::AsDocument;
    return ask("/v3/feed-product-sign-pkcs", Authorization::Token, request);
}

HttpReply CatalogueClient::declarationInfo(const QString &number, const QDate &date)
{
    HttpRequest request = question(toBytes(permitQuestion(DeclarationAttribute, number, date)));
    request.keepAliveSeconds = ShortKeepAlive;
    request.bodyInLog = HttpRequest::BodyInLog::None;
    return ask("/v4/rd-info", Authorization::Token, request);
}

HttpReply CatalogueClient::certificateInfo(const QString &number, const QDate &date)
{
    // The question goes as an array of one, while declarationInfo sends the bare object to the
    // same path.
    HttpRequest request =
        question(toBytes(Json::array({permitQuestion(CertificateAttribute, number, date)})));
    request.keepAliveSeconds = ShortKeepAlive;
    return ask("/v4/rd-info", Authorization::Token, request);
}

void CatalogueClient::pause(std::chrono::milliseconds duration) const
{
    if (m_pauses)
        Activity::pause(duration);
}

QString catalogueStatusText(int code)
{
    // Codes that aren't named here, such as 502, get the default text and not the one of
    // HttpStatusText.
    switch (code) {
    case 0:
        return "Запрос не отправлен. Проверьте доступность интернета";
    case 200:
        return "ОК";
    case 304:
        return "Страница не изменилась";
    case 400:
    case 401:
    case 403:
    case 404:
    case 413:
    case 429:
    case 500:
    case 501:
        return HttpStatusText(code);
    case 503:
        return "Сервис недоступен. Повторите запрос позже";
    default:
        return "Не известная ошибка";
    }
}

QString catalogueFailure(const HttpReply &reply, const QString &words, const QString &unanswered)
{
    // Checked first, so that a stopped request isn't worded as an error of the catalogue. After
    // it, code 0 takes `unanswered` if there is one; with an empty one it goes on as "Ошибка (0)",
    // the words and the status text.
    if (reply.isStopped)
        return failureText(Service::Catalogue, reply, {});
    if (reply.code == 0 && !unanswered.isEmpty())
        return unanswered;
    // `words` has to bring its own spaces and full stop: 404 with " при запросе карточек. " begins
    // "Ошибка (404) при запросе карточек. ". For 401 the reason comes from the reply and not from
    // the fixed texts.
    return QString("Ошибка (%1)").arg(reply.code) + words +
           (reply.code == 401 ? refusalReason(reply) : catalogueStatusText(reply.code));
}
