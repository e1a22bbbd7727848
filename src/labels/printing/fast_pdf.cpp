/*
 * Runs a batch over a folder of code files: each file with a known description gets a PDF of
 * labels, if wanted, and then a new name. Three steps (code folder, descriptions workbook, label
 * template) pass through setStep(), which also lists the files again. printAll() checks the
 * choices, loads the template, checks the files and then works through m_files, collecting a
 * reason for each file that failed. A file is renamed after its PDF exists, which lets an
 * interrupted batch be continued.
 */
#include "fast_pdf.h"
#include "ui_fast_pdf.h"

#include "busy.h"
#include "code_checks.h"
#include "code_files.h"
#include "dialogs.h"
#include "group_description.h"
#include "offered_ean.h"
#include "program_state.h"
#include "report_output.h"
#include "short_list.h"
#include "template_dialogs.h"

#include <QDir>
#include <QHeaderView>

#include <algorithm>

namespace
{
// Subfolder of the code folder. areFilesRight() creates it before the first file is touched, and
// the batch doesn't start if that fails.
const QString oldFolder = "old";

void showRows(StringGrid &grid, std::vector<GridModel::Row> rows)
{
    grid.grid().replaceRows(std::move(rows), 2);
    grid.AutoSizeGridColumn(0);
}
} // namespace

TFastPdfForm::TFastPdfForm(ProgramState &state, const LabelOptions &options, OfferedEan &ean,
                           QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TFastPdfForm>())
    , m_state(state)
    , m_options(options)
    , m_ean(ean)
{
    ui->setupUi(this);
    ui->sgFast->grid().setTitles({"ГТИН", "Описание"});
    ui->sgFiles->grid().setTitles({"Файл csv", "Описание"});
    for (StringGrid *grid : {ui->sgFast, ui->sgFiles})
        grid->horizontalHeader()->setStretchLastSection(true);
    connect(ui->spb1, &QToolButton::clicked, this, &TFastPdfForm::spb1Click);
    connect(ui->spb2, &QToolButton::clicked, this, &TFastPdfForm::spb2Click);
    connect(ui->spb3, &QToolButton::clicked, this, &TFastPdfForm::spb3Click);
    connect(ui->spb4, &QPushButton::clicked, this, &TFastPdfForm::spb4Click);
    restoreChoices();
}

TFastPdfForm::~TFastPdfForm() = default;

// Brings back the paths of the last batch for this product group. A path that no longer exists
// counts as not chosen, and a workbook that can't be read is dropped without a message, as the
// user hasn't asked for anything yet.
void TFastPdfForm::restoreChoices()
{
    const QString section = "Mark" + m_state.group.GruppKod();
    const auto restored = [&](const QString &key) {
        const QString path = m_state.settings.ReadString(section, key);
        return !path.isEmpty() && QFileInfo::exists(path) ? path : QString();
    };
    setStep(ui->pStep1, ui->edGtin, restored("Pathcsv"));
    setStep(ui->pStep3, ui->edShablon, restored("Pathmaket"));
    const QString workbook = restored("Pathgtin");
    // loadDescriptions() runs before setStep() is entered, so the listing inside setStep() already
    // finds the new descriptions.
    setStep(ui->pStep2, ui->edNameGtin,
            !workbook.isEmpty() && loadDescriptions(workbook, false) ? workbook : QString());
}

// The text of the field is the state of the step: areChoicesMade() and listFiles() read it from
// there. An empty path turns the panel red, any other green. The selector with the object name
// keeps the style off the widgets inside the panel.
void TFastPdfForm::setStep(QFrame *panel, QLineEdit *field, const QString &path)
{
    field->setText(QDir::toNativeSeparators(path));
    field->setToolTip(field->text());
    panel->setStyleSheet("QFrame#" + panel->objectName() + " { background: " +
                         (path.isEmpty() ? "#ff0000" : "#008000") + "; border-radius: 4px }");
    listFiles();
}

void TFastPdfForm::chooseCodeFolder()
{
    // The settings hold the folder of the last batch that passed the first checks, not what the
    // field shows now, because areFilesRight() is what writes them.
    const QString start = m_state.settings.ReadString("Mark" + m_state.group.GruppKod(), "Pathcsv");
    setStep(ui->pStep1, ui->edGtin, Dialogs::instance().folder(this, "Выберите каталог", start));
}

void TFastPdfForm::chooseDescriptions()
{
    const QString present =
        m_state.settings.ReadString("Mark" + m_state.group.GruppKod(), "Pathgtin");
    const Dialogs::ChosenFiles chosen = Dialogs::instance().openFile(
        this, {.title = "Открыть файл с описанием ГТИН",
               .folder = QFileInfo(present).path(),
               .filters = {"Файлы c описанием ГТИН товаров (*.xlsx)"}});
    if (chosen.names.isEmpty())
        return;
    // On failure the step is cleared, even if another workbook was chosen before, because
    // loadDescriptions() has already replaced the old descriptions.
    const bool loaded = loadDescriptions(chosen.names.first(), true);
    setStep(ui->pStep2, ui->edNameGtin, loaded ? chosen.names.first() : QString());
}

void TFastPdfForm::chooseTemplate()
{
    const QString present =
        m_state.settings.ReadString("Mark" + m_state.group.GruppKod(), "Pathmaket");
    const QString chosen = askForLabelTemplate(this, QFileInfo(present).path());
    if (!chosen.isEmpty())
        setStep(ui->pStep3, ui->edShablon, chosen);
}

// Replaces m_descriptions and the grid with whatever was read, even when there is an error. The
// caller has to pass the result on to setStep(), which matches the files with the new
// descriptions.
bool TFastPdfForm::loadDescriptions(const QString &workbook, bool tellsWhy)
{
    const GtinDescriptions found = readGtinDescriptions(workbook);
    m_descriptions = found.rows;
    std::vector<GridModel::Row> rows;
    for (const GtinDescription &row : found.rows)
        rows.push_back({row.gtin, row.description});
    showRows(*ui->sgFast, std::move(rows));
    if (!found.error.isEmpty() && tellsWhy)
        showError(this, found.error);
    return found.error.isEmpty();
}

void TFastPdfForm::listFiles()
{
    const QString folder = ui->edGtin->text();
    m_files = folder.isEmpty() ? QList<BatchFile>() : findBatchFiles(folder, m_descriptions);
    std::vector<GridModel::Row> rows;
    for (const BatchFile &file : std::as_const(m_files))
        rows.push_back({file.name(), file.description});
    showRows(*ui->sgFiles, std::move(rows));
}

// Stops at the first missing step, so the user gets one message at a time. The template isn't
// asked for when files are only renamed.
bool TFastPdfForm::areChoicesMade()
{
    const auto missing = [this](QFrame *panel, QLineEdit *field, const QString &text) {
        // What was chosen may have been deleted or moved since, so it is looked up again; a step
        // whose path is gone turns red.
        if (QFileInfo::exists(field->text()) && !field->text().isEmpty())
            return false;
        setStep(panel, field, {});
        showError(this, text);
        return true;
    };
    return !missing(ui->pStep1, ui->edGtin,
                    "Нужно выбрать папку с расположением csv-файлов кнопкой 1") &&
           !missing(ui->pStep2, ui->edNameGtin,
                    "Нужно выбрать csv файл с описанием ГТИН кнопкой 2") &&
           (ui->cbOnlyName->isChecked() ||
            !missing(ui->pStep3, ui->edShablon, "Нужно выбрать макет этикетки кнопкой 3"));
}

// Lists the folder anew, as its files may have changed since the step was set, and needs at least
// one file with a GTIN. The choices are stored before the question about missing descriptions, so
// they are remembered even if the user declines.
bool TFastPdfForm::areFilesRight()
{
    listFiles();
    const auto isCodeFile = [](const BatchFile &file) { return !file.gtin.isEmpty(); };
    if (std::none_of(m_files.begin(), m_files.end(), isCodeFile)) {
        const QString fault = m_files.isEmpty()
                                  ? QString("В выбранной Вами папке не найдены csv-файлы")
                                  : "В выбранной Вами папке не найдены csv-файлы из Честного знака";
        setStep(ui->pStep1, ui->edGtin, {});
        showError(this, fault);
        return false;
    }

    const QString section = "Mark" + m_state.group.GruppKod();
    m_state.settings.WriteString(section, "Pathcsv", ui->edGtin->text());
    m_state.settings.WriteString(section, "Pathgtin", ui->edNameGtin->text());
    m_state.settings.WriteString(section, "Pathmaket", ui->edShablon->text());

    // What a batch has made before is done: it has its labels beside it, if it needs any.
    const auto isDone = [&](const BatchFile &file) {
        // The last four characters are the extension: goods.csv is done when goods.pdf lies beside
        // it.
        return QFile::exists(file.path.chopped(4) + ".pdf") ||
               (ui->cbOnlyName->isChecked() && isNamedByBatch(file, m_descriptions));
    };
    // Counts the files that the batch will skip for want of a description. A file without a GTIN
    // that is already done isn't counted, so a second run over the same folder doesn't warn about
    // the results of the first.
    const auto unknown = std::count_if(m_files.begin(), m_files.end(), [&](const BatchFile &file) {
        return file.description.isEmpty() && !(file.gtin.isEmpty() && isDone(file));
    });
    if (unknown > 0 && !confirmed(this, "ВНИМАНИЕ! Для части файлов (" + QString::number(unknown) +
                                            ") не найдены описания ГТИН. Продолжаем?")) {
        setStep(ui->pStep2, ui->edNameGtin, {});
        return false;
    }
    // mkpath() also succeeds when the folder exists, so a repeated batch passes.
    if (!QDir(ui->edGtin->text()).mkpath(oldFolder)) {
        showError(this, "У Вас не достаточно прав для сохранения файлов в выбранном разделе\r\n"
                        "Перенесите программу на рабочий стол или в папку документы");
        return false;
    }
    return true;
}

void TFastPdfForm::printAll()
{
    const bool printsLabels = !ui->cbOnlyName->isChecked();
    if (!areChoicesMade())
        return;
    // Before any file is touched: without a template there would be nothing to do it for.
    ReportTemplate layout;
    if (printsLabels) {
        const std::optional<ReportTemplate> loaded = loadLabelTemplate(this, ui->edShablon->text());
        if (!loaded) {
            setStep(ui->pStep3, ui->edShablon, {});
            return;
        }
        layout = *loaded;
    }
    if (!areFilesRight())
        return;

    QStringList failed;
    m_cut.clear();
    {
        // The block ends the life of Busy before tellOutcome() opens its messages and before the
        // dialog closes.
        Busy busy(this);
        busy.allowStop("ПРЕРВАТЬ");
        ui->pb1->setRange(0, int(m_files.size()));
        int begun = 0;
        CodeImport last;
        for (const BatchFile &file : std::as_const(m_files)) {
            ui->pb1->setValue(begun++);
            // Skipped files don't count as failed: the user agreed to this in areFilesRight().
            if (file.description.isEmpty())
                continue;
            // Each file keeps its old name until its labels are there: a batch that was stopped
            // goes on with the others.
            const QString name = newBatchName(file);
            CodeImport codes;
            // After a stop the loop still runs to its end, without printing or renaming, so that
            // each remaining file with a description is reported as interrupted.
            QString fault = busy.stopRequested() ? QString("прервано")
                            : printsLabels ? printLabels(layout, file, name + ".pdf", codes, busy)
                                           : QString();
            if (fault.isEmpty() && !renameBatchFile(file, name)) {
                QFile::remove(name + ".pdf"); // the next try makes these labels again
                fault = "не удалось переименовать";
            }
            if (!fault.isEmpty()) {
                failed << file.name() + ".csv: " + fault;
                continue;
            }
            codes.fileName = name + ".csv";
            // Reached after printing and renaming have succeeded, so the program's code table
            // later gets the last finished file under its new name, not one that failed.
            last = std::move(codes);
        }
        if (last.ok())
            m_state.codeTable.load(last.rows, last.layout(), TableSource::CZ, last.description,
                                   last.fileName);
    }
    ui->pb1->setValue(0);
    tellOutcome(failed);
    // With labels the dialog closes even if some files failed. After mere renaming it stays open
    // and shows the new names.
    if (printsLabels)
        accept();
    else
        listFiles();
}

/// Why the codes have no PDF; empty when they have.
QString TFastPdfForm::printLabels(const ReportTemplate &layout, const BatchFile &file,
                                  const QString &pdf, CodeImport &codes, Busy &busy)
{
    // The codes go out through the parameter, since printAll() needs them once the file is
    // renamed. Each check below returns its reason before a PDF is written, and the file then
    // keeps its name.
    codes = readCodeFiles({file.path}, CodeFileKind::Station,
                          descriptionOf(m_state.group.group()).codeForms);
    if (!codes.ok())
        return codes.error.isEmpty() ? QString("нет кодов маркировки") : codes.error;
    if (!codes.warning.isEmpty()) // the last code may have been cut
        return codes.warning;

    CodeTable table;
    table.load(codes.rows, codes.layout(), TableSource::CZ);
    if (const QString faults = checkForPrint(table); !faults.isEmpty())
        return faults.section("\r\n", 2, 2).simplified(); // the line that names the codes
    // The options are shared by the whole batch, so the description has to be set for each file
    // before the numbers are claimed and the labels made.
    m_options.kind = file.description;
    // One number is claimed for each code. eans.keep() comes last, after the PDF has been saved,
    // so a file that fails on the way never gets to it.
    ClaimedEans eans(m_state, m_ean, m_options, table.rows());
    if (!eans.fault().isEmpty())
        return eans.fault();
    LabelSource source(table, m_options);
    if (const QStringList wrong = source.unprintable(); !wrong.isEmpty())
        return "недопустимые символы в кодах " + wrong.join(", ").left(50);
    const PreparedReport report(layout, source);
    if (const QString fault = source.eanFault(); !fault.isEmpty())
        return fault.simplified();
    const QString fault = saveReportPdf(
        report, pdf, {.title = "Этикетки из Gondavel", .pageRange = {}}, [&](int done) {
            busy.progress(QFileInfo(pdf).fileName(), done, report.pageCount());
            return !busy.stopRequested();
        });
    // A stop makes the callback return false, and the user then reads that it was interrupted
    // instead of the error from saving. If the PDF was complete before the stop took effect, there
    // is no fault and the file counts as done.
    if (!fault.isEmpty())
        return busy.stopRequested() ? QString("прервано") : fault;
    // Cut text is no failure: the PDF stays and the file is renamed. The first cut text of each
    // file is kept for the warning at the end.
    if (const QStringList cut = report.cutTexts(); !cut.isEmpty())
        m_cut << QFileInfo(pdf).fileName() + ": " + cut.first();
    eans.keep(source.nextEan());
    return {};
}

// The warning about cut texts comes first and in addition; after it follows either the list of
// failures or one message of success.
void TFastPdfForm::tellOutcome(const QStringList &failed)
{
    const bool printsLabels = !ui->cbOnlyName->isChecked();
    if (!m_cut.isEmpty())
        showWarning(this, "На этикетках не хватило места, конец текста не виден:\r\n" +
                              shortList(m_cut, "\r\n"));
    if (!failed.isEmpty())
        showError(this, (printsLabels ? QString("Этикетки созданы не для всех файлов:\r\n")
                                      : QString("Переименованы не все файлы:\r\n")) +
                            shortList(failed, "\r\n"));
    else if (printsLabels)
        showMessage(this, "Все задачи выполнены");
    else
        showMessage(this,
                    "Все файлы успешно переименованы. Оригинальные файлы находятся в папке old");
}
