#pragma once

#include "utilisation_reports.h"

#include <QTimer>
#include <QWidget>

#include <memory>
#include <optional>

namespace Ui
{
class SentReportsPanel;
}

/// The reports that have gone to the code-order station: their states and receipts, asked for by
/// hand or, after sending, every minute until the station has finished.
class SentReportsPanel : public QWidget
{
    Q_OBJECT

public:
    /// The grid shows the code table, where receipts go.
    SentReportsPanel(OperatorExchange &exchange, QWidget *parent = nullptr);
    ~SentReportsPanel() override;

    void showReports();

    /// Remembers a new report, tells its state, and waits for its receipt if the user wants that.
    void reportSent(ReportKind kind, const QString &reportId);
    bool isWaiting() const { return !m_awaited.isEmpty(); }

signals:
    void waitingChanged();
    void introductionWanted(); ///< the codes' next step: their introduction into circulation

private:
    void sbStatusReportClick();
    void sbKvitanceClick();
    void tmOtchetTimer();
    void LoadUtReceipt(const QString &status);

    void waitFor(const QString &reportId);
    /// The id in `cbRep`; empty when it is none, which the user is told.
    QString chosenReport();
    // Each asks the station; when it does not answer, the user is told and there is nothing.
    QString askStatus(const QString &reportId);
    std::optional<Receipt> askReceipt(const QString &reportId);
    QString askDocument(const QString &reportId, const QString &documentId);
    void renewStatuses();

    std::unique_ptr<Ui::SentReportsPanel> ui;
    OperatorExchange &m_exchange;
    QTimer m_tmOtchet{this};
    QString m_awaited; ///< the report whose receipt is waited for
    ReportKind m_awaitedKind = ReportKind::Utilisation;
    QString m_awaitedBy; ///< the participant's INN
};
