#pragma once

#include <QString>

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

/// Whether the text can be the prefix: nine digits.
bool isGCP(const QString &text);

SsccNumbering readSsccNumbering(const IniFile &settings, const QString &inn);
bool writeSsccNumbering(IniFile &settings, const QString &inn, const SsccNumbering &numbering);
bool writeNextSscc(IniFile &settings, const QString &inn, int next);
