/*
 * Changes prices and VAT for the lines of an invoice in one go, either from the choices in the
 * dialog or from a price file that the user fills in elsewhere. showChoices() keeps the inputs in
 * step with the boxes that govern them. Both ways check their input first and hand the result to
 * the line model in one edit() before the dialog closes, so refused input leaves the lines as they
 * were. The template for the price file is written from the same lines.
 */
#include "edit_table_form.h"
#include "ui_edit_table_form.h"

#include "busy.h"
#include "code_lines.h"
#include "dialogs.h"
#include "fields.h"
#include "line_changes.h"
#include "money.h"
#include "program_state.h"
#include "text.h"
#include "upd_line_model.h"
#include "whole_file.h"

#include <QFile>

namespace
{
// The workbook has to stay the first filter in both lists; the code treats each other choice as
// text.
constexpr int Workbook = 0; ///< place of the filter in both file dialogs
} // namespace

TditTableEDOfrm::TditTableEDOfrm(ProgramState &state, UpdLineModel &lines, bool isBuyout,
                                 QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TditTableEDOfrm>())
    , m_state(state)
    , m_lines(lines)
    , m_isBuyout(isBuyout)
{
    ui->setupUi(this);
    QPalette warning = ui->lbWarning->palette();
    warning.setColor(QPalette::Window, QColor(200, 0, 0));
    warning.setColor(QPalette::WindowText, Qt::white);
    ui->lbWarning->setPalette(warning);
    // A label doesn't paint its own background by default, and the red would not show.
    ui->lbWarning->setAutoFillBackground(true);
    ui->cbNdsVkl->setChecked(isBuyout);
    ui->cbStavkaNds->addItems(vatRates());

    // One price and a percentage exclude each other.
    connect(ui->cbPriceAll, &QCheckBox::clicked, this,
            [this] { ui->cbPercent->setChecked(false); });
    connect(ui->cbPercent, &QCheckBox::clicked, this,
            [this] { ui->cbPriceAll->setChecked(false); });
    // Connected to toggled, not clicked: a box that is unticked by the code above emits no
    // clicked, yet its input has to be disabled as well.
    for (const QCheckBox *box : {ui->cbPriceAll, ui->cbPercent, ui->cbNalogSt})
        connect(box, &QCheckBox::toggled, this, &TditTableEDOfrm::showChoices);
    connect(ui->cbStavkaNds, &QComboBox::currentIndexChanged, this, &TditTableEDOfrm::showChoices);
    keepPrice(ui->edPriceAll);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TditTableEDOfrm::SpeedButton1Click);
    connect(ui->SpeedButton2, &QPushButton::clicked, this, &QDialog::reject);
    connect(ui->sbXlsx, &QPushButton::clicked, this, &TditTableEDOfrm::sbXlsxClick);
    connect(ui->sbOpenXls, &QPushButton::clicked, this, &TditTableEDOfrm::sbOpenXlsClick);
    // The boxes were set before the connections existed, so the first state has to be applied by
    // hand.
    showChoices();
}

TditTableEDOfrm::~TditTableEDOfrm() = default;

void TditTableEDOfrm::showChoices()
{
    const bool setsPrice = ui->cbPriceAll->isChecked();
    const bool setsRate = ui->cbNalogSt->isChecked();
    ui->edPriceAll->setEnabled(setsPrice);
    ui->cbPriceNul->setEnabled(setsPrice);
    ui->edPercent->setEnabled(ui->cbPercent->isChecked());
    ui->cbStavkaNds->setEnabled(setsRate);
    // For a buyout the constructor ticks this box and it stays locked, in line with
    // applyChanges(), which takes VAT as included there whatever the box says.
    ui->cbNdsVkl->setEnabled(setsRate && !m_isBuyout);
    ui->cbNdsVkl->setVisible(ui->cbStavkaNds->currentIndex() > 0);
}

void TditTableEDOfrm::applyChanges()
{
    // The box is hidden for goods without VAT, so its tick is no decision there.
    const bool isVatIncluded =
        m_isBuyout || (ui->cbNdsVkl->isChecked() && ui->cbStavkaNds->currentIndex() > 0);
    LineChanges changes;
    if (ui->cbPriceAll->isChecked()) {
        // Checked before the settings and the lines are touched, so a price that isn't a number
        // changes nothing.
        changes.price = toKopecks(ui->edPriceAll->text());
        if (!changes.price) {
            showMessage(this, "Укажите цену числом, например 4500,50");
            ui->edPriceAll->setFocus();
            return;
        }
    }
    changes.onlyWherePriceIsZero = ui->cbPriceNul->isChecked();
    // The percentage is held in hundredths: 12.5 becomes 1250. Rounding is needed because 0.29 *
    // 100 comes out just below 29 in binary, and a plain cast would make it 28.
    if (ui->cbPercent->isChecked())
        changes.percentOff = qRound(ui->edPercent->value() * 100);
    if (ui->cbNalogSt->isChecked()) {
        changes.vatRate = ui->cbStavkaNds->currentText();
        changes.isVatIncluded = isVatIncluded;
        // The rate is remembered for the participant by his INN; a price or percentage is not.
        if (const QString inn = m_state.participant.inn(); !inn.isEmpty()) {
            m_state.settings.WriteString(inn, "SnoWB", changes.vatRate);
            m_state.settings.WriteString(inn, "SnoWBvkl", isVatIncluded ? u"1"_qs : u"0"_qs);
        }
    }
    m_lines.edit(
        [this, &changes](QVector<UpdLine> &lines) { apply(changes, lines, m_lines.priceKind()); });
    accept();
}

void TditTableEDOfrm::sbXlsxClick()
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        this, {.title = "Сохранить шаблон",
               .fileName = "Шаблон для загрузки цен в УПД",
               .filters = {"Таблица в формате Excel (*.xlsx)", "Текстовый файл (*.txt)",
                           "CSV-значения разделенные запятыми (*.csv)"},
               .suffix = "xlsx"});
    if (chosen.names.isEmpty())
        return;
    const QString &fileName = chosen.names.first();
    // The chosen filter decides the format, not the name: a file named .txt under the workbook
    // filter is still written as a workbook. Both text filters get the same content from
    // priceList().
    const bool isWorkbook = chosen.filter == Workbook;
    bool isWritten = false;
    {
        const Busy busy(this);
        isWritten = isWorkbook ? writePriceWorkbook(fileName, m_lines.lines(), m_lines.priceKind())
                               : writeWholeFile(fileName, priceList(m_lines.lines()));
    }
    if (isWritten)
        showMessage(this, "Шаблон для заполнения сохранен в файл  " + fileName);
    else
        showError(this, isWorkbook ? "Не удалось сохранить шаблон " + fileName
                                   : QString("Ошибка создания файла"));
}

void TditTableEDOfrm::sbOpenXlsClick()
{
    const Dialogs::ChosenFiles chosen =
        askForFile(this, m_state.settings, "PathUPD",
                   {.title = "Выбор файла с данными для УПД",
                    .filters = {"Файл c ценами Excel(*.xlsx)", "Текстовый файл c ценами (*.txt)",
                                "CSV-значения разделенные запятыми с ценами (*.csv)"}});
    if (chosen.names.isEmpty())
        return;
    // Prices are read into a copy, so a file that fails halfway leaves the invoice as it is.
    QVector<UpdLine> priced = m_lines.lines();
    // No value means that the file couldn't be read; 0 means that it was read but had no price for
    // these goods. Only the first keeps the dialog open.
    std::optional<int> found;
    {
        const Busy busy(this);
        if (chosen.filter == Workbook) {
            found = readPriceWorkbook(chosen.names.first(), priced, m_lines.priceKind());
        } else if (QFile file(chosen.names.first()); file.open(QIODevice::ReadOnly)) {
            found = readPriceList(decodeCodeText(file.readAll()), priced, m_lines.priceKind());
        }
    }
    if (!found) {
        showError(this, chosen.filter == Workbook ? u"Ошибка! Не удалось открыть файл с ценами"_qs
                                                  : u"Не удалось открыть файл с ценами"_qs);
        return;
    }
    m_lines.edit([&priced](QVector<UpdLine> &lines) { lines = std::move(priced); });
    accept();
    // The dialog is closed by now, so the warning belongs to the parent window.
    if (*found == 0)
        showWarning(parentWidget(), "В файле нет цен для товаров этого документа");
}
