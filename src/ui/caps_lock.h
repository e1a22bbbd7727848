#pragma once

#include <QObject>
#include <QString>

class QKeyEvent;

/// Keeps Caps Lock off while it lives and the program is in front: a scanner that types would enter
/// other letters than the code has. Afterwards the lock is as the user had it.
class CapsLockOff : public QObject
{
public:
    explicit CapsLockOff(QObject *parent = nullptr);
    ~CapsLockOff() override;

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void follow(Qt::ApplicationState state);

    bool m_wasOn = false;
};

/// Sets Caps Lock and returns how it was. Only X11 allows it; elsewhere nothing happens.
bool setCapsLock(bool on);

/// Whether the key has typed a letter that Caps Lock has turned round.
bool isTurnedRound(const QKeyEvent &key);

/// What the user is told then. Some scanners allow for Caps Lock, others don't: nobody knows the
/// code's letters.
inline const QString CapsLockRefusal =
    "Код не принят: включен Caps Lock, и сканер мог ввести другие буквы. Выключите Caps Lock и "
    "отсканируйте код снова";
