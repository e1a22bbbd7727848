#include "dates.h"

#include "check_digits.h"

#include <QRegularExpression>

#include <algorithm>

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
    // By hand, since tables have hundreds of thousands of dates.
    const QList<QStringView> parts = QStringView(text).split(u'.');
    if (parts.size() != 3 || !std::all_of(parts.begin(), parts.end(), IsDigits) ||
        parts[0].size() > 2 || parts[1].size() > 2 || parts[2].size() != 4)
        return std::nullopt;
    const QDate date(parts[2].toInt(), parts[1].toInt(), parts[0].toInt());
    return date.isValid() ? std::optional(date) : std::nullopt;
}

int wholeYear(int year)
{
    constexpr int firstOfLastCentury = 90;
    if (year >= 100)
        return year;
    return year < firstOfLastCentury ? 2000 + year : 1900 + year;
}

std::optional<QDate> toDateFromAnywhere(const QString &text)
{
    // What follows a blank is a time, or "г.". Anything else may be another date.
    static const QRegularExpression dayFirst(
        R"(\A(\d{1,2})\.(\d{1,2})\.(\d{4}|\d\d)(?: +(?:г|\d{1,2}:\d).*)?\z)");
    static const QRegularExpression yearFirst(
        R"(\A(\d{4})[-.](\d{1,2})[-.](\d{1,2})(?:[T ] *\d{1,2}:\d.*)?\z)");
    const QString trimmed = text.trimmed();
    QDate date;
    if (const QRegularExpressionMatch match = dayFirst.match(trimmed); match.hasMatch()) {
        date = QDate(wholeYear(match.captured(3).toInt()), match.captured(2).toInt(),
                     match.captured(1).toInt());
    } else if (const QRegularExpressionMatch found = yearFirst.match(trimmed); found.hasMatch()) {
        date =
            QDate(found.captured(1).toInt(), found.captured(2).toInt(), found.captured(3).toInt());
    }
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
