#include "shipment_tab.h"
#include "ui_shipment_tab.h"

#include "activity.h"
#include "check_digits.h"
#include "code_questions.h"
#include "dialogs.h"
#include "document_checks.h"
#include "eaeu_shipment.h"
#include "fields.h"
#include "first_click.h"
#include "invoice_number.h"
#include "marketplace_buyers.h"
#include "name_by_inn.h"
#include "program_state.h"
#include "shipment_check.h"
#include "text.h"
#include "today_field.h"

namespace
{
constexpr int mostShippedCodes = 30000;
constexpr int glnLength = 13;

const QString nothingToShip = "отгружать нечего!\r\n"
                              "  Считайте Data Matrix сканером или загрузите из csv (pdf).";
} // namespace

ShipmentTab::ShipmentTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::ShipmentTab>())
{
    ui->setupUi(this);
    m_recipientName = new NameByInn(parts.companies, ui->INN_Resiv, ui->edName_Resiv, &m_fields);
    ui->lbINN_Resiv->setMinimumWidth(ui->lbINN_Resiv->sizeHint().width()); // its text changes
    followToday(ui->DateDoc);
    followToday(ui->DateOtgr);
    connect(&m_state.participant, &Participant::changed, this, &ShipmentTab::offerNumber);

    new FirstClick(ui->DocNamber, FirstClick::MaybeOfParts);
    keepDigits(ui->INN_Resiv, 14);
    keepDigits(ui->edGln, glnLength);
    connect(ui->INN_Resiv, &QLineEdit::textEdited, this, &ShipmentTab::INN_ResivChange);
    connect(ui->INN_Resiv, &QLineEdit::editingFinished, this, &ShipmentTab::findRecipientName);
    for (QLineEdit *field : {ui->DocNamber, ui->INN_Resiv, ui->edGln})
        connect(field, &QLineEdit::textChanged, this, &ShipmentTab::showValidity);
    connect(ui->ckbEaES, &QCheckBox::toggled, this, &ShipmentTab::ckbEaESClick);
    connect(ui->cbContryEAES, &QComboBox::currentIndexChanged, this,
            &ShipmentTab::cbContryEAESSelect);
    connect(ui->btnSheepGoods, &QPushButton::clicked, this, &ShipmentTab::btnSheepGoodsClick);
    connect(ui->cbOSU, &QCheckBox::toggled, this, &ShipmentTab::bulkAccountingWanted);

    connect(&m_state.codeTable, &CodeTable::codesReplaced, this, &ShipmentTab::forgetAct);
    forgetAct();

    listFields();
    forgetForeignBuyer();
    offerNumber();
    showGroup(m_state.group.group());
    ckbEaESClick();
    showAvailability({});
}

ShipmentTab::~ShipmentTab() = default;

void ShipmentTab::listFields()
{
    using enum FieldOwner;
    const auto isAbroad = [this] { return ui->ckbEaES->isChecked(); };
    const auto isAtHome = [this] { return !ui->ckbEaES->isChecked() && !isOfMarketplace(); };
    const auto isBought = [this] { return !ui->ckbEaES->isChecked() && isOfMarketplace(); };
    const auto isChosen = [this] { return !isOfMarketplace(); };
    const auto isGiven = [this] { return isOfMarketplace(); };
    const auto isOnlyBelarus = [this] { return m_state.group.group().eaeuOnlyBelarus; };
    const auto anyCountry = [this] { return !m_state.group.group().eaeuOnlyBelarus; };
    m_fields.take({
        {.widget = ui->ckbEaES, .owner = Choice, .isTold = isChosen},
        {.widget = ui->ckbEaES, .owner = Table, .isTold = isGiven},
        {ui->cbOSU, Choice},
        {ui->cbNameWB, Table},
        {.widget = ui->DocNamber,
         .owner = Document,
         .isOfSeries = true,
         .empty = [this] { showNextNumber(); }},
        {ui->DateDoc, Document},
        {ui->DateOtgr, Document},
        {.widget = ui->INN_Resiv,
         .owner = Document,
         .older = {"Shipment", "Recipient_INN"},
         .isTold = isAtHome},
        {.widget = ui->edName_Resiv,
         .owner = Document,
         .older = {"Shipment", "Recipient"},
         .isTold = isChosen},
        {.widget = ui->INN_Resiv, .owner = Table, .isTold = isBought},
        {.widget = ui->edName_Resiv, .owner = Table, .isTold = isGiven},
        {.widget = ui->INN_Resiv,
         .owner = Company,
         .key = "EAES_INN",
         .older = {"ShipEAES", "INN_Resiver"},
         .isTold = isAbroad},
        {ui->edGln, Company, "EAES_GLN", {"ShipEAES", "GLN"}},
        {.widget = ui->cbContryEAES,
         .owner = Company,
         .key = "EAES_Country",
         .older = {"ShipEAES", "Country"},
         .isTold = anyCountry},
        {.widget = ui->cbContryEAES, .owner = Table, .isTold = isOnlyBelarus},
    });
}

/// The last invoice before this start may have been another company's.
void ShipmentTab::forgetForeignBuyer()
{
    const QString inn = m_state.participant.inn();
    if (m_state.settings.ReadString("Shipment", "Sender_INN", inn) == inn)
        return;
    m_fields.empty(ui->INN_Resiv);
    m_fields.empty(ui->edName_Resiv);
}

/// Its files bring the buyer along, and their codes go by invoice.
bool ShipmentTab::isOfMarketplace() const
{
    const CodeTable &table = m_state.codeTable;
    return !table.isEmpty() &&
           (isMarketplace(table.SourceKind()) || table.column(&CodeFacts::actName) >= 0);
}

void ShipmentTab::showAvailability(const Availability &available)
{
    m_fields.takeTurns();
    ui->btnSheepGoods->setEnabled(available.hasCodes && available.tokenValid);
}

void ShipmentTab::takeAct(const AcceptanceAct &act)
{
    m_act = act;
    m_fields.takeTurns();
    ui->ckbEaES->setChecked(false);
    ui->ckbEaES->hide();
    ui->cbNameWB->setChecked(true);
    ui->cbNameWB->setEnabled(!act.listsBoxes); // boxes have no other names
    ui->cbNameWB->show();
}

void ShipmentTab::showRecipient(const QString &inn, const QString &name)
{
    m_fields.takeTurns(); // a marketplace's file has just been opened
    ui->ckbEaES->setChecked(false);
    ui->INN_Resiv->setText(inn);
    ui->edName_Resiv->setText(name);
}

void ShipmentTab::showShipment(const InvoiceShipment &shipment)
{
    const DocumentFields::ByProgram byProgram(m_fields);
    showRecipient(shipment.buyerInn, shipment.buyerName);
    if (!shipment.number.isEmpty())
        ui->DocNamber->setText(shipment.number);
    ui->DateDoc->setDate(shipment.date);
    m_fields.tieToCodes({ui->INN_Resiv, ui->edName_Resiv, ui->DateDoc});
}

QString ShipmentTab::number() const
{
    return documentNumber(ui->DocNamber->text());
}

void ShipmentTab::numberUsed(const QString &number)
{
    m_offeredNumber = NewNamberSF(m_state.settings, m_state.participant.inn(),
                                  number.isEmpty() ? this->number() : number);
    m_fields.empty(ui->DocNamber);
}

/// The number that was shown may be another company's, or used by another copy of the program by
/// now. What was typed stays.
void ShipmentTab::offerNumber()
{
    if (ui->DocNamber->text() == m_offeredNumber)
        m_fields.empty(ui->DocNamber);
}

void ShipmentTab::showNextNumber()
{
    const QString &inn = m_state.participant.inn();
    if (!inn.isEmpty())
        m_offeredNumber = documentNumber(m_state.settings.ReadString(inn, "NumberSF", "1"));
    ui->DocNamber->setText(m_offeredNumber);
}

void ShipmentTab::showGroup(const ProductGroup &group)
{
    ui->ckbEaES->setChecked(false);
    ui->ckbEaES->setVisible(group.eaeuShipment);
}

/// Only a marketplace's acceptance act has names to offer, and goes by invoice; whoever loads one
/// shows the one box and hides the other.
void ShipmentTab::forgetAct()
{
    m_act.reset();
    ui->cbNameWB->setChecked(false);
    ui->cbNameWB->hide();
    ui->ckbEaES->setVisible(m_state.group.group().eaeuShipment);
}

void ShipmentTab::ckbEaESClick()
{
    const bool eaeu = ui->ckbEaES->isChecked();
    const bool onlyBelarus = m_state.group.group().eaeuOnlyBelarus;

    ui->pEAES->setVisible(eaeu);
    ui->lDocument->setRowVisible(ui->edName_Resiv, !eaeu);
    ui->btnSheepGoods->setText(eaeu ? QString("Отправить в &ГИС МТ")
                                    : QString("Создать &УПД на отгрузку"));
    ui->lbINN_Resiv->setText(eaeu ? QString("ID получ&ателя") : QString("ИНН получ&ателя"));
    m_fields.takeTurns([this, eaeu] { keepDigits(ui->INN_Resiv, eaeu ? 14 : 12); });
    if (onlyBelarus)
        ui->cbContryEAES->setCurrentIndex(0);
    ui->cbContryEAES->setEnabled(!onlyBelarus);
    cbContryEAESSelect();
    showValidity();
}

void ShipmentTab::cbContryEAESSelect()
{
    ui->lEAES->setRowVisible(ui->edGln, ui->cbContryEAES->currentIndex() == 0);
}

void ShipmentTab::INN_ResivChange()
{
    if (ui->ckbEaES->isChecked())
        return;
    showFound(ui->edName_Resiv, {}); // the one before was another company's
    findRecipientName();
}

void ShipmentTab::findRecipientName()
{
    if (!ui->ckbEaES->isChecked() && ui->edName_Resiv->text().isEmpty())
        m_recipientName->ask();
}

void ShipmentTab::showValidity()
{
    showValid(ui->DocNamber, !trimmedText(ui->DocNamber->text()).isEmpty());
    showValid(ui->INN_Resiv, ui->ckbEaES->isChecked() || CheckINN(ui->INN_Resiv->text()));
    showValid(ui->edGln, ui->edGln->text().size() == glnLength);
}

bool ShipmentTab::CheckShipment()
{
    if (!hasCodesFor(this, m_state.codeTable, nothingToShip))
        return false;
    if (!m_state.participant.isValid()) {
        showError(this, "Введен некорректный ИНН участника оборота");
        m_state.participant.askForInn();
        return false;
    }
    if (!isFilled(this, ui->DocNamber, "Вы не указали номер первичного документа") ||
        !isFilled(this, ui->INN_Resiv, "Вы не указали ИНН получателя"))
        return false;
    if (!CheckINN(ui->INN_Resiv->text()) &&
        !confirmed(this, "Внимание!!! Введен некорректный ИНН получателя, продолжаем?")) {
        ui->INN_Resiv->setFocus();
        return false;
    }
    m_fields.store();
    if (!ui->ckbEaES->isChecked())
        m_state.settings.WriteString("Shipment", "Sender_INN", m_state.participant.inn());
    m_state.settings.WriteString("Shipment", "NumberDok", ui->DocNamber->text());
    return true;
}

void ShipmentTab::createInvoice()
{
    if (!hasDates(this, {{ui->DateDoc}}))
        return;
    offerNumber();
    if (!CheckShipment())
        return;
    if (!m_act && isUsedInvoiceNumber(m_state.settings, m_state.participant.inn(), number()) &&
        !confirmed(this, "Счёт-фактура с номером " + number() +
                             " или больше уже была. Создать с этим номером?"))
        return;
    const InvoiceShipment shipment{.buyerInn = trimmedText(ui->INN_Resiv->text()),
                                   .buyerName = trimmedText(ui->edName_Resiv->text()),
                                   .number = number(),
                                   .date = ui->DateDoc->date(),
                                   .act = m_act,
                                   .namesFromAct = m_act && ui->cbNameWB->isChecked()};
    // What is in a box is the marketplace's business.
    const bool needsCheck = isWildberries(shipment.buyerInn) && !(m_act && m_act->listsBoxes);
    if (needsCheck && !CheckKodsForUPD(this, m_parts.exchange))
        return;
    emit invoiceWanted(shipment);
}

bool ShipmentTab::CheckShipmentEAES()
{
    if (!hasDates(this, {{ui->DateDoc}, {ui->DateOtgr}}) ||
        !hasCodesFor(this, m_state.codeTable, nothingToShip) ||
        !CheckParticipantINN(this, m_state.participant))
        return false;
    if (m_state.codeTable.rows() > mostShippedCodes) {
        showMessage(this, "Количество кодов в одном документе не должно превышать 30 000");
        return false;
    }
    if (!isFilled(this, ui->DocNamber, "Вы не указали номер первичного документа"))
        return false;
    const EaeuShipment shipment = this->shipment();
    if (shipment.country == EaeuShipment::Country::Belarus &&
        shipment.receiverGln.size() != glnLength) {
        refuse(this, ui->edGln,
               "Глобальный номер места нахождения покупателя (GLN) должен быть тринадцати значным");
        return false;
    }
    SortKode(this, m_state.codeTable, true);
    return true;
}

EaeuShipment ShipmentTab::shipment() const
{
    return {.senderInn = m_state.participant.inn(),
            .receiverId = trimmedText(ui->INN_Resiv->text()),
            .country = EaeuShipment::Country(ui->cbContryEAES->currentIndex()),
            .receiverGln = trimmedText(ui->edGln->text()),
            .number = number(),
            .date = ui->DateDoc->date(),
            .transferDate = ui->DateOtgr->date(),
            .codes = identifiers(m_state.codeTable)};
}

void ShipmentTab::afterSending()
{
    if (!ui->ckbEaES->isChecked())
        return;
    m_state.settings.WriteBool("ShipEAES", "EAES", true); // for older versions
    // The next document, or invoice, would offer the same number.
    if (m_fields.hasGoneCodes() && number() == m_offeredNumber)
        m_offeredNumber = NewNamberSF(m_state.settings, m_state.participant.inn(), number());
}

void ShipmentTab::btnSheepGoodsClick()
{
    if (!ui->ckbEaES->isChecked()) {
        createInvoice();
        return;
    }
    const Activity::Mark mark; // the table must not change between its check and the document
    if (CheckShipmentEAES())
        send(shipment());
}
