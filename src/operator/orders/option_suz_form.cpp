#include "option_suz_form.h"
#include "ui_option_suz_form.h"

#include "dialogs.h"
#include "order_group.h"
#include "settings.h"

#include <algorithm>

namespace
{
bool anyTicked(const QList<QCheckBox *> &boxes)
{
    return std::any_of(boxes.begin(), boxes.end(), [](QCheckBox *box) { return box->isChecked(); });
}
} // namespace

TOptionSUZform::TOptionSUZform(Settings &settings, const OrderGroup &group, bool closesAll,
                               QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TOptionSUZform>())
    , m_settings(settings)
    , m_group(group)
{
    ui->setupUi(this);
    load(general());
    ui->cbKillZakaz->setChecked(closesAll);
    cbMyFolderClick();

    const bool namesGoods = !fileNames().isEmpty();
    ui->gbFiles->setVisible(namesGoods);
    ui->gbLp->setVisible(m_group.tellsLook);
    ui->gbMilk->setVisible(m_group.tellsPackage);
    ui->cbNewNameTovar->setChecked(namesGoods && settings.ReadBool("SUZ", "NewNameFile", true));
    if (ui->cbNewNameTovar->isChecked())
        load(fileNames());
    cbNewNameTovarClick();

    connect(ui->cbMyFolder, &QCheckBox::clicked, this, &TOptionSUZform::cbMyFolderClick);
    for (const QCheckBox *box : {ui->cbName, ui->cbInn, ui->cbDate})
        connect(box, &QCheckBox::clicked, this, &TOptionSUZform::cbNameClick);
    connect(ui->cbNewNameTovar, &QCheckBox::clicked, this, &TOptionSUZform::cbNewNameTovarClick);
    for (const QCheckBox *box : {ui->cbNameLp, ui->cbColorLp, ui->cbSizeLp})
        connect(box, &QCheckBox::clicked, this, &TOptionSUZform::cbNameLpClick);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TOptionSUZform::SpeedButton1Click);
    connect(ui->SpeedButton2, &QPushButton::clicked, this, &QDialog::reject);
}

TOptionSUZform::~TOptionSUZform() = default;

bool TOptionSUZform::closesAll() const
{
    return ui->cbKillZakaz->isChecked();
}

QList<TOptionSUZform::Option> TOptionSUZform::general() const
{
    return {{ui->cbNotPub, "Application", "Suz_notPablic"},
            {ui->cbMyDir, "Application", "Suz_myDir"},
            {ui->cbMyFolder, "Application", "Suz_myFolder"},
            {ui->cbDialog, "Application", "Suz_dialog"},
            {ui->cbName, "Application", "Suz_fileName"},
            {ui->cbInn, "Application", "Suz_fileInn"},
            {ui->cbDate, "Application", "Suz_fileDate"}};
}

QList<TOptionSUZform::Option> TOptionSUZform::fileNames() const
{
    if (m_group.tellsLook) {
        return {{ui->cbNameLp, "SUZ", "Namelp", true},
                {ui->cbColorLp, "SUZ", "Colorlp", true},
                {ui->cbSizeLp, "SUZ", "Sizelp", true}};
    }
    if (m_group.tellsPackage) {
        return {{ui->cbNameTovar, "SUZ", "Name_File"},
                {ui->cbPackTovar, "SUZ", "P_one"},
                {ui->cbVolumeTovar, "SUZ", "P_two"},
                {ui->cbFatTovar, "SUZ", "P_tree"}};
    }
    return {};
}

void TOptionSUZform::load(const QList<Option> &options)
{
    for (const Option &option : options)
        option.box->setChecked(
            m_settings.ReadBool(option.section, option.key, option.defaultValue));
}

void TOptionSUZform::store(const QList<Option> &options)
{
    for (const Option &option : options)
        m_settings.WriteBool(option.section, option.key, option.box->isChecked());
}

void TOptionSUZform::cbMyFolderClick()
{
    for (QCheckBox *box : {ui->cbName, ui->cbInn, ui->cbDate})
        box->setEnabled(ui->cbMyFolder->isChecked());
}

void TOptionSUZform::cbNameClick()
{
    ui->cbMyFolder->setChecked(anyTicked({ui->cbName, ui->cbInn, ui->cbDate}));
    cbMyFolderClick();
}

void TOptionSUZform::cbNewNameTovarClick()
{
    for (QCheckBox *box : {ui->cbNameLp, ui->cbColorLp, ui->cbSizeLp, ui->cbNameTovar,
                           ui->cbPackTovar, ui->cbVolumeTovar, ui->cbFatTovar})
        box->setEnabled(ui->cbNewNameTovar->isChecked());
}

void TOptionSUZform::cbNameLpClick()
{
    ui->cbNewNameTovar->setChecked(anyTicked({ui->cbNameLp, ui->cbColorLp, ui->cbSizeLp}));
    cbNewNameTovarClick();
}

void TOptionSUZform::storeOptions()
{
    if (ui->cbMyFolder->isChecked() && !anyTicked({ui->cbName, ui->cbInn, ui->cbDate})) {
        showMessage(this, "Вы выбрали сохранение заказов в отдельных папках но не указали\r\n"
                          "из каких данных формировать название папки (Пользователь, ИНН, дата?)");
        ui->cbDate->setChecked(true);
        ui->cbInn->setChecked(true);
        return;
    }
    if (ui->cbNewNameTovar->isChecked() &&
        !anyTicked({ui->cbNameLp, ui->cbColorLp, ui->cbSizeLp})) {
        showMessage(this, "Вы выбрали опцию переименования файлов заказов но не указали \r\n"
                          "из каких данных формировать название (Наименование, цвет, размер?)");
        ui->cbNameLp->setChecked(true);
        ui->cbColorLp->setChecked(true);
        return;
    }

    store(general());
    if (!fileNames().isEmpty()) {
        m_settings.WriteBool("SUZ", "NewNameFile", ui->cbNewNameTovar->isChecked());
        if (ui->cbNewNameTovar->isChecked())
            store(fileNames());
    }
    accept();
}
