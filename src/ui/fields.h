#pragma once

class QLineEdit;
class QString;
class QWidget;

/// Paints a required field pale pink while it is empty or wrong, and as usual once it is right.
void showValid(QWidget *field, bool valid);

/// Shows a name that was looked up. When none was found, one that the user has typed stays; one
/// found before was somebody else's.
void showFound(QLineEdit *field, const QString &name);

/// Only digits stay in the field, at most so many, which it can show. A pasted text loses its
/// blanks and dashes. The code of a scanner that types leaves the field as it was.
void keepDigits(QLineEdit *field, int most);

/// Only digits and one comma stay in the field, for which a point may be typed as well. The whole
/// amount appears when the user leaves it.
void keepPrice(QLineEdit *field);
