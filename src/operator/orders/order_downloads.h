#pragma once

#include "code_download.h"

#include <QSet>
#include <QWidget>

#include <optional>
#include <vector>

class Journal;

/// Takes the codes of the journal's orders into files: asks where to, says what has come of it, and
/// offers to go on with them.
class OrderDownloads : public QObject
{
    Q_OBJECT

public:
    /// The widget is the one that asks.
    OrderDownloads(OperatorExchange &exchange, Journal &journal, QWidget *widget);

    /// What these rows have available. The user names the file of a single one himself.
    void download(const std::vector<int> &rows, bool isSingle);
    /// What has been handed out of this row before.
    void repeat(int row);
    /// Makes good what earlier downloads have left unfinished, and tells it.
    void finishEarlierOnes();

signals:
    void errorText(const QString &text);
    void doneText(const QString &text);
    void statusesChanged(); ///< in the journal
    void codesTaken();      ///< from the station, which may have cost something
    void codesWanted(const QStringList &codeFiles);
    /// Comes before codesWanted(), which brings the codes of their contents.
    void setCodesWanted(const QStringList &codeFiles);

private:
    void offerOldAnswers(const QStringList &folders);
    std::optional<DownloadTarget> KodeFolderSUZ(const QString &proposedName, bool isSingle);
    bool isConnected();
    DownloadReport take(const std::vector<int> &rows, const DownloadTarget &target);
    std::vector<int> rowsWithRest(const DownloadReport &report) const;
    void tellOutcome(const DownloadReport &report);

    OperatorExchange &m_exchange;
    Journal &m_journal;
    QWidget *m_widget;
    QSet<QString> m_told; ///< sub-orders that the user knows to be unfinished
};
