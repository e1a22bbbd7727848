/*
 * Looks up the device models under a registration certificate with one HTTP request to the
 * registry. findMedicalModels() checks the certificate and the settings before anything is sent,
 * then the reply, and returns at the first obstacle with a text for the user in failure. In the
 * answer each model is a list of column and value pairs, which modelOf() gathers into a
 * MedicalModel.
 */
#include "medical_registry.h"

#include "hosts.h"
#include "http_client.h"
#include "json.h"
#include "service_failure.h"
#include "settings.h"

namespace
{
const QString KeySection = "Medical";
const QString UserKey = "UserKey";
const QString DeviceDictionary = "1.2.643.5.1.13.13.99.2.538";

/// The registry wants certificate numbers encoded just so: blanks and dots are, slashes aren't.
QString encodedFilterValue(const QString &text)
{
    // An unencoded '&' or '#' would end the parameter early, and a bare '%' would be read as the
    // start of an encoded byte.
    static const QByteArray encoded = "%&.=@#";
    QString value;
    const QByteArray bytes = text.toUtf8();
    for (const char byte : bytes) {
        // Where char is signed, the bytes of Cyrillic letters are negative; as unsigned they
        // compare and print as 0x80 and above.
        const auto code = static_cast<unsigned char>(byte);
        if (code <= ' ' || code >= 0x7F || encoded.contains(byte))
            value += QString("%%1").arg(code, 2, 16, QChar(u'0')).toUpper();
        else
            value += QChar(code);
    }
    return value;
}

/// The settings that nobody has made yet, for the user to do so; "" when all are there.
QString missingSettings(const Settings &settings)
{
    // Both settings are checked before returning, so the user is told of everything missing at
    // once.
    QStringList missing;
    if (serviceUrl(settings, Service::Medical, {}).isEmpty())
        missing << "адрес реестра (раздел Hosts, ключ " + hostKey(Service::Medical) + ')';
    if (settings.ReadSecret(KeySection, UserKey).trimmed().isEmpty())
        missing << "ключ пользователя реестра (раздел " + KeySection + ", ключ " + UserKey + ')';
    return missing.isEmpty() ? QString()
                             : "Поиск регистрационных удостоверений не настроен. Впишите в файл " +
                                   settings.fileName() + ":\r\n" + missing.join("\r\n");
}

MedicalModel modelOf(const Json &fields)
{
    MedicalModel model;
    // Ties the registry's columns to the fields of the local model. Columns not named here are
    // passed over, and a column that the registry leaves out keeps its field empty.
    const std::pair<QString, QString *> places[] = {
        {"Label", &model.name},
        {"Status_RU", &model.russianStatus},
        {"Status", &model.status},
        {"Producer", &model.producer},
        {"Registration_date_end", &model.excludedOn},
    };
    for (const Json &field : fields) {
        for (const auto &[column, place] : places) {
            if (textOf(field, "column") == column)
                *place = textOf(field, "value");
        }
    }
    return model;
}
} // namespace

MedicalModels findMedicalModels(HttpClient &http, Settings &settings, const QString &certificate)
{
    if (certificate.trimmed().isEmpty())
        return {.failure = "Введите номер регистрационного удостоверения Росздравнадзора"};
    if (const QString missing = missingSettings(settings); !missing.isEmpty())
        return {.failure = missing};

    HttpRequest request;
    // %7C is an encoded '|', so the filter reads Registration_number|certificate|EXACT. These
    // separators are written already encoded and must not go through encodedFilterValue(), which
    // would turn their '%' into "%25".
    request.url = serviceUrl(settings, Service::Medical, "/port/rest/data") + "?userKey=" +
                  encodedFilterValue(settings.ReadSecret(KeySection, UserKey).trimmed()) +
                  "&identifier=" + DeviceDictionary + "&filters=Registration_number%7C" +
                  encodedFilterValue(certificate.trimmed()) + "%7CEXACT";
    request.keepAliveSeconds = 120;
    request.awaited = serviceName(Service::Medical);
    // The address contains the user's key, so the log gets the answer alone.
    request.logged = HttpRequest::Logged::OnlyAnswer;
    const HttpReply reply = http.send(request);
    if (reply.code == 0)
        return {.failure = "Реестр Росздравнадзора не доступен или отсутствует интернет"};
    // Parsed before the code is checked, because a refusal may carry its explanation in
    // resultText. A body that isn't JSON becomes a null Json, which a 200 reply then reports as
    // unreadable.
    const Json answer = parseJson(reply.body).value_or(Json());
    if (reply.code != 200)
        return {.failure = QString("Ошибка при запросе к реестру Росздравнадзора (%1)\r\n%2")
                               .arg(reply.code)
                               .arg(textOf(answer, "resultText"))};
    if (!answer.is_object())
        return {.failure = unreadable(Service::Medical)};
    // Reached only after a 200 reply with a JSON object; the failures above return without it.
    settings.HideSecrets();

    // A total that is missing or no number reads as 0 and so counts as nothing found.
    MedicalModels found{.total = textOf(answer, "total").toInt()};
    if (found.total == 0) {
        found.failure = "Регистрационное удостоверение не найдено в реестре Росздравнадзора";
        return found;
    }
    for (const Json &fields : memberOf(answer, "list")) {
        if (fields.is_array())
            found.models << modelOf(fields);
    }
    // The registry may count records and yet list none that can be read; total then stays above 0
    // beside the failure.
    if (found.models.isEmpty())
        found.failure =
            "В реестре Росздравнадзора не найдено ни одной модели для удостоверения " + certificate;
    return found;
}
