#pragma once

#include "json.h"

#include <QStringList>

// The file that holds a sub-order's codes, and the station's answer that it is made of.

/// The codes of an answer, with the separators that some come with in writing.
QStringList receivedCodes(const Json &answer);
/// The content of a code file: a code a line.
QByteArray codeFileContent(const QStringList &codes);
/// Writes the codes into a new file of the folder, under the name or the next free one. The full
/// path; empty when it can't be.
QString saveCodes(const QString &folder, const QString &name, const QStringList &codes);

/// The room that so many codes may take as a file.
qint64 codeFileRoom(int quantity);

/// A name for a code file that is not complete yet.
QString unfinishedName(const QString &folder);
/// Removes those that a program has left there which did not live to finish them.
void removeUnfinishedFiles(const QString &folder);
