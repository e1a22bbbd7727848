#include "unsaved_codes.h"

#include "busy.h"
#include "code_export.h"
#include "dialogs.h"
#include "file_name.h"
#include "program_state.h"

#include <QFileInfo>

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

bool mayLoseCodes(QWidget *asking, ProgramState &state)
{
    return mayLoseCodes(asking, state, state.codeTable.unsavedRows());
}

bool mayLoseCodes(QWidget *asking, ProgramState &state, const QSet<int> &rows)
{
    const QSet<int> unsaved = state.codeTable.unsavedRows();
    if (!unsaved.intersects(rows))
        return true;
    const QMessageBox::StandardButton answer = Dialogs::instance().message(
        asking,
        {.icon = QMessageBox::Warning,
         .text = QString("В таблице %1 несохранённых кодов. Сохранить?").arg(unsaved.size()),
         .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel,
         .captions = {{QMessageBox::Yes, "Сохранить"}, {QMessageBox::No, "Не сохранять"}}});
    if (answer == QMessageBox::Yes)
        return saveCodes(asking, state);
    return answer == QMessageBox::No;
}
