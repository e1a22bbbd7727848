#include "edo_out_form.h"
#include "ui_edo_out_form.h"

#include "activation.h"
#include "busy.h"
#include "dialogs.h"
#include "document_checks.h"
#include "document_codes_shown.h"
#include "edit_table_form.h"
#include "edo_commands.h"
#include "edo_lite_id.h"
#include "goods_facts.h"
#include "invoice_consent.h"
#include "invoice_header.h"
#include "invoice_number.h"
#include "marketplace_buyers.h"
#include "operator_exchange.h"
#include "ozon_check.h"
#include "party_fields.h"
#include "program_state.h"
#include "shipped_lines.h"
#include "sign_form.h"
#include "text.h"
#include "upd_check.h"
#include "upd_sending.h"
#include "upd_summary.h"
#include "upd_writer.h"
#include "upload_file.h"

namespace
{
enum CodeView { WholeDocument, OneLine };
} // namespace

TEDO_OutForm::TEDO_OutForm(const Parts &parts, const OutgoingUpd &opened, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TEDO_OutForm>())
    , m_parts(parts)
    , m_state(parts.exchange.state())
    , m_source(opened.source)
    , m_opened(opened)
    , m_stored(this, parts.exchange, opened)
    , m_file(opened.file)
{
    ui->setupUi(this);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    m_header = std::make_unique<InvoiceHeader>(*ui, parts.exchange, m_opened, *this);
    m_consent = std::make_unique<InvoiceConsent>(*this, parts.exchange, *m_header, m_source);
    connect(&m_stored, &StoredInvoice::sent, this, [this](const UpdDocument &document) {
        if (content() == m_unchanged)
            showAccess();
        else
            showDocument(document); // without the changes that came too late for it
    });
    ui->sgEDO->setLines(m_lines, m_source);
    connect(ui->sgEDO, &UpdLineGrid::cardWanted, this, &TEDO_OutForm::N1Click);
    connect(&m_lines, &UpdLineModel::totalsChanged, this, &TEDO_OutForm::showTotals);
    connectButtons();
    showAccess();
    if (parent)
        resize(parent->window()->size());
    new Activation(this, Activation::When::Shown, [this] { load(); });
}

TEDO_OutForm::~TEDO_OutForm() = default;

void TEDO_OutForm::connectButtons()
{
    connect(ui->sbPrice, &QPushButton::clicked, this, &TEDO_OutForm::sbPriceClick);
    connect(ui->sbSkanEDO, &QPushButton::clicked, this, &TEDO_OutForm::sbSkanEDOClick);
    connect(ui->sbViewPdf, &QPushButton::clicked, this, [this] {
        ViewPDF_EDO(this, m_parts.exchange,
                    {.direction = EdoDirection::Outgoing, .id = m_stored.id()});
    });
    connect(ui->sbSaveDoc, &QPushButton::clicked, this, &TEDO_OutForm::sbSaveDocClick);
    connect(ui->sbSignOUT, &QPushButton::clicked, this, &TEDO_OutForm::sbSignOUTClick);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TEDO_OutForm::reject);
}

void TEDO_OutForm::load()
{
    if (m_stored.exists() || isSupplied(m_source))
        showDocument(m_opened.document);
    else
        loadNew();
    if (isSupplied(m_source))
        m_header->presetForMarketplace();
    m_unchanged = content();
}

void TEDO_OutForm::loadNew()
{
    const InvoiceShipment &shipment = m_opened.shipment;
    m_header->showShipment();
    // The shipment tab has asked about it.
    if (m_source == Source::Codes && !shipment.act &&
        isUsedInvoiceNumber(m_state.settings, m_state.participant.inn(), shipment.number))
        m_consent->allowNumber(shipment.number);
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
    m_header->completeParties([this](const auto &change) { changeUnasked(change); });
    m_header->presetForBuyer();
    fitColumns();
    ui->sgEDO->setCurrentIndex(m_lines.index(0, UpdLineModel::Price)); // what is typed first
    m_header->editNumber();
}

/// What the program finds out is nothing that the user would have to save.
void TEDO_OutForm::changeUnasked(const std::function<void()> &change)
{
    const bool isUnchanged = content() == m_unchanged;
    change();
    if (isUnchanged)
        m_unchanged = content();
}

void TEDO_OutForm::showDocument(const UpdDocument &document)
{
    m_document = document;
    m_header->show(document);
    m_lines.setLines(document.lines);
    fitColumns();
    showAccess();
}

void TEDO_OutForm::showAccess()
{
    const bool isDraft = m_stored.canBeSent();
    const bool isOpen = isDraft && !isSupplied(m_source);
    m_header->showAccess(isDraft, m_stored.exists());
    m_lines.setLocked(!isOpen);
    const bool pricesComeFromAct =
        m_source == Source::Codes && isWildberries(m_opened.shipment.buyerInn);
    ui->sbPrice->setVisible(isOpen && !pricesComeFromAct);
    ui->pPdf->setVisible(m_stored.exists());
    ui->pSkan->setVisible(m_source != Source::Codes && m_lines.codeCount() > 0);
    ui->cbVidEDO->setEnabled(!isSupplied(m_source));
    ui->sbSignOUT->setEnabled(isDraft);
    ui->sbSaveDoc->setEnabled(!m_stored.exists());
    ui->sbSaveDoc->setToolTip(
        m_stored.exists() ? u"Документ уже в ЭДО лайт: его xml есть в журнале ЭДО"_qs : QString());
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
    ui->sgEDO->fitColumns(isOzon(ui->edClientINN->text()));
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
    const GoodsCard before = goodsCard(gtin, m_parts.exchange);
    m_parts.editCard(this, gtin);
    const GoodsCard after = goodsCard(gtin, m_parts.exchange);
    if (after != before) // what was typed into the line stays
        m_lines.edit([&](QVector<UpdLine> &lines) { takeCard(lines[row], after, before); });
}

void TEDO_OutForm::sbSkanEDOClick()
{
    QVector<UpdLine> lines = m_lines.lines();
    if (ui->cbVidEDO->currentIndex() == OneLine && ui->sgEDO->currentRow() >= 0)
        lines = {lines.at(ui->sgEDO->currentRow())};
    if (!moveCodesToTable(this, m_state, lines))
        return;
    if (isSupplied(m_source))
        tellShipment();
    emit codesMoved();
    QDialog::reject();
}

void TEDO_OutForm::reject()
{
    const bool isKept = m_stored.exists() || isSupplied(m_source) || m_lines.rowCount() == 0;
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
    m_consent->releaseNumber(); // before the shipment tab looks for the next one
    QDialog::done(result);
}

/// The document as it would go now; its signer is asked for by TSignForm.
UpdDocument TEDO_OutForm::document() const
{
    UpdDocument document = m_document;
    m_header->fill(document);
    document.buyout = m_source == Source::Buyout;
    document.lines = m_lines.lines();
    if (!isSupplied(m_source)) // such a file goes out with its own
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
    const bool isOwn = !isSupplied(m_source); // others' files keep their dates
    const bool hasBasis = !trimmedText(ui->edNamberdok->text()).isEmpty();
    if (!hasDates(this, {{ui->dpDateSF, isOwn}, {ui->dtpDateDok, isOwn && hasBasis}}))
        return false;
    if (m_lines.rowCount() > 0)
        m_header->awaitParties();
    if (const auto fault = updFault(document(), isSupplied(m_source))) {
        showFault(*fault);
        return false;
    }
    return isSupplied(m_source) || m_header->settleParties();
}

void TEDO_OutForm::showFault(const UpdFault &fault)
{
    using Place = UpdFault::Place;
    const auto leadTo = [&](UpdLineModel::Column column) {
        ui->sgEDO->setColumnHidden(column, false);
        ui->sgEDO->setCurrentIndex(m_lines.index(fault.line, column));
        showError(this, fault.text);
    };
    switch (fault.place) {
    case Place::Lines:
        showError(this, fault.text);
        break;
    case Place::Number:
        refuse(this, ui->edNamberSF, fault.text);
        break;
    case Place::Seller:
        m_header->seller().showFault(fault);
        break;
    case Place::Buyer:
        m_header->buyer().showFault(fault);
        break;
    case Place::BasisName:
        refuse(this, ui->edNamedok, fault.text);
        break;
    case Place::LineName:
        leadTo(UpdLineModel::Name);
        break;
    case Place::Quantity:
        leadTo(UpdLineModel::Quantity);
        break;
    case Place::Price:
        leadTo(UpdLineModel::Price);
        break;
    case Place::VatRate:
        leadTo(UpdLineModel::VatRate);
        break;
    case Place::OzonId:
        leadTo(UpdLineModel::OzonId);
        break;
    }
}

/// Without its number: the company's next own document would go on counting from it.
void TEDO_OutForm::tellShipment()
{
    emit shipmentWanted({.buyerInn = ui->edClientINN->text(),
                         .buyerName = ui->edClient->text(),
                         .date = ui->dpDateSF->date()});
}

bool TEDO_OutForm::passesOzonCheck()
{
    if (m_source != Source::Ozon || m_lines.codeCount() == 0 || !wantsOzonCheck(this))
        return true;
    if (!moveCodesToTable(this, m_state, m_lines.lines()))
        return false;
    tellShipment();
    const OzonCheck check = checkOzonCodes(this, m_parts.exchange, m_file);
    if (check.result == OzonCheck::ShowsCodes)
        QDialog::reject();
    if (check.document) {
        m_file = check.file;
        m_lines.setLines(check.document->lines);
    }
    return check.result == OzonCheck::GoesOn;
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

void TEDO_OutForm::sbSignOUTClick()
{
    ui->sbSignOUT->setFocus(); // a cell that is being typed in is done
    if (m_stored.exists()) {
        m_stored.sendDraft(content() != m_unchanged);
        return;
    }
    if (!CheckUPD() || !needsEdoLiteId(this, m_header->seller()))
        return;
    ui->sgEDO->renumberSorted();
    if (!passesOzonCheck())
        return;
    const auto consent =
        m_consent->ask(document(), {.title = "Подписание исходящего документа",
                                    .draft = "&Сохранить черновик",
                                    .draftHint = "Сохранить черновик в ЭДО Лайт без подписания"});
    const std::optional<UpdFile> file = consent ? makeFile(consent->signer) : std::nullopt;
    if (!file)
        return;
    const UploadedUpd uploaded = m_stored.upload(*file, document());
    const bool isGone = m_stored.exists() || uploaded.isInDoubt;
    if (isGone)
        m_consent->keepNumber();
    if (m_source == Source::Codes)
        emit codesTried(isGone);
    if (!m_stored.exists()) {
        showError(this, uploaded.message);
        return;
    }
    m_unchanged = content();
    if (!isSupplied(m_source)) // which has a number of the marketplace's
        emit numberUsed(document().number);
    m_header->keepChoices();
    showAccess();
    if (consent->sendsAtOnce)
        m_stored.send();
    else
        showMessage(this, "Черновик УПД успешно сохранен в ЭДО лайт");
}

void TEDO_OutForm::sbSaveDocClick()
{
    ui->sbSaveDoc->setFocus(); // a cell that is being typed in is done
    if (m_stored.exists() || !CheckUPD())
        return;
    ui->sgEDO->renumberSorted();
    if (!offerEdoLiteId(this, m_header->seller(), m_state.settings) || !passesOzonCheck())
        return;
    const auto consent =
        m_consent->ask(document(), {.title = "Сохранение УПД в xml",
                                    .draft = "&Сохранить УПД в xml для загрузки в ЭДО",
                                    .draftHint = "Сохранить УПД в формате xml для загрузки в "
                                                 "кабинете оператора ЭДО",
                                    .isSent = false});
    const std::optional<UpdFile> file = consent ? makeFile(consent->signer) : std::nullopt;
    if (!file)
        return;
    m_header->keepChoices();
    if (!saveUploadFile(this,
                        {.title = "Сохранение УПД в xml",
                         .filter = "XML-данные (*.xml)",
                         .fileName = file->name.chopped(4),
                         .success = "Черновик УПД успешно записан в файл "},
                        file->xml + "\r\n"))
        return;
    m_unchanged = content();
    if (isSupplied(m_source))
        return;
    m_consent->keepNumber();
    const QString number = document().number;
    m_consent->allowNumber(number); // it may still be sent
    emit numberUsed(number);
    if (m_source == Source::Codes)
        emit codesTried(true);
}
