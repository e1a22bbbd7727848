#pragma once

class QLineEdit;
class QWidget;

/// Paints a required field pale pink while it is empty or wrong, and as usual once it is right.
void showValid(QWidget *field, bool valid);

/// Only digits stay in the field, at most so many; a pasted text loses its blanks and dashes.
void keepDigits(QLineEdit *field, int most);
