/*
 * Takes the contract, e-mail address and sum for an invoice and sends the request. orderInvoice()
 * closes the dialog only after an answer, whose text the caller then reads with outcome().
 */
#include "invoice_dialog.h"
#include "ui_invoice_dialog.h"

#include "busy.h"
#include "dialogs.h"
#include "fields.h"
#include "money.h"
#include "participant_account.h"

TfrmSchet::TfrmSchet(OperatorExchange &exchange, const QString &contractId, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TfrmSchet>())
    , m_exchange(exchange)
{
    ui->setupUi(this);
    ui->edLS->setText(contractId);
    keepPrice(ui->edSumm);
    // The contract is already filled in, so typing starts at the address.
    ui->edEMail->setFocus();
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TfrmSchet::SpeedButton1Click);
    connect(ui->SpeedButton2, &QPushButton::clicked, this, &QDialog::reject);
}

TfrmSchet::~TfrmSchet() = default;

void TfrmSchet::orderInvoice()
{
    const Invoice invoice{ui->edLS->text().trimmed(), ui->edEMail->text().trimmed(),
                          fullAmount(ui->edSumm->text())};
    if (const InvoiceFault fault = faultOf(invoice); fault.field != InvoiceField::None) {
        showMessage(this, fault.message);
        // A fault of neither the address nor the contract is taken as one of the sum. The field's
        // text is selected, so that typing replaces it.
        QLineEdit *field = fault.field == InvoiceField::Email        ? ui->edEMail
                           : fault.field == InvoiceField::ContractId ? ui->edLS
                                                                     : ui->edSumm;
        field->setFocus();
        field->selectAll();
        return;
    }

    InvoiceOutcome outcome;
    {
        const Busy busy(this);
        outcome = requestInvoice(m_exchange, invoice);
    }
    // Without an answer the dialog stays open with its fields as they are, and the user can try
    // again. m_outcome stays empty, also if he then cancels.
    if (!outcome.answered) {
        showMessage(this, outcome.text);
        return;
    }
    m_outcome = outcome.text;
    accept();
}
