#pragma once

#include <QString>
#include <QStringList>

#include <optional>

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

/// The code of a package without the "00" that may stand in front of its 18 digits, or the "(00)"
/// of its label.
QString withoutSsccPrefix(const QString &code);

/// What labels the packages of the code table need: one for each package with its contents, or for
/// each code of a package in a plain list.
QStringList ssccLabels(const CodeTable &table);

/// Whether the text can be the prefix: nine digits.
bool isGCP(const QString &text);

// An SSCC belongs to one package for good. So the first free number of each prefix and extension is
// kept, whoever used it, and only ever raised.

int nextSsccNumber(const IniFile &settings, const QString &GCP, int extension);

SsccNumbering readSsccNumbering(const IniFile &settings, const QString &inn);
/// A next number that is lower than the first free one is not taken over.
bool writeSsccNumbering(IniFile &settings, const QString &inn, const SsccNumbering &numbering);

enum class UsedNumbers { Skip, TakeAgain };
/// Takes so many numbers from the wanted one on, which no other copy of the program gets then.
/// Returns the first; nothing when it can't be written down, as the user knows by then. With a last
/// one above lastSsccNumber none has been taken.
std::optional<int> takeSsccNumbers(IniFile &settings, const QString &inn,
                                   const SsccNumbering &wanted, int count,
                                   UsedNumbers used = UsedNumbers::Skip);
