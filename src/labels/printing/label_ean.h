#pragma once

#include <QString>

class IniFile;

/// Where the barcode beside the marking code of a label comes from.
struct LabelEan {
    enum Source { Gtin, SameNumber, NewNumbers, TableColumn, Sscc };

    QString number = "2900000000018"; ///< the one number, or the next new one
    Source source = Gtin;             ///< `EanSourceKind`
    QString column = {};              ///< of the code table, as columnKey() names it: `EanColumn`
    bool isAnyText = false;           ///< the column may hold other barcodes than EAN-13

    /// Whether labels get the number, or numbers that follow it.
    static bool isNumbered(Source source) { return source == SameNumber || source == NewNumbers; }
    /// Whether the number has to be an EAN-13.
    bool isEan13() const { return source == NewNumbers || (source == SameNumber && !isAnyText); }
};

/// The section that keeps the barcode settings of a participant, or of the program when no INN has
/// been entered.
QString labelEanSection(const QString &inn);
/// The key there of the number that the next label gets.
inline const QString eanNumberKey = "EAN13";

LabelEan readLabelEan(const IniFile &settings, const QString &inn);

/// An EAN-13 of a two-digit prefix and a running number; empty when these are no 12 digits
/// together.
QString labelEanOf(const QString &prefix, const QString &runningNumber);

/// The number that many places further in the series; empty when the first one is not 13 digits.
QString eanAfter(const QString &number, int steps);

/// Why the number can't be printed as EAN-13, for the user; empty when it can. Its barcode would
/// get the right check digit, and be another product's.
QString eanNumberFault(const QString &number);

/// Why the texts of a column can't be printed as EAN-13, for the user; empty when they can.
QString eanColumnFault(const QStringList &texts);
