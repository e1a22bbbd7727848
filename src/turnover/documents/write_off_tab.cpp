#include "write_off_tab.h"
#include "ui_write_off_tab.h"

#include "dates.h"
#include "fields.h"
#include "text.h"

WriteOffTab::WriteOffTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::WriteOffTab>())
{
    ui->setupUi(this);
    ui->DateKill->setDate(now().date());

    const auto showNumber = [this] {
        showValid(ui->DocKill, !trimmedText(ui->DocKill->text()).isEmpty());
    };
    connect(ui->DocKill, &QLineEdit::textChanged, this, showNumber);
    connect(ui->cbRano, &QCheckBox::toggled, this, &WriteOffTab::cbRanoClick);
    connect(ui->cbVidAkt, &QComboBox::currentIndexChanged, this, &WriteOffTab::cbVidAktSelect);
    showNumber();
    cbRanoClick();
    cbVidAktSelect();
}

WriteOffTab::~WriteOffTab() = default;

void WriteOffTab::showAvailability(const Availability &available)
{
    ui->sbKill->setVisible(available.hasCodes && available.tokenValid);
    disableUnbuilt();
}

/// What can't be used yet because the work behind it is not written.
void WriteOffTab::disableUnbuilt()
{
    ui->sbKill->setEnabled(false);
}

void WriteOffTab::cbRanoClick()
{
    const bool early = ui->cbRano->isChecked();
    ui->pSpisanie->setVisible(!early);
    ui->pAkt->setVisible(early);
}

void WriteOffTab::cbVidAktSelect()
{
    ui->edNamePD->setVisible(ui->cbVidAkt->currentIndex() == 1); // "Прочее"
}
