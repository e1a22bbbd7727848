#pragma once

#include "marking_code.h"

#include <QList>

class QWidget;
struct CodeLines;
struct ProgramState;

/// Codes that ought to be there against those that a data terminal has found, each list sorted.
/// Check parts come along from wherever there is one, since labels are printed of what is missing.
struct TerminalCheck {
    QList<MarkingCode> missing; ///< in the table only
    QList<MarkingCode> extra;   ///< found by the terminal only
    QList<MarkingCode> matched;
};
TerminalCheck checkTerminalCodes(const QList<MarkingCode> &tableCodes,
                                 const QList<MarkingCode> &terminalCodes);

/// The codes of a terminal's text file, one in each line.
QList<MarkingCode> terminalCodes(const CodeLines &text);

/// "Сравнить с выгрузкой из ТСД": asks for the terminal's file and makes the code table the outcome
/// of the comparison. False when the table stays as it was.
bool compareWithTerminal(QWidget *asking, ProgramState &state);
