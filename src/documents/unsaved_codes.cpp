#include "unsaved_codes.h"

#include "busy.h"
#include "code_export.h"
#include "code_files.h"
#include "dialogs.h"
#include "file_name.h"
#include "program_state.h"
#include "xlsx.h"

#include <QFileInfo>

namespace
{
bool hasPackages(const CodeTable &table)
{
    return table.SourceKind() == TableSource::Agregat;
}

bool writePackages(const CodeTable &table, const QString &fileName)
{
    const CodeLayout layout = table.layout();
    Xlsx::Sheet sheet;
    sheet.name = packageSheet;
    sheet.rows.reserve(table.rows());
    for (int row = 0; row < table.rows(); ++row) {
        const CodeFacts facts = factsOf(layout, table.row(row));
        sheet.rows << QStringList{facts.identifier, facts.package, facts.checkPart,
                                  facts.packageCheckPart};
    }
    return Xlsx::write(fileName, {sheet});
}

/// A list of codes would lose what the packages hold.
bool saveAsItStands(QWidget *asking, ProgramState &state)
{
    return hasPackages(state.codeTable) ? savePackages(asking, state) : saveCodes(asking, state);
}
} // namespace

bool saveCodes(QWidget *asking, ProgramState &state, bool withoutCheckParts)
{
    Dialogs::FileQuestion question;
    question.title = "Сохранить коды маркировки";
    question.folder = state.settings.ReadString("Application", "PathSaveCsv");
    question.fileName = checkedFileName("Коды маркировки Gondavel ИНН " + state.participant.inn());
    question.suffix = "csv";
    for (const CodeExportFilter &filter : codeExportFilters())
        question.filters << filter.description + " (" + filter.mask + ")";
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(asking, question);
    if (chosen.names.isEmpty())
        return false;
    const QString fileName = chosen.names.first();
    state.settings.WriteString("Application", "PathSaveCsv", QFileInfo(fileName).absolutePath());

    ExportOutcome outcome;
    {
        const Busy busy(asking);
        outcome = exportCodes(state.codeTable, fileName,
                              codeExportFilters().at(chosen.filter).format, withoutCheckParts);
    }
    if (outcome.ok)
        state.codeTable.codesSaved();
    MessageDlgPosition(outcome.message,
                       outcome.ok ? QMessageBox::Information : QMessageBox::Critical,
                       QMessageBox::Ok, asking);
    return outcome.ok;
}

bool savePackages(QWidget *asking, ProgramState &state)
{
    QString folder = state.settings.ReadString("Application", "PathSSCC");
    if (folder.isEmpty())
        folder = state.folder.subfolder("SSCC");
    const QString fileName =
        Dialogs::instance()
            .saveFile(asking, {.folder = folder,
                               .fileName = checkedFileName("Таблица для агрегации Gondavel ИНН " +
                                                           state.participant.inn()),
                               .filters = {"Таблица в формате Excel (*.xlsx)"},
                               .suffix = "xlsx"})
            .names.value(0);
    if (fileName.isEmpty())
        return false;
    state.settings.WriteString("Application", "PathSSCC", QFileInfo(fileName).absolutePath());

    const bool written = [&] {
        const Busy busy(asking);
        return writePackages(state.codeTable, fileName);
    }();
    if (written)
        state.codeTable.tableSaved();
    MessageDlgPosition(written ? "Таблица сохранена в файл  " + fileName
                               : "Не удалось сохранить таблицу в файл " + fileName,
                       written ? QMessageBox::Information : QMessageBox::Critical, QMessageBox::Ok,
                       asking);
    return written;
}

bool mayLosePackages(QWidget *asking, ProgramState &state)
{
    return !hasPackages(state.codeTable) || mayLoseCodes(asking, state);
}

bool mayLoseCodes(QWidget *asking, ProgramState &state)
{
    return mayLoseCodes(asking, state, state.codeTable.unsavedRows());
}

bool mayLoseCodes(QWidget *asking, ProgramState &state, const QSet<int> &rows)
{
    const QSet<int> unsaved = state.codeTable.unsavedRows();
    if (!unsaved.intersects(rows))
        return true;
    const QString text = hasPackages(state.codeTable)
                             ? u"Не сохранено и не отправлено, в какой упаковке лежат коды: %1 шт. "
                               "Сохранить?"_qs
                             : u"В таблице несохранённых кодов: %1. Сохранить?"_qs;
    const QMessageBox::StandardButton answer = Dialogs::instance().message(
        asking, {.icon = QMessageBox::Warning,
                 .text = text.arg(unsaved.size()),
                 .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel,
                 .captions = {{QMessageBox::Yes, "Сохранить"}, {QMessageBox::No, "Не сохранять"}}});
    if (answer == QMessageBox::Yes)
        return saveAsItStands(asking, state);
    return answer == QMessageBox::No;
}
