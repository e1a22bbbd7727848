#pragma once

#include "fast_keys.h"

#include <QObject>
#include <QVariant>

class FirstClick;
class QAbstractSpinBox;

/// A code that is scanned into a number box leaves the number as it was, and the scan's Enter
/// presses no button. Else the code's first digits would stand there: "010" for 10 % off all
/// prices.
class ScanRefusal : public QObject
{
public:
    /// The click after a scan is a first one.
    ScanRefusal(QAbstractSpinBox *box, FirstClick *click);

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    FirstClick *m_click;
    FastKeys m_keys;
    QVariant m_before; ///< the number until the first of them
};
