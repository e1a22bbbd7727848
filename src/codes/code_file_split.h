#pragma once

#include <QString>
#include <QStringList>

#include <functional>

struct CodeFileSplit {
    int parts = 0; ///< files written; 0 when it did not work out or was called off
    QString error; ///< why it did not work out, for the user
};

/// Whether the file has one code a line, by its name.
bool canBeSplit(const QString &fileName);

/// Cuts a text file with one code a line into files of so many codes. The parts are named after the
/// first 14 characters of the file's name, with "_N1", "_N2" and so on.
///
/// Downloaded files of one order share these characters, so the caller is asked before files are
/// replaced; when it says no, nothing is written.
CodeFileSplit SplitCodeFile(const QString &sourceFile, const QString &folder, int codesPerPart,
                            const std::function<bool(const QStringList &existing)> &mayReplace,
                            const std::function<void(int done, int total)> &progress = {});
