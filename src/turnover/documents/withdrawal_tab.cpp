/*
 * Lets the user say why the codes of the table leave circulation, then sends the document or saves
 * it as a file for uploading. The chosen name selects a WithdrawalReason; cbPrichinaChange and
 * showFields shape the form by it, and CheckReceipt tests the fields that it needs. Only after
 * that may withdrawal() be called, since it copies the widgets without checking them. While the
 * table holds a marketplace's sales report, m_salesReport locks the reason, the same widgets show
 * the receipt of a row, and the work goes through the two sales signals instead.
 */
#include "withdrawal_tab.h"
#include "ui_withdrawal_tab.h"

#include "activity.h"
#include "check_digits.h"
#include "code_checks.h"
#include "dialogs.h"
#include "document_checks.h"
#include "document_sending.h"
#include "fields.h"
#include "money.h"
#include "name_by_inn.h"
#include "page_columns.h"
#include "permit_document.h"
#include "program_state.h"
#include "sale_date.h"
#include "text.h"
#include "today_field.h"
#include "typed_text.h"
#include "upload_file.h"
#include "withdrawal_document.h"
#include "withdrawal_reasons.h"


namespace
{
using Buyer = WithdrawalReason::Buyer;

const QString RemoteSale = "Дистанционная продажа";
const int ContractIdLength = 25;

/// Tax numbers abroad, in the order of `cbOKSM`.
struct ImporterNumber {
    int length;
    QString wrongLength;
};
// The index goes straight into the array, so it must be 0 to 3, and the rows must keep the order
// of the box's items.
const ImporterNumber &importerNumber(int country)
{
    static const ImporterNumber numbers[] = {
        {9, "ИНН (или аналог) экспортера в Беларуси должен быть девятиизначным"},
        {14, "ИНН (или аналог) экспортера в Киргизии должен состоять из 14 чисел"},
        {12, "ИНН (или аналог) экспортера в Казахстане должен состоять из 12 чисел"},
        {8, "ИНН (или аналог) экспортера в Армении должен быть восьмизначным"},
    };
    return numbers[country];
}

/// Fields stay in their column while rows come and go.
void keepLabelColumn(QFormLayout *form)
{
    // The first pass finds the widest label, the second gives that width to all of them as a
    // minimum. Every row needs a label widget, as neither pass tests for a missing one. The
    // constructor calls this before showFields hides rows, because the layout item of a hidden
    // widget reports an empty size.
    int width = 0;
    for (int row = 0; row < form->rowCount(); ++row)
        width = std::max(width, form->itemAt(row, QFormLayout::LabelRole)->sizeHint().width());
    for (int row = 0; row < form->rowCount(); ++row)
        form->itemAt(row, QFormLayout::LabelRole)->widget()->setMinimumWidth(width);
}
} // namespace

WithdrawalTab::WithdrawalTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::WithdrawalTab>())
{
    ui->setupUi(this);
    m_buyerName = new NameByInn(parts.companies, ui->edPokINN, ui->edPokName, &m_fields);
    stackWhereNarrow(ui->scroll, ui->lColumns);
    keepLabelColumn(ui->lDetails);
    followToday(ui->DateReceipt);
    followToday(ui->DateSpisan);
    keepPrice(ui->edPriceWB);
    keepDigits(ui->edPokINN, 12);

    connect(ui->cbPrichina, &QComboBox::currentIndexChanged, this,
            &WithdrawalTab::cbPrichinaChange);
    connect(ui->cbVidDoc, &QComboBox::currentIndexChanged, this, &WithdrawalTab::showFields);
    connect(ui->cbOKSM, &QComboBox::currentIndexChanged, this, &WithdrawalTab::cbOKSMChange);
    connect(ui->ckbTabPrice, &QCheckBox::toggled, this, &WithdrawalTab::showPriceColumns);
    // Titles can change by an edit of the header as well as by new content, so both signals lead
    // to the list of price columns. Calls that find the titles unchanged end early.
    connect(&m_state.codeTable, &CodeTable::headerDataChanged, this,
            &WithdrawalTab::showPriceColumns);
    connect(&m_state.codeTable, &CodeTable::contentChanged, this, &WithdrawalTab::showPriceColumns);
    connect(ui->edPriceWB, &QLineEdit::editingFinished, this, &WithdrawalTab::edPriceWBExit);
    // textEdited comes only from the user's typing, so an INN set by the program does not wipe the
    // name beside it. The validity marks below use textChanged, because they must follow both.
    connect(ui->edPokINN, &QLineEdit::textEdited, this, &WithdrawalTab::edPokINNChange);
    for (QLineEdit *field : {ui->DocVivod, ui->edNameDoc, ui->edINNexp, ui->edPokINN, ui->eOpisan})
        connect(field, &QLineEdit::textChanged, this, &WithdrawalTab::showValidity);

    connect(ui->sbVivod, &QPushButton::clicked, this, &WithdrawalTab::sbVivodClick);
    connect(ui->sbVivodXml, &QPushButton::clicked, this, &WithdrawalTab::sbVivodXmlClick);
    connect(ui->CBList, &QComboBox::activated, this, &WithdrawalTab::sheetChosen);
    connect(ui->sbCheckWB, &QPushButton::clicked, this, &WithdrawalTab::salesCheckWanted);
    connect(ui->sbVivodWB, &QPushButton::clicked, this, &WithdrawalTab::salesWithdrawalWanted);
    showSalesSteps(false, false);

    connect(&m_state.codeTable, &CodeTable::sourceChanged, this, [this] { rowChosen(0); });

    // Comes after the connections: filling the reason box changes its index, and that signal runs
    // cbPrichinaChange, which sets up the kinds of document and the visible rows.
    showGroup(m_state.group.group());
    ui->edPriceWB->setText("0,00");
    cbOKSMChange();
    listFields();
    {
        const DocumentFields::ByProgram byProgram(m_fields);
        // A stored price that can't be read as an amount becomes zero.
        const QString price = m_state.settings.ReadString("RECEIPT", "Price");
        ui->edPriceWB->setText(moneyText(toKopecks(price).value_or(0)));
    }
    showPriceColumns();
    showAvailability({});
}

WithdrawalTab::~WithdrawalTab() = default;

void WithdrawalTab::listFields()
{
    using enum FieldOwner;
    const auto older = [](const QString &key) { return DocumentField::Place{"RECEIPT", key}; };
    // A sales report shows its own in the same fields.
    const auto isSale = [this] { return m_salesReport; };
    const auto isNoSale = [this] { return !m_salesReport; };
    const auto ofSale = [&](QWidget *widget) {
        return DocumentField{.widget = widget, .owner = Table, .isTold = isSale};
    };
    const auto ofDocument = [&](QWidget *widget) {
        return DocumentField{.widget = widget, .owner = Document, .isTold = isNoSale};
    };
    // Widgets that a sales report shares are listed twice, once for each mode. The two conditions
    // exclude each other, so only one entry of such a pair is told at a time: DocVivod belongs to
    // the document normally and to the table during a sales report.
    m_fields.take({
        {.widget = ui->cbPrichina,
         .owner = Choice,
         .older = older("VidReceipt"),
         .isTold = isNoSale},
        {.widget = ui->cbVidDoc, .owner = Choice, .older = older("VidDok"), .isTold = isNoSale},
        {ui->ckbTabPrice, Choice},
        {ui->cbPriceKol, Choice},
        {ui->DateReceipt, Document},
        {ui->edNameDoc, Document},
        {ui->edPokINN, Document},
        {ui->edPokName, Document},
        ofDocument(ui->DocVivod),
        ofDocument(ui->DateSpisan),
        ofDocument(ui->edPriceWB),
        ofDocument(ui->eOpisan),
        {ui->cbOKSM, Company, "Export_Country", older("Country")},
        {ui->edINNexp, Company, "Export_INN", older("INN_Cross")},
        ofSale(ui->cbPrichina),
        ofSale(ui->cbVidDoc),
        ofSale(ui->DocVivod),
        ofSale(ui->DateSpisan),
        ofSale(ui->edPriceWB),
        ofSale(ui->eOpisan),
        {ui->edCisWB, Table},
        {ui->CBList, Table},
    });
}

void WithdrawalTab::showAvailability(const Availability &available)
{
    const bool salesReport = isMarketplace(available.source);
    // Availability may be shown again without a change of mode; switching the fields each time
    // would overwrite what the user has entered.
    if (salesReport != m_salesReport) {
        m_salesReport = salesReport;
        // m_salesReport is set before this, because the conditions in listFields read it.
        // cbPrichinaChange is called outright, since setting the same reason again emits no signal
        // and leaving the report sets none at all.
        m_fields.takeTurns([this] {
            if (m_salesReport)
                ui->cbPrichina->setCurrentText(RemoteSale);
            cbPrichinaChange();
        });
        rowChosen(0);
    }
    ui->imgWB->setVisible(available.source == TableSource::WB);
    ui->imgOZ->setVisible(available.source == TableSource::OZ);

    // The file needs no token, so its button asks only for codes, while sending also requires a
    // valid token to be visible. A sales report disables both.
    ui->sbVivodXml->setEnabled(available.hasCodes && !salesReport);
    ui->sbVivod->setEnabled(!salesReport);
    ui->sbVivod->setVisible(available.hasCodes && available.tokenValid);
}

void WithdrawalTab::showGroup(const ProductGroup &group)
{
    // Refilling the box would lose the user's choice, so groups with the same reasons leave it
    // alone.
    if (group.withdrawalReasons == m_reasons)
        return;
    m_reasons = group.withdrawalReasons;
    ui->cbPrichina->clear();
    ui->cbPrichina->addItems(m_reasons);
}

void WithdrawalTab::rowChosen(int row)
{
    if (!m_salesReport)
        return;
    const CodeFacts sale = factsOf(m_state.codeTable, row);
    ui->edCisWB->setText(sale.identifier);
    ui->DocVivod->setText(sale.receiptNumber);
    ui->edPriceWB->setText(fullAmount(sale.price).remove(','));
    // A row without a receipt date leaves the date field as it was.
    const QString date = trimmedText(sale.receiptDate);
    if (!date.isEmpty())
        showKnownDate(ui->DateSpisan, saleDate(date));
}

void WithdrawalTab::cbPrichinaChange()
{
    const WithdrawalReason &reason = withdrawalReason(ui->cbPrichina->currentText());
    // A sales report has one kind, the cash receipt, whatever the reason lists; "Дистанционная
    // продажа" itself lists none.
    const QStringList kinds = m_salesReport ? QStringList{"Кассовый чек"} : reason.documentKinds;
    {
        // Clearing and refilling would otherwise run showFields on a half-filled box. It is called
        // once at the end instead, when the kinds and the explanation field are ready.
        const QSignalBlocker blocker(ui->cbVidDoc);
        ui->cbVidDoc->clear();
        ui->cbVidDoc->addItems(kinds);
    }
    ui->cbVidDoc->setEnabled(kinds.size() > 1);

    // The field holds a contract's id for some reasons and free words for others, so the old text
    // must go before the new input rule is set.
    ui->eOpisan->clear();
    if (reason.stateContract)
        keepDigits(ui->eOpisan, ContractIdLength);
    else
        keepLine(ui->eOpisan);
    ui->lOpisan->setText(reason.stateContract ? QString("ID контракт&а")
                                              : QString("Опис&ание причин"));
    ui->eOpisan->setToolTip("Любая информация о причине вывода");
    if (reason.stateContract)
        ui->eOpisan->setToolTip("Идентификатор государственного контракта (25 цифр, 13 символ "
                                "должен быть 1, 2 или 3)");
    ui->edPokINN->setToolTip(reason.buyer == Buyer::Required
                                 ? QString("ИНН покупателя (обязателен)")
                                 : QString("Обязателен при продаже не участнику оборота ЧЗ"));
    showFields();
    // Needed even if no text has changed, because the reason decides whether an empty buyer INN or
    // a given explanation is valid.
    showValidity();
}

void WithdrawalTab::showFields()
{
    const WithdrawalReason &reason = withdrawalReason(ui->cbPrichina->currentText());
    const bool sale = m_salesReport;

    ui->cbPrichina->setEnabled(!sale);
    ui->DateReceipt->setEnabled(!sale); // each receipt has its own
    // Reasons without kinds of document lose the whole row. The field for a custom name appears
    // only with the kind "other", the one case in which CheckReceipt requires it.
    ui->lVivod->setRowVisible(ui->cbVidDoc, ui->cbVidDoc->count() > 0);
    ui->pNameDocVivod->setVisible(ui->cbVidDoc->currentText() == OtherDocument);

    // A sales report shows number and date even though its reason has documentNumber cleared; the
    // row is then disabled, as the values come from the table.
    ui->lDetails->setRowVisible(ui->pDtNm, sale || reason.documentNumber);
    ui->pDtNm->setEnabled(!sale);
    ui->lDetails->setRowVisible(ui->pDopKKT, !sale && reason.price);
    ui->lDetails->setRowVisible(ui->cbOKSM, reason.exportCountry);
    ui->lDetails->setRowVisible(ui->edINNexp, reason.exportCountry);
    ui->lDetails->setRowVisible(ui->pPok, reason.buyer != Buyer::None);
    ui->lDetails->setRowVisible(ui->eOpisan, reason.stateContract || reason.description);
    ui->lDetails->setRowVisible(ui->edCisWB, sale);
    ui->lDetails->setRowVisible(ui->pWB, sale);
    ui->mmWB->setVisible(sale);
    ui->CBList->setVisible(ui->CBList->count() > 1);
}

void WithdrawalTab::cbOKSMChange()
{
    const int length = importerNumber(ui->cbOKSM->currentIndex()).length;
    // A number of another length can't belong to the new country and is dropped. Going from
    // Belarus to Kazakhstan clears a nine-digit number, since twelve digits are expected there; a
    // number of the right length stays.
    if (ui->edINNexp->text().size() != length)
        ui->edINNexp->clear();
    keepDigits(ui->edINNexp, length);
}

void WithdrawalTab::edPriceWBExit()
{
    // An empty field becomes "0,00" and a readable amount is written out in full. Text that is no
    // amount stays as typed, so that checkPrice can refuse it and the user sees what to correct.
    const QString typed = ui->edPriceWB->text();
    const QString price = fullAmount(typed);
    if (!price.isEmpty() || trimmedText(typed).isEmpty()) // what can't be read is told of
        ui->edPriceWB->setText(price.isEmpty() ? QString("0,00") : price);
}

void WithdrawalTab::edPokINNChange()
{
    showFound(ui->edPokName, {}); // the one before was another company's
    m_buyerName->ask();
}

void WithdrawalTab::showPriceColumns()
{
    ui->edPriceWB->setVisible(!ui->ckbTabPrice->isChecked());
    ui->cbPriceKol->setVisible(ui->ckbTabPrice->isChecked());
    if (!ui->ckbTabPrice->isChecked())
        return;
    QStringList titles;
    for (int column = 0; column < m_state.codeTable.columns(); ++column)
        titles << m_state.codeTable.title(column);
    // Rebuilding only on a real change keeps the chosen column while codes are being added.
    if (titles == m_priceColumns)
        return;
    m_priceColumns = titles;
    // The choice is restored by title, not by position, so it follows a column that has moved. If
    // the title is gone or nothing was chosen, the index becomes -1, which checkPriceColumn
    // refuses.
    const QString chosen = ui->cbPriceKol->currentText();
    ui->cbPriceKol->clear();
    ui->cbPriceKol->addItems(titles);
    ui->cbPriceKol->setCurrentIndex(chosen.isEmpty() ? -1 : int(titles.indexOf(chosen)));
}

void WithdrawalTab::showValidity()
{
    const WithdrawalReason &reason = withdrawalReason(ui->cbPrichina->currentText());
    const auto filled = [](const QLineEdit *field) {
        return !trimmedText(field->text()).isEmpty();
    };
    showValid(ui->DocVivod, filled(ui->DocVivod));
    showValid(ui->edNameDoc, filled(ui->edNameDoc));
    showValid(ui->edINNexp, ui->edINNexp->text().size() ==
                                importerNumber(ui->cbOKSM->currentIndex()).length);
    // An empty INN is valid unless the reason requires a buyer; one that is entered must have
    // correct check digits in either case.
    showValid(ui->edPokINN, ui->edPokINN->text().isEmpty() ? reason.buyer != Buyer::Required
                                                           : CheckINN(ui->edPokINN->text()));
    showValid(ui->eOpisan, reason.stateContract ? ui->eOpisan->text().size() == ContractIdLength
                                                : filled(ui->eOpisan));
}

void WithdrawalTab::sbVivodClick()
{
    const Activity::Mark mark; // the table must not change between its check and the document
    const WithdrawalReason &reason = withdrawalReason(ui->cbPrichina->currentText());
    // The document's date is demanded only if the reason has a document; the withdrawal's own date
    // is always needed.
    if (!hasDates(this, {{ui->DateReceipt}, {ui->DateSpisan, reason.hasDocument()}}))
        return;
    edPriceWBExit();
    // The reason decides whether prices are checked at all. The question about a zero price
    // follows once every check has passed, and withdrawal() reads the form only after that, when
    // checkPriceColumn may have rewritten the prices in the table.
    if (CheckReceipt(reason.priceSent ? WithPrices::Yes : WithPrices::No) &&
        agreesToPrice(reason.priceSent))
        send(withdrawal(),
             "ВНИМАНИЕ! Все коды из таблицы будут выведены из оборота\r\n\r\n    " + SendQuestion);
}

void WithdrawalTab::sbVivodXmlClick()
{
    const Activity::Mark mark;
    const WithdrawalReason &reason = withdrawalReason(ui->cbPrichina->currentText());
    // The file may leave out the primary document although the sent document tells it, so its date
    // matters here only when detailsInFile is set too.
    if (!hasDates(this, {{ui->DateReceipt},
                         {ui->DateSpisan, reason.detailsInFile && reason.hasDocument()}}))
        return;
    edPriceWBExit();
    if (!CheckReceipt(reason.priceInFile ? WithPrices::Yes : WithPrices::No))
        return;
    // uploadFile does not look at hasFile and would write a file for any reason, so the reason is
    // turned away here. At present this concerns "EAS_TRADE" alone.
    if (!reason.hasFile) {
        showMessage(this, "Документ \"" + reason.name + "\" в xml формате не поддерживается ЧЗ");
        return;
    }
    const UploadFile file = {.title = "Сохранение файла вывода из оборота КМ (кодов маркировки)",
                             .filter = "Файлы вывода КМ из оборота (*.xml)",
                             .fileName = "Вывод из оборота",
                             .success = "Документ вывода из оборота успешно записан в файл  "};
    saveFile(file, uploadFile(withdrawal()));
}

void WithdrawalTab::LK_GTIN_RECEIPT_CANCEL(const QString &documentId)
{
    // Works from the id alone and uses neither the table nor the form, so none of the checks for a
    // withdrawal apply.
    const DocumentSummary summary{.type = TurnoverDocument::LK_GTIN_RECEIPT_CANCEL,
                                  .purpose = "документ № " + documentId};
    if (agreesToSign(this, m_parts.exchange, summary))
        CreateDocTrueApi(this, m_parts.exchange, summary,
                         gtinWithdrawalCancellation(m_state.participant.inn(), documentId));
}

void WithdrawalTab::showSheets(const QStringList &names, int taken)
{
    // Refilling the list does not count as choosing a sheet: sheetChosen hangs on activated, which
    // Qt emits only when the user picks an item.
    ui->CBList->clear();
    ui->CBList->addItems(names);
    ui->CBList->setCurrentIndex(taken);
    ui->CBList->setVisible(names.size() > 1);
}

void WithdrawalTab::showSalesSteps(bool check, bool withdrawal)
{
    ui->sbCheckWB->setEnabled(check);
    ui->sbVivodWB->setEnabled(withdrawal);
}

void WithdrawalTab::showSalesProtocol(const QString &protocol)
{
    ui->mmWB->setPlainText(protocol);
    ui->mmWB->moveCursor(QTextCursor::End);
}

bool WithdrawalTab::CheckReceipt(WithPrices prices)
{
    const WithdrawalReason &reason = withdrawalReason(ui->cbPrichina->currentText());
    // The chain stops at the first failure, so the user gets one message at a time. The prices
    // must stay last: checkPriceColumn writes into the table, which should happen only when
    // everything else is in order.
    return hasCodesFor(this, m_state.codeTable,
                       "выводить/списывать нечего!\r\n"
                       "    Считайте Data Matrix сканером или загрузите из csv.") &&
           hasParticipantInn(this, m_state.participant) &&
           (!reason.documentNumber ||
            isFilled(this, ui->DocVivod, "Вы не указали номер первичного документа")) &&
           (!reason.exportCountry || checkImporter()) &&
           (ui->cbVidDoc->currentText() != OtherDocument ||
            isFilled(this, ui->edNameDoc,
                     "Вы не указали наименование документа для вывода из оборота")) &&
           (reason.buyer == Buyer::None || checkBuyer(reason)) && checkExplanation(reason) &&
           (prices == WithPrices::No ||
            (ui->ckbTabPrice->isChecked() ? checkPriceColumn() : checkPrice()));
}

bool WithdrawalTab::checkPrice()
{
    // Only unreadable text is refused. Zero passes, and agreesToPrice asks about it where it
    // matters.
    if (toKopecks(ui->edPriceWB->text()))
        return true;
    refuse(this, ui->edPriceWB, "Укажите цену числом, например 4500,50");
    return false;
}

/// Prices in the table mean that they were to be sent.
bool WithdrawalTab::agreesToPrice(bool isSent)
{
    // Asks only if a zero price would be sent while the table has prices that were not selected.
    // An unreadable price counts as zero here, but checkPrice has already refused it by then.
    const bool isZero = toKopecks(ui->edPriceWB->text()).value_or(0) == 0;
    return !isSent || !isZero || ui->ckbTabPrice->isChecked() || !hasPrices(m_state.codeTable) ||
           confirmed(this, "В таблице есть цены, но коды будут выведены с ценой 0,00\r\n"
                           "Чтобы взять цены из таблицы, отметьте \"" +
                               ui->ckbTabPrice->text().remove('&') +
                               "\"\r\n\r\nВсё равно вывести с нулевой ценой?");
}

bool WithdrawalTab::checkImporter()
{
    if (!isFilled(this, ui->edINNexp, "Вы не указали ИНН (или аналог) экспортера"))
        return false;
    const ImporterNumber &number = importerNumber(ui->cbOKSM->currentIndex());
    if (trimmedText(ui->edINNexp->text()).size() == number.length)
        return true;
    refuse(this, ui->edINNexp, number.wrongLength);
    return false;
}

bool WithdrawalTab::checkBuyer(const WithdrawalReason &reason)
{
    // "Безвозмездная передача" is the only reason that requires a buyer, which is why the message
    // can name it.
    if (reason.buyer == Buyer::Required &&
        !isFilled(this, ui->edPokINN, "Вы не указали ИНН покупателя для безвозмездной передачи"))
        return false;
    // An empty INN gets this far only when the buyer is optional, and then it is accepted.
    if (ui->edPokINN->text().isEmpty() || CheckINN(ui->edPokINN->text()))
        return true;
    refuse(this, ui->edPokINN, "Введен некорректный ИНН покупателя");
    return false;
}

bool WithdrawalTab::checkExplanation(const WithdrawalReason &reason)
{
    // The description and the contract's id share this field, so each reason gets its own test; a
    // reason that needs neither passes whatever the field holds.
    if (reason.description)
        return isFilled(this, ui->eOpisan, "Вы не указали причину вывода");
    if (!reason.stateContract || ui->eOpisan->text().size() == ContractIdLength)
        return true;
    refuse(this, ui->eOpisan,
           "Идентификатор государственного контракта должен состоять из 25 цифр");
    return false;
}

/// Writes the prices in full into the table, once the user has agreed to what is missing.
bool WithdrawalTab::checkPriceColumn()
{
    CodeTable &table = m_state.codeTable;
    // The box lists the titles of all columns in table order, so its index is the table's column.
    // With nothing chosen it is -1, which the test below refuses as well.
    const int column = ui->cbPriceKol->currentIndex();
    // Prices written over the codes would destroy them.
    if (column <= CodeTable::Identifier || column == table.column(&CodeFacts::checkPart)) {
        showError(this, "Вы не выбрали колонку с ценами для вывода из оборота");
        ui->cbPriceKol->showPopup();
        return false;
    }

    // Prices are gathered first and written only after both questions, so a refusal leaves the
    // table untouched. With "100", "", "abc" and "" in four rows, the second is named as the first
    // empty one, the third as the first wrong one, and the last three are to become zero.
    QString firstEmpty; // as the table numbers them
    QString firstWrong;
    QStringList prices;
    for (int row = 0; row < table.rows(); ++row) {
        const QString typed = trimmedText(table.text(row, column));
        const std::optional<qint64> price = toKopecks(typed);
        prices << moneyText(price.value_or(0));
        QString &first = typed.isEmpty() ? firstEmpty : firstWrong;
        if ((typed.isEmpty() || !price) && first.isEmpty())
            first = table.text(row, CodeTable::Number);
    }
    const QString fill = ")\r\nЗаполнить их нулевой ценой?";
    if (!firstEmpty.isEmpty() &&
        !confirmed(this, "Не для всех позиций в таблице указаны цены (первая " + firstEmpty + fill))
        return false;
    if (!firstWrong.isEmpty() &&
        !confirmed(this,
                   "Не все цены в таблице содержат числовое значение (первая " + firstWrong + fill))
        return false;
    // prices has one entry for each row in table order, so both are walked by the same index.
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (std::size_t row = 0; row < rows.size(); ++row)
            GridModel::put(rows[row], column, prices.at(qsizetype(row)));
    });
    return true;
}

Withdrawal WithdrawalTab::withdrawal() const
{
    // Copies every field whatever the reason, including hidden ones; the functions that build the
    // documents pick out what the reason tells.
    Withdrawal withdrawal = {
        .inn = m_state.participant.inn(),
        .reason = ui->cbPrichina->currentText(),
        .date = ui->DateReceipt->date(),
        .document = {.kind = ui->cbVidDoc->currentText(),
                     .number = documentNumber(ui->DocVivod->text()),
                     .date = ui->DateSpisan->date(),
                     .name = ui->edNameDoc->text()},
        .buyerInn = ui->edPokINN->text(),
        .countryCode = CountryCodeEAEU(ui->cbOKSM->currentIndex()),
        .importerId = ui->edINNexp->text(),
        .explanation = ui->eOpisan->text(),
    };
    const CodeTable &table = m_state.codeTable;
    // -1 stands for one price for all codes, taken from the price field; otherwise each row
    // supplies its own.
    const int column = ui->ckbTabPrice->isChecked() ? ui->cbPriceKol->currentIndex() : -1;
    for (int row = 0; row < table.rows(); ++row) {
        const QString price = column < 0 ? ui->edPriceWB->text() : table.text(row, column);
        // An unreadable price becomes zero without a message. Where the reason uses prices,
        // CheckReceipt has dealt with such text before; for the others the value is not told.
        withdrawal.products.append(
            {table.text(row, CodeTable::Identifier), toKopecks(price).value_or(0)});
    }
    return withdrawal;
}
