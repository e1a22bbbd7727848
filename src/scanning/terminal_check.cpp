#include "terminal_check.h"

#include "busy.h"
#include "code_layout.h"
#include "code_lines.h"
#include "dialogs.h"
#include "program_state.h"
#include "terminal_line.h"
#include "text.h"
#include "unsaved_codes.h"

#include <map>

namespace
{
/// An SSCC is written with and without its leading "00".
QString comparable(const QString &identifier)
{
    const QString sscc = toSscc20(identifier);
    return sscc.isEmpty() ? identifier : sscc;
}

std::map<QString, MarkingCode> sorted(const QList<MarkingCode> &codes)
{
    std::map<QString, MarkingCode> result;
    for (const MarkingCode &code : codes) {
        if (trimmedView(code.identifier).isEmpty())
            continue;
        MarkingCode &known = result.try_emplace(comparable(code.identifier), code).first->second;
        if (known.checkPart.isEmpty())
            known.checkPart = code.checkPart;
    }
    return result;
}

QList<MarkingCode> codesOf(const CodeTable &table)
{
    const int checkParts = table.column(&CodeFacts::checkPart);
    QList<MarkingCode> codes;
    for (int row = 0; row < table.rows(); ++row)
        codes << MarkingCode{table.text(row, CodeTable::Identifier), table.text(row, checkParts)};
    return codes;
}

std::vector<GridModel::Row> rowsOf(const TerminalCheck &check)
{
    std::vector<GridModel::Row> rows;
    const auto add = [&rows](const QList<MarkingCode> &codes, const QString &status) {
        for (const MarkingCode &code : codes) {
            CodeFacts facts;
            facts.identifier = code.identifier;
            facts.checkPart = code.checkPart;
            facts.mark = status;
            setFacts(rows.emplace_back(), codeLayout(TableContent::Comparison), facts);
        }
    };
    add(check.missing, "НЕ НАЙДЕН");
    add(check.extra, "ЛИШНИЙ");
    add(check.matched, "НАЙДЕН");
    return rows;
}
} // namespace

QList<MarkingCode> terminalCodes(const CodeLines &text)
{
    QList<MarkingCode> codes;
    for (const QStringView line : text.lines) {
        const QString whole = terminalCode(line);
        MarkingCode code = splitTerminalCode(whole);
        if (code.identifier.isEmpty())
            code = splitAfterIdentifier(whole); // the table may hold other codes, such as EANs
        code.checkPart = withSeparators(code.checkPart);
        codes << code;
    }
    return codes;
}

TerminalCheck checkTerminalCodes(const QList<MarkingCode> &tableCodes,
                                 const QList<MarkingCode> &terminalCodes)
{
    std::map<QString, MarkingCode> found = sorted(terminalCodes);
    TerminalCheck check;
    for (const auto &[key, code] : sorted(tableCodes)) {
        const auto match = found.find(key);
        if (match == found.end()) {
            check.missing << code;
            continue;
        }
        check.matched << MarkingCode{match->second.identifier, code.checkPart.isEmpty()
                                                                   ? match->second.checkPart
                                                                   : code.checkPart};
        found.erase(match);
    }
    for (const auto &[key, code] : found)
        check.extra << code;
    return check;
}

bool compareWithTerminal(QWidget *asking, ProgramState &state)
{
    const Dialogs::ChosenFiles chosen =
        askForFile(asking, state.settings, "PathTSD",
                   {.title = "Файл выгрузки из ТСД", .filters = {"Файлы выгрузки из ТСД (*)"}});
    if (chosen.names.isEmpty())
        return false;
    const QList<MarkingCode> expected = codesOf(state.codeTable);
    TerminalCheck check;
    QString failure;
    {
        const Busy busy(asking);
        const CodeLines text = readCodeLines(chosen.names);
        if (text.lines.empty())
            failure = "Не удалось открыть файл выгрузки из ТСД";
        if (!text.error.isEmpty())
            failure += "\r\n\r\n" + text.error;
        check = checkTerminalCodes(expected, terminalCodes(text));
    }
    if (!failure.isEmpty()) {
        showError(asking, failure);
        return false;
    }
    if (check.matched.isEmpty() && !check.missing.isEmpty() &&
        !confirmed(asking, "В выгрузке нет ни одного кода из таблицы. Возможно, выбран не тот "
                           "файл.\r\nЗаменить таблицу результатом сверки?"))
        return false;
    if (!mayLosePackages(asking, state))
        return false;
    state.codeTable.load(rowsOf(check), codeLayout(TableContent::Comparison), TableSource::CZ);

    const auto count = [](const QList<MarkingCode> &codes) {
        return QString::number(codes.size());
    };
    showMessage(asking, "Сверка кодов с ТСД проведена успешно: \r\nСовпадений : \t\t\t\t" +
                            count(check.matched) + "\r\nОтсутствуют: \t\t\t\t" +
                            count(check.missing) + "\r\nЛишние в ТСД:\t\t\t\t" +
                            count(check.extra));
    return true;
}
