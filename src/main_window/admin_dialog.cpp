#include "admin_dialog.h"
#include "ui_admin_dialog.h"

#include "busy.h"
#include "dialogs.h"
#include "machine_settings.h"

#include <QFileInfo>

TAdminForm::TAdminForm(MachineSettings &settings, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TAdminForm>())
    , m_settings(settings)
    , m_isFirstUse(!settings.hasPassword())
{
    ui->setupUi(this);
    ui->Edit1->setText(settings.PrintJournalPath());
    connect(ui->BitBtn1, &QPushButton::clicked, this, &TAdminForm::BitBtn1Click);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &QDialog::reject);
    connect(ui->Button1, &QPushButton::clicked, this, &TAdminForm::Button1Click);
    for (const QLineEdit *field : {ui->edParol, ui->edParolDuble, ui->Edit1})
        connect(field, &QLineEdit::textChanged, this, &TAdminForm::updateButton);
    showRow(ui->passwordRow, ui->edParol);
}

TAdminForm::~TAdminForm() = default;

void TAdminForm::showRow(QWidget *row, QWidget *field)
{
    ui->rows->setCurrentWidget(row);
    field->setFocus();
    updateButton();
}

/// An empty field leads nowhere, save that a stored path need not be changed.
void TAdminForm::updateButton()
{
    const QWidget *row = ui->rows->currentWidget();
    const bool isFilled = row == ui->passwordRow ? !ui->edParol->text().isEmpty()
                          : row == ui->repeatRow ? !ui->edParolDuble->text().isEmpty()
                                                 : !ui->Edit1->text().trimmed().isEmpty();
    ui->BitBtn1->setEnabled(isFilled || (row == ui->pathRow && !m_isFirstUse));
}

void TAdminForm::takeEntry()
{
    if (ui->rows->currentWidget() == ui->passwordRow)
        checkPassword();
    else if (ui->rows->currentWidget() == ui->repeatRow)
        checkRepeat();
    else
        storePath();
}

void TAdminForm::checkPassword()
{
    if (m_isFirstUse) {
        showRow(ui->repeatRow, ui->edParolDuble);
        return;
    }
    bool isRight = false;
    {
        const Busy busy(this);
        isRight = m_settings.isPassword(ui->edParol->text());
    }
    if (isRight)
        showRow(ui->pathRow, ui->Edit1);
    else
        reject();
}

void TAdminForm::checkRepeat()
{
    if (ui->edParolDuble->text() == ui->edParol->text()) {
        showRow(ui->pathRow, ui->Edit1);
        return;
    }
    showError(this, "Введенные пароли не совпадают!");
    reject();
}

void TAdminForm::storePath()
{
    const QString path = ui->Edit1->text().trimmed();
    bool stored = true;
    if (m_isFirstUse)
        stored = m_settings.setPasswordAndPath(ui->edParol->text(), path);
    else if (!path.isEmpty() && path != m_settings.PrintJournalPath())
        stored = m_settings.setPrintJournalPath(path);
    if (stored)
        accept();
}

void TAdminForm::chooseLogFile()
{
    const QFileInfo present(ui->Edit1->text());
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        this, {.title = "Выбор файла для ведения лога печати",
               .folder = present.fileName().isEmpty() ? QString() : present.path(),
               .fileName = present.fileName(),
               .filters = {"Файлы сохранения истории печати кодов (*.log)"},
               .suffix = "log"});
    if (!chosen.names.isEmpty())
        ui->Edit1->setText(chosen.names.first());
}
