/*
 * Divides the codes of the program's code table among package codes loaded from files. Loading
 * fills the grid; dividing works out how many packages can be used, writes the codes left over to
 * files, shortens the grid and puts the contents into the packages; saving comes last. The code
 * table is shared through ProgramState, while the loaded package codes are kept in this panel's
 * grid. The signals loaded, divided and saved report each finished step.
 */
#include "mass_packages_panel.h"
#include "ui_mass_packages_panel.h"

#include "busy.h"
#include "code_lines.h"
#include "code_questions.h"
#include "dialogs.h"
#include "fields.h"
#include "package_division.h"
#include "package_files.h"
#include "program_state.h"
#include "scanned_code_input.h"
#include "typed_number.h"
#include "unsaved_codes.h"

#include <QFile>
#include <QHeaderView>
#include <QSet>

namespace
{
// packageRows builds its rows in this order, and ColumnCount is the width given to the grid.
enum PackageColumn { Number, Identifier, CheckPart, ColumnCount };

constexpr qsizetype shortestPackageCode = 18;

MarkingCode packageOf(const GridModel::Row &row)
{
    return {row.value(Identifier), row.value(CheckPart)};
}

/// A package that two files name would get the contents of two.
std::vector<GridModel::Row> packageRows(const CodeLines &codes)
{
    std::vector<GridModel::Row> rows;
    // The set holds views, not copies, so it must not outlive the text behind the lines.
    QSet<QStringView> known;
    for (const QStringView line : codes.lines) {
        if (line.size() < shortestPackageCode || known.contains(line))
            continue;
        known << line;
        const MarkingCode code = splitStationCode(line);
        // Numbers count the rows kept, not the lines read: of the lines A, A, B the last gets
        // number 2.
        rows.push_back({QString::number(rows.size() + 1), code.identifier, code.checkPart});
    }
    return rows;
}
} // namespace

MassPackagesPanel::MassPackagesPanel(ProgramState &state, QWidget *parent)
    : QGroupBox(parent)
    , ui(std::make_unique<Ui::MassPackagesPanel>())
    , m_state(state)
{
    ui->setupUi(this);
    ui->sgKitu->horizontalHeader()->hide();
    // A scanner types too, and must not overwrite the cell that was clicked last.
    ui->sgKitu->setEditTriggers(QTableView::DoubleClicked | QTableView::EditKeyPressed);
    ui->sgKitu->grid().setEditableColumns({Identifier, CheckPart});
    ui->sgKitu->setItemDelegateForColumn(Identifier, new ScannedCodeInput(ui->sgKitu, CheckPart));
    connect(&ui->sgKitu->grid(), &GridModel::contentChanged, this,
            [this] { ui->pColKITU->setText(QString::number(ui->sgKitu->grid().rows())); });
    keepCount(ui->edDivKitu, 6);
    connect(ui->sbOpenUpak, &QPushButton::clicked, this, &MassPackagesPanel::sbOpenUpakClick);
    connect(ui->bDivKitu, &QPushButton::clicked, this, &MassPackagesPanel::bDivKituClick);
    connect(ui->sbSaveKiguXls, &QPushButton::clicked, this, &MassPackagesPanel::sbSaveKiguXlsClick);
    ClearKituGrid();
    showAvailability({});
}

MassPackagesPanel::~MassPackagesPanel() = default;

void MassPackagesPanel::showAvailability(const Availability &available)
{
    ui->bDivKitu->setEnabled(available.hasCodes);
    // Division alone needs just codes; saving also needs a table whose source is Agregat.
    ui->sbSaveKiguXls->setEnabled(available.hasCodes && available.source == TableSource::Agregat);
}

// Hides the panel itself too, so whoever needs it again has to show it.
void MassPackagesPanel::ClearKituGrid()
{
    for (QWidget *panel : {ui->pDivKitu, ui->pSaveKiguXls, ui->pKituAll})
        panel->hide();
    ui->sgKitu->grid().replaceRows({}, 1);
    // Cleared after the grid, because contentChanged writes the row count into this label.
    ui->pColKITU->clear();
    hide();
}

void MassPackagesPanel::showPackages(std::vector<GridModel::Row> rows)
{
    ui->sgKitu->grid().replaceRows(std::move(rows), ColumnCount);
    ui->sgKitu->CorrektColumn();
}

void MassPackagesPanel::sbOpenUpakClick()
{
    const QStringList fileNames =
        askForFiles(this, m_state.settings, "PathUpak",
                    {.title = "Файл с кодами маркировки упаковок",
                     .filters = {"Файл полученные из кабинета ЧЗ (*.csv *.txt)"}})
            .names;
    if (fileNames.isEmpty())
        return;
    const CodeLines codes = readCodeLines(fileNames);
    if (!codes.error.isEmpty()) {
        showMessage(this, "Не удалось открыть файл с кодами упаковок");
        return;
    }
    std::vector<GridModel::Row> rows = packageRows(codes);
    if (rows.empty()) {
        showMessage(this, "В выбранном Вами файле отсутствуют коды упаковок");
        return;
    }
    // The old list is replaced only here, so a cancelled choice, an unreadable file or one without
    // package codes leaves it as it was.
    showPackages(std::move(rows));
    ui->pKituAll->show();
    ui->pDivKitu->show();
    // New packages have no contents yet; bDivKituClick shows this panel again once they do.
    ui->pSaveKiguXls->hide();
    emit loaded();
    // A warning doesn't undo the loading, so it is shown after the packages are in place.
    if (!codes.warning.isEmpty())
        showWarning(this, codes.warning);
}

void MassPackagesPanel::bDivKituClick()
{
    if (!hasNoRepeats(this, m_state.codeTable))
        return;
    const GridModel &grid = ui->sgKitu->grid();
    // Text that isn't a count becomes 0 and gets the same message as a missing number.
    const int perPackage = toCount(ui->edDivKitu->text()).value_or(0);
    const int contents = m_state.codeTable.rows();
    const int packages = grid.rows();
    if (perPackage <= 0 || contents < perPackage) {
        showMessage(this, perPackage <= 0
                              ? QString("Введите количество, которое будет в каждой упаковке")
                              : "Количество в одной упаковке не может быть больше количества кодов "
                                "вложений");
        ui->edDivKitu->setFocus();
        return;
    }

    const PackageDivision used = divisionOf(contents, packages, perPackage);
    // Positive when contents are short, negative when some are left over. With 5 packages of 10,
    // 42 codes give 8 missing and 57 give -7, that is 7 too many; 50 fit exactly and nothing is
    // asked. The product is taken in 64 bits because two ints can overflow one.
    const qint64 missing = qint64(perPackage) * packages - contents;
    const auto count = [](qint64 number) { return QString::number(number); };
    if (missing > 0 && !confirmed(this, "ВНИМАНИЕ!!!\r\nНе хватает " + count(missing) +
                                            " кодов вложений для создания " + count(packages) +
                                            " упаковок\r\nСоздаем " + count(used.packages) +
                                            " упаковок и сохраняем лишние коды упаковок?"))
        return;
    if (missing < 0 && !confirmed(this, "ВНИМАНИЕ!!!\r\nПри формировании " + count(packages) +
                                            " упаковок остаются лишними " + count(-missing) +
                                            " кодов вложений\r\nСоздаем " + count(packages) +
                                            " упаковок и сохраняем лишние?"))
        return;
    // The last step that can still stop the division, with both tables unchanged until here. The
    // order matters: no files are written when mayLosePackages refuses.
    if (!mayLosePackages(this, m_state) || !saveLeftOver(used.packages, used.contents))
        return;

    // The first used.packages rows stay, so their numbers still run from 1. They are copied before
    // showPackages, since grid refers to the very grid it replaces. Reading the codes from the
    // grid also takes in what the user edited there.
    std::vector<GridModel::Row> rows;
    std::vector<MarkingCode> codes;
    for (int row = 0; row < used.packages; ++row) {
        rows.push_back(grid.row(row));
        codes.push_back(packageOf(grid.row(row)));
    }
    showPackages(std::move(rows));
    putIntoPackages(m_state.codeTable, codes, perPackage, "Упаковки");
    ui->pSaveKiguXls->show();
    emit divided();
}

/// Before the codes leave the tables: without these files nobody would have them.
bool MassPackagesPanel::saveLeftOver(int firstPackage, int firstContent)
{
    // Takes the rows from firstPackage on, the ones bDivKituClick is about to drop from the grid.
    QStringList packages;
    for (int row = firstPackage; row < ui->sgKitu->grid().rows(); ++row) {
        const MarkingCode code = packageOf(ui->sgKitu->grid().row(row));
        packages << code.identifier + code.checkPart;
    }
    const struct {
        QStringList codes;
        QString name;
        QString saved;
        QString failed;
    } leftOver[] = {
        {packages, "Не использованные коды упаковок",
         "Не использованные коды упаковок сохранены в файл:\r\n",
         "Не использованные коды упаковок сохранить не удалось\r\nСохраните их самостоятельно"},
        {wholeCodesFrom(m_state.codeTable, firstContent), "Не использованные в упаковках вложения",
         "Не использованные в упаковках вложения сохранены в файл:\r\n",
         "Не использованные в упаковках вложения не удалось сохранить\r\n"
         "Сохраните их самостоятельно"},
    };

    QStringList written;
    QStringList messages;
    for (const auto &[codes, name, saved, failed] : leftOver) {
        // With nothing left over on one side no file is made for it; with nothing on either side
        // the result is true at once.
        if (codes.isEmpty())
            continue;
        const QString fileName = newCodeFile(this, m_state.folder, name, codes.size());
        if (fileName.isEmpty() || !writeCodes(fileName, codes)) {
            // It is both files or none. When the second fails, the first is removed, because the
            // division stops and its codes are still in the table; a file calling them unused
            // would be wrong.
            for (const QString &stillInTable : std::as_const(written))
                QFile::remove(stillInTable);
            // An empty file name ends the work quietly; only a failed write is reported.
            if (!fileName.isEmpty())
                showMessage(this, failed);
            return false;
        }
        written << fileName;
        messages << saved + fileName;
    }
    // Held back until every file is written, as an earlier one could still have been removed.
    for (const QString &message : std::as_const(messages))
        showMessage(this, message);
    return true;
}

void MassPackagesPanel::sbSaveKiguXlsClick()
{
    // Listeners hear of it only when savePackages reports success.
    if (savePackages(this, m_state))
        emit saved();
}
