/*
 * Finds the short name of a company by its INN, first in the settings and then by a request to the
 * suggestions service, whose XML companyName() takes apart. A name that was found is stored in the
 * section of that INN, so the next search needs no request. Without an address or a token nothing
 * is sent, and missingSetting() has the words for the user.
 */
#include "company_lookup.h"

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
const QString Path = "/suggestions/api/4_1/rs/findById/party";
} // namespace

QString CompanyLookup::SearchNameFromINN(const QString &inn)
{
    if (trimmedText(inn).isEmpty())
        return {};
    const QString known = m_settings.ReadString(inn, "short_name");
    if (!trimmedText(known).isEmpty())
        return known;

    // Tells a reply that held something from a failure, as the name may be empty in both cases.
    // ask() doesn't touch it when it returns early, so it has to start as false.
    bool answered = false;
    const QString name = ask(inn, &answered);
    if (answered) {
        // An empty name may be written here too, but the check for blanks above makes the next
        // search ask again.
        m_settings.WriteString(inn, "short_name", name);
        m_settings.HideTypedSecret(TokenSection, TokenKey);
    }
    return name;
}

QString CompanyLookup::missingSetting() const
{
    if (!serviceUrl(m_settings, Service::Suggestions, Path).isEmpty() &&
        !m_settings.ReadSecret(TokenSection, TokenKey).isEmpty())
        return {};
    return "Название подставится после входа с сертификатом. Пока впишите его сами";
}

QString CompanyLookup::ask(const QString &inn, bool *answered)
{
    if (!missingSetting().isEmpty())
        return {};

    HttpRequest request;
    request.method = "POST";
    request.effect = HttpRequest::Effect::None;
    request.awaited = serviceName(Service::Suggestions);
    request.url = serviceUrl(m_settings, Service::Suggestions, Path);
    request.contentType = "application/xml";
    request.headers = {"HTTPOptions: [hoKeepOrigProtocol]", "Accept: application/xml",
                       "Authorization: Token " +
                           m_settings.ReadSecret(TokenSection, TokenKey).toUtf8()};
    request.body = ("<req><query>" + escapedForXml(inn) + "</query></req>").toUtf8();
    request.keepAliveSeconds = 300;
    // The headers carry the token, which a log of this request would show.
    request.logged = HttpRequest::Logged::Never;

    // A 200 whose body is just the empty element has found no company. It counts as unanswered, so
    // nothing is stored for that INN.
    const HttpReply reply = m_http.send(request);
    *answered = reply.code == 200 && reply.body != "<SuggestResponse/>";
    return *answered ? companyName(reply.body) : QString();
}

QString companyName(const QByteArray &xml)
{
    // The first suggestion is the company; its name stands under suggestions/data/name.
    QXmlStreamReader reader(xml);
    // The names of the open elements, outermost first. mid(1) leaves out the root, so its name
    // doesn't matter.
    QStringList path;
    QString full;
    while (!reader.atEnd()) {
        reader.readNext();
        if (reader.isStartElement()) {
            path << reader.name().toString();
            if (path.mid(1) == QStringList{"suggestions", "data", "name", "short_with_opf"}) {
                const QString name = trimmedText(reader.readElementText());
                // readElementText() has already read past the end tag, so the branch for end
                // elements never sees it. Without this the path would stay one level too deep and
                // nothing after it would match.
                path.removeLast();
                // A short name wins at once; a blank one lets the search go on to the full name.
                if (!name.isEmpty())
                    return name;
            } else if (path.mid(1) == QStringList{"suggestions", "data", "name", "full_with_opf"}) {
                const QString name = trimmedText(reader.readElementText());
                path.removeLast();
                if (full.isEmpty())
                    full = name;
            }
        } else if (reader.isEndElement()) {
            // The first suggestion ends here. Its full name is returned before a later suggestion
            // can offer the short name of another company.
            if (path.mid(1) == QStringList{"suggestions"} && !full.isEmpty())
                return full;
            path.removeLast();
        }
    }
    // Also reached when the XML breaks off or is malformed, since atEnd() is true after an error.
    // The result is then the full name read so far, or empty.
    return full;
}
