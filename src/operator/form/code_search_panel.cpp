/*
 * Prepares the entry fields for a query of codes and offers a button that tells about one code.
 * The button stays hidden until offerCodeInformation() gives it a function. showAvailability()
 * then enables it while the code table has codes and the session's token is valid, and runs again
 * when either the table or the session reports a change.
 */
#include "code_search_panel.h"
#include "ui_code_search_panel.h"

#include "dates.h"
#include "fields.h"
#include "program_state.h"

CodeSearchPanel::CodeSearchPanel(const OperatorParts &parts, QWidget *parent)
    : OperatorPanel(parts, parent)
    , ui(std::make_unique<Ui::CodeSearchPanel>())
{
    ui->setupUi(this);
    keepDigits(ui->GtEdit, 14);
    keepDigits(ui->InnEdit, 12);
    ui->dtEmisEnd->setDate(now().date());

    // The dates keep their place, or the form would jump with every click.
    QSizePolicy policy = ui->pDateEmis->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    ui->pDateEmis->setSizePolicy(policy);
    ui->pDateEmis->hide();
    // The signal tells of changes alone, so the hide() above has to agree with the state in which
    // the box starts.
    connect(ui->cbDateEmis, &QCheckBox::toggled, ui->pDateEmis, &QWidget::setVisible);
    disableUnfinished();

    ui->btnInfoOneKM->hide();
    connect(&state().codeTable, &CodeTable::contentChanged, this,
            &CodeSearchPanel::showAvailability);
    connect(&state().session, &Session::changed, this, &CodeSearchPanel::showAvailability);
    showAvailability();
}

CodeSearchPanel::~CodeSearchPanel() = default;

void CodeSearchPanel::offerCodeInformation(const std::function<void()> &show)
{
    // Each call adds a connection, so after a second call one click would run both functions.
    connect(ui->btnInfoOneKM, &QPushButton::clicked, this, show);
    ui->btnInfoOneKM->show();
}

void CodeSearchPanel::showAvailability()
{
    ui->btnInfoOneKM->setEnabled(state().codeTable.hasCodes() && state().session.TokenValid());
}

void CodeSearchPanel::disableUnfinished()
{
    ui->btnGetMyCIS->setEnabled(false);
}
