#pragma once

class QChar;
class QLineEdit;
class QString;
class QWidget;

/// Paints a required field pale pink while it is empty or wrong, and as usual once it is right.
void showValid(QWidget *field, bool valid);

/// Tells beside a field what is wrong with what was typed there.
void showHint(QWidget *field, const QString &text);

/// Shows a name that was looked up. When none was found, one that the user has typed stays; one
/// found before was somebody else's.
void showFound(QLineEdit *field, const QString &name);

/// The key of a comma or point types something else while the keyboard has the other language. It
/// is read as a comma behind a digit: 1500,50 must not become 150050.
void readCommaKey(QString &text, int cursor);

// Each field that takes a number has one of these ways of typing. Blanks, dashes and words around
// the number don't come in with it. What can't be read stays in sight, pink, and a hint tells what
// the field wants. The code of a scanner that types leaves the field as it was.

/// Such as an INN: "ИНН 7811 0000 0415", "(01)04670000000018". More digits than so many are no
/// number. Called again, it changes how many they are.
void keepDigits(QLineEdit *field, int most);

/// How many pieces there are, read by toCount(). The field has room for so many digits.
void keepCount(QLineEdit *field, int digits);

/// An amount of money, read by toKopecks(). It appears whole when the user leaves the field.
void keepPrice(QLineEdit *field);

/// A measure with decimals, behind a point or a comma, whichever key was pressed.
void keepDecimal(QLineEdit *field, QChar point);
