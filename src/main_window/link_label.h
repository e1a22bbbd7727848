#pragma once

#include <QString>

class QLabel;

/// Makes the label a link that opens in the browser or the mail program. It is underlined once the
/// mouse has been over it.
void showLink(QLabel *label, const QString &text, const QString &address);
