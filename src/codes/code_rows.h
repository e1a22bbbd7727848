#pragma once

#include "code_files.h"
#include "marking_code.h"

/// Makes the rows of an import, one from each line, and lets the caller follow and stop it.
/// A function that returns an empty row leaves the line out.
template <typename Lines, typename RowOfLine>
bool appendRows(CodeImport &import, const Lines &lines, const CodeProgress &progress,
                RowOfLine rowOfLine)
{
    constexpr int step = 5000;
    const int total = int(lines.size());
    import.rows.reserve(import.rows.size() + lines.size());
    int done = 0;
    for (const auto &line : lines) {
        if (progress && done % step == 0 && !progress(done, total)) {
            import.rows.clear();
            import.cancelled = true;
            return false;
        }
        ++done;
        if (QStringList row = rowOfLine(line); !row.isEmpty())
            import.rows.push_back(std::move(row));
    }
    return true;
}

/// The row of a code, its separators repaired; the table numbers column 0 itself.
inline QStringList rowOf(MarkingCode code)
{
    return {QString(), std::move(code.identifier), withSeparators(code.checkPart)};
}

/// The last step of every import: hides the columns that no row fills and says where the codes come
/// from, or says that there are none.
void finishImport(CodeImport &import, const QStringList &fileNames);
