#pragma once

#include <QString>

/// The suffix that goes with a filter of a file dialog: its own when it names one
/// ("Книга Excel (*.xlsx)"), else the usual one. None at all when there is no usual one.
QString suffixFor(const QString &filter, const QString &usual);

/// The file name with the suffix, unless it has one already. The end of a date or of a name
/// ("Отчет 01.02.2024", "ООО им. Ленина") is none, and a text isn't named as a workbook or the
/// other way round.
QString withSuffix(const QString &fileName, const QString &suffix);
