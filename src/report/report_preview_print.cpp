/*
 * Lets the user choose a printer, the copies and the pages to print. The constructor fills the
 * lists and labels, and choose() stands between the OK button and accept(), so the dialog closes
 * as accepted from there when the chosen pages yield at least one number. The caller then reads
 * printer(), copies() and pageRange().
 */
#include "report_preview_print.h"
#include "ui_report_preview_print.h"

#include "colours.h"
#include "page_range.h"
#include "report_output.h"

#include <QPrinterInfo>

ReportPreviewPrint::ReportPreviewPrint(int currentPage, int firstPage, int lastPage,
                                       const QString &printer, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::ReportPreviewPrint>())
    , m_currentPage(currentPage)
    , m_firstPage(firstPage)
    , m_lastPage(lastPage)
{
    ui->setupUi(this);
    ui->cbPrinter->addItems(QPrinterInfo::availablePrinterNames());
    // The usual printer goes in first: where the list cannot be edited, the next call changes
    // nothing if the name is absent.
    ui->cbPrinter->setCurrentText(QPrinterInfo::defaultPrinterName());
    ui->cbPrinter->setCurrentText(printer);
    ui->rbAll->setText(QString("&Все (%1)").arg(lastPage - firstPage + 1));
    ui->rbCurrent->setText(QString("&Текущая (%1)").arg(currentPage));
    ui->leRange->setPlaceholderText(example());
    setTone(ui->lbHint, Tone::Bad);
    ui->lbHint->hide();
    if (ui->cbPrinter->count() == 0) {
        ui->lbHint->setText(missingPrinter({}));
        ui->lbHint->show();
        ui->pbOk->setEnabled(false);
    }
    // textEdited comes from typing, not from setText(). The click selects the range button and,
    // through the next connection, keeps the focus in the field.
    connect(ui->leRange, &QLineEdit::textEdited, ui->rbRange, [this] { ui->rbRange->click(); });
    connect(ui->rbRange, &QRadioButton::clicked, ui->leRange, qOverload<>(&QWidget::setFocus));
    connect(ui->pbOk, &QPushButton::clicked, this, &ReportPreviewPrint::choose);
    connect(ui->pbCancel, &QPushButton::clicked, this, &QDialog::reject);
}

ReportPreviewPrint::~ReportPreviewPrint() = default;

QString ReportPreviewPrint::printer() const
{
    return ui->cbPrinter->currentText();
}

int ReportPreviewPrint::copies() const
{
    return ui->sbCopies->value();
}

QString ReportPreviewPrint::pageRange() const
{
    // An empty result also comes from a blank range field; choose() tells the two apart.
    if (ui->rbAll->isChecked())
        return {};
    return ui->rbCurrent->isChecked() ? QString::number(m_currentPage)
                                      : ui->leRange->text().trimmed();
}

QString ReportPreviewPrint::example() const
{
    // With a first page of 3 this gives "3,5-7".
    return QString("%1,%2-%3").arg(m_firstPage).arg(m_firstPage + 2).arg(m_firstPage + 4);
}

void ReportPreviewPrint::choose()
{
    // A blank range is refused here, or it would pass for all pages.
    const bool isNamed = !ui->rbRange->isChecked() || !pageRange().isEmpty();
    if (isNamed && !numbersOfRange(pageRange(), m_firstPage, m_lastPage).isEmpty()) {
        accept();
        return;
    }
    const QString unread = ui->rbRange->isChecked() ? unreadPartOfRange(pageRange()) : QString();
    ui->lbHint->setText((unread.isEmpty() ? QString() : "Непонятно: «" + unread + "». ") +
                        "Укажите номера от " + QString::number(m_firstPage) + " до " +
                        QString::number(m_lastPage) + ", например " + example() + ".");
    ui->lbHint->show();
    ui->leRange->setFocus();
    ui->leRange->selectAll();
}
