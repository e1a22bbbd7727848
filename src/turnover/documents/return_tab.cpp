#include "return_tab.h"
#include "ui_return_tab.h"

#include "dates.h"
#include "fields.h"
#include "text.h"

namespace
{
enum ReturnType { Retail, Remote };
enum DocumentKind { Receipt, SalesReceipt, Other };
} // namespace

ReturnTab::ReturnTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::ReturnTab>())
{
    ui->setupUi(this);
    ui->DateReturn->setDate(now().date());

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
    showFields();
    showAvailability({});
}

ReturnTab::~ReturnTab() = default;

void ReturnTab::showAvailability(const Availability &available)
{
    ui->sbReturnXML->setEnabled(available.hasCodes);
    ui->sbReturn->setVisible(available.hasCodes && available.tokenValid);
    ui->sbSale->setEnabled(available.tokenValid);
    disableUnbuilt();
}

void ReturnTab::disableUnbuilt()
{
    for (QWidget *button : {ui->sbReturnXML, ui->sbReturn, ui->sbSale})
        button->setEnabled(false);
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
                              paid && ui->cbVidDokReturn->currentIndex() == Other);
}
