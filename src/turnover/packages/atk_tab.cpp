/*
 * Lets the user form, change or dissolve an ATK. The sent document and the XML file are prepared
 * alike: CheckAtkInput and hasCodes test the fields and the shared code table, change() reads both
 * into an AtkChange, and the result is sent or written. Choosing or typing a whole ATK shows its
 * contents when it is to be dissolved or to have codes removed. Nothing is remembered between
 * these steps: the kind and the ATK are read from the widgets each time.
 */
#include "atk_tab.h"
#include "ui_atk_tab.h"

#include "atk_document.h"
#include "busy.h"
#include "dates.h"
#include "dialogs.h"
#include "document_checks.h"
#include "fields.h"
#include "own_packages.h"
#include "package_contents.h"
#include "package_field.h"
#include "program_state.h"
#include "shown_contents.h"
#include "upload_file.h"

#include <QLineEdit>

namespace
{
// Indices of cBoxATK, so the order must stay that of the entries in the form.
enum AtkKind { Forming, Transformation, Dissolution };
} // namespace

AtkTab::AtkTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::AtkTab>())
    , m_contents(new ShownContents(m_parts.exchange, this))
{
    ui->setupUi(this);
    showPackageAsSent(ui->cbATK_A->lineEdit());
    const auto showLength = [this] {
        showValid(ui->cbATK_A, packageIn(ui->cbATK_A->lineEdit()).size() == AtkLength);
    };
    connect(ui->cbATK_A, &QComboBox::editTextChanged, this, showLength);
    // The signal comes only with a change of text, so the first state is set by hand.
    showLength();

    connect(ui->cbATK_A, &AutoCompleteBox::chosen, this, &AtkTab::cbATK_AChange);
    // textEdited and activated come only from the user's own actions. Code that sets the ATK has
    // to call cbATK_AChange itself, as sbAtkGetClick does.
    connect(ui->cbATK_A->lineEdit(), &QLineEdit::textEdited, this, &AtkTab::cbATK_AChange);
    connect(ui->cbTipATK, &QComboBox::activated, this, &AtkTab::cbATK_AChange);
    connect(ui->cBoxATK, &QComboBox::currentIndexChanged, this, &AtkTab::cBoxATKChange);
    connect(ui->btnATK, &QPushButton::clicked, this, &AtkTab::btnATKClick);
    connect(ui->sbATK_XML, &QPushButton::clicked, this, &AtkTab::sbATK_XMLClick);
    connect(ui->sbAtkGet, &QPushButton::clicked, this, &AtkTab::sbAtkGetClick);
    cBoxATKChange();
    showAvailability({});

    using enum FieldOwner;
    m_fields.take({{ui->cBoxATK, Choice}, {ui->cbTipATK, Choice}, {ui->cbATK_A, Company}});
}

AtkTab::~AtkTab() = default;

// The file can be made without a valid token, while sending and fetching ATKs need one.
void AtkTab::showAvailability(const Availability &available)
{
    ui->sbATK_XML->setEnabled(available.hasCodes);
    ui->btnATK->setVisible(available.hasCodes && available.tokenValid);
    ui->sbAtkGet->setEnabled(available.tokenValid);
}

void AtkTab::cBoxATKChange()
{
    const int kind = ui->cBoxATK->currentIndex();
    ui->sbATK_XML->setVisible(kind == Forming);
    ui->lKind->setRowVisible(ui->pKodATK, kind != Forming);
    ui->lKind->setRowVisible(ui->pTipATK, kind == Transformation);
}

bool AtkTab::CheckAtkInput()
{
    // This goes first because the ownership test below rests on a known INN: QString::contains
    // finds an empty string in any text.
    if (!hasParticipantInn(this, m_state.participant))
        return false;
    // The ATK field is hidden when forming, so whatever was left in it isn't checked.
    if (ui->cBoxATK->currentIndex() == Forming)
        return true;
    const QString atk = packageIn(ui->cbATK_A->lineEdit());
    QString fault;
    if (atk.isEmpty())
        fault = "Вы не указали АТК, с которым собираетесь работать!";
    else if (atk.size() != AtkLength)
        fault = "Длина АТК должна быть точно 25 символов";
    else if (!atk.contains(m_state.participant.inn()))
        fault = "Вы пытаетесь работать с АТК, принадлежащим другому юр. лицу. Введите свой АТК.";
    if (fault.isEmpty())
        return true;
    showMessage(this, fault);
    showValid(ui->cbATK_A, false);
    ui->cbATK_A->setFocus();
    return false;
}

/// A dissolution needs none.
bool AtkTab::hasCodes()
{
    // For a dissolution the table isn't looked at, so an empty one can't stop it.
    return ui->cBoxATK->currentIndex() == Dissolution ||
           hasCodesFor(this, m_state.codeTable,
                       "агрегировать нечего!\r\n"
                       "    Считайте Data Matrix сканером или загрузите из csv.");
}

// Takes the fields as they are; callers run CheckAtkInput first. The atk is filled even when
// forming and the codes even for a dissolution, and turnoverDocument leaves out what the kind
// doesn't use.
AtkChange AtkTab::change() const
{
    using Kind = AtkChange::Kind;
    AtkChange change{.inn = m_state.participant.inn()};
    const int kind = ui->cBoxATK->currentIndex();
    if (kind == Transformation)
        change.kind = ui->cbTipATK->currentIndex() == 0 ? Kind::Adding : Kind::Removing;
    else if (kind == Dissolution)
        change.kind = Kind::Dissolution;
    change.atk = packageIn(ui->cbATK_A->lineEdit());
    change.codes = identifiers(m_state.codeTable);
    return change;
}

void AtkTab::btnATKClick()
{
    const Activity::Mark mark; // the table must not change between its check and the document
    // The last "T" is Latin, as users have always been asked.
    if (CheckAtkInput() && hasCodes())
        send(change(), "Вы уверены, что хотите отправить документ в ГИС МT?");
}

// The button is visible only for forming, which is what makes the result of change() fit
// uploadFile.
void AtkTab::sbATK_XMLClick()
{
    const Activity::Mark mark;
    if (!CheckAtkInput() || !hasCodes())
        return;
    saveFile({.title = "Сохранение файла для документа \"Формирование АТК\"",
              .filter = "Файл для загрузки в ЧЗ (*.xml)",
              .fileName = "Формирование АТК ИНН " + m_state.participant.inn() + "_" +
                          dateText(now().date()),
              .success = "Документ для формирования АТК успешно записан в файл  "},
             uploadFile(change()));
}

void AtkTab::sbAtkGetClick()
{
    const Activity::Mark mark;
    OwnPackages packages;
    {
        // The block ends Busy before a message waits for the user.
        const Busy busy(this);
        packages = GetOnlyAgregat(m_parts.exchange, "ATK",
                                  "Не найдено ни одного агрегированного таможенного кода");
    }
    // A message doesn't end the work by itself: codes that came along with it are still offered.
    if (!packages.message.isEmpty())
        showMessage(this, packages.message);
    if (packages.codes.isEmpty())
        return;
    ui->cbATK_A->setEntries(packages.codes);
    ui->cbATK_A->setCurrentIndex(0);
    cbATK_AChange();
}

/// Shows what is in the ATK, once its code is whole. What is to be added comes from elsewhere.
void AtkTab::cbATK_AChange()
{
    const QString atk = packageIn(ui->cbATK_A->lineEdit());
    // The length is tested first so that typing isn't interrupted: at 24 characters nothing
    // happens, and at 25 CheckAtkInput may show a fault.
    if (atk.size() != AtkLength || !CheckAtkInput())
        return;
    const AtkChange::Kind kind = change().kind;
    if (kind == AtkChange::Kind::Dissolution)
        openPackage(this, m_parts.exchange, atk);
    else if (kind == AtkChange::Kind::Removing)
        m_contents->show(atk);
}
