#include "invoice_dialog.h"
#include "ui_invoice_dialog.h"

#include "busy.h"
#include "dialogs.h"
#include "money.h"
#include "participant_account.h"

#include <QRegularExpressionValidator>

namespace
{
/// Digits and one separator, which is always shown as a comma.
class AmountValidator : public QRegularExpressionValidator
{
public:
    explicit AmountValidator(QObject *parent)
        : QRegularExpressionValidator(QRegularExpression("[0-9]{0,9}(,[0-9]*)?"), parent)
    {
    }

    State validate(QString &input, int &position) const override
    {
        input.replace(u'.', u',');
        return QRegularExpressionValidator::validate(input, position);
    }
};
} // namespace

TfrmSchet::TfrmSchet(OperatorExchange &exchange, const QString &contractId, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TfrmSchet>())
    , m_exchange(exchange)
{
    ui->setupUi(this);
    ui->edLS->setText(contractId);
    ui->edSumm->setValidator(new AmountValidator(this));
    ui->edEMail->setFocus();
    connect(ui->edSumm, &QLineEdit::editingFinished, this, &TfrmSchet::edSummExit);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TfrmSchet::SpeedButton1Click);
    connect(ui->SpeedButton2, &QPushButton::clicked, this, &QDialog::reject);
}

TfrmSchet::~TfrmSchet() = default;

void TfrmSchet::edSummExit()
{
    ui->edSumm->setText(moneyText(toKopecks(ui->edSumm->text()).value_or(0)));
}

void TfrmSchet::orderInvoice()
{
    edSummExit();
    const Invoice invoice{ui->edLS->text().trimmed(), ui->edEMail->text().trimmed(),
                          ui->edSumm->text()};
    if (const InvoiceFault fault = faultOf(invoice); fault.field != InvoiceField::None) {
        showMessage(this, fault.message);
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
    if (!outcome.answered) {
        showMessage(this, outcome.text);
        return;
    }
    m_outcome = outcome.text;
    accept();
}
