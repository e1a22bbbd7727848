/*
 * Shows one document from a view worked out once in the constructor and lets the user act on it.
 * The view decides what is visible: the table of goods or the raw JSON, and which buttons there
 * are. Codes go from the view's rows into the program's code table, while answers to the document
 * need the user's consent to sign before they are sent. Document and view are constant, so no
 * action refreshes them; it disables its button or closes the dialog.
 */
#include "doc_info.h"
#include "ui_doc_info.h"

#include "colours.h"
#include "dialogs.h"
#include "document_sending.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "text.h"
#include "unsaved_codes.h"
#include "whole_file.h"

#include <QHeaderView>

// The view is worked out for the participant's INN and product group as they are now; a later
// change of either does not reach an open dialog.
TfrmDoc_info::TfrmDoc_info(OperatorExchange &exchange, const Json &document, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TfrmDoc_info>())
    , m_exchange(exchange)
    , m_document(document)
    , m_view(viewDocument(document, {.inn = exchange.state().participant.inn(),
                                     .productGroup = exchange.state().group.GruppKod()}))
{
    ui->setupUi(this);
    if (parent)
        setGeometry(parent->window()->geometry());
    ui->reDoc->addActions({ui->selectAll, ui->copy, ui->FileSaveAs1});
    connect(ui->sbSave, &QPushButton::clicked, this, &TfrmDoc_info::sbSaveClick);
    connect(ui->SpeedButton2, &QPushButton::clicked, this, &TfrmDoc_info::SpeedButton2Click);
    connect(ui->SpeedButton3, &QPushButton::clicked, this, &TfrmDoc_info::SpeedButton3Click);
    connect(ui->sbReturn, &QPushButton::clicked, this, &TfrmDoc_info::sbReturnClick);
    connect(ui->FileSaveAs1, &QAction::triggered, this, &TfrmDoc_info::FileSaveAs1Accept);
    // Without this the arrow keys would go on switching the radio buttons after a click instead of
    // moving in the table.
    for (const QRadioButton *choice : {ui->rb1, ui->rb2})
        connect(choice, &QRadioButton::clicked, ui->sgKode, qOverload<>(&QWidget::setFocus));
    FormActivate();
}

// Defined here because the unique_ptr needs the complete Ui::TfrmDoc_info to delete it.
TfrmDoc_info::~TfrmDoc_info() = default;

void TfrmDoc_info::FormActivate()
{
    ui->Label1->setText(m_view.heading);
    ui->Edit1->setText(m_view.number);
    ui->Label4->setText(m_view.statusLine);
    setTone(ui->Label4, m_view.isAccepted ? Tone::Good : Tone::Bad);
    ui->Label5->setText(m_view.remark);
    ui->Label5->setVisible(!m_view.remark.isEmpty());
    setTone(ui->Label5, m_view.isRemarkOfConcern ? Tone::Bad : Tone::Usual);
    ui->Label6->setText(m_view.packageTitle);
    ui->edKITU->setText(m_view.package);
    ui->edKITU->setCursorPosition(0); // there may be many
    ui->Panel5->setVisible(!m_view.package.isEmpty());
    ui->mKKT->setPlainText(m_view.particulars.join('\n'));
    ui->mKKT->setVisible(!m_view.particulars.isEmpty());

    ui->sbSave->setText(m_view.transferCaption);
    ui->sbSave->setVisible(m_view.transfer != DocumentView::Transfer::Hidden);
    // A transfer that is neither Hidden nor Offered leaves the button in sight but disabled.
    ui->sbSave->setEnabled(m_view.transfer == DocumentView::Transfer::Offered);
    ui->rb1->setChecked(true);
    ui->pKode->setVisible(m_view.hasOldCodes);
    ui->SpeedButton3->setVisible(m_view.delivery.has_value());
    ui->sbReturn->setVisible(m_view.canBeCancelled);
    showGoods();
    showText(m_view.isText);
}

void TfrmDoc_info::showGoods()
{
    StringGrid *grid = ui->sgKode;
    if (m_view.rows.empty()) {
        grid->grid().setTitles({});
        return;
    }
    grid->grid().setTitles(m_view.titles);
    grid->grid().replaceRows(m_view.rows, int(m_view.titles.size()));
    grid->grid().numberRows();
    grid->CorrektColumn();
    // Brings back the columns that the fitting has hidden, except those the view itself names as
    // hidden. The width comes from the title, since the cells may have nothing to measure.
    for (int column = 0; column < m_view.titles.size(); ++column) {
        // An empty price, for instance, tells something too.
        if (grid->isColumnHidden(column) && !m_view.hiddenColumns.contains(column)) {
            grid->setColumnHidden(column, false);
            grid->setColumnWidth(column, grid->horizontalHeader()->sectionSizeHint(column));
        }
    }
}

void TfrmDoc_info::showText(bool shown)
{
    // Made when it is wanted: that of a large document takes a while.
    if (shown && ui->reDoc->document()->isEmpty())
        ui->reDoc->setPlainText(QString::fromStdString(m_document.dump(2)));
    ui->reDoc->setVisible(shown);
    ui->sgKode->setVisible(!shown);
    ui->SpeedButton2->setText(shown ? u"Показать &таблицу"_qs : u"Показать &текст"_qs);
}

void TfrmDoc_info::toggleText()
{
    // Asks isHidden() and not isVisible(), which would also be false whenever the dialog itself is
    // not on screen.
    showText(ui->reDoc->isHidden());
}

void TfrmDoc_info::sbSaveClick()
{
    if (m_view.type == "LK_GTIN_RECEIPT") {
        accept(); // first, or it would hide what the sending tells
        emit gtinReturnWanted(m_view.id);
        return;
    }
    // Asked before anything is changed: on a refusal both the code table and this dialog stay as
    // they are.
    if (!mayLoseCodes(this, m_exchange.state()))
        return;

    // Rows without a code in the chosen column are passed over: of three rows, one of them without
    // an old code, two are transferred when rb2 is checked.
    const int column = ui->rb2->isChecked() ? DocumentView::OldCode : DocumentView::Code;
    const CodeLayout &layout = codeLayout(TableContent::Codes);
    std::vector<GridModel::Row> rows;
    for (const GridModel::Row &shown : m_view.rows) {
        CodeFacts facts;
        facts.identifier = shown.value(column);
        if (facts.identifier.isEmpty())
            continue; // it would go into the next document as an empty code
        if (m_view.hasCheckParts)
            facts.checkPart = shown.value(DocumentView::CheckPart);
        setFacts(rows.emplace_back(), layout, facts);
    }
    // The table is filled before the signal goes out, so a receiver of codesTransferred() finds
    // the codes there.
    m_exchange.state().codeTable.load(std::move(rows), layout, TableSource::CZ);
    accept();
    emit codesTransferred();
}

// Needs a delivery in the view, which is dereferenced unchecked; the button leading here is
// visible only when there is one.
void TfrmDoc_info::acceptDelivery()
{
    if (m_view.delivery->products.isEmpty()) {
        showMessage(this, "В поставке нет ни одного товара. Принимать нечего");
        return;
    }
    DocumentSummary summary{.type = TurnoverDocument::LP_ACCEPT_GOODS,
                            .details = {"документ № " + m_view.id}};
    for (const Delivery::Product &product : m_view.delivery->products)
        summary.codes << product.code;
    // Without consent nothing is sent. The button is disabled only after the document has been
    // created, so a failed attempt can be repeated.
    if (agreesToSign(this, m_exchange, summary) &&
        CreateDocTrueApi(this, m_exchange, summary, acceptance(*m_view.delivery)).isCreated())
        ui->SpeedButton3->setEnabled(false); // once is enough
}

// Sends only the INN and the document's id, so the summary lists no codes. The button stays
// enabled until the cancellation has been created.
void TfrmDoc_info::sbReturnClick()
{
    const DocumentSummary summary{.type = TurnoverDocument::LK_RECEIPT_CANCEL,
                                  .purpose = "документ № " + m_view.id};
    if (agreesToSign(this, m_exchange, summary) &&
        CreateDocTrueApi(this, m_exchange, summary,
                         withdrawalCancellation(m_exchange.state().participant.inn(), m_view.id))
            .isCreated())
        ui->sbReturn->setEnabled(false);
}

void TfrmDoc_info::FileSaveAs1Accept()
{
    const Dialogs::ChosenFiles chosen =
        Dialogs::instance().saveFile(this, {.title = "Сохранить документ",
                                            .fileName = "Документ",
                                            .filters = {"Текстовый документ (*.json)"},
                                            .suffix = "json"});
    if (chosen.names.isEmpty())
        return;
    // The editor gives lines parted by a bare line feed. Each gets CR LF in the file, the last one
    // too, because a line feed is appended first.
    const QString text = ui->reDoc->toPlainText() + "\n";
    if (!writeWholeFile(chosen.names.first(), toWindows1251(QString(text).replace("\n", "\r\n"))))
        showError(this, "Ошибка создания файла");
}
