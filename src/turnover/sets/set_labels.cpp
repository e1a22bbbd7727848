/*
 * Looks after the codes once sets have been filled: leftovers go to a file, and the codes of the
 * sets with their goods go into the shared code table, to a file and on to numbering for labels.
 * Files are written to the Logs folder with the time in their names. Numbering depends on a status
 * check, because the package types it reads tell sets from goods.
 */
#include "set_labels.h"

#include "code_export.h"
#include "code_status_check.h"
#include "dates.h"
#include "dialogs.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "set_filling.h"

namespace
{
void loadCodes(CodeTable &table, const QList<MarkingCode> &codes)
{
    std::vector<GridModel::Row> rows;
    for (const MarkingCode &code : codes)
        rows.push_back(codeRow(code.identifier, code.checkPart));
    table.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::NABOR);
}

/// Writes the codes to a file of that name and the time; the name is empty when it can't be
/// written.
QString writeToLogs(const ProgramFolder &folder, const CodeTable &codes, const QString &name)
{
    const QString file = folder.subfolder("Logs") + '/' + name + timestampName(now()) + ".txt";
    return exportCodes(codes, file, CodeExportFormat::Txt, false).ok ? file : QString();
}
} // namespace

// Returns false when the leftovers couldn't be written; the message then says that no sets were
// created, so the caller has to stop there.
bool keepUnused(QWidget *asking, const ProgramState &state, const QList<MarkingCode> &codes)
{
    if (codes.isEmpty())
        return true;
    // A table of its own, so that writing the leftovers doesn't touch the codes in the shared one.
    CodeTable unused;
    loadCodes(unused, codes);
    const QString file = writeToLogs(state.folder, unused, "Не использованные в наборах коды_");
    if (file.isEmpty()) {
        showError(asking, "Не удалось сохранить коды, не вошедшие в наборы. Наборы не созданы");
        return false;
    }
    showWarning(asking, "ВНИМАНИЕ!!!\r\n"
                        "При формировании наборов были использованы не все коды в таблице\r\n"
                        "Они сохранены в файл " +
                            file);
    return true;
}

void showSetLabels(QWidget *asking, OperatorExchange &exchange, const QList<MarkingCode> &codes)
{
    ProgramState &state = exchange.state();
    // The order of the codes matters: each set has to be followed by its goods, or the numbers
    // given later would belong to the wrong set.
    loadCodes(state.codeTable, codes);
    const QString file = writeToLogs(state.folder, state.codeTable, "Коды для печати наборов_");
    if (!file.isEmpty()) {
        // Told to the table only after a successful write, so codes that reached no file don't
        // count as saved.
        state.codeTable.codesSaved();
        showWarning(asking, "ВНИМАНИЕ!  Коды с готовыми наборами сохранены в файл: \r\n" + file +
                                "\r\nВы можете распечатать их позже!");
    }
    // Without a valid token the codes stay in the table unnumbered, as numbering begins with a
    // status check.
    if (state.session.TokenValid())
        numberSets(asking, exchange);
}

bool numberSets(QWidget *asking, OperatorExchange &exchange)
{
    // Has to come before the types are read; when it fails, no column is added.
    if (!checkCodeStatus(asking, exchange))
        return false;
    CodeTable &table = exchange.state().codeTable;
    const GridModel::OneChange change(table);
    QStringList types;
    const int packageTypes = table.column(&CodeFacts::packageType);
    for (int row = 0; row < table.rows(); ++row)
        types << table.text(row, packageTypes);
    const QStringList numbers = setNumbers(types);
    const int column = table.addColumns({CodeColumn()});
    // The title counts from the first label column: a column three places after it becomes
    // "[Pr3]".
    table.setTitle(column, "[Pr" + QString::number(column - labelColumn(0)) + "]");
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        // There is one number for each row, in the same order, so the index can't run past the
        // list.
        for (std::size_t row = 0; row < rows.size(); ++row)
            GridModel::put(rows[row], column, numbers.at(qsizetype(row)));
    });
    return true;
}
