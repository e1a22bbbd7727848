#pragma once

#include <QDialog>

#include <memory>

class OperatorExchange;

namespace Ui
{
class TfrmSchet;
}

/// Asks the operator to send an invoice by which the participant's account is topped up.
class TfrmSchet : public QDialog
{
    Q_OBJECT

public:
    TfrmSchet(OperatorExchange &exchange, const QString &contractId, QWidget *parent = nullptr);
    ~TfrmSchet() override;

    /// What came of it, for the form's error label; empty when nothing was asked for.
    const QString &outcome() const { return m_outcome; }

private:
    void SpeedButton1Click() { orderInvoice(); }
    void orderInvoice();

    std::unique_ptr<Ui::TfrmSchet> ui;
    OperatorExchange &m_exchange;
    QString m_outcome;
};
