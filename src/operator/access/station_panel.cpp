/*
 * Shows the connection to the station and the balance of the account. What the user types goes
 * straight into the StationConnection, whose changed signal comes back through showConnection();
 * the findings of checkStation() arrive as signals too and colour the fields. The balance is read
 * separately by showBalance() and hidden again when the company or product group changes.
 */
#include "station_panel.h"
#include "ui_station_panel.h"

#include "busy.h"
#include "colours.h"
#include "invoice_dialog.h"
#include "participant_account.h"
#include "program_state.h"
#include "station_check.h"

namespace
{
// What a check has found of a field.
const QColor accepted(192, 220, 192);
const QColor refused(255, 0, 0);
const QColor doubted(255, 221, 221);
const QColor missing(255, 170, 170);

// Leaves a field that already has this text alone, since setText() would move the cursor to the
// end and the colour still applies. A different text loses its colour, because the finding was
// about the old one.
void showText(QLineEdit *field, const QString &text)
{
    // A blank just typed at the end stays while the user goes on typing.
    if (field->text().trimmed() == text)
        return;
    field->setText(text);
    fillField(field, {});
}
} // namespace

StationPanel::StationPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::StationPanel>())
{
    ui->setupUi(this);
    // Widths are counted in digits of the panel's font, so they grow with it.
    const int digit = fontMetrics().horizontalAdvance(u'0');
    ui->edIdConnect->setMinimumWidth(38 * digit);
    ui->edLS->setFixedWidth(16 * digit);
    ui->pBalans->hide();

    StationConnection &station = exchange().station();
    // The signal connected next tells of later changes only, so the present values are shown by
    // hand.
    showConnection();
    connect(&station, &StationConnection::changed, this, &StationPanel::showConnection);
    connect(&station, &StationConnection::errorText, this, &OperatorPanel::errorText);
    // A refusal marks the connection's id alone; acceptance marks both fields.
    connect(&station, &StationConnection::checked, this, [this](bool isAccepted) {
        fillField(ui->edIdConnect, isAccepted ? accepted : refused);
        if (isAccepted)
            fillField(ui->edOMS_ID, accepted);
    });
    connect(&station, &StationConnection::connectionIdDoubted, this, [this] {
        // Goes out before the focus is set, so that the panel's place can be brought up first.
        emit setupNeeded();
        fillField(ui->edIdConnect, doubted);
        ui->edIdConnect->setFocus();
    });
    connect(&station, &StationConnection::connectionIdWanted, this, [this] {
        emit setupNeeded();
        fillField(ui->edIdConnect, refused);
        ui->edIdConnect->setFocus();
    });

    // textEdited comes from the user's typing, not from setText(), so showConnection() doesn't
    // write its own text back into the connection. The colour goes because it belonged to the text
    // before the edit.
    connect(ui->edIdConnect, &QLineEdit::textEdited, this, [this](const QString &text) {
        fillField(ui->edIdConnect, {});
        exchange().station().setConnectionId(text);
    });
    connect(ui->edOMS_ID, &QLineEdit::textEdited, this, [this](const QString &text) {
        fillField(ui->edOMS_ID, {});
        exchange().station().setOmsId(text);
    });
    connect(ui->btnProverka, &QPushButton::clicked, this, &StationPanel::btnProverkaClick);
    connect(ui->edIdConnect, &QLineEdit::returnPressed, this, &StationPanel::btnProverkaClick);
    connect(ui->bbSchet, &QPushButton::clicked, this, &StationPanel::bbSchetClick);

    // The balance of another company or product group is not this one's.
    connect(&state().participant, &Participant::anotherCompany, ui->pBalans, &QWidget::hide);
    connect(&state().group, &CurrentGroup::changed, ui->pBalans, &QWidget::hide);
}

StationPanel::~StationPanel() = default;

void StationPanel::shown()
{
    // Loading comes first: the colour below depends on whether the loaded connection has an id.
    exchange().station().load();
    fillField(ui->edOMS_ID, {});
    fillField(ui->edIdConnect, exchange().station().connectionId().isEmpty() ? missing : QColor());
}

void StationPanel::showConnection()
{
    const StationConnection &station = exchange().station();
    showText(ui->edIdConnect, station.connectionId());
    showText(ui->edOMS_ID, station.omsId());
}

void StationPanel::btnProverkaClick()
{
    // The result isn't needed, as nothing follows the check here; the signals show it. By default
    // it counts as coming from the operator form, so an unusual length is asked about.
    checkStation(exchange(), this);
}

void StationPanel::showBalance()
{
    const Busy busy(this);
    const AccountBalance balance = askBalance(exchange());
    // After a failure the balance is hidden, so an earlier figure isn't taken for the present one.
    ui->pBalans->setVisible(balance.error.isEmpty());
    if (!balance.error.isEmpty()) {
        emit errorText(balance.error);
        return;
    }
    ui->edLS->setText(balance.contractId);
    ui->lbBalans->setText(balanceText(balance.kopecks));
    // Zero counts as bad: 0 kopecks gives Tone::Bad, 1 gives Tone::Good.
    setTone(ui->lbBalans, balance.kopecks > 0 ? Tone::Good : Tone::Bad);
}

void StationPanel::bbSchetClick()
{
    emit errorText({});
    // The contract comes from the field that showBalance() fills.
    TfrmSchet dialog(exchange(), ui->edLS->text(), this);
    dialog.exec();
    // Empty after a cancelled dialog, which leaves the error text cleared.
    emit errorText(dialog.outcome());
}
