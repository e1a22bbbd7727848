/*
 * Flattens invoice lines into one table row for each marking code, repeating the line's name,
 * price and number beside it, and replaces the content of the code table with these rows.
 */
#include "document_codes_shown.h"

#include "dialogs.h"
#include "marking_code.h"
#include "money.h"
#include "program_state.h"
#include "unsaved_codes.h"

bool moveCodesToTable(QWidget *asking, ProgramState &state, const QVector<UpdLine> &lines)
{
    std::vector<GridModel::Row> rows;
    for (const UpdLine &line : lines) {
        for (const UpdCode &code : line.codes) {
            const MarkingCode parts = splitAfterIdentifier(code.text);
            rows.push_back({{},
                            parts.identifier,
                            withSeparators(parts.checkPart),
                            line.name,
                            line.price ? moneyText(*line.price) : QString(),
                            line.number});
        }
    }
    if (rows.empty()) {
        showMessage(asking, "В выбранном документе отсутствуют коды маркировки");
        return false;
    }
    // Asked only once there are rows to show, so a document without codes doesn't trouble the user
    // about what the table holds.
    if (!mayLoseCodes(asking, state))
        return false;
    state.codeTable.load(std::move(rows), codeLayout(TableContent::InvoiceCodes), TableSource::CZ);
    state.codeTable.untitleEmptyColumns();
    return true;
}
