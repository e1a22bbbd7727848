/*
 * Lets the user choose a certificate and sets the exchange up with it. shown() reads the signer's
 * state and, unless there is a problem, refills the list with fillCertificates(); showSetUp() then
 * picks which of the two token buttons is visible and reports a change of the set-up. The combo
 * box and m_certificates are filled together and matched by index. btnGetTokenClick() runs the
 * set-up itself and refreshes both afterwards.
 */
#include "access_panel.h"
#include "ui_access_panel.h"

#include "busy.h"
#include "colours.h"
#include "dialogs.h"
#include "dover_form.h"
#include "exchange_setup.h"
#include "fields.h"
#include "program_state.h"
#include "signature_dialog.h"
#include "text.h"

#include <QDesktopServices>
#include <QDir>
#include <QUrl>

#include <algorithm>

AccessPanel::AccessPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::AccessPanel>())
{
    ui->setupUi(this);
    setTone(ui->pWarning, Tone::Bad);
    setTone(ui->btnToken, Tone::Good);
    ui->pWarning->hide();
    ui->pNoCertificate->hide();
    connect(ui->btnKeyFolder, &QPushButton::clicked, this, [this] {
        const QString folder = state().signer.folder();
        // The folder may not exist yet, and there would be nothing to open.
        QDir().mkpath(folder);
        QDesktopServices::openUrl(QUrl::fromLocalFile(folder));
    });
    connect(ui->btnReadKeys, &QPushButton::clicked, this, &AccessPanel::shown);
    // activated comes from the user's own choice, not from setCurrentIndex(), so refilling the
    // list doesn't count as choosing anew.
    connect(ui->cmbCertificates, &QComboBox::activated, this, &AccessPanel::cmbCertificatesChange);
    connect(ui->edFIO, &QLineEdit::textChanged, this,
            [this](const QString &name) { showValid(ui->edFIO, !trimmedText(name).isEmpty()); });
    // setText() clears the modified flag, so a name filled in by fillCertificates() isn't stored
    // back. The flag is reset here because editingFinished comes both on Return and on loss of
    // focus.
    connect(ui->edFIO, &QLineEdit::editingFinished, this, [this] {
        if (ui->edFIO->isModified())
            state().participant.setPerson(trimmedText(ui->edFIO->text()));
        ui->edFIO->setModified(false);
    });
    connect(ui->btnGetToken, &QPushButton::clicked, this, &AccessPanel::btnGetTokenClick);
    connect(&state().session, &Session::changed, this, &AccessPanel::showSetUp);
    // A hidden panel leaves its list alone, since shown() refills it. The state of the set-up is
    // brought up to date even then, because setUpChanged() has to go out.
    connect(&state().participant, &Participant::anotherCompany, this, [this] {
        if (isVisible())
            fillCertificates();
        showSetUp();
    });
    connect(&exchange().station(), &StationConnection::signInWanted, this,
            &OperatorPanel::setupNeeded);
    // textChanged comes only when the text changes, so the first mark of the empty field is set by
    // hand.
    showValid(ui->edFIO, false);
    showSetUp();
}

AccessPanel::~AccessPanel() = default;

void AccessPanel::shown()
{
    state().signer.retryDeclined();
    const QString problem = state().signer.problem();
    ui->pWarning->setText("ВНИМАНИЕ!\n" + problem + "\nМногие функции будут недоступны.");
    ui->pWarning->setVisible(!problem.isEmpty());
    ui->pCertificate->setVisible(problem.isEmpty());
    if (problem.isEmpty())
        fillCertificates();
    showSetUp();
}

void AccessPanel::fillCertificates()
{
    checkOwner(state().session, state().signer);
    ui->edFIO->setText(state().participant.person());
    m_certificates = listCertificates(state().signer.certificates(), state().session.thumbprint(),
                                      state().participant.company());
    // Expired certificates bring up the notice even when there are others to choose from. Without
    // a key folder it stays hidden.
    ui->pNoCertificate->setVisible(
        (m_certificates.entries.isEmpty() || m_certificates.hasExpired) &&
        !state().signer.folder().isEmpty());
    ui->lbNoCertificate->setVisible(!m_certificates.hasExpired);
    ui->lbExpired->setVisible(m_certificates.hasExpired);
    // Seen only while no entry is selected. Expiry goes first, then a wholly empty list; what
    // remains is that there are certificates, but none was selected.
    ui->cmbCertificates->setPlaceholderText(
        m_certificates.hasExpired ? u"Срок действия сертификата истёк"_qs
        : m_certificates.entries.isEmpty() ? u"На этом компьютере нет сертификатов"_qs
                                           : u"Нет сертификата для этого ИНН"_qs);
    ui->cmbCertificates->clear();
    // Keeps the order of the entries: chosenCertificate() uses the box's index to look them up.
    for (const CertificateEntry &certificate : std::as_const(m_certificates.entries))
        ui->cmbCertificates->addItem(certificate.caption);
    ui->cmbCertificates->setCurrentIndex(m_certificates.selected);
    ui->cmbCertificates->setToolTip(ui->cmbCertificates->currentText());
    // The box now stands at the list's own selection, so an earlier choice of the user's no longer
    // counts.
    m_chosenAnew = false;
}

CertificateEntry AccessPanel::chosenCertificate() const
{
    // With nothing selected the index is -1, and value() gives an empty entry instead of reaching
    // outside the list.
    return m_certificates.entries.value(ui->cmbCertificates->currentIndex());
}

void AccessPanel::cmbCertificatesChange()
{
    ui->cmbCertificates->setToolTip(ui->cmbCertificates->currentText());
    m_chosenAnew = true;
    showSetUp();
}

/// It has ended, or its file has been taken away. The token may live on.
bool AccessPanel::isCertificateGone()
{
    // Without a thumbprint there is nothing that could be gone. The comparison is with the list as
    // last filled, so a file taken away shows after the next fillCertificates().
    const QString &thumbprint = state().session.thumbprint();
    return !thumbprint.isEmpty() &&
           std::none_of(
               m_certificates.entries.begin(), m_certificates.entries.end(),
               [&](const CertificateEntry &entry) { return entry.thumbprint == thumbprint; });
}

void AccessPanel::showSetUp()
{
    // A valid token doesn't by itself hide btnGetToken: after another certificate is chosen,
    // isSetUp stays true and isOffered becomes true, so the user can set up again and no signal
    // goes out.
    const bool isSetUp = state().session.TokenValid();
    const bool isOffered = !isSetUp || m_chosenAnew || isCertificateGone();
    ui->btnToken->setVisible(!isOffered);
    ui->btnGetToken->setVisible(isOffered);
    // The new value is stored before the signal, so a receiver that calls isSetUp() already gets
    // it.
    if (std::exchange(m_isSetUp, isSetUp) != isSetUp)
        emit setUpChanged(isSetUp);
}

void AccessPanel::btnGetTokenClick()
{
    // The set-up calls these when it needs an answer from the user. Returning nothing means that
    // the dialog was cancelled.
    SetupQuestions ask;
    ask.signature = [this](const QString &challenge) -> std::optional<QString> {
        TTokanCRPTForm dialog(challenge, signingPage(state().settings), this);
        if (dialog.exec() != QDialog::Accepted)
            return {};
        return dialog.signature();
    };
    ask.inn = [this](const QList<GrantingOrganisation> &offered) -> std::optional<QString> {
        TDoverForm dialog(offered, state().participant.inn(), this);
        if (dialog.exec() != QDialog::Accepted)
            return {};
        return dialog.inn();
    };

    emit errorText({});
    SetupOutcome outcome;
    {
        const Busy busy(this);
        outcome = setUpExchange(exchange(), chosenCertificate(), ask);
    }
    if (outcome.isSetUp) {
        // Goes before showSetUp(), because it resets m_chosenAnew; otherwise btnGetToken would
        // stay visible after a successful set-up.
        fillCertificates();
        showSetUp();
    }
    emit errorText(outcome.error);
    if (!outcome.message.isEmpty())
        showMessage(this, outcome.message);
}
