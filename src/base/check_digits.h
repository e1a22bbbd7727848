#pragma once

#include <QString>

/// Whether every character is a digit 0 to 9; an empty text has no other character.
bool IsDigits(QStringView text);

/// Whether the text is a taxpayer number of 10 or 12 digits with right check digits.
bool CheckINN(QStringView text);

/// The GS1 check digit of the data digits; leading zeros make no difference.
QChar CheckDigitGS1(QStringView digits);
