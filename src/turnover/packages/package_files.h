#pragma once

#include <QString>
#include <QStringList>

class ProgramFolder;
class QWidget;

/// A name for so many codes in the folder "SSCC", such as "SSCC_10шт_25.12.2026_14.37.52.txt".
/// Empty, after a message, when the folder can't be made.
QString newCodeFile(QWidget *asking, const ProgramFolder &programFolder, const QString &beginning,
                    qsizetype count);

/// One code a line.
bool writeCodes(const QString &fileName, const QStringList &codes);
