#include "edo_out_form.h"
#include "ui_edo_out_form.h"

#include "activation.h"
#include "busy.h"
#include "code_fitness.h"
#include "code_status_check.h"
#include "dates.h"
#include "dialogs.h"
#include "document_checks.h"
#include "document_codes_shown.h"
#include "document_sending.h"
#include "edit_table_form.h"
#include "edo_commands.h"
#include "edo_lite.h"
#include "edo_lite_id.h"
#include "goods_facts.h"
#include "gtin_cards.h"
#include "line_editors.h"
#include "marketplace_buyers.h"
#include "operator_exchange.h"
#include "party_fields.h"
#include "person_name.h"
#include "program_state.h"
#include "shipped_lines.h"
#include "sign_form.h"
#include "text.h"
#include "today_field.h"
#include "unfit_codes.h"
#include "upd_check.h"
#include "upd_operations.h"
#include "upd_reader.h"
#include "upd_sending.h"
#include "upd_summary.h"
#include "upd_writer.h"
#include "upload_file.h"

#include <QAction>
#include <QScreen>

namespace
{
// Places in lists of the window.
enum Kind { InvoiceKind, DeedKind };
enum Format { Format501, Format503 };
enum EdoOperator { Kontur, Tensor, OtherOperator };
constexpr int ToAgent = 1; ///< "Передача агенту"
enum CodeView { WholeDocument, OneLine };

const QString Draft = "Черновик";
const QString InvoiceType = "UNIVERSAL_TRANSFER_DOCUMENT"; ///< as the operator calls it

QStringList codesIn(const QVector<UpdLine> &lines)
{
    QStringList codes;
    for (const UpdLine &line : lines) {
        for (const UpdCode &code : line.codes)
            codes << code.text;
    }
    return codes;
}

void setChoice(QComboBox *box, int index, int fallback)
{
    box->setCurrentIndex(index >= 0 && index < box->count() ? index : fallback);
}
} // namespace

TEDO_OutForm::TEDO_OutForm(const Parts &parts, const OutgoingUpd &opened, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TEDO_OutForm>())
    , m_parts(parts)
    , m_state(parts.exchange.state())
    , m_source(opened.source)
    , m_opened(opened)
    , m_number(m_state.settings, m_state.participant.inn())
    , m_file(opened.file)
    , m_held(opened.document)
    , m_id(opened.id)
    , m_status(opened.source == Source::Stored ? opened.status : Draft)
{
    ui->setupUi(this);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    m_seller = new PartyFields(PartyRole::Seller,
                               {ui->edSellerINN, ui->edSellerKPP, ui->lbSellerKPP, ui->edSeller,
                                ui->edSellerAdres, ui->MyAdrStr, ui->edEdo, ui->lbStatus, ui->lbGeo,
                                ui->bbInfoSeller, ui->sbIdEdo},
                               parts.exchange, this);
    m_buyer = new PartyFields(PartyRole::Buyer,
                              {ui->edClientINN, ui->edClientKPP, ui->lbClientKPP, ui->edClient,
                               ui->edClientAdres, ui->KlientAdrStr, ui->edEdoB, ui->lbStatusB,
                               ui->lbGeoB, ui->bbInfoClient, ui->sbIdEdoB},
                              parts.exchange, this);
    followToday(ui->dtpDateDok);
    ui->cbFormatSF->setCurrentIndex(Format503);
    ui->cbFormatSF->setEnabled(false);
    ui->Label21->installEventFilter(this);
    connectLines();
    connectFields();
    cbFormatSFChange();
    showAccess();
    if (parent)
        resize(parent->window()->size());
    new Activation(this, Activation::When::Shown, [this] { load(); });
}

TEDO_OutForm::~TEDO_OutForm() = default;

void TEDO_OutForm::connectFields()
{
    connect(ui->cbFormatSF, &QComboBox::activated, this, &TEDO_OutForm::cbFormatSFChange);
    connect(ui->cbVidDoc, &QComboBox::activated, this, &TEDO_OutForm::cbVidDocChange);
    connect(ui->cbReasonVib, &QComboBox::activated, this, &TEDO_OutForm::cbReasonVibSelect);
    connect(ui->rgW, &QComboBox::activated, this, &TEDO_OutForm::rgWClick);
    for (PartyFields *party : {m_seller, m_buyer}) {
        connect(party->widgets().fill, &QPushButton::clicked, this, [this, party] {
            ask([party] { return party->fill(); });
            party->widgets().address->setFocus();
        });
        connect(party->widgets().askEdoId, &QPushButton::clicked, this,
                [this, party] { ask([party] { return party->findEdoId(); }); });
    }
    connect(m_buyer, &PartyFields::innChanged, this, &TEDO_OutForm::presetForBuyer);
    connect(ui->sbPrice, &QPushButton::clicked, this, &TEDO_OutForm::sbPriceClick);
    connect(ui->sbSkanEDO, &QPushButton::clicked, this, &TEDO_OutForm::sbSkanEDOClick);
    connect(ui->sbViewPdf, &QPushButton::clicked, this, [this] {
        ViewPDF_EDO(this, m_parts.exchange, {.direction = EdoDirection::Outgoing, .id = m_id});
    });
    connect(ui->sbSaveDoc, &QPushButton::clicked, this, &TEDO_OutForm::sbSaveDocClick);
    connect(ui->sbSignOUT, &QPushButton::clicked, this, &TEDO_OutForm::sbSignOUTClick);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TEDO_OutForm::reject);
}

void TEDO_OutForm::connectLines()
{
    m_lines.setShowsCodes(m_source != Source::Codes);
    m_lines.setPriceKind(m_source == Source::Buyout ? PriceKind::WithVat : PriceKind::WithoutVat);
    ui->sgEDO->setModel(&m_lines);
    ui->sgEDO->setItemDelegate(new LineEditors(m_lines, this));
    ui->sgEDO->viewport()->installEventFilter(this);
    connect(ui->sgEDO, &SheetGrid::stepBegins, this, [this] { m_lines.beginStep(); });
    connect(ui->sgEDO, &SheetGrid::valuesRefused, this, [this](int count) {
        showWarning(this, "Не вставлено значений: " + QString::number(count) +
                              "\r\nВ числовые столбцы вставляются только числа");
    });
    connect(ui->sgEDO, &StringGrid::titleClicked, this, &TEDO_OutForm::sortLines);
    connect(&m_lines, &UpdLineModel::totalsChanged, this, &TEDO_OutForm::showTotals);

    auto *undo = new QAction("Отменить изменение", ui->sgEDO);
    undo->setShortcut(QKeySequence::Undo);
    undo->setShortcutContext(Qt::WidgetShortcut);
    connect(undo, &QAction::triggered, &m_lines, &UpdLineModel::undo);
    auto *card = new QAction("Редактировать", ui->sgEDO);
    connect(card, &QAction::triggered, this, &TEDO_OutForm::N1Click);
    ui->sgEDO->addActions({card, undo});
    // A notice names its goods by the marketplace's codes, which have no cards.
    card->setVisible(m_source != Source::Buyout);
    ui->sgEDO->setContextMenuPolicy(isSupplied() ? Qt::NoContextMenu : Qt::ActionsContextMenu);
}

bool TEDO_OutForm::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == ui->sgEDO->viewport() && event->type() == QEvent::Resize)
        fillRoom();
    // The old format is for those who know that they need it.
    if (watched == ui->Label21 && event->type() == QEvent::MouseButtonDblClick)
        ui->cbFormatSF->setEnabled(!ui->cbFormatSF->isEnabled());
    return QDialog::eventFilter(watched, event);
}

void TEDO_OutForm::load()
{
    if (isStored() || isSupplied())
        showDocument(m_opened.document);
    else
        loadNew();
    if (isSupplied())
        presetForMarketplace();
    m_unchanged = content();
}

void TEDO_OutForm::loadNew()
{
    const InvoiceShipment &shipment = m_opened.shipment;
    m_seller->load(m_state.participant.inn());
    m_buyer->load(shipment.buyerInn);
    if (ui->edSeller->text().isEmpty())
        ui->edSeller->setText(m_state.participant.userName());
    if (ui->edClient->text().isEmpty())
        ui->edClient->setText(shipment.buyerName);
    ui->edNamberSF->setText(shipment.number);
    // The shipment tab has asked about it.
    if (m_source == Source::Codes && !shipment.act &&
        isUsedInvoiceNumber(m_state.settings, m_state.participant.inn(), shipment.number))
        m_agreedNumber = shipment.number;
    if (shipment.date == now().date())
        followToday(ui->dpDateSF);
    else
        showKnownDate(ui->dpDateSF, shipment.date);
    {
        Busy busy(this);
        QVector<UpdLine> lines = m_opened.lines;
        if (m_source == Source::Codes) {
            lines = linesOf(m_state.codeTable, shipment);
            if (!isWildberries(shipment.buyerInn))
                describeGoods(lines, m_parts.exchange, shipment.buyerInn,
                              [&busy](const QString &text, int done, int total) {
                                  busy.progress(text, done, total);
                              });
        }
        m_lines.setLines(lines);
    }
    completeParties();
    presetForBuyer();
    fitColumns();
    ui->sgEDO->setCurrentIndex(m_lines.index(0, UpdLineModel::Price)); // what is typed first
    ui->edNamberSF->setFocus();
}

void TEDO_OutForm::showDocument(const UpdDocument &document)
{
    m_document = document;
    ui->cbFormatSF->setCurrentIndex(document.is501() ? Format501 : Format503);
    cbFormatSFChange();
    ui->cbVidDoc->setCurrentIndex(document.function == UpdFunction::Invoice ? InvoiceKind
                                                                            : DeedKind);
    cbVidDocChange();
    if (document.function == UpdFunction::Deed)
        setChoice(ui->cbOborot, document.operation, 0);
    setChoice(ui->cbReasonVib, document.withdrawalReason, 0);
    ui->edNamberSF->setText(document.number);
    showKnownDate(ui->dpDateSF, document.date);
    ui->edNamedok->setText(document.basis.name);
    ui->edNamberdok->setText(document.basis.number);
    if (document.basis.date.isValid())
        showKnownDate(ui->dtpDateDok, document.basis.date);
    else
        followToday(ui->dtpDateDok);

    KnownParty seller{document.seller, {}, {}};
    if (seller.party.ogrn.isEmpty()) // newer documents leave it out, the signature may need it
        seller.party.ogrn = readParty(m_state.settings, seller.party.inn).party.ogrn;
    m_seller->show(seller);
    m_buyer->show({document.buyer, {}, {}});
    m_lines.setLines(document.lines);
    fitColumns();
    showAccess();
}

/// What the settings don't know of the parties, the services do.
void TEDO_OutForm::completeParties()
{
    for (PartyFields *party : {m_buyer, m_seller}) {
        if (party->isIncomplete())
            ask([party] { return party->complete(); });
    }
}

void TEDO_OutForm::ask(const std::function<QString()> &question)
{
    QString failure;
    {
        const Busy busy(this);
        failure = question();
    }
    if (!failure.isEmpty())
        showMessage(this, failure);
}

void TEDO_OutForm::presetForBuyer()
{
    const bool isMarketplace = marketplaceBuyer(ui->edClientINN->text());
    if (isMarketplace) {
        presetForMarketplace();
        return;
    }
    const QString seller = ui->edSellerINN->text();
    setChoice(ui->cbVidDoc, m_state.settings.ReadInteger(seller, "SFVid", DeedKind), DeedKind);
    cbVidDocChange();
    if (ui->cbVidDoc->currentIndex() == DeedKind)
        setChoice(ui->cbOborot, m_state.settings.ReadInteger(seller, "SFOborot"), 0);
    ui->edNamedok->clear();
    ui->edNamberdok->clear();
    followToday(ui->dtpDateDok);
    showAccess();
}

/// Marketplaces take goods as agents, by documents of one kind.
void TEDO_OutForm::presetForMarketplace()
{
    const bool isBuyout = m_source == Source::Buyout;
    ui->cbVidDoc->setCurrentIndex(isBuyout ? InvoiceKind : DeedKind);
    cbVidDocChange();
    ui->cbOborot->setCurrentIndex(isBuyout ? 0 : ToAgent);
    ui->cbReasonVib->setCurrentIndex(0);
    if (isBuyout) {
        ui->edNamedok->setText(m_opened.basis.name);
        ui->edNamberdok->setText(trimmedText(m_opened.basis.number));
        showKnownDate(ui->dtpDateDok, m_opened.basis.date);
    } else if (const std::optional<AcceptanceAct> &act = m_opened.shipment.act) {
        ui->edNamedok->setText(UpdBasis().name);
        ui->edNamberdok->setText(act->number);
        showKnownDate(ui->dtpDateDok, act->date);
    }
    const MarketplaceBuyer *buyer = marketplaceBuyer(ui->edClientINN->text());
    if (buyer) {
        ui->rgW->setCurrentIndex(ui->edEdoB->text() == buyer->tensorId ? Tensor : Kontur);
        rgWClick();
    }
    showAccess();
}

/// What can be changed depends on where the document comes from, where it is by now, and who buys.
void TEDO_OutForm::showAccess()
{
    const bool isDraft = m_status == Draft;
    const bool isNew = !isSupplied() && !isStored();
    const bool isOpen = isDraft && !isSupplied();
    const bool toMarketplace = isSupplied() || marketplaceBuyer(ui->edClientINN->text());

    ui->cbVidDoc->setEnabled(isOpen && !toMarketplace);
    ui->cbOborot->setEnabled(isOpen && !toMarketplace && ui->cbVidDoc->currentIndex() == DeedKind);
    for (QLineEdit *field : {ui->edNamberSF, ui->edNamedok, ui->edNamberdok})
        field->setReadOnly(!isOpen);
    ui->dpDateSF->setEnabled(isOpen);
    ui->dtpDateDok->setEnabled(isOpen);
    for (PartyFields *party : {m_seller, m_buyer}) {
        party->setEditable(isOpen);
        party->showLookup(isNew);
    }
    ui->rgW->setVisible(isNew ? toMarketplace : isSupplied());
    const bool isIdFree = !toMarketplace || ui->rgW->currentIndex() == OtherOperator;
    ui->edEdo->setReadOnly(!isDraft);
    ui->edEdoB->setReadOnly(!isDraft || !isIdFree);
    ui->sbIdEdo->setEnabled(isNew || isSupplied());
    ui->sbIdEdoB->setEnabled(isNew && !toMarketplace);
    ui->lbReasonVib->setVisible(!toMarketplace);
    ui->cbReasonVib->setVisible(!toMarketplace);
    ui->cbReasonVib->setEnabled(isOpen);

    m_lines.setLocked(!isOpen);
    const bool pricesComeFromAct =
        m_source == Source::Codes && isWildberries(m_opened.shipment.buyerInn);
    ui->sbPrice->setVisible(isOpen && !pricesComeFromAct);
    ui->pPdf->setVisible(isStored());
    ui->pSkan->setVisible(m_source != Source::Codes && m_lines.codeCount() > 0);
    ui->cbVidEDO->setEnabled(!isSupplied());
    ui->sbSignOUT->setEnabled(isDraft);
    ui->sbSaveDoc->setEnabled(!isStored());
    ui->sbSaveDoc->setToolTip(isStored() ? u"Документ уже в ЭДО лайт: его xml есть в журнале ЭДО"_qs
                                         : QString());
}

void TEDO_OutForm::showTotals()
{
    const UpdTotals &totals = m_lines.totals();
    ui->edSummAll->setText(sumText(totals.sum));
    ui->edSummNDS->setText(sumText(totals.vat));
    ui->edPos->setText(QString::number(m_lines.rowCount()));
    ui->edKM->setText(QString::number(m_lines.codeCount()));
}

void TEDO_OutForm::fitColumns()
{
    using Column = UpdLineModel::Column;
    ui->sgEDO->CorrektColumn();
    for (const auto &[column, width] :
         {std::pair(Column::Quantity, 70), std::pair(Column::Unit, 40),
          std::pair(Column::Price, 70), std::pair(Column::Cost, 90), std::pair(Column::Vat, 50),
          std::pair(Column::Sum, 70)})
        ui->sgEDO->setColumnWidth(column, std::max(ui->sgEDO->columnWidth(column), width));
    // It is required there, and could not be typed into a hidden column.
    if (isOzon(ui->edClientINN->text()))
        ui->sgEDO->setColumnWidth(Column::OzonId,
                                  std::max(ui->sgEDO->columnWidth(Column::OzonId), 90));
    fillRoom();
}

/// Names take the room that the other columns leave.
void TEDO_OutForm::fillRoom()
{
    constexpr int narrowestName = 180;
    int others = 0;
    for (int column = 0; column < UpdLineModel::ColumnCount; ++column) {
        if (column != UpdLineModel::Name)
            others += std::max(0, ui->sgEDO->columnWidth(column));
    }
    ui->sgEDO->setColumnWidth(UpdLineModel::Name,
                              std::max(narrowestName, ui->sgEDO->viewport()->width() - others));
}

void TEDO_OutForm::cbFormatSFChange()
{
    ui->cbOborot->clear();
    const bool is501 = ui->cbFormatSF->currentIndex() == Format501;
    for (const UpdOperation &operation : updOperations(is501 ? UpdFormat::V501 : UpdFormat::V503))
        ui->cbOborot->addItem(operation.caption);
    if (!is501)
        cbVidDocChange();
}

void TEDO_OutForm::cbVidDocChange()
{
    const bool isDeed = ui->cbVidDoc->currentIndex() == DeedKind;
    ui->cbOborot->setEnabled(isDeed);
    ui->cbOborot->setCurrentIndex(isDeed ? 0 : -1);
}

void TEDO_OutForm::cbReasonVibSelect()
{
    if (ui->cbReasonVib->currentIndex() > 0 &&
        !confirmed(this, "ВНИМАНИЕ!\r\nВсе коды из УПД будут выведены из оборота после подписания"
                         "\r\n\r\n    Вы уверены, что осознанно выбрали причину выбытия?"))
        ui->cbReasonVib->setCurrentIndex(0);
}

void TEDO_OutForm::rgWClick()
{
    const MarketplaceBuyer *buyer = marketplaceBuyer(ui->edClientINN->text());
    const int chosen = ui->rgW->currentIndex();
    ui->edEdoB->setText(!buyer || chosen == OtherOperator ? QString()
                        : chosen == Tensor                ? buyer->tensorId
                                                          : buyer->konturId);
    ui->edEdoB->setCursorPosition(0);
    showAccess();
    if (chosen == OtherOperator)
        ui->edEdoB->setFocus();
}

void TEDO_OutForm::sortLines(int column)
{
    if (column != UpdLineModel::Name || isSupplied() || m_lines.rowCount() == 0)
        return;
    m_order = m_order == Qt::AscendingOrder ? Qt::DescendingOrder : Qt::AscendingOrder;
    m_isSorted = true;
    m_lines.sortByName(m_order);
    ui->sgEDO->setSortArrow(column, m_order);
}

void TEDO_OutForm::sbPriceClick()
{
    TditTableEDOfrm(m_state, m_lines, m_source == Source::Buyout, this).exec();
    fitColumns();
}

void TEDO_OutForm::editProductCard()
{
    const int row = ui->sgEDO->currentRow();
    if (row < 0 || m_lines.isLocked())
        return;
    const QString gtin = m_lines.lines().at(row).gtin;
    const GtinCards cards(m_state);
    GridModel::Row before;
    cards.read(gtin, before);
    m_parts.editCard(this, gtin);
    GridModel::Row after;
    cards.read(gtin, after);
    if (after == before) // what was typed into the line stays
        return;
    m_lines.edit([this, row](QVector<UpdLine> &lines) { takeCard(lines[row], m_parts.exchange); });
}

void TEDO_OutForm::sbSkanEDOClick()
{
    QVector<UpdLine> lines = m_lines.lines();
    if (ui->cbVidEDO->currentIndex() == OneLine && ui->sgEDO->currentRow() >= 0)
        lines = {lines.at(ui->sgEDO->currentRow())};
    if (!moveCodesToTable(this, m_state, lines))
        return;
    if (isSupplied())
        emit shipmentWanted({.buyerInn = ui->edClientINN->text(),
                             .buyerName = ui->edClient->text(),
                             .number = ui->edNamberSF->text(),
                             .date = ui->dpDateSF->date()});
    emit codesMoved();
    QDialog::reject();
}

void TEDO_OutForm::reject()
{
    const bool isKept = isStored() || isSupplied() || m_lines.rowCount() == 0;
    if (!isKept && content() != m_unchanged) {
        const auto answer = askToSave(this, "УПД ещё не отправлен. Сохранить его в файл xml?");
        if (answer == QMessageBox::Cancel)
            return;
        if (answer == QMessageBox::Save) {
            sbSaveDocClick();
            if (content() != m_unchanged)
                return;
        }
    }
    QDialog::reject();
}

void TEDO_OutForm::done(int result)
{
    m_number.release(); // before the shipment tab looks for the next one
    QDialog::done(result);
}

/// The document as it would go now; its signer is asked for by TSignForm.
UpdDocument TEDO_OutForm::document() const
{
    UpdDocument document = m_document;
    document.format =
        ui->cbFormatSF->currentIndex() == Format501 ? UpdFormat::V501 : UpdFormat::V503;
    document.function =
        ui->cbVidDoc->currentIndex() == InvoiceKind ? UpdFunction::Invoice : UpdFunction::Deed;
    document.operation = std::max(0, ui->cbOborot->currentIndex());
    document.withdrawalReason = std::max(0, ui->cbReasonVib->currentIndex());
    document.number = trimmedText(ui->edNamberSF->text());
    document.date = ui->dpDateSF->date();
    document.seller = m_seller->party().party;
    document.buyer = m_buyer->party().party;
    completePerson(document.seller);
    completePerson(document.buyer);
    document.basis = {trimmedText(ui->edNamedok->text()), trimmedText(ui->edNamberdok->text()),
                      ui->dtpDateDok->date()};
    document.buyout = m_source == Source::Buyout;
    document.lines = m_lines.lines();
    document.totals = m_lines.totals();
    return document;
}

/// To see whether anything has changed.
QByteArray TEDO_OutForm::content() const
{
    return writeUpd(document(), {}, {}).xml;
}

/// Completes the document as far as the services can; false when it can't be made as it is.
bool TEDO_OutForm::CheckUPD()
{
    if (m_seller->party().party.edoId.isEmpty() && m_lines.rowCount() > 0)
        ask([this] { return m_seller->findEdoId(); });
    if (const auto fault = updFault(document(), isSupplied())) {
        showFault(*fault);
        return false;
    }
    if (!isSupplied() &&
        (!hasAddress(*m_seller, "Адрес продавца заполнен не полностью. Вы уверены, что хотите "
                                "оставить его таким?") ||
         !hasAddress(*m_buyer, "Адрес покупателя заполнен не полностью. Вы уверены, что хотите "
                               "оставить его таким?")))
        return false;
    const UpdParty seller = m_seller->party().party;
    if (seller.isPerson() && seller.ogrn.size() != 15)
        ask([this] { return m_seller->complete(); });
    writeParty(m_state.settings, m_seller->party(), PartyRole::Seller);
    writeParty(m_state.settings, m_buyer->party(), PartyRole::Buyer);
    return true;
}

void TEDO_OutForm::showFault(const UpdFault &fault)
{
    using Place = UpdFault::Place;
    const auto leadTo = [&](UpdLineModel::Column column) {
        ui->sgEDO->setColumnHidden(column, false);
        ui->sgEDO->setCurrentIndex(m_lines.index(fault.line, column));
        showError(this, fault.text);
    };
    const auto leadToParty = [&](const PartyFields &party) {
        QLineEdit *field = party.field(fault.field);
        if (fault.field != RequiredField::EdoId) {
            refuse(this, field, fault.text);
            return;
        }
        MessageDlgPosition(fault.text, QMessageBox::Critical, QMessageBox::Ok | QMessageBox::Cancel,
                           this);
        field->clear();
        field->setFocus();
    };
    switch (fault.place) {
    case Place::Lines:
        showError(this, fault.text);
        break;
    case Place::Number:
        refuse(this, ui->edNamberSF, fault.text);
        break;
    case Place::Seller:
        leadToParty(*m_seller);
        break;
    case Place::Buyer:
        leadToParty(*m_buyer);
        break;
    case Place::LineName:
        leadTo(UpdLineModel::Name);
        break;
    case Place::OzonId:
        leadTo(UpdLineModel::OzonId);
        break;
    }
}

/// Other documents bring codes that the table doesn't have.
CodeFitness TEDO_OutForm::fitness() const
{
    return m_source == Source::Codes
               ? codeFitness(m_state.codeTable, identifiers(m_state.codeTable), invoicedStatuses())
               : CodeFitness();
}

bool TEDO_OutForm::hasNoDoubts()
{
    QStringList doubts = updDoubts(document());
    if (const int codes = fitness().unfit)
        doubts << "Коды не в обороте: " + QString::number(codes) + " шт.";
    return doubts.isEmpty() || confirmed(this, "Проверьте документ, прежде чем подписать его:\r\n" +
                                                   doubts.join("\r\n") + "\r\n\r\nПродолжить?");
}

bool TEDO_OutForm::hasAddress(PartyFields &party, const QString &question)
{
    if (party.hasWholeAddress())
        return true;
    {
        const Busy busy(this);
        party.findAddress();
    }
    if (party.hasWholeAddress() || confirmed(this, question))
        return true;
    party.widgets().address->setFocus();
    return false;
}

TEDO_OutForm::Checked TEDO_OutForm::offerOzonCheck()
{
    if (m_source != Source::Ozon || m_lines.codeCount() == 0)
        return Checked::GoesOn;
    const auto answer = MessageDlgPosition(
        "ВНИМАНИЕ!\r\nВы подписываете готовый УПД от OZON, в котором могут быть ошибки \r\n\r\n"
        "Проверить документ на наличие выбывших кодов и их дубликатов?",
        QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel, this);
    return answer == QMessageBox::Ok ? checkOzonCodes() : Checked::GoesOn;
}

TEDO_OutForm::Checked TEDO_OutForm::checkOzonCodes()
{
    if (!moveCodesToTable(this, m_state, m_lines.lines()))
        return Checked::Ends;
    // Without its number: the company's next own document would go on counting from it.
    emit shipmentWanted({.buyerInn = ui->edClientINN->text(),
                         .buyerName = ui->edClient->text(),
                         .date = ui->dpDateSF->date()});
    if (!checkCodeStatus(this, m_parts.exchange)) {
        // A code without an answer may be a good one.
        return confirmed(this, "Проверка кодов не завершена, из документа ничего не удалено\r\n"
                               "Продолжить без проверки?")
                   ? Checked::GoesOn
                   : Checked::Ends;
    }

    const UnfitCodes unfit = unfitCodes(m_state.codeTable, m_state.participant.inn());
    if (unfit.told.isEmpty())
        return Checked::GoesOn;
    if (MessageDlgPosition("ВНИМАНИЕ!\r\nОбнаружены КИЗ, которые не могут находиться в УПД:\r\n" +
                               unfit.told + "\r\n\r\nУдалить такие коды из документа?",
                           QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel,
                           this) != QMessageBox::Ok) {
        QDialog::reject(); // the user finds the codes in the table
        return Checked::Ends;
    }
    const QByteArray cleaned = withoutCodes(m_file, unfit.identifiers);
    const std::optional<UpdDocument> document = readUpd(cleaned);
    if (!document) {
        showError(this, "Не удалось удалить коды из документа");
        return Checked::Ends;
    }
    m_file = cleaned;
    m_lines.setLines(document->lines);
    return Checked::GoesOn;
}

std::optional<bool> TEDO_OutForm::askSigner(UpdSigner &signer, SignQuestion question)
{
    const UpdDocument unsignedDocument = document();
    QStringList told = {updSummary(unsignedDocument, unsignedDocument.buyer)};
    if (const QString remark = fitness().text(); !remark.isEmpty())
        told << remark;
    question.document = told.join("\r\n");
    question.field = signerFieldOf(unsignedDocument);
    question.ogrn = unsignedDocument.seller.ogrn;
    TSignForm form(m_state, question, this);
    const int result = form.exec();
    if (result != TSignForm::Sign && result != TSignForm::Draft)
        return {};
    signer = form.signer();
    KnownParty seller = m_seller->party();
    if (seller.party.ogrn != form.ogrn()) {
        seller.party.ogrn = form.ogrn();
        m_seller->show(seller);
        writeParty(m_state.settings, seller, PartyRole::Seller); // not to be asked again
    }
    return result == TSignForm::Sign;
}

bool TEDO_OutForm::claimNumber()
{
    const QString number = trimmedText(ui->edNamberSF->text());
    if (isSupplied() || number == m_agreedNumber || m_number.claim(number))
        return true;
    const QString next =
        m_state.settings.ReadString(trimmedText(m_state.participant.inn()), "NumberSF");
    if (!confirmed(this, "Счёт-фактура с номером " + number +
                             " или больше уже была. Следующий свободный номер: " + next +
                             "\r\nСоздать с номером " + number + "?")) {
        ui->edNamberSF->setFocus();
        return false;
    }
    m_agreedNumber = number;
    return true;
}

/// The user knows when there is none.
std::optional<UpdFile> TEDO_OutForm::makeFile(const UpdSigner &signer)
{
    UpdDocument document = this->document();
    document.signer = signer;
    SuppliedUpd made;
    {
        const Busy busy(this);
        made = makeUpd(document, m_source, m_file);
    }
    if (!made.file.xml.isEmpty())
        return made.file;
    showError(this, made.fault);
    return {};
}

/// The next invoice of this seller begins with them.
void TEDO_OutForm::keepKinds()
{
    const QString seller = trimmedText(ui->edSellerINN->text());
    if (seller.isEmpty())
        return;
    m_state.settings.WriteInteger(seller, "SFVid", ui->cbVidDoc->currentIndex());
    m_state.settings.WriteInteger(seller, "SFOborot", ui->cbOborot->currentIndex());
}

void TEDO_OutForm::sbSignOUTClick()
{
    ui->sbSignOUT->setFocus(); // a cell that is being typed in is done
    if (isStored()) {
        signStored();
        return;
    }
    if (!CheckUPD() || !needsEdoLiteId(this, *m_seller))
        return;
    if (m_isSorted)
        m_lines.renumber();
    if (offerOzonCheck() == Checked::Ends || !hasNoDoubts())
        return;
    if (!claimNumber() || !mayRepeat(document()))
        return;
    UpdSigner signer;
    const std::optional<bool> sendsAtOnce =
        askSigner(signer, {.title = "Подписание исходящего документа",
                           .draft = "Сохранить черновик",
                           .draftHint = "Сохранить черновик в ЭДО Лайт без подписания"});
    if (!sendsAtOnce)
        return;
    const std::optional<UpdFile> file = makeFile(signer);
    if (!file)
        return;
    UploadedUpd uploaded;
    {
        const Busy busy(this);
        uploaded = UploadUPD(m_parts.exchange, file->xml, file->name);
    }
    if (!uploaded.id.isEmpty() || uploaded.isInDoubt)
        m_number.keep();
    if (uploaded.id.isEmpty()) {
        showError(this, uploaded.message);
        return;
    }
    m_id = uploaded.id;
    m_held = readUpd(file->xml).value_or(document());
    m_unchanged = content();
    emit numberUsed(isSupplied() ? QString() : trimmedText(ui->edNamberSF->text()));
    keepKinds();
    showAccess();
    if (!*sendsAtOnce) {
        showMessage(this, "Черновик УПД успешно сохранен в ЭДО лайт");
        return;
    }
    UpdSending sending;
    {
        const Busy busy(this);
        sending = signUploadedUpd(m_parts.exchange, m_id, m_held);
    }
    showSent(sending, m_held);
}

/// The buyer gets what the service holds, so the user is told what that is.
void TEDO_OutForm::signStored()
{
    StoredUpd stored;
    {
        const Busy busy(this);
        stored = storedUpd(m_parts.exchange, m_id);
    }
    if (!stored.document) {
        showError(this, NoStoredUpd);
        return;
    }
    if (const QString foreign = foreignUpd(*stored.document, m_held); !foreign.isEmpty()) {
        showError(this, foreign);
        return;
    }
    const bool isChanged = content() != m_unchanged;
    QStringList question = {updSummary(*stored.document, stored.document->buyer)};
    if (isChanged)
        question.prepend("Черновик уже хранится в ЭДО лайт и уйдет покупателю таким, каким был "
                         "сохранен. Ваши последние изменения в него не попадут");
    question += updDoubts(*stored.document);
    question << (isChanged ? u"\r\nОтправить черновик без изменений?"_qs
                           : u"\r\nПодписать и отправить?"_qs);
    if (!mayRepeat(*stored.document) || !confirmed(this, question.join("\r\n")))
        return;
    UpdSending sending;
    {
        const Busy busy(this);
        sending = SendSignUPD(m_parts.exchange, m_id, stored.xml);
    }
    showSent(sending, *stored.document);
}

bool TEDO_OutForm::mayRepeat(const UpdDocument &document)
{
    return agreesToRepeat(this, m_parts.exchange, InvoiceType, {}, codesIn(document.lines));
}

void TEDO_OutForm::showSent(const UpdSending &sending, const UpdDocument &sent)
{
    if (sending.failure.isEmpty() || sending.isInDoubt)
        m_parts.exchange.sentDocuments().remember({.type = InvoiceType,
                                                   .purpose = {},
                                                   .codes = codesIn(sent.lines),
                                                   .id = sending.isInDoubt ? QString() : m_id,
                                                   .time = now(),
                                                   .name = "УПД № " + sent.number});
    if (!sending.failure.isEmpty()) {
        showError(this, sending.failure);
        return;
    }
    m_status = "Подписан";
    showAccess();
    rememberPrices(m_lines.lines(), m_parts.exchange, trimmedText(ui->edClientINN->text()));
    showMessage(this, "Документ отгрузки успешно подписан и отправлен по ЭДО");
}

void TEDO_OutForm::sbSaveDocClick()
{
    ui->sbSaveDoc->setFocus(); // a cell that is being typed in is done
    if (isStored() || !CheckUPD())
        return;
    if (m_isSorted)
        m_lines.renumber();
    if (!offerEdoLiteId(this, *m_seller, m_state.settings) || offerOzonCheck() == Checked::Ends ||
        !hasNoDoubts() || (m_source == Source::Codes && !claimNumber()))
        return;
    UpdSigner signer;
    if (!askSigner(signer, {.title = "Сохранение УПД в xml",
                            .draft = "Сохранить УПД в xml для загрузки в ЭДО",
                            .draftHint = "Сохранить УПД в формате xml для загрузки в кабинете "
                                         "оператора ЭДО",
                            .isSent = false}))
        return;
    const std::optional<UpdFile> file = makeFile(signer);
    if (!file)
        return;
    if (!isSupplied())
        keepKinds();
    if (!saveUploadFile(this,
                        {.title = "Сохранение УПД в xml",
                         .filter = "XML-данные (*.xml)",
                         .fileName = file->name.chopped(4),
                         .success = "Черновик УПД успешно записан в файл "},
                        file->xml + "\r\n"))
        return;
    m_unchanged = content();
    if (m_source != Source::Codes)
        return;
    m_number.keep();
    m_agreedNumber = trimmedText(ui->edNamberSF->text()); // it may still be sent
    emit numberUsed(m_agreedNumber);
}
