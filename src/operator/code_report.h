#pragma once

#include "data_matrix.h"

#include <QColor>
#include <QList>
#include <QString>

#include <optional>

class OperatorExchange;
class QWidget;

/// A line of the text reports that TInfoKM shows.
struct ReportLine {
    QString text;
    std::optional<QColor> colour = {}; ///< of this line and all that follow, to the next colour

    bool operator==(const ReportLine &) const = default;
};
using TextReport = QList<ReportLine>;

/// The service's answer about one code (see InfoCIS_Full) as the user reads it. The code is shown
/// above it as he knows it.
TextReport PrintInfoOneCisTrueApi(const QByteArray &answer, const QString &code);

/// The answer about the code's history (see InfoCIS_History). Asks the service for the kind of
/// every document that the history names.
TextReport PrintHistoryCisTrueApi(OperatorExchange &exchange, const QByteArray &answer);

/// Asks about one code, and shows the answer and the code's history. The symbol is the code's
/// picture.
void showCodeInformation(QWidget *window, OperatorExchange &exchange, const QString &identifier,
                         const DataMatrix &symbol);
