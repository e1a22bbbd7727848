#include "operator_exchange.h"

#include "activity.h"
#include "certificate_list.h"
#include "certificate_subject.h"
#include "hosts.h"
#include "program_state.h"
#include "service_failure.h"
#include "sign_in.h"
#include "signer.h"

#include <QUrl>

OperatorExchange::OperatorExchange(ProgramState &state)
    : m_state(state)
    , m_http(state.exchangeLog)
    , m_station(state)
{
}

QString OperatorExchange::signingFault()
{
    const Session &session = m_state.session;
    const QString thumbprint = session.thumbprint();
    checkOwner(m_state.session, m_state.signer);
    const QString &inn = m_state.participant.inn();
    const bool isOwn = session.company() == inn || session.company().isEmpty();
    if (thumbprint.isEmpty() || (isOwn && session.thumbprint() == thumbprint))
        return {};
    QString name;
    for (const Certificate &certificate : m_state.signer.certificates()) {
        if (certificate.thumbprint == thumbprint)
            name = "«" + certificateOwner(certificate.subjectName).name + "» ";
    }
    return "Сертификат " + name + "не подходит для ИНН " + inn;
}

Signature OperatorExchange::sign(const QByteArray &data, const QString &noCertificate)
{
    if (const QString fault = signingFault(); !fault.isEmpty())
        return {.base64 = {}, .error = fault};
    Signature signature =
        m_state.signer.sign(data, m_state.session.thumbprint(), Signer::Kind::Detached);
    if (!signature.base64.isEmpty())
        ++m_signatures;
    else if (signature.error.isEmpty())
        signature.error = noCertificate;
    return signature;
}

SentDocuments &OperatorExchange::sentDocuments()
{
    m_sentDocuments.open(m_state.participant.inn(), m_state.folder.file("Sent_documents.txt"));
    return m_sentDocuments;
}

Signature OperatorExchange::CreateSign(const QByteArray &data)
{
    return sign(data, "Не найден сертификат, сохраненный в настройках. Настройте связь заново.");
}

QString OperatorExchange::signBody(HttpRequest &request)
{
    if (m_state.session.thumbprint().isEmpty())
        return {};
    const Signature signature = sign(request.body, "Не найден сертификат сохраненный в настройках");
    if (signature.base64.isEmpty())
        return signature.error;
    request.headers << "X-Signature: " + signature.base64;
    return {};
}

bool OperatorExchange::renewToken(QString &reason)
{
    if (!m_state.session.thumbprint().isEmpty()) {
        const SignIn::Outcome outcome =
            SignIn(m_http, m_state.settings, m_state.session, m_state.signer).GetTokenCRPT();
        if (!outcome.token.isEmpty())
            return true;
        reason = outcome.error.isEmpty() ? outcome.message : outcome.error;
    }
    // Not before: the windows leave what they show when the token goes.
    m_state.session.drop();
    return false;
}

HttpRequest OperatorExchange::withToken(HttpRequest request) const
{
    request.headers.prepend("Authorization: Bearer " + m_state.session.TokenGISMT().toUtf8());
    return request;
}

HttpReply OperatorExchange::askWithToken(const HttpRequest &request)
{
    const auto send = [&] { return m_http.send(withToken(request)); };
    HttpReply reply = send();
    if (reply.code != 401)
        return reply;
    // The service may withdraw a token before its time. It has done nothing then, so that the
    // request can be sent again, whatever it asks for.
    return renewToken(reply.error) ? send() : reply;
}

HttpRequest OperatorExchange::toMonitoring(const QString &path, HttpRequest request) const
{
    request.url = serviceUrl(m_state.settings, Service::Monitoring, path);
    request.awaited = serviceName(Service::Monitoring);
    return request;
}

HttpReply OperatorExchange::askMonitoring(const QString &path, HttpRequest request)
{
    return askWithToken(toMonitoring(path, std::move(request)));
}

void OperatorExchange::askMonitoringBehind(const QString &path, HttpRequest request,
                                           QObject *context,
                                           std::function<void(const HttpReply &)> answered)
{
    m_http.sendInBackground(withToken(toMonitoring(path, std::move(request))), context,
                            [=](const HttpReply &reply) {
                                Activity::instance().whenIdle(context, [=] { answered(reply); });
                            });
}

HttpReply OperatorExchange::askEdoLite(const QString &path, HttpRequest request)
{
    request.url = serviceUrl(m_state.settings, Service::EdoLite, path);
    request.awaited = serviceName(Service::EdoLite);
    request.keepAliveSeconds = 300;
    return askWithToken(request);
}

HttpReply OperatorExchange::askCatalogue(const QString &path)
{
    HttpRequest request;
    request.url = serviceUrl(m_state.settings, Service::Catalogue, path);
    request.awaited = serviceName(Service::Catalogue);
    request.keepAliveSeconds = 300;
    return askWithToken(request);
}

HttpReply OperatorExchange::askStation(const QString &path, HttpRequest request)
{
    request.url = serviceUrl(m_state.settings, Service::Station, path);
    request.awaited = serviceName(Service::Station);
    request.headers.prepend("clientToken: " + m_station.clientToken().toUtf8());
    return m_http.send(request);
}

Json readAnswer(const HttpReply &reply)
{
    return parseJson(reply.body).value_or(Json());
}

bool isDone(const HttpReply &reply)
{
    return isSuccess(reply.code) && (reply.body.isEmpty() || parseJson(reply.body));
}

QString urlPart(const QString &value)
{
    return QString::fromLatin1(QUrl::toPercentEncoding(value));
}

namespace
{
/// The texts of "globalErrors" or "fieldErrors": an array of texts or of objects. An object without
/// the member is passed over: the user can do nothing with its JSON.
QStringList errorTexts(const Json &errors, const char *member)
{
    if (errors.is_string())
        return {textOf(errors)};
    QStringList texts;
    for (const Json &error : errors.is_array() ? errors : Json::array()) {
        const Json &text = error.is_object() ? memberOf(error, member) : error;
        if (text.is_string())
            texts << textOf(text);
    }
    texts.removeAll(QString());
    return texts;
}
} // namespace

QString answerErrors(const Json &answer, ErrorStyle style)
{
    if (style == ErrorStyle::Message) {
        const QString message = textOf(answer, "error_message");
        return message.isEmpty() ? textOf(answer, "description") : message;
    }

    const QStringList fields = errorTexts(memberOf(answer, "fieldErrors"), "fieldError");
    const QStringList global = errorTexts(memberOf(answer, "globalErrors"), "error");
    if (style == ErrorStyle::First)
        return fields.value(0) + global.value(0);
    return (fields + global).join("\r\n");
}
