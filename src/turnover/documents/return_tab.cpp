#include "return_tab.h"
#include "ui_return_tab.h"

#include "activity.h"
#include "busy.h"
#include "dialogs.h"
#include "document_checks.h"
#include "fields.h"
#include "program_state.h"
#include "return_document.h"
#include "sold_codes.h"
#include "text.h"
#include "today_field.h"
#include "unsaved_codes.h"
#include "upload_file.h"

namespace
{
enum ReturnType { Retail, Remote };
} // namespace

ReturnTab::ReturnTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::ReturnTab>())
{
    ui->setupUi(this);
    followToday(ui->DateReturn);

    for (QLineEdit *required : {ui->edDokNumberReturn, ui->edNameDokRet}) {
        connect(required, &QLineEdit::textChanged, this, [required](const QString &text) {
            showValid(required, !trimmedText(text).isEmpty());
        });
        showValid(required, false);
    }
    connect(ui->cbTipDokReturn, &QComboBox::currentIndexChanged, this,
            &ReturnTab::cbTipDokReturnChange);
    connect(ui->cbCostRet, &QCheckBox::toggled, this, &ReturnTab::showFields);
    connect(ui->cbVidDokReturn, &QComboBox::currentIndexChanged, this, &ReturnTab::showFields);
    connect(ui->sbReturn, &QPushButton::clicked, this, &ReturnTab::sbReturnClick);
    connect(ui->sbReturnXML, &QPushButton::clicked, this, &ReturnTab::sbReturnXMLClick);
    connect(ui->sbSale, &QPushButton::clicked, this, &ReturnTab::sbSaleClick);
    showFields();
    showAvailability({});

    using enum FieldOwner;
    m_fields.take({{ui->cbTipDokReturn, Choice},
                   {ui->cbCostRet, Choice},
                   {ui->cbVidDokReturn, Choice},
                   {ui->edDokNumberReturn, Document},
                   {ui->edNameDokRet, Document},
                   {ui->DateReturn, Document}});
}

ReturnTab::~ReturnTab() = default;

void ReturnTab::showAvailability(const Availability &available)
{
    ui->sbReturnXML->setEnabled(available.hasCodes);
    ui->sbReturn->setVisible(available.hasCodes && available.tokenValid);
    ui->sbSale->setEnabled(available.tokenValid);
}

void ReturnTab::cbTipDokReturnChange()
{
    if (ui->cbTipDokReturn->currentIndex() == Retail)
        ui->cbCostRet->setChecked(true); // a shop's goods always were
    showFields();
}

void ReturnTab::showFields()
{
    const bool paid = ui->cbCostRet->isChecked();
    ui->lKind->setRowVisible(ui->cbCostRet, ui->cbTipDokReturn->currentIndex() != Retail);
    ui->lPaper->setRowVisible(ui->cbVidDokReturn, paid);
    ui->lPaper->setRowVisible(ui->pDokRet, paid);
    ui->lPaper->setRowVisible(ui->edNameDokRet,
                              paid && ui->cbVidDokReturn->currentText() == OtherDocument);
}

void ReturnTab::sbReturnClick()
{
    const Activity::Mark mark; // the table must not change between its check and the document
    // The last "T" is Latin, as users have always been asked.
    if (CheckReturn())
        send(goodsReturn(), "ВНИМАНИЕ! Все коды из таблицы будут возвращены в оборот\r\n"
                            "    Вы уверены, что хотите отправить документ в ГИС МT?");
}

void ReturnTab::sbReturnXMLClick()
{
    const Activity::Mark mark;
    if (!CheckReturn())
        return;
    saveFile({.title = "Сохранение файла для возврата в оборот",
              .filter = "Файлы возврата товаров в оборот (*.xml)",
              .fileName = "Возврат в оборот ",
              .success = "Возврат товаров в оборот успешно записан в файл  "},
             uploadFile(goodsReturn()));
}

void ReturnTab::sbSaleClick()
{
    const Activity::Mark mark;
    if (!mayLoseCodes(this, m_state))
        return;
    SoldCodes sold;
    {
        const Busy busy(this);
        sold = askSoldCodes(m_parts.exchange);
    }
    if (!sold.message.isEmpty()) {
        showError(this, sold.message);
        return;
    }
    if (sold.rows.empty()) {
        m_state.codeTable.clearCodes();
        const QString how = ui->cbTipDokReturn->currentIndex() == Retail ? QString("в розницу")
                                                                         : QString("дистанционно");
        showMessage(this, "Коды маркировки проданные " + how + " отсутствуют");
        return;
    }
    m_state.codeTable.load(std::move(sold.rows), codeLayout(TableContent::SoldCodes),
                           TableSource::CZ);
    m_state.codeTable.untitleEmptyColumns();
    if (!sold.remark.isEmpty())
        showMessage(this, sold.remark);
}

bool ReturnTab::CheckReturn()
{
    if (!hasDates(this, {{ui->DateReturn, ui->cbCostRet->isChecked()}}) ||
        !hasCodesFor(this, m_state.codeTable,
                     "возвращать нечего!\r\n"
                     "    Считайте Data Matrix сканером или загрузите из csv.") ||
        !hasParticipantInn(this, m_state.participant))
        return false;
    if (!ui->cbCostRet->isChecked())
        return true;
    return isFilled(this, ui->edDokNumberReturn, "Вы не указали номер первичного документа") &&
           (ui->cbVidDokReturn->currentText() != OtherDocument ||
            isFilled(this, ui->edNameDokRet,
                     "Вы не указали наименование документа возврата в оборот"));
}

GoodsReturn ReturnTab::goodsReturn() const
{
    const bool isRetail = ui->cbTipDokReturn->currentIndex() == Retail;
    return {.inn = m_state.participant.inn(),
            .sale = isRetail ? GoodsReturn::Sale::Retail : GoodsReturn::Sale::Remote,
            .isPaid = ui->cbCostRet->isChecked(),
            .document = {.kind = ui->cbVidDokReturn->currentText(),
                         .number = documentNumber(ui->edDokNumberReturn->text()),
                         .date = ui->DateReturn->date(),
                         .name = ui->edNameDokRet->text()},
            .codes = identifiers(m_state.codeTable)};
}
