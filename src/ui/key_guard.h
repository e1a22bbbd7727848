#pragma once

#include "fast_keys.h"

#include <QObject>

class QKeyEvent;

/// Either of the two keys.
bool isEnter(const QKeyEvent &key);

/// Scanners type into whatever is in front, and end a code with Enter, Tab or both. So no letter
/// answers a message without Alt, and neither Enter nor Tab does anything to a dialog's buttons
/// right behind typed characters. Enter presses only what can be a dialog's default button, on
/// desktops too where it would press whatever was clicked last. app/ installs one for the run.
class KeyGuard : public QObject
{
    Q_OBJECT

public:
    explicit KeyGuard(QObject *parent = nullptr);

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    FastKeys m_typed; ///< of what may be a code
};
