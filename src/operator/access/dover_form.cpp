/*
 * Asks for an organisation by radio buttons, or by a field for the INN when none is offered. The
 * constructor makes the buttons in the order of m_offered, and takeCompany() goes back from the
 * checked button to its INN by position.
 */
#include "dover_form.h"
#include "ui_dover_form.h"

#include "fields.h"

#include <QRadioButton>
#include <QScreen>
#include <QScrollBar>

// These window flags leave out the close button. Escape still rejects the dialog, which the caller
// takes as no answer.
TDoverForm::TDoverForm(const QList<GrantingOrganisation> &offered, const QString &inn,
                       QWidget *parent)
    : QDialog(parent, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint)
    , ui(std::make_unique<Ui::TDoverForm>())
    , m_offered(offered)
{
    ui->setupUi(this);
    keepDigits(ui->edInnMcd, 12);
    ui->sbGrupp->setVisible(!offered.isEmpty());
    ui->edInnMcd->setVisible(offered.isEmpty());
    if (offered.isEmpty()) {
        ui->pNameForm->setText("Введите ИНН организации, от имени которой будете работать");
        ui->edInnMcd->setFocus();
    } else {
        ui->pNameForm->setText("Выберите организацию от имени которой будете работать");
        QRadioButton *chosen = nullptr;
        for (const GrantingOrganisation &organisation : offered) {
            // An ampersand in a name is no shortcut.
            auto *button = new QRadioButton(organisation.text().replace("&", "&&"), ui->RRGrupp);
            ui->organisations->addWidget(button);
            // The first button is the fallback, and a matching INN replaces it: with A, B, C
            // offered and B given, A is taken first, then B. As the list isn't empty here, chosen
            // is set after the loop.
            if (!chosen || organisation.inn == inn)
                chosen = button;
        }
        ui->organisations->addStretch();
        chosen->setChecked(true);
        chosen->setFocus();

        // All of a short list is visible, a long one scrolls.
        const QSize list = ui->RRGrupp->sizeHint();
        // The width includes the vertical scroll bar, so that it doesn't cover the names. On a
        // screen 1920 wide the minimum width is at most 1440.
        ui->sbGrupp->setMinimumSize(
            qMin(list.width() + ui->sbGrupp->verticalScrollBar()->sizeHint().width(),
                 screen()->availableSize().width() * 3 / 4),
            qMin(list.height(), 340));
    }
    connect(ui->Button1, &QPushButton::clicked, this, &TDoverForm::Button1Click);
    adjustSize();
}

TDoverForm::~TDoverForm() = default;

void TDoverForm::takeCompany()
{
    if (m_offered.isEmpty()) {
        m_inn = ui->edInnMcd->text();
        // An INN has 10 digits for an organisation and 12 for a person. With another length the
        // dialog stays open.
        if (m_inn.size() == 10 || m_inn.size() == 12)
            accept();
        return;
    }
    const QList<QRadioButton *> buttons = ui->RRGrupp->findChildren<QRadioButton *>();
    for (qsizetype i = 0; i < buttons.size(); ++i) {
        if (buttons[i]->isChecked())
            m_inn = m_offered[i].inn;
    }
    accept();
}
