#pragma once

#include <QMessageBox>
#include <QString>

struct DownloadReport;
struct RestoredCodes;
struct SubOrder;
struct UnsavedCodes;

/// How a download ends for the user: a question whether to go on with the codes, or a message.
/// Without a text there is nothing to say.
struct DownloadOutcome {
    enum class Kind { Question, Message };
    Kind kind = Kind::Message;
    QMessageBox::Icon icon = QMessageBox::NoIcon;
    QString text = {};
};

/// Success is claimed only when every sub-order has been saved; each other one is named.
DownloadOutcome outcomeOf(const DownloadReport &report);

/// Of which sub-orders the station has given fewer codes than announced; empty when of none.
QString shortfallText(const DownloadReport &report);

/// What earlier downloads have left unfinished; empty when nothing.
QString restoredCodesText(const RestoredCodes &restored);

/// Codes of long ago that are in no file, as a question whether to make files of them; empty when
/// there are none.
QString oldAnswersText(const QList<UnsavedCodes> &answers);

/// Codes that were never saved and whose order is closed now; empty when there are none.
QString lostCodesText(const QList<SubOrder> &lost);
