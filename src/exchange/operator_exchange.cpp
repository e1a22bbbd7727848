#include "operator_exchange.h"

#include "hosts.h"
#include "program_state.h"
#include "signer.h"

#include <QUrl>

OperatorExchange::OperatorExchange(ProgramState &state)
    : m_state(state)
    , m_http(state.exchangeLog)
    , m_station(state)
{
}

QString OperatorExchange::thumbprint() const
{
    return m_thumbprint.isEmpty() ? m_state.settings.ReadString("CRPT", "ThumbPrint")
                                  : m_thumbprint;
}

Signature OperatorExchange::CreateSign(const QByteArray &data)
{
    Signature signature = m_state.signer.sign(data, thumbprint(), Signer::Kind::Detached);
    if (signature.base64.isEmpty() && signature.error.isEmpty())
        signature.error = "Не найден сертификат, сохраненный в настройках. Настройте связь заново.";
    return signature;
}

QString OperatorExchange::signBody(HttpRequest &request)
{
    if (thumbprint().isEmpty())
        return {};
    const Signature signature =
        m_state.signer.sign(request.body, thumbprint(), Signer::Kind::Detached);
    if (signature.base64.isEmpty())
        return signature.error.isEmpty() ? "Не найден сертификат сохраненный в настройках"
                                         : signature.error;
    request.headers << "X-Signature: " + signature.base64;
    return {};
}

HttpReply OperatorExchange::askMonitoring(const QString &path, HttpRequest request)
{
    request.url = serviceUrl(m_state.settings, Service::Monitoring, path);
    request.headers.prepend("Authorization: Bearer " + m_state.session.TokenGISMT().toUtf8());
    return m_http.send(request);
}

HttpReply OperatorExchange::askCatalogue(const QString &path)
{
    HttpRequest request;
    request.url = serviceUrl(m_state.settings, Service::Catalogue, path);
    request.headers = {"Authorization: Bearer " + m_state.session.TokenGISMT().toUtf8()};
    request.keepAliveSeconds = 300;
    return m_http.send(request);
}

HttpReply OperatorExchange::askStation(const QString &path, HttpRequest request, Signed isSigned)
{
    request.url = serviceUrl(m_state.settings, Service::Station, path);
    request.headers.prepend("clientToken: " + m_station.clientToken().toUtf8());
    if (isSigned == Signed::Yes) {
        HttpReply unsent;
        unsent.error = signBody(request);
        if (!unsent.error.isEmpty())
            return unsent;
    }
    return m_http.send(request);
}

Json readAnswer(const HttpReply &reply)
{
    return parseJson(reply.body).value_or(Json());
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
