#pragma once

#include <QString>

/// A marking code taken apart. The identifier tells which piece of goods it is; the check part
/// (with its GS characters) proves that the operator issued it, and is empty for package codes.
struct MarkingCode {
    QString identifier;
    QString checkPart;

    bool operator==(const MarkingCode &) const = default;
};

/// Of tyres and most other goods.
inline constexpr qsizetype IdentifierLength = 31;

/// Of a package's code (SSCC) without the "00" that symbols have in front.
inline constexpr qsizetype SsccLength = 18;

/// The separator of a code's groups.
inline constexpr QChar GS = u'\x1D';

/// Stands in front of a code that is to become a GS1 symbol, and in what scanners send.
inline constexpr QChar FNC1 = u'\u00E8';

/// Whether a GS1 symbol can hold the character; Cyrillic letters and blanks for instance it can't.
bool isGs1Character(QChar c);

/// Without the FNC1 marker in front, and without the GS that may follow it.
QStringView withoutMarker(QStringView text);

/// Of a text that begins with one, "(01)...(21)..." without the brackets of its first groups.
QString withoutBrackets(QStringView code);

// Where a code ends and its check part begins depends on who wrote it down. Each function is one
// way, named after where such texts come from. Surrounding blanks are off by then.

/// Of most goods: IdentifierLength characters are the identifier, shorter texts are all of it.
MarkingCode splitAfterIdentifier(QStringView text);

/// As the code-order station writes codes of all groups: told apart by their length. Package codes
/// too.
MarkingCode splitStationCode(QStringView text);

/// A code that has lost its separators, told by the keys of its groups. Anything else stays whole.
MarkingCode splitBareCode(QStringView text);

/// As the station writes them, or without separators.
MarkingCode splitListedCode(QStringView text);

/// Automotive fluids come as the 13 digits of an EAN-13 and a text after a tab, blank or ";", or as
/// a GTIN whose leading zero is dropped. Anything else comes back as it was.
MarkingCode splitFluidCode(MarkingCode code);

/// As scanners type or send them, their GS characters lost. Of an SSCC the 18 digits are left.
MarkingCode splitScannedCode(QStringView text);

/// As a data terminal lists them: with or without GS, whole or cut. An SSCC comes as 20 digits.
/// Both parts are empty when the text has no form that is known.
MarkingCode splitTerminalCode(QStringView text);

/// What a data terminal has put into a package: the identifier alone, or the whole text when its
/// form is not known.
QString packedIdentifier(QStringView text);

/// The text that the reader of PDF files gives, without the character that it puts in front of the
/// code.
QStringView withoutPdfPrefix(QStringView text);

/// A check part with its GS characters back in place, when one or both got lost on the way through
/// a scanner or another program. Without them no label can be printed. What is no check part comes
/// back as it was.
QString withSeparators(const QString &checkPart);

/// The GTIN in a code, or one that stands by itself, as 14 digits; "" for packages and the like.
QString gtinOf(QStringView identifier);

/// Whether it is as long as the code of a transport package: an SSCC, with or without its "00".
bool isPackageCode(QStringView identifier);

/// An SSCC, 18 digits or "00" and these, as 20 digits; empty when the text is none or its check
/// digit is wrong.
QString toSscc20(QStringView text);
