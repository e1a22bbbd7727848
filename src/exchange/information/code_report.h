#pragma once

#include <QColor>
#include <QList>
#include <QString>

#include <functional>
#include <optional>

/// A line of the text reports that TInfoKM shows.
struct ReportLine {
    QString text;
    /// Of this line and all that follow, to the next colour; an invalid one is the usual one.
    std::optional<QColor> colour = {};

    bool operator==(const ReportLine &) const = default;
};
using TextReport = QList<ReportLine>;

namespace ReportText
{
inline const QString Blank = " ";
inline const QColor Red = Qt::red;
inline const QColor Maroon(128, 0, 0);
} // namespace ReportText

/// The left column of a report.
QString reportLabel(const QString &text);

/// The service's answer about one code (see InfoCIS_Full) as people read it. The code stands above
/// it as the user knows it.
TextReport PrintInfoOneCisTrueApi(const QByteArray &answer, const QString &code);

/// The answer about the code's history (see InfoCIS_History), oldest event first. The function
/// tells the kind of the document with this id, or "" when it isn't known.
TextReport PrintHistoryCisTrueApi(const QByteArray &answer,
                                  const std::function<QString(const QString &id)> &documentKind);
