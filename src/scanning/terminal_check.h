#pragma once

#include <QStringList>

class QWidget;
class StringGrid;
struct ProgramState;

/// Codes that ought to be there against those that a data terminal has found, each list sorted.
struct TerminalCheck {
    QStringList missing; ///< in the table only
    QStringList extra;   ///< found by the terminal only
    QStringList matched;
};
TerminalCheck checkTerminalCodes(const QStringList &tableCodes, const QStringList &terminalCodes);

/// The codes of a terminal's text file, one in each line; check parts are left out.
QStringList terminalCodes(const QString &text);

/// "Сравнить с выгрузкой из ТСД": asks for the terminal's file and makes the code table the outcome
/// of the comparison. False when the table stays as it was.
bool compareWithTerminal(QWidget *asking, ProgramState &state);
