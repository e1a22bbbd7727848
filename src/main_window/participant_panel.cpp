#include "participant_panel.h"
#include "ui_participant_panel.h"

#include "busy.h"
#include "check_digits.h"
#include "colours.h"
#include "company_lookup.h"
#include "dialogs.h"
#include "fields.h"
#include "name_by_inn.h"
#include "program_state.h"
#include "text.h"

#include <QAbstractButton>
#include <QFocusEvent>
#include <QMenuBar>
#include <QPointer>

ParticipantPanel::ParticipantPanel(ProgramState &state, CompanyLookup &companies, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::ParticipantPanel>())
    , m_state(state)
    , m_companies(companies)
{
    ui->setupUi(this);
    m_name = new NameByInn(companies, ui->INN_CZ, ui->edPolz);
    for (const ProductGroup &group : productGroups()) {
        if (group.isInSelector)
            ui->cbGrupp->addItem(group.name);
    }
    ui->cbGrupp->setCurrentText(state.group.group().name);
    ui->pTgGrupp->hide(); // the program works with tyres
    connect(ui->cbGrupp, &QComboBox::currentTextChanged, &state.group, &CurrentGroup::select);

    keepDigits(ui->INN_CZ, 12);
    ui->INN_CZ->setText(state.participant.inn());
    ui->edPolz->setText(state.participant.userName());
    INN_CZChange();
    connect(ui->INN_CZ, &QLineEdit::textChanged, this, &ParticipantPanel::INN_CZChange);
    connect(ui->INN_CZ, &QLineEdit::textEdited, this, [this] {
        if (!std::exchange(m_isTyping, true))
            qApp->installEventFilter(this);
    });
    connect(ui->INN_CZ, &QLineEdit::editingFinished, this, &ParticipantPanel::INN_CZExit);
    connect(ui->edPolz, &QLineEdit::textChanged, &state.participant, &Participant::setUserName);
    connect(ui->BitBtn6, &QPushButton::clicked, this, &ParticipantPanel::BitBtn6Click);
    // Signing in with another certificate changes the participant elsewhere.
    connect(&state.participant, &Participant::changed, this, &ParticipantPanel::showParticipant);
    connect(&state.participant, &Participant::innWanted, this, [this] {
        showValid(ui->INN_CZ, false);
        focusInn();
    });
    setTone(ui->lbSignedIn, Tone::Good);
    connect(&state.session, &Session::changed, this, &ParticipantPanel::showSignIn);
    showSignIn();
}

ParticipantPanel::~ParticipantPanel() = default;

void ParticipantPanel::focusInn()
{
    ui->INN_CZ->setFocus();
}

void ParticipantPanel::store()
{
    endTyping();
    m_state.settings.WriteString("Application", "LastGrupp", ui->cbGrupp->currentText());
    if (m_state.participant.isValid())
        m_state.participant.store();
}

void ParticipantPanel::INN_CZChange()
{
    showValid(ui->INN_CZ, CheckINN(trimmedView(ui->INN_CZ->text())));
}

void ParticipantPanel::INN_CZExit()
{
    // A button that has been pressed would wait for its release while a question is answered.
    if (QGuiApplication::mouseButtons() == Qt::NoButton)
        endTyping();
}

void ParticipantPanel::endTyping()
{
    if (!m_isTyping || Activity::instance().isRunning())
        return;
    m_isTyping = false;
    qApp->removeEventFilter(this);
    m_state.participant.setInn(ui->INN_CZ->text());
    if (m_state.participant.userName().isEmpty())
        m_name->ask();
}

/// Commands begin with the release of a mouse button, since tool buttons take no focus, with a
/// shortcut or with a menu.
bool ParticipantPanel::eventFilter(QObject *watched, QEvent *event)
{
    // A list that drops down keeps the release to itself, and what follows may come by keyboard.
    if (event->type() == QEvent::FocusIn && watched != ui->INN_CZ &&
        static_cast<QFocusEvent *>(event)->reason() == Qt::PopupFocusReason)
        QMetaObject::invokeMethod(this, &ParticipantPanel::endTyping, Qt::QueuedConnection);

    const bool isReleased = event->type() == QEvent::MouseButtonRelease;
    const bool opensMenu =
        event->type() == QEvent::ContextMenu ||
        (event->type() == QEvent::MouseButtonPress && qobject_cast<QMenuBar *>(watched));
    if ((!isReleased && !opensMenu && event->type() != QEvent::Shortcut) ||
        watched->isWindowType() || watched == ui->INN_CZ || QApplication::activePopupWidget())
        return false;

    const QPointer<QAbstractButton> button = qobject_cast<QAbstractButton *>(watched);
    const bool isDown = isReleased && button && button->isDown();
    endTyping();
    // A question has taken the focus, and the button forgets then that it was pressed.
    if (isDown && button && button->isEnabled())
        button->setDown(true);
    return false;
}

void ParticipantPanel::lookUpName()
{
    QString name;
    {
        const Busy busy(this);
        name = m_companies.SearchNameFromINN(ui->INN_CZ->text());
    }
    if (!name.isEmpty())
        ui->edPolz->setText(name);
    else if (!m_companies.missingSetting().isEmpty())
        showWarning(this, m_companies.missingSetting());
}

void ParticipantPanel::showParticipant()
{
    if (!m_isTyping && trimmedText(ui->INN_CZ->text()) != m_state.participant.inn())
        ui->INN_CZ->setText(m_state.participant.inn());
    if (ui->edPolz->text() != m_state.participant.userName())
        ui->edPolz->setText(m_state.participant.userName());
}

void ParticipantPanel::showSignIn()
{
    const Session &session = m_state.session;
    ui->lbSignedIn->setVisible(session.TokenValid());
    ui->lbSignedIn->setText("Вход выполнен");
    ui->lbSignedIn->setToolTip("Обмен с ГИС МТ: " + m_state.participant.nameOf(session.company()) +
                               ", ИНН " + session.company());
}
