/*
 * Converts a list of EPS files while a window shows the progress, then reports the outcome and
 * hands over the codes. TConvertForm::convert() gives doSideBySide() a maker of work and a
 * progress callback. Each file has its own slot in results and steps, under its index in
 * fileNames; the steps and the counter are atomic, since the callback reads them while files are
 * in work. reject() only sets a flag that the callback passes on. tellOutcome() runs last, when
 * the results no longer change.
 */
#include "convert_form.h"
#include "ui_convert_form.h"

#include "activity.h"
#include "code_rows.h"
#include "dialogs.h"
#include "eps_conversion.h"
#include "short_list.h"
#include "side_by_side.h"

#include <QApplication>
#include <QTemporaryDir>

#include <algorithm>

namespace
{
QString outcomeText(int converted, qsizetype total)
{
    return QString::number(converted) + " файл(ов) cконвертировано из " + QString::number(total);
}

/// Not every group's identifier has 31 characters.
MarkingCode splitEpsCode(QStringView text)
{
    MarkingCode code = splitStationCode(text);
    return code.checkPart.isEmpty() ? splitAfterIdentifier(text) : code;
}

/// Tells the user what became of the files, and returns the codes that were read.
CodeImport tellOutcome(QWidget *asking, const QStringList &fileNames,
                       const std::vector<EpsConversion> &results)
{
    const auto converted = std::count_if(results.begin(), results.end(),
                                         [](const EpsConversion &one) { return one.converted; });
    CodeImport import;
    import.titles = codeTitles();
    QStringList errors;
    QStringList kept;
    QStringList withoutCodes;
    for (int file = 0; file < fileNames.size(); ++file) {
        const EpsConversion &result = results.at(size_t(file));
        const QString &name = fileNames.at(file);
        // A conversion that was stopped returns an empty result: it has no error, so no message
        // names that file.
        if (!result.error.isEmpty())
            errors << result.error;
        if (result.pdfKept)
            kept << name;
        if (result.converted && result.texts.isEmpty())
            withoutCodes << name;
        // Codes are taken even from a file with an error, for they may have been read before its
        // PDF could not be written.
        for (const QString &text : result.texts)
            import.rows.push_back(rowOf(splitEpsCode(withoutPdfPrefix(text))));
    }
    QStringList messages = {outcomeText(int(converted), fileNames.size())};
    if (!withoutCodes.isEmpty())
        messages << "В этих файлах не найдены коды маркировки:\r\n" +
                        shortList(withoutCodes, "\r\n");
    if (!kept.isEmpty())
        messages << "Рядом с этими файлами уже были файлы pdf, они не изменены:\r\n" +
                        shortList(kept, "\r\n");
    messages += errors;
    // PDF files that were kept don't make the outcome a warning, as their EPS files were still
    // read.
    const bool isClean = errors.isEmpty() && withoutCodes.isEmpty();
    MessageDlgPosition(messages.join("\r\n\r\n"),
                       isClean ? QMessageBox::Information : QMessageBox::Warning, QMessageBox::Ok,
                       asking);
    if (import.ok())
        finishImport(import, fileNames);
    return import;
}
} // namespace

TConvertForm::TConvertForm(QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TConvertForm>())
{
    ui->setupUi(this);
    setModal(true);
    const QListWidget &list = *ui->CheckListBox1;
    // Just high enough for all rows and the frame, so that the list of steps needs no scrolling;
    // the first row's height is taken for every row.
    ui->CheckListBox1->setFixedHeight(list.sizeHintForRow(0) * list.count() +
                                      2 * list.frameWidth());
    connect(ui->Button1, &QPushButton::clicked, this, &TConvertForm::reject);
}

TConvertForm::~TConvertForm() = default;

void TConvertForm::reject()
{
    // QDialog::reject() isn't called: the window has to stay until the work in progress has ended,
    // and convert() hides it then.
    m_cancelled = true;
    ui->Button1->setEnabled(false);
}

CodeImport TConvertForm::convert(const QStringList &fileNames, const QString &ghostscript)
{
    const int total = int(fileNames.size());
    std::vector<EpsConversion> results(fileNames.size());
    // Atomics can't be moved, so the vector gets its full size here and must not grow.
    std::vector<std::atomic<EpsStep>> steps(fileNames.size());
    std::atomic_int converted = 0;
    {
        const Activity::Mark running;
        m_cancelled = false;
        show();
        const auto makeWork = [&]() -> PieceWork {
            // A folder for each maker's call: convertEps() uses the same file names every time,
            // and work running at once would overwrite them. The shared pointer lets the work be
            // copied and removes the folder with the last copy.
            const auto folder = std::make_shared<QTemporaryDir>();
            return [&, folder](int file, const std::atomic_bool &stop) {
                EpsConversion &result = results[size_t(file)];
                std::atomic<EpsStep> &step = steps[size_t(file)];
                if (folder->isValid())
                    result =
                        convertEps(fileNames.at(file), ghostscript, folder->path(), step, stop);
                else
                    result.error = "Не удалось создать временный файл:\r\n\r\n" + folder->path();
                converted += result.converted;
                // Set after failures too, or the progress would stay with this file to the end.
                step = EpsStep::Done;
            };
        };
        doSideBySide(total, makeWork, [&](int done) {
            // Of the files in work, the first one stands for all.
            const auto current = std::find_if(
                steps.begin(), steps.end(), [](const auto &step) { return step != EpsStep::Done; });
            const bool isAny = current != steps.end();
            ui->Edit1->setText(isAny ? fileNames.at(current - steps.begin()) : QString());
            const int step = isAny ? int(current->load()) : int(EpsStep::Done);
            for (int row = 0; row < ui->CheckListBox1->count(); ++row) {
                // Row 0 stands for Preparing. At two steps beyond it, rows 0 and 1 are ticked and
                // row 2 is the current one.
                const bool isOver = row + int(EpsStep::Preparing) < step;
                ui->CheckListBox1->item(row)->setCheckState(isOver ? Qt::Checked : Qt::Unchecked);
            }
            ui->CheckListBox1->setCurrentRow(step - int(EpsStep::Preparing));
            ui->Gauge->setValue(qRound(100.0 * done / total));
            ui->labStatus->setText(outcomeText(converted, total));
            // Lets the click on the stop button reach reject() before the flag is returned.
            QCoreApplication::processEvents();
            return !m_cancelled;
        });
        hide();
    }
    QApplication::beep();
    // The form is hidden by now, so the message belongs to its parent.
    return tellOutcome(parentWidget(), fileNames, results);
}
