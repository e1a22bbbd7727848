#include "dates.h"

#include <QRegularExpression>

namespace
{
std::function<QDateTime()> &testClock()
{
    static std::function<QDateTime()> function;
    return function;
}
} // namespace

QDateTime now()
{
    return testClock() ? testClock()() : QDateTime::currentDateTime();
}

void setClock(std::function<QDateTime()> clock)
{
    testClock() = std::move(clock);
}

QString dateText(QDate date)
{
    return date.toString("dd.MM.yyyy");
}

QString dateTimeText(const QDateTime &time)
{
    return time.toString("dd.MM.yyyy HH:mm:ss");
}

QString timestampName(const QDateTime &time)
{
    return time.toString("dd.MM.yyyy_HH.mm.ss");
}

std::optional<QDate> toDate(const QString &text)
{
    static const QRegularExpression pattern(R"(\A(\d{1,2})\.(\d{1,2})\.(\d{4})\z)");
    const QRegularExpressionMatch match = pattern.match(text);
    const QDate date(match.captured(3).toInt(), match.captured(2).toInt(),
                     match.captured(1).toInt());
    return date.isValid() ? std::optional(date) : std::nullopt;
}

std::optional<QDateTime> toDateTime(const QString &text)
{
    static const QRegularExpression pattern(R"(\A([\d.]+)(?: +(\d{1,2}):(\d{2})(?::(\d{2}))?)?\z)");
    const QRegularExpressionMatch match = pattern.match(text);
    const std::optional<QDate> date = toDate(match.captured(1));
    const QTime time(match.captured(2).toInt(), match.captured(3).toInt(),
                     match.captured(4).toInt());
    if (!date || !time.isValid())
        return std::nullopt;
    return QDateTime(*date, time);
}

QDateTime UnixSecondsToDateTime(quint32 seconds, int bias)
{
    return QDateTime::fromSecsSinceEpoch(seconds, Qt::OffsetFromUTC, -bias * 60);
}

QString UnixTimeText(quint32 seconds, int bias)
{
    return UnixSecondsToDateTime(seconds, bias).toString("dd.MM.yyyy  HH:mm");
}
