#include "card_query_panel.h"
#include "ui_card_query_panel.h"

#include "dialogs.h"
#include "goods_request.h"
#include "gtin_list.h"
#include "journal.h"
#include "program_state.h"

#include <QFile>

CardQueryPanel::CardQueryPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::CardQueryPanel>())
{
    ui->setupUi(this);
    connect(ui->cbOnlyPub, &QCheckBox::toggled, this, &CardQueryPanel::cbOnlyPubClick);
    cbOnlyPubClick();
    connect(ui->sbGetGtin, &QPushButton::clicked, this, &CardQueryPanel::sbGetGtinClick);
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

void CardQueryPanel::sbGetGtinClick()
{
    emit errorText({});
    if (QFile::exists(gtinListFile(state())) &&
        Dialogs::instance().message(
            this, {.icon = QMessageBox::Question,
                   .title = "Подтверждение запроса GTIN",
                   .text = "Для Вашего ИНН уже есть сохраненные GTIN.\r\n\r\nВы уверены, что "
                           "хотите запросить их заново?",
                   .buttons = QMessageBox::Yes | QMessageBox::No}) != QMessageBox::Yes) {
        journal().showSavedGoods();
        return;
    }

    const Cards cards = ui->cbOnlyPub->isChecked() ? Cards::Published : Cards::All;
    GoodsList list = requestGoods(this, exchange(), cards);
    if (!list.rows.empty())
        journal().show(ZakazGridMode::GTIN, list.titles, std::move(list.rows), {}, list.message);
    if (!list.message.isEmpty()) {
        emit errorText(list.message);
        showMessage(this, list.message);
    }
}
