#pragma once

#include <QString>

class Settings;

/// The number after this one: "СФ-0009" gives "СФ-0010". A text without a number at its end gets
/// a 1.
QString nextInvoiceNumber(const QString &number);

/// Whether an invoice of this year has had the number, or a higher one with the same letters.
bool isUsedInvoiceNumber(const Settings &settings, const QString &inn, const QString &number);

/// The participant's next outgoing invoice number after this one was used; it is stored. It goes
/// down only with a new year, or with other letters in front.
QString NewNamberSF(Settings &settings, const QString &inn, const QString &currentNumber);
