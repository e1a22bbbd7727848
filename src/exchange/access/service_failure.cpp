/*
 * Turns a failed exchange with a service into a text for the user. failureText() sorts the reply
 * into stopped, unanswered, successful but unusable, or refused, and hands the last case to
 * refusalReason(), which prefers the service's own words to the meaning of the code. The fixed
 * phrases for each service come from the one switch in wordsOf(). Nothing is kept between calls.
 */
#include "service_failure.h"

#include "http_client.h"
#include "operator_exchange.h"
#include "text.h"

#include <algorithm>

namespace
{
struct ServiceWords {
    QString unanswered;
    QString name;
};

ServiceWords wordsOf(Service service)
{
    switch (service) {
    case Service::Monitoring:
        return {"Сервер честного знака не отвечает или отсутствует интернет", "Честный знак"};
    case Service::Station:
        return {"Станция управления заказами не доступна или отсутствует интернет",
                "Станция управления заказами"};
    case Service::Catalogue:
        return {"Национальный каталог не доступен или отсутствует интернет",
                "Национальный каталог"};
    case Service::EdoLite:
        return {"Сервер ЭДО лайт не отвечает или отсутствует интернет", "ЭДО лайт"};
    case Service::Suggestions:
        return {"Служба сведений о компаниях не отвечает или отсутствует интернет",
                "Служба сведений о компаниях"};
    case Service::Medical:
        return {"Реестр медицинских изделий не отвечает или отсутствует интернет",
                "Реестр медицинских изделий"};
    case Service::Maps:
        return {"Карты недоступны или отсутствует интернет", "Карты"};
    case Service::Maker:
        return {"Сайт обновлений не отвечает или отсутствует интернет", "Сайт обновлений"};
    }
    // Only a value outside the cases above gets here, and both of its texts are empty.
    return {};
}

/// What the user can do where the code alone tells it.
QString advice(int code)
{
    if (code == 429)
        return "\r\nПовторите через несколько минут";
    return isUncertain(code) ? "\r\nПовторите позже" : QString();
}
} // namespace

QString serviceName(Service service)
{
    return wordsOf(service).name;
}

QString failureText(Service service, const HttpReply &reply, const FailureWords &words)
{
    // Asked before the code, so a stopped request is reported as stopped whatever code it carries.
    if (reply.isStopped)
        return "Запрос прерван";
    if (reply.code == 0)
        return words.unanswered.isEmpty() ? unanswered(service) : words.unanswered;
    // A success comes here only when the caller could not use it, so the text blames the answer
    // and not the request.
    if (isSuccess(reply.code))
        return unreadable(service);
    // Not by arg(), which puts the code into a text that only wants the reason.
    QString text = words.refused;
    // The code goes in before the reason, so a "%1" within the service's own words stays as it is.
    // Code 400 with the reason "X" gives "Ошибка (400). X" by the default words.
    return text.replace("%1", QString::number(reply.code)).replace("%2", refusalReason(reply));
}

QString unanswered(Service service)
{
    return wordsOf(service).unanswered;
}

QString unreadable(Service service)
{
    return "Получен непонятный ответ (" + wordsOf(service).name + "). Повторите позже";
}

QString onlyNewest(qsizetype shown)
{
    return "Показаны последние записи: " + QString::number(shown) + ". Сократите период";
}

QString onlyPart(qsizetype shown, const QString &failure)
{
    QString reason = trimmedText(failure);
    // "Нет связи" gets a full stop and a blank before the next sentence, "Нет связи." only the
    // blank. An empty failure adds nothing, and the text starts with "Это не всё".
    if (!reason.isEmpty())
        reason += reason.endsWith('.') ? u" "_qs : u". "_qs;
    return reason + "Это не всё: получено " + QString::number(shown) + ". Повторите запрос";
}

std::optional<int> retryAfter(const HttpReply &reply)
{
    const QByteArray seconds = reply.header("retry-after");
    if (seconds.isEmpty())
        return std::nullopt;
    // A header that is there but yields no number counts as 0, and so does a negative one. That
    // differs from the nullopt above, which means that the service named no time.
    return std::max(0, toInteger(trimmedText(QString::fromLatin1(seconds))).value_or(0));
}

QString refusalReason(const HttpReply &reply)
{
    // Why the program could not sign in anew.
    if (reply.code == 401 && !reply.error.isEmpty())
        return reply.error;
    const Json answer = readAnswer(reply);
    // The narrower reading comes first. The wide one is tried only when nothing but blanks is left
    // of it.
    QString reason = trimmedText(answerErrors(answer, ErrorStyle::Message));
    if (reason.isEmpty())
        reason = trimmedText(answerErrors(answer, ErrorStyle::Everything));
    if (!reason.isEmpty())
        return reason;
    // A missing token tells users nothing.
    return reply.code == 401 ? "Войдите: окно «Честный знак», кнопка «Настроить обмен с ГИС МТ»"
                             : HttpStatusText(reply.code) + advice(reply.code);
}
