#pragma once

#include <QByteArray>
#include <QStringList>

#include <limits>
#include <optional>

// Text is QString inside the program; files and peers that need bytes get them from here.

/// Windows-1251 bytes as text. Byte 0xE8 becomes the letter "и": whoever reads marking codes takes
/// the FNC1 marker off the bytes first.
QString fromWindows1251(QByteArrayView bytes);

/// Text as Windows-1251 bytes; a character that the code page lacks becomes "?".
QByteArray toWindows1251(QStringView text);

/// UTF-8 bytes as text, or nothing when they are not well-formed UTF-8.
std::optional<QString> fromUtf8(QByteArrayView bytes);

/// Without the blanks and control characters (GS among them) at both ends.
QString trimmedText(QStringView text);
QStringView trimmedView(QStringView text);

/// "15", whether "15" or "№ 15" was typed: documents have their numbers without the sign.
QString documentNumber(QStringView typed);
/// "№ 15", as people read it.
QString numberText(QStringView number);

/// Whether the part occurs in the text. An empty part never does.
bool containsText(QStringView text, QStringView part, Qt::CaseSensitivity cs = Qt::CaseSensitive);

/// The characters from the position on, counted from 1 as people count; what is not there is left
/// out. A count below 1 gives an empty text.
QString cutText(QStringView text, qsizetype from,
                qsizetype count = std::numeric_limits<qsizetype>::max());

/// The part before the separator; the text keeps what follows it. Without the separator the whole
/// text is returned and nothing is left.
QString SplitOff(QString &text, const QString &separator);

/// The fields of a line, with semicolons between them. A field in quotes may hold semicolons, and
/// quotes written twice.
QStringList separatedFields(QStringView line);

/// A whole decimal number, or one written "0x1F", either with a sign; nothing for any other text,
/// or when the number does not fit.
std::optional<int> toInteger(QStringView text);
