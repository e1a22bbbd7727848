#pragma once

#include <QString>
#include <QStringList>

#include <vector>

class CodeTable;
struct CodeResult;

// The code table as the subject of a report to the code-order station.

inline constexpr int mostReportCodes = 30000;

/// Marks the rows whose codes can't be in a report; some product groups want the whole check part
/// too. Returns how many.
int markUnreportable(CodeTable &table, bool wholeCodes);

/// The codes of all rows with their check parts.
QStringList wholeCodes(const CodeTable &table);

/// What the codes' statuses, freshly asked for, say about a utilisation report.
enum class Reportable {
    All,
    Some,
    None,
    AllApplied,    ///< "НАНЕСЕН": reported before, to be introduced next
    AllIntroduced, ///< "В ОБОРОТЕ"
};
Reportable reportable(const CodeTable &table);

/// Rows whose codes can't be in a utilisation report, and their removal.
int unreportableRows(const CodeTable &table);
void removeUnreportable(CodeTable &table);

/// Writes what became of each code beside it; of equal codes beside the first.
void showResults(CodeTable &table, const std::vector<CodeResult> &results);
