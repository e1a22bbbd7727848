#include "remark_tab.h"
#include "ui_remark_tab.h"

#include "busy.h"
#include "code_files.h"
#include "dates.h"
#include "dialogs.h"
#include "fields.h"
#include "marking_code.h"
#include "program_state.h"
#include "scanned_code_input.h"

#include <QHeaderView>

namespace
{
enum Column { Number, Code };
}

RemarkTab::RemarkTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::RemarkTab>())
{
    ui->setupUi(this);
    ui->DateRemark->setDate(now().date());
    ui->dtpSgrRemark->setDate(now().date());
    keepDigits(ui->edTnVedRemark, 10);

    preparePreviousCodes();
    connect(ui->cbReasonRemark, &QComboBox::currentIndexChanged, this,
            &RemarkTab::cbReasonRemarkChange);
    connect(ui->cbTnTab, &QCheckBox::toggled, this, &RemarkTab::cbTnTabClick);
    connect(ui->cbSertDoc, &QCheckBox::toggled, this, &RemarkTab::cbSertDocClick);
    showGroup(m_state.group.group());
}

RemarkTab::~RemarkTab() = default;

void RemarkTab::showAvailability(const Availability &available)
{
    ui->cbRemark->setVisible(available.hasCodes && available.tokenValid);
    ui->sbRemarkXML->setEnabled(available.hasCodes);
    disableUnbuilt();
}

/// What can't be used yet because the work behind it is not written.
void RemarkTab::disableUnbuilt()
{
    for (QWidget *button :
         std::initializer_list<QWidget *>{ui->cbRemark, ui->sbRemarkXML, ui->sbTnVedRemafk})
        button->setEnabled(false);
}

void RemarkTab::showGroup(const ProductGroup &group)
{
    ui->cbReasonRemark->clear();
    ui->cbReasonRemark->addItems(group.remarkReasons);
    ui->cbVidSert->clear();
    ui->cbVidSert->addItems(group.permitKinds);
    ui->cbVidSert->setCurrentIndex(1); // the declaration
    ui->cbSertDoc->setVisible(group.permitAtIntroduction);
    cbSertDocClick();
}

void RemarkTab::cbReasonRemarkChange()
{
    const bool required = ui->cbReasonRemark->currentText() == "Ошибки описания";
    const QString need = required ? u"ОБЯЗАТЕЛЬНО!"_qs : u"не обязательно"_qs;
    ui->sgOldKod->grid().setTitle(Code, "Предыдущий код (" + need + ")");
}

void RemarkTab::cbTnTabClick()
{
    const bool typed = !ui->cbTnTab->isChecked();
    ui->edTnVedRemark->setVisible(typed);
    ui->sbTnVedRemafk->setVisible(typed);
    if (typed)
        ui->edTnVedRemark->setFocus();
    else
        ui->edTnVedRemark->clear();
}

void RemarkTab::cbSertDocClick()
{
    ui->pSertDoc->setVisible(ui->cbSertDoc->isChecked() && !ui->cbSertDoc->isHidden());
}

void RemarkTab::preparePreviousCodes()
{
    StringGrid &grid = *ui->sgOldKod;
    grid.grid().setColumns(2);
    grid.grid().setTitles({"№", "Предыдущий код (не обязательно)"});
    grid.grid().setEditableColumns({Code});
    grid.setColumnWidth(Number, grid.fontMetrics().horizontalAdvance("00000") + 6);
    grid.horizontalHeader()->setStretchLastSection(true);
    grid.grid().numberRows();

    // Whatever is typed or scanned belongs to the code, wherever in the row the user has clicked.
    const auto toCode = [&grid](const QModelIndex &current) {
        if (current.isValid() && current.column() != Code)
            grid.setCurrentIndex(current.siblingAtColumn(Code));
    };
    connect(grid.selectionModel(), &QItemSelectionModel::currentChanged, this, toCode);
    toCode(grid.currentIndex());

    auto *input = new ScannedCodeInput(&grid);
    grid.setItemDelegateForColumn(Code, input);
    connect(input, &ScannedCodeInput::entered, this, &RemarkTab::toNextPreviousCode);
    // Queued, since the cell is still being left.
    connect(
        input, &ScannedCodeInput::wrongLayout, this,
        [this] {
            showMessage(this, "В считанном коде присутствуют русские символы. "
                              "Переключите раскладку клавиатуры");
        },
        Qt::QueuedConnection);

    connect(ui->sbOpenRem, &QToolButton::clicked, this, &RemarkTab::sbOpenRemClick);
    connect(ui->sbAddRem, &QToolButton::clicked, this, &RemarkTab::sbAddRemClick);
    connect(ui->sbDelRem, &QToolButton::clicked, this, &RemarkTab::sbDelRemClick);
    connect(ui->sbClearRem, &QToolButton::clicked, this, &RemarkTab::sbClearRemClick);
}

void RemarkTab::sbOpenRemClick()
{
    Dialogs::FileQuestion question;
    question.title = "Файл с кодами маркировки";
    question.filters = {"Файлы из Честного знака (*.csv)", " Текстовые файлы (*.txt)"};
    const QStringList chosen = askForFile(this, m_state.settings, "PathRemark", question).names;
    if (chosen.isEmpty())
        return;

    CodeImport import;
    {
        const Busy busy(this);
        // One code a line, in quotes or not, is all that these files are read for.
        import = readCodeFiles(chosen, CodeFileKind::Excel, m_state.group.GruppKod());
    }
    std::vector<GridModel::Row> rows;
    for (const QStringList &row : import.rows) {
        // Packages and headings are no codes that goods can lose.
        const QString &code = row.value(CodeTable::Identifier);
        if (code.size() > 30)
            rows.push_back({QString(), code.first(31)});
    }
    if (rows.empty()) {
        showMessage(this,
                    import.ok() ? "Открываемые файлы не содержат кодов маркировки" : import.error);
        return;
    }
    ui->sgOldKod->grid().replaceRows(std::move(rows), 2);
    ui->sgOldKod->grid().numberRows();
    if (!import.warning.isEmpty())
        showWarning(this, import.warning);
}

void RemarkTab::sbAddRemClick()
{
    GridModel &codes = ui->sgOldKod->grid();
    codes.addRow({QString::number(codes.rows() + 1)});
}

void RemarkTab::sbDelRemClick()
{
    GridModel &codes = ui->sgOldKod->grid();
    codes.deleteRow(ui->sgOldKod->currentRow());
    codes.numberRows();
}

void RemarkTab::sbClearRemClick()
{
    GridModel &codes = ui->sgOldKod->grid();
    codes.replaceRows({}, 2);
    codes.numberRows();
}

void RemarkTab::toNextPreviousCode()
{
    StringGrid &grid = *ui->sgOldKod;
    if (grid.currentRow() == grid.grid().rows() - 1)
        sbAddRemClick();
    grid.setCurrentRow(grid.currentRow() + 1);
}
