#include "atk_tab.h"
#include "ui_atk_tab.h"

#include "fields.h"
#include "text.h"

#include <QLineEdit>

namespace
{
enum DocumentKind { Forming, Transformation, Dissolution };
constexpr int atkLength = 25;
} // namespace

AtkTab::AtkTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::AtkTab>())
{
    ui->setupUi(this);
    ui->cbATK_A->lineEdit()->setMaxLength(atkLength);
    const auto showLength = [this](const QString &text) {
        showValid(ui->cbATK_A, trimmedText(text).size() == atkLength);
    };
    connect(ui->cbATK_A, &QComboBox::editTextChanged, this, showLength);
    showLength({});

    connect(ui->cBoxATK, &QComboBox::currentIndexChanged, this, &AtkTab::cBoxATKChange);
    cBoxATKChange();
    showAvailability({});
}

AtkTab::~AtkTab() = default;

void AtkTab::showAvailability(const Availability &available)
{
    ui->sbATK_XML->setEnabled(available.hasCodes);
    ui->btnATK->setVisible(available.hasCodes && available.tokenValid);
    ui->sbAtkGet->setEnabled(available.tokenValid);
    disableUnbuilt();
}

void AtkTab::disableUnbuilt()
{
    for (QWidget *button : {ui->sbATK_XML, ui->btnATK, ui->sbAtkGet})
        button->setEnabled(false);
}

void AtkTab::cBoxATKChange()
{
    const int kind = ui->cBoxATK->currentIndex();
    ui->sbATK_XML->setVisible(kind == Forming);
    ui->lKind->setRowVisible(ui->pKodATK, kind != Forming);
    ui->lKind->setRowVisible(ui->pTipATK, kind == Transformation);
}
