/*
 * Sets up a query of documents or cash receipts over a period that starts as the last month up to
 * today. The button's caption follows the entry that is chosen in the combo box.
 */
#include "document_query_panel.h"
#include "ui_document_query_panel.h"

#include "dates.h"

namespace
{
/// The entries of `cbTipDoc` that are no documents.
bool isReceipt(int type)
{
    // These are positions in the combo box, so its entries can't be reordered without changing
    // this test. Indexes 1 and 28 are receipts; 0, 2 and 27 are documents, and so is -1, which
    // means that nothing is chosen.
    return type == 1 || type >= 28;
}
} // namespace

DocumentQueryPanel::DocumentQueryPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::DocumentQueryPanel>())
{
    ui->setupUi(this);
    const QDate today = now().date();
    // addMonths() keeps within the shorter month: 31 March gives the last day of February.
    ui->dtDokN->setDate(today.addMonths(-1));
    ui->dtDokE->setDate(today);
    connect(ui->cbTipDoc, &QComboBox::currentIndexChanged, this,
            &DocumentQueryPanel::cbTipDocSelect);
    cbTipDocSelect();
    disableUnfinished();
}

DocumentQueryPanel::~DocumentQueryPanel() = default;

void DocumentQueryPanel::cbTipDocSelect()
{
    ui->sbAllDok->setText(isReceipt(ui->cbTipDoc->currentIndex()) ? u"Запросить кассовые чеки"_qs
                                                                  : u"Запросить документы"_qs);
}

void DocumentQueryPanel::disableUnfinished()
{
    ui->sbAllDok->setEnabled(false);
}
