#include "withdrawal_tab.h"
#include "ui_withdrawal_tab.h"

#include "check_digits.h"
#include "dates.h"
#include "fields.h"
#include "money.h"
#include "program_state.h"
#include "text.h"
#include "withdrawal_reasons.h"

#include <QRegularExpressionValidator>

namespace
{
using Buyer = WithdrawalReason::Buyer;

const QString RemoteSale = "Дистанционная продажа";
const int ContractIdLength = 25;

/// Marketplaces write "15.03.2024" or "2024-03-15", some with a time behind.
QDate saleDate(QString text)
{
    if (text.size() >= 10 && text.contains('-'))
        text = text.mid(8, 2) + "." + text.mid(5, 2) + "." + text.left(4);
    return toDateTime(text).value_or(now()).date();
}

/// Fields stay in their column while rows come and go.
void keepLabelColumn(QFormLayout *form)
{
    int width = 0;
    for (int row = 0; row < form->rowCount(); ++row)
        width = std::max(width, form->itemAt(row, QFormLayout::LabelRole)->sizeHint().width());
    for (int row = 0; row < form->rowCount(); ++row)
        form->itemAt(row, QFormLayout::LabelRole)->widget()->setMinimumWidth(width);
}

void select(QComboBox *box, int index)
{
    if (index >= 0 && index < box->count())
        box->setCurrentIndex(index);
}
} // namespace

WithdrawalTab::WithdrawalTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::WithdrawalTab>())
{
    ui->setupUi(this);
    keepLabelColumn(ui->lDetails);
    ui->DateReceipt->setDate(now().date());
    ui->DateSpisan->setDate(now().date());
    ui->edPriceWB->setValidator(new QRegularExpressionValidator(
        QRegularExpression("\\s*[0-9]{0,12}([.,][0-9]*)?\\s*"), this));
    keepDigits(ui->edINNexp, 14);
    keepDigits(ui->edPokINN, 12);

    connect(ui->cbPrichina, &QComboBox::currentIndexChanged, this,
            &WithdrawalTab::cbPrichinaChange);
    connect(ui->cbVidDoc, &QComboBox::currentIndexChanged, this, &WithdrawalTab::showFields);
    connect(ui->cbOKSM, &QComboBox::currentIndexChanged, this, &WithdrawalTab::cbOKSMChange);
    connect(ui->ckbTabPrice, &QCheckBox::toggled, this, &WithdrawalTab::showPriceColumns);
    connect(&m_state.codeTable, &CodeTable::headerDataChanged, this,
            &WithdrawalTab::showPriceColumns);
    connect(&m_state.codeTable, &CodeTable::contentChanged, this, &WithdrawalTab::showPriceColumns);
    connect(ui->edPriceWB, &QLineEdit::editingFinished, this, [this] {
        ui->edPriceWB->setText(moneyText(toKopecks(ui->edPriceWB->text()).value_or(0)));
    });
    connect(ui->eOpisan, &QLineEdit::textEdited, this, &WithdrawalTab::eOpisanChange);
    connect(ui->edPokINN, &QLineEdit::textEdited, this, &WithdrawalTab::edPokINNChange);
    for (QLineEdit *field : {ui->DocVivod, ui->edNameDoc, ui->edINNexp, ui->edPokINN, ui->eOpisan})
        connect(field, &QLineEdit::textChanged, this, &WithdrawalTab::showValidity);

    // What was typed belongs to the codes that are now replaced. Typed before there were any, it
    // belongs to those that come.
    connect(&m_state.codeTable, &CodeTable::modelAboutToBeReset, this, [this] {
        if (m_state.codeTable.hasCodes())
            startDocument();
    });
    connect(&m_state.codeTable, &CodeTable::sourceChanged, this, [this] { rowChosen(0); });

    showGroup(m_state.group.group());
    restoreSettings();
    showPriceColumns();
    showAvailability({});
}

WithdrawalTab::~WithdrawalTab() = default;

void WithdrawalTab::restoreSettings()
{
    const Settings &settings = m_state.settings;
    select(ui->cbPrichina, settings.ReadInteger("RECEIPT", "VidReceipt"));
    select(ui->cbVidDoc, settings.ReadInteger("RECEIPT", "VidDok"));
    ui->edPriceWB->setText(
        moneyText(toKopecks(settings.ReadString("RECEIPT", "Price")).value_or(0)));
    select(ui->cbOKSM, settings.ReadInteger("RECEIPT", "Country"));
    ui->edINNexp->setText(settings.ReadString("RECEIPT", "INN_Cross"));
    cbOKSMChange();
}

void WithdrawalTab::showAvailability(const Availability &available)
{
    const bool salesReport = isMarketplace(available.source);
    if (salesReport != m_salesReport) {
        m_salesReport = salesReport;
        if (salesReport)
            ui->cbPrichina->setCurrentText(RemoteSale);
        startDocument();
        rowChosen(0);
    }
    ui->imgWB->setVisible(available.source == TableSource::WB);
    ui->imgOZ->setVisible(available.source == TableSource::OZ);

    ui->sbVivodXml->setEnabled(available.hasCodes && !salesReport);
    ui->sbVivod->setEnabled(!salesReport);
    ui->sbVivod->setVisible(available.hasCodes && available.tokenValid);
    disableUnbuilt();
}

void WithdrawalTab::disableUnbuilt()
{
    for (QWidget *button : {ui->sbVivodXml, ui->sbVivod, ui->sbCheckWB, ui->sbVivodWB})
        button->setEnabled(false);
}

void WithdrawalTab::showGroup(const ProductGroup &group)
{
    if (group.withdrawalReasons == m_reasons)
        return;
    m_reasons = group.withdrawalReasons;
    ui->cbPrichina->clear();
    ui->cbPrichina->addItems(m_reasons);
}

void WithdrawalTab::startDocument()
{
    ui->DocVivod->clear();
    ui->DateSpisan->setDate(now().date());
    ui->edPriceWB->setText("0,00");
    cbPrichinaChange();
}

void WithdrawalTab::rowChosen(int row)
{
    if (!m_salesReport)
        return;
    const CodeFacts sale = factsOf(m_state.codeTable, row);
    ui->edCisWB->setText(sale.identifier);
    ui->DocVivod->setText(sale.receiptNumber);
    ui->edPriceWB->setText(fullAmount(sale.price).remove(','));
    const QString date = trimmedText(sale.receiptDate);
    if (!date.isEmpty())
        ui->DateSpisan->setDate(saleDate(date));
}

void WithdrawalTab::cbPrichinaChange()
{
    const WithdrawalReason &reason = withdrawalReason(ui->cbPrichina->currentText());
    const QStringList kinds = m_salesReport ? QStringList{"Кассовый чек"} : reason.documentKinds;
    {
        const QSignalBlocker blocker(ui->cbVidDoc);
        ui->cbVidDoc->clear();
        ui->cbVidDoc->addItems(kinds);
    }
    ui->cbVidDoc->setEnabled(kinds.size() > 1);

    ui->eOpisan->clear();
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
    showValidity();
}

void WithdrawalTab::showFields()
{
    const WithdrawalReason &reason = withdrawalReason(ui->cbPrichina->currentText());
    const bool sale = m_salesReport;

    ui->cbPrichina->setEnabled(!sale);
    ui->lVivod->setRowVisible(ui->cbVidDoc, ui->cbVidDoc->count() > 0);
    ui->pNameDocVivod->setVisible(ui->cbVidDoc->currentText() == OtherDocument);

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
    ui->CBList->setVisible(ui->CBList->count() > 0);
}

void WithdrawalTab::cbOKSMChange()
{
    static const int lengths[] = {9, 14, 12, 8}; // as cbOKSM lists the countries
    const int length = lengths[ui->cbOKSM->currentIndex()];
    if (ui->edINNexp->text().size() != length)
        ui->edINNexp->clear();
    ui->edINNexp->setMaxLength(length);
}

void WithdrawalTab::eOpisanChange()
{
    if (!withdrawalReason(ui->cbPrichina->currentText()).stateContract)
        return;
    // Copied ids come with blanks.
    QString id = ui->eOpisan->text();
    id.removeIf([](QChar c) { return c < '0' || c > '9'; });
    id.truncate(ContractIdLength);
    if (id != ui->eOpisan->text())
        ui->eOpisan->setText(id);
}

void WithdrawalTab::edPokINNChange()
{
    const QString inn = ui->edPokINN->text();
    showFound(ui->edPokName, CheckINN(inn) ? companyName(inn) : QString());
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
    if (titles == m_priceColumns)
        return;
    m_priceColumns = titles;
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
    showValid(ui->edINNexp, ui->edINNexp->text().size() == ui->edINNexp->maxLength());
    showValid(ui->edPokINN, ui->edPokINN->text().isEmpty() ? reason.buyer != Buyer::Required
                                                           : CheckINN(ui->edPokINN->text()));
    showValid(ui->eOpisan, reason.stateContract ? ui->eOpisan->text().size() == ContractIdLength
                                                : filled(ui->eOpisan));
}
