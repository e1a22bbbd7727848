/*
 * Shows a page setup in four number boxes and reads it back from them. Closing with either button
 * leaves the boxes as they are, so the caller has to check the dialog's result before it uses
 * setup().
 */
#include "report_preview_page.h"
#include "ui_report_preview_page.h"

ReportPreviewPage::ReportPreviewPage(const PageSetup &present, const PageSetup &usual,
                                     QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::ReportPreviewPage>())
{
    ui->setupUi(this);
    fill(present);
    // Captured by value, as the button is pressed after the constructor has returned and its
    // reference may be gone.
    connect(ui->pbReset, &QPushButton::clicked, this, [this, usual] { fill(usual); });
    connect(ui->pbOk, &QPushButton::clicked, this, &QDialog::accept);
    connect(ui->pbCancel, &QPushButton::clicked, this, &QDialog::reject);
}

ReportPreviewPage::~ReportPreviewPage() = default;

void ReportPreviewPage::fill(const PageSetup &setup)
{
    ui->sbWidth->setValue(setup.paper.width());
    ui->sbHeight->setValue(setup.paper.height());
    ui->sbRight->setValue(setup.shift.x());
    ui->sbDown->setValue(setup.shift.y());
}

PageSetup ReportPreviewPage::setup() const
{
    return {{ui->sbWidth->value(), ui->sbHeight->value()},
            {ui->sbRight->value(), ui->sbDown->value()}};
}
