#pragma once

#include <QDateTime>
#include <QString>

#include <functional>
#include <optional>

// Dates are shown and stored as "dd.mm.yyyy", whatever the computer's own format is.

/// The time that the whole program goes by. Tests set another one.
QDateTime now();
/// An empty function goes back to the computer's clock.
void setClock(std::function<QDateTime()> clock);

QString dateText(QDate date);                 ///< "25.12.2026"
QString dateTimeText(const QDateTime &time);  ///< "25.12.2026 14:37:52"
QString timestampName(const QDateTime &time); ///< "25.12.2026_14.37.52", for file names

/// A date written as "dd.mm.yyyy" (one-digit days and months too); nothing for any other text.
std::optional<QDate> toDate(const QString &text);
/// "98" is 1998, and "26" is 2026.
int wholeYear(int year);
/// A date as people and other programs write it, "05.03.23" and "2023-03-05" too; nothing when day
/// and month could be mistaken for each other.
std::optional<QDate> toDateFromAnywhere(const QString &text);
/// "dd.mm.yyyy" followed by "hh:nn:ss" or "hh:nn"; a missing time is midnight.
std::optional<QDateTime> toDateTime(const QString &text);

/// Moscow's time, by which the operator's services count their days, in minutes behind UTC.
inline constexpr int MoscowBias = -180;

/// Unix seconds as local time of a place that is `bias` minutes behind UTC (Moscow is -180).
QDateTime UnixSecondsToDateTime(quint32 seconds, int bias);
/// The same as "dd.mm.yyyy  hh:nn".
QString UnixTimeText(quint32 seconds, int bias);
