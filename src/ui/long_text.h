#pragma once

#include <QMessageBox>
#include <QString>

/// Whether the text would make a message box too big for a small screen.
bool isLongText(const QString &text, const QWidget *box);

/// Puts the text into the box as a field that scrolls, and from which it can be copied.
void showLongText(QMessageBox &box, const QString &text);
