#pragma once

#include <QStringList>

/// The countries of the world by name, each with its codes: "643: РОССИЯ (RU|RUS)".
const QStringList &countries();

/// The two letters of a country, by these, by its name in the list or by another name in common
/// use ("США"); "" for any other text.
QString countryCode(const QString &text);

/// The name that belongs to three digits: "РОССИЯ"; the digits when nobody knows them.
QString countryOfDigits(const QString &digits);

/// The entry of the list with these two letters; "" when there is none.
QString countryEntry(const QString &code);
