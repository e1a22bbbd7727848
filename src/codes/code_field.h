#pragma once

#include <QString>

// Lists of goods that people keep in tables and save as text: the code stands beside numbers, names
// and prices.

/// Where the field with the code begins, at its quote if it has one; -1 when there is none.
qsizetype startOfCode(QStringView line);
/// The field with the code, with its quotes if it has any. The whole line when it has no other
/// fields, or no code.
QStringView codeField(QStringView line);

/// Whether separators of codes are written out in the text, as programs do that can't show them.
bool hasWrittenSeparators(QStringView text);
/// The text with its separators in place of what is written for them.
QString withWrittenSeparators(QString text);
