#pragma once

#include "code_lines.h"
#include "code_rows.h"

// The code files with one code a line, by who wrote them. Each function adds a row for every line.

/// Who wrote a file that was opened as one of the code-order station.
enum class CodeProducer { Station, Kontur, Atol, OneC };
CodeProducer producerOf(const std::vector<QStringView> &lines);

bool isAcceptanceList(const std::vector<QStringView> &lines);

void importStation(CodeImport &import, const CodeLines &text, CodeForms forms,
                   const CodeProgress &progress);
void importAtol(CodeImport &import, const CodeLines &text, const CodeProgress &progress);
void importKontur(CodeImport &import, const CodeLines &text, const CodeProgress &progress);
void importOneC(CodeImport &import, const CodeLines &text, const CodeProgress &progress);
void importPlatformOfd(CodeImport &import, const CodeLines &text, const CodeProgress &progress);
void importExcel(CodeImport &import, const CodeLines &text, const CodeProgress &progress);
void importOneCBracketed(CodeImport &import, const CodeLines &text, const CodeProgress &progress);
void importAcceptance(CodeImport &import, const CodeLines &text, const CodeProgress &progress);

/// Lines without a known code give an empty row.
void importTerminal(CodeImport &import, const CodeLines &text);
