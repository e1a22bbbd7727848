#pragma once

#include <QObject>

/// Lets a date be typed as into any other field: over a selected one, or from the start, and with
/// its dots. Qt drops the digits there, and a dot after a whole day skips the month: what was typed
/// and what stood there before would make a third date. app/ installs one for the run.
class DateTyping : public QObject
{
    Q_OBJECT

public:
    explicit DateTyping(QObject *parent = nullptr);

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool m_afterDigit = false; ///< the key before was one
};
