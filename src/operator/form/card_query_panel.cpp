/*
 * Lets the user choose between published cards and all cards, and keeps the request button's
 * caption in step with that choice. The check box drives the caption through its toggled signal.
 * shown() reads the stored setting again and may tick the box itself, which changes the caption by
 * the same path.
 */
#include "card_query_panel.h"
#include "ui_card_query_panel.h"

#include "program_state.h"

CardQueryPanel::CardQueryPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::CardQueryPanel>())
{
    ui->setupUi(this);
    connect(ui->cbOnlyPub, &QCheckBox::toggled, this, &CardQueryPanel::cbOnlyPubClick);
    // The signal tells of changes alone, so the first caption has to be set by a direct call.
    cbOnlyPubClick();
    disableUnfinished();
}

CardQueryPanel::~CardQueryPanel() = default;

void CardQueryPanel::shown()
{
    // Only who may order codes for unpublished cards has a use for them.
    const bool choosable = state().settings.ReadBool("Application", "Suz_notPablic");
    ui->cbOnlyPub->setEnabled(choosable);
    if (!choosable)
        ui->cbOnlyPub->setChecked(true);
}

void CardQueryPanel::cbOnlyPubClick()
{
    ui->sbGetGtin->setText(ui->cbOnlyPub->isChecked() ? u"Запросить опубликованные карточки"_qs
                                                      : u"Запросить все карточки"_qs);
}

void CardQueryPanel::disableUnfinished()
{
    ui->sbGetGtin->setEnabled(false);
}
