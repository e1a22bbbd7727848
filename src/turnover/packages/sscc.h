#pragma once

#include <QString>
#include <QStringList>

class CodeTable;
class IniFile;

/// What a company numbers its transport packages from.
struct SsccNumbering {
    QString GCP;       ///< the company's GS1 prefix
    int extension = 0; ///< 0 to 9
    int next = 1;      ///< the first number that no package has yet
};

/// The serial reference has seven digits.
inline constexpr int lastSsccNumber = 9'999'999;

/// "00" and the 18 digits of the SSCC with this number.
QString ssccCode(const QString &GCP, int extension, int number);

/// The code of a package without the "00" that may stand in front of its 18 digits.
QString withoutSsccPrefix(const QString &code);

/// What labels the packages of the code table need: one for each package with its contents, or for
/// each code of a package in a plain list.
QStringList ssccLabels(const CodeTable &table);

/// Whether the text can be the prefix: nine digits.
bool isGCP(const QString &text);

SsccNumbering readSsccNumbering(const IniFile &settings, const QString &inn);
bool writeSsccNumbering(IniFile &settings, const QString &inn, const SsccNumbering &numbering);
bool writeNextSscc(IniFile &settings, const QString &inn, int next);
