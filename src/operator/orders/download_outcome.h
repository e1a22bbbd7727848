#pragma once

#include <QMessageBox>
#include <QString>

struct DownloadReport;
struct RestoredCodes;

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

/// What the last start of the program has left unfinished; empty when nothing.
QString restoredCodesText(const RestoredCodes &restored);
