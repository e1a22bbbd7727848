#include "terminal_check.h"

#include "busy.h"
#include "code_layout.h"
#include "code_lines.h"
#include "dialogs.h"
#include "marking_code.h"
#include "program_state.h"
#include "text.h"
#include "unsaved_codes.h"
#include "whole_file.h"

#include <map>

namespace
{
/// An SSCC is written with and without its leading "00".
QString comparable(const QString &code)
{
    const QString sscc = toSscc20(code);
    return sscc.isEmpty() ? code : sscc;
}

QString withoutQuotes(const QString &line)
{
    if (!line.startsWith('"'))
        return line;
    const qsizetype end = line.size() > 1 && line.endsWith('"') ? line.size() - 1 : line.size();
    return line.sliced(1, end - 1).replace("\"\"", "\"");
}

/// Where the code ends and its check part or a further field of the line begins.
qsizetype codeEnd(const QString &line)
{
    qsizetype end = qMin(line.size(), IdentifierLength);
    for (const QChar separator : {QChar('\t'), GS}) {
        if (const qsizetype at = line.indexOf(separator); at >= 0)
            end = qMin(end, at);
    }
    // Serial numbers may hold a semicolon, the digits of a package may not.
    const qsizetype semicolon = line.indexOf(';');
    return semicolon == 18 || semicolon == 20 ? qMin(end, semicolon) : end;
}

std::vector<GridModel::Row> rowsOf(const TerminalCheck &check)
{
    std::vector<GridModel::Row> rows;
    const auto add = [&rows](const QStringList &codes, const QString &status) {
        for (const QString &code : codes) {
            CodeFacts facts;
            facts.identifier = code;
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

QStringList terminalCodes(const QString &text)
{
    QStringList codes;
    for (const QString &raw : text.split('\n')) {
        QString line = withoutMarker(trimmedText(raw)).toString();
        line = withoutQuotes(line);
        if (line.startsWith(u'(') && line.indexOf(u')') == 3)
            line = withoutBrackets(line);
        if (const QString code = line.first(codeEnd(line)); !code.isEmpty())
            codes << code;
    }
    return codes;
}

TerminalCheck checkTerminalCodes(const QStringList &tableCodes, const QStringList &terminalCodes)
{
    std::map<QString, QString> found;
    for (const QString &code : terminalCodes)
        found.emplace(comparable(code), code);
    std::map<QString, QString> expected;
    for (const QString &code : tableCodes) {
        if (!trimmedText(code).isEmpty())
            expected.emplace(comparable(code), code);
    }

    TerminalCheck check;
    for (const auto &[key, code] : expected) {
        if (const auto match = found.find(key); match != found.end()) {
            check.matched << match->second;
            found.erase(match);
        } else {
            check.missing << code;
        }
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
    const std::optional<QByteArray> bytes = readWholeFile(chosen.names.first());
    const QStringList found = terminalCodes(decodeCodeText(bytes.value_or(QByteArray())));
    if (found.isEmpty()) {
        showError(asking, "Не удалось открыть файл выгрузки из ТСД");
        return false;
    }

    if (!mayLosePackages(asking, state))
        return false;
    TerminalCheck check;
    {
        const Busy busy(asking);
        QStringList expected;
        for (int row = 0; row < state.codeTable.rows(); ++row)
            expected << state.codeTable.text(row, CodeTable::Identifier);
        check = checkTerminalCodes(expected, found);
        state.codeTable.load(rowsOf(check), codeLayout(TableContent::Comparison), TableSource::CZ);
    }
    const auto count = [](const QStringList &codes) { return QString::number(codes.size()); };
    showMessage(asking, "Сверка кодов с ТСД проведена успешно: \r\nСовпадений : \t\t\t\t" +
                            count(check.matched) + "\r\nОтсутствуют: \t\t\t\t" +
                            count(check.missing) + "\r\nЛишние в ТСД:\t\t\t\t" +
                            count(check.extra));
    return true;
}
