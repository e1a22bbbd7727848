/*
 * Brings the codes of sets in from files and writes the table of sets out to a workbook. Both
 * functions talk to the user themselves, so a caller has nothing to report when no sets come back
 * or when saving fails.
 */
#include "set_files.h"

#include "code_files.h"
#include "dialogs.h"
#include "file_name.h"
#include "group_description.h"
#include "program_state.h"
#include "set_table.h"
#include "xlsx.h"

#include <QFileInfo>
#include <QSet>

#include <algorithm>

QList<GoodsSet> readSets(QWidget *asking, const ProgramState &state, const QStringList &fileNames)
{
    const CodeImport import = readCodeFiles(fileNames, CodeFileKind::Station,
                                            descriptionOf(state.group.group()).codeForms);
    QList<GoodsSet> sets;
    QSet<QString> known; // a set is formed once
    const CodeLayout layout = import.layout();
    for (const QStringList &row : import.rows) {
        const CodeFacts facts = factsOf(layout, row);
        const MarkingCode code{facts.identifier, facts.checkPart};
        // A code shorter than a whole identifier is dropped, as is a repeated one; the first
        // occurrence stays, in the order of the files.
        if (code.identifier.size() < IdentifierLength || known.contains(code.identifier))
            continue;
        known << code.identifier;
        // Only the code is filled in. Without a state and goods, isSet() stays false until the set
        // is filled.
        sets << GoodsSet{.code = code};
    }
    if (sets.isEmpty()) {
        // One file that can't be read is enough for the message about opening; otherwise the files
        // were readable but had no usable code.
        const bool isReadable =
            std::all_of(fileNames.begin(), fileNames.end(),
                        [](const QString &name) { return QFileInfo(name).isReadable(); });
        showMessage(asking, isReadable ? u"В выбранном Вами файле отсутствуют коды маркировки"_qs
                                       : u"Не удалось открыть файл с кодами наборов"_qs);
    } else if (!import.warning.isEmpty()) {
        // Reached only when some sets were found; with none, the message above takes the place of
        // this warning.
        showWarning(asking, import.warning);
    }
    return sets;
}

void saveSetWorkbook(QWidget *asking, const ProgramState &state, const SetTable &sets)
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        asking,
        {.title = "Сохранить таблицу в формате xlsx",
         .fileName = checkedFileName("Описание наборов Gondavel ИНН " + state.participant.inn()),
         .filters = {"Таблица в формате Excel (*.xlsx)"},
         .suffix = "xlsx"});
    if (chosen.names.isEmpty())
        return;
    Xlsx::Sheet sheet;
    sheet.name = "Описание наборов";
    for (int row = 0; row < sets.rows(); ++row)
        sheet.rows << sets.row(row);
    if (!Xlsx::write(chosen.names.first(), {sheet}))
        showError(asking, "Ошибка создания файла");
}
