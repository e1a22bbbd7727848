#include "caps_lock.h"

#include <QGuiApplication>
#include <QKeyEvent>

// Last: its macros take the names of others.
#include <X11/XKBlib.h>
#undef KeyPress
#undef KeyRelease

CapsLockOff::CapsLockOff(QObject *parent)
    : QObject(parent)
{
    connect(qApp, &QGuiApplication::applicationStateChanged, this, &CapsLockOff::follow);
    qApp->installEventFilter(this);
    follow(qApp->applicationState());
}

CapsLockOff::~CapsLockOff()
{
    follow(Qt::ApplicationInactive);
}

void CapsLockOff::follow(Qt::ApplicationState state)
{
    if (state == Qt::ApplicationActive)
        m_wasOn = setCapsLock(false) || m_wasOn;
    else if (std::exchange(m_wasOn, false))
        setCapsLock(true);
}

bool CapsLockOff::eventFilter(QObject *, QEvent *event)
{
    const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
    if (isKey && static_cast<QKeyEvent *>(event)->key() == Qt::Key_CapsLock)
        setCapsLock(false);
    return false;
}

bool setCapsLock(bool on)
{
    const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    ::Display *x = x11 ? x11->display() : nullptr;
    if (!x)
        return false;
    XkbStateRec before{};
    XkbGetState(x, XkbUseCoreKbd, &before);
    XkbLockModifiers(x, XkbUseCoreKbd, LockMask, on ? LockMask : 0);
    XFlush(x);
    return before.locked_mods & LockMask;
}

bool isTurnedRound(const QKeyEvent &key)
{
    // Wayland's keyboards number their modifiers as X11 does.
    const QString text = key.text();
    return key.nativeModifiers() & LockMask && !text.isEmpty() && text.front().isLetter();
}
