#pragma once

#include "kept_answer.h"

#include <QStringList>

/// What became of the downloads that have not come to their end.
struct RestoredCodes {
    QStringList files;          ///< hold the codes now
    QList<SubOrder> unanswered; ///< the station may have handed them out; it gives them again
};
/// Saves the codes of answers that were kept and whose codes are in no file. `folders` are those
/// into which codes have been downloaded; what is restored goes to "KIZ".
RestoredCodes restoreCodes(const ProgramFolder &programFolder, QStringList folders);

/// Old answers whose codes are in no file. They stay where they are: each may be the only copy.
QList<UnsavedCodes> unsavedOldAnswers(const ProgramFolder &programFolder, QStringList folders);
/// Makes code files of them in "KIZ", when the user wants that. Returns those that it has made.
QStringList saveOldAnswers(const ProgramFolder &programFolder, const QList<UnsavedCodes> &answers);
