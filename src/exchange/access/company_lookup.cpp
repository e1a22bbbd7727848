/*
 * Asks the suggestion service about companies and addresses, at once or in the background, and
 * reads a company's name out of its XML. Both ways build the request with question() and sift the
 * reply with suggestionIn(). CompanyLookup puts the settings in front: a name kept under the INN
 * is given without a request, and a found one is written there.
 */
#include "company_lookup.h"

#include "activity.h"
#include "escaping.h"
#include "hosts.h"
#include "http_client.h"
#include "service_failure.h"
#include "settings.h"
#include "text.h"

#include <QXmlStreamReader>

namespace
{
const QString TokenSection = "Suggestions";
const QString TokenKey = "Token";
const QString notSetUp = "Название подставится после входа с сертификатом. Пока впишите его сами";

QString serviceAddress(const Settings &settings, Suggestion kind)
{
    return serviceUrl(settings, Service::Suggestions,
                      kind == Suggestion::Company
                          ? QString("/suggestions/api/4_1/rs/findById/party")
                          : QString("/suggestions/api/4_1/rs/suggest/address"));
}

// One check serves both kinds of suggestion, as they share the service and the token.
bool canAsk(const Settings &settings)
{
    return !serviceAddress(settings, Suggestion::Company).isEmpty() &&
           !settings.ReadSecret(TokenSection, TokenKey).isEmpty();
}

HttpRequest question(const Settings &settings, Suggestion kind, const QString &query)
{
    HttpRequest request;
    request.method = "POST";
    request.effect = HttpRequest::Effect::None;
    request.awaited = serviceName(Service::Suggestions);
    request.url = serviceAddress(settings, kind);
    request.contentType = "application/xml";
    request.headers = {"HTTPOptions: [hoKeepOrigProtocol]", "Accept: application/xml",
                       "Authorization: Token " +
                           settings.ReadSecret(TokenSection, TokenKey).toUtf8()};
    // Characters such as & and < in the query would break the XML if they went out unescaped.
    request.body = ("<req><query>" + escapedForXml(query) + "</query></req>").toUtf8();
    request.keepAliveSeconds = 300;
    request.logged = HttpRequest::Logged::Never;
    return request;
}

std::optional<QByteArray> suggestionIn(const HttpReply &reply, Settings &settings)
{
    // A reply of 200 with nothing but an empty root element means that nothing was found; it is
    // compared byte for byte.
    if (reply.code != 200 || reply.body == "<SuggestResponse/>")
        return {};
    settings.HideSecrets(); // the user may have typed the token just now
    return reply.body;
}
} // namespace

QString CompanyLookup::SearchNameFromINN(const QString &inn)
{
    if (trimmedText(inn).isEmpty())
        return {};
    const QString known = knownName(inn);
    return !known.isEmpty() ? known
                            : keepName(inn, suggest(m_http, m_settings, Suggestion::Company, inn));
}

void CompanyLookup::findBehind(const QString &inn, QObject *context,
                               std::function<void(const QString &)> found)
{
    // A kept name reaches found() before this method returns, any other answer may come later. The
    // caller must be ready for both.
    if (const QString known = knownName(inn); !known.isEmpty()) {
        found(known);
        return;
    }
    // The callback holds this, so the lookup has to live as long as the context.
    suggestBehind(
        m_http, m_settings, Suggestion::Company, inn, context,
        [=, this](const std::optional<QByteArray> &answer) { found(keepName(inn, answer)); });
}

QString CompanyLookup::knownName(const QString &inn) const
{
    const QString known = m_settings.ReadString(inn, "short_name");
    return trimmedView(known).isEmpty() ? QString() : known;
}

// Without an answer the settings stay as they were. An answer without a name stores "", which
// knownName() takes for unknown, so the next search asks again.
QString CompanyLookup::keepName(const QString &inn, const std::optional<QByteArray> &answer)
{
    if (!answer)
        return {};
    const QString name = companyName(*answer);
    m_settings.WriteString(inn, "short_name", name);
    return name;
}

QString CompanyLookup::missingSetting() const
{
    if (canAsk(m_settings))
        return {};
    return notSetUp;
}

std::optional<QByteArray> suggest(HttpClient &http, Settings &settings, Suggestion kind,
                                  const QString &query, QString *failure)
{
    if (!canAsk(settings)) {
        if (failure)
            *failure = notSetUp;
        return {};
    }

    const HttpReply reply = http.send(question(settings, kind, query));
    // A reply of 200 that knows nothing also ends in no result, but leaves failure untouched.
    if (reply.code != 200 && failure)
        *failure = failureText(Service::Suggestions, reply);
    return suggestionIn(reply, settings);
}

void suggestBehind(HttpClient &http, Settings &settings, Suggestion kind, const QString &query,
                   QObject *context,
                   std::function<void(const std::optional<QByteArray> &)> answered)
{
    if (!canAsk(settings)) {
        answered({});
        return;
    }
    http.sendInBackground(question(settings, kind, query), context,
                          [=, &settings](const HttpReply &reply) {
                              // The reply may come while a command runs, so the callback waits for
                              // the end of it. The settings are held by reference and must outlive
                              // that wait.
                              Activity::instance().whenIdle(context, [=, &settings] {
                                  answered(suggestionIn(reply, settings));
                              });
                          });
}

QString companyName(const QByteArray &xml)
{
    // The first suggestion is the company; its name stands under suggestions/data/name.
    QXmlStreamReader reader(xml);
    QStringList path;
    QString full;
    while (!reader.atEnd()) {
        reader.readNext();
        if (reader.isStartElement()) {
            path << reader.name().toString();
            // mid(1) drops the root element, so its name doesn't matter.
            if (path.mid(1) == QStringList{"suggestions", "data", "name", "short_with_opf"}) {
                const QString name = trimmedText(reader.readElementText());
                // readElementText() has consumed the end tag, so the branch for end elements won't
                // see it. Without this the path would stay one level too deep.
                path.removeLast();
                if (!name.isEmpty())
                    return name;
            } else if (path.mid(1) == QStringList{"suggestions", "data", "name", "full_with_opf"}) {
                const QString name = trimmedText(reader.readElementText());
                path.removeLast();
                // Only kept for now, as a short name may still follow in the same suggestion.
                if (full.isEmpty())
                    full = name;
            }
        } else if (reader.isEndElement()) {
            // The suggestion ends without a short name, so its full name wins over whatever later
            // suggestions hold.
            if (path.mid(1) == QStringList{"suggestions"} && !full.isEmpty())
                return full;
            path.removeLast();
        }
    }
    // Malformed XML ends the loop as well, since atEnd() is true after an error; a full name read
    // by then still counts.
    return full;
}
