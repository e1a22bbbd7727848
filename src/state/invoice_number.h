#pragma once

#include <QString>

class Settings;

/// The number after this one: "СФ-0009" gives "СФ-0010". A text without a number at its end gets
/// a 1.
QString nextInvoiceNumber(const QString &number);

/// The next outgoing invoice number of the participant; it is stored as his last one.
QString NewNamberSF(Settings &settings, const QString &inn, const QString &currentNumber);
