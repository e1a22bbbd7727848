#pragma once

#include <QString>

class QLineEdit;

// A field for the code of one package, into which people paste it with what a sheet or a label has
// around it.

/// The code as it is sent. A text with several stays as it is.
QString packageIn(const QLineEdit *field);

/// Nobody knows which of several codes is meant.
bool hasSeveralPackages(const QLineEdit *field);

/// Whoever leaves the field sees what is sent.
void showPackageAsSent(QLineEdit *field);
