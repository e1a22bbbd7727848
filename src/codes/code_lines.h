#pragma once

#include <QString>
#include <QStringList>

#include <vector>

/// The text of code files and the lines in it that can hold a code. The lines are views into the
/// texts, so 300 000 of them cost next to nothing.
struct CodeLines {
    std::vector<QString> texts; ///< one for each file that is not empty
    std::vector<QStringView> lines;

    QString error;   ///< why a file could not be taken; then nothing should be
    QString warning; ///< a file seems to break off in the middle of a line
};

CodeLines readCodeLines(const QStringList &fileNames);

/// The text of a code file, whichever of the two code pages it is written in. FNC1 markers in front
/// of codes are left out: in Windows-1251 they would read as the letter "и".
QString decodeCodeText(QByteArray bytes);
