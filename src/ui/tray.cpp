#include "tray.h"

#include "notice_window.h"

#include <QApplication>
#include <QPointer>
#include <QScreen>
#include <QStyle>
#include <QSystemTrayIcon>
#include <QTimer>
#include <QWindow>

namespace
{
constexpr int gap = 8;

QString titleOf(Tray::Kind kind)
{
    switch (kind) {
    case Tray::Kind::Information:
        return "Gondavel информация!!!";
    case Tray::Kind::Warning:
        return "Gondavel предупреждение!!!";
    case Tray::Kind::Message:
        break;
    }
    return "Gondavel сообщение!";
}

QIcon programIcon()
{
    const QIcon icon = QApplication::windowIcon();
    return icon.isNull() ? QApplication::style()->standardIcon(QStyle::SP_ComputerIcon) : icon;
}
} // namespace

Tray &Tray::instance()
{
    static QPointer<Tray> tray;
    if (!tray)
        tray = new Tray(qApp);
    return *tray;
}

Tray::Tray(QObject *parent)
    : QObject(parent)
    , m_icon(new QSystemTrayIcon(programIcon(), this))
{
    m_icon->setToolTip("Gondavel");
    m_icon->show();
}

void Tray::notice(Kind kind, const QString &text, int seconds)
{
    emit noticed(kind, text);
    const bool warning = kind == Kind::Warning;
    if (QSystemTrayIcon::isSystemTrayAvailable() && QSystemTrayIcon::supportsMessages()) {
        m_icon->showMessage(titleOf(kind), text,
                            warning ? QSystemTrayIcon::Warning : QSystemTrayIcon::Information,
                            seconds * 1000);
        return;
    }

    auto *window = new NoticeWindow(
        QApplication::style()->standardIcon(warning ? QStyle::SP_MessageBoxWarning
                                                    : QStyle::SP_MessageBoxInformation),
        titleOf(kind), text);
    connect(window, &QObject::destroyed, this, [this, window] {
        m_notices.removeOne(window);
        stack();
    });
    QTimer::singleShot(seconds * 1000, window, &QWidget::close);
    if (const QWidget *modal = QApplication::activeModalWidget()) {
        // Otherwise the dialog would keep the clicks away from the notice, too.
        window->winId();
        window->windowHandle()->setTransientParent(modal->windowHandle());
    }
    m_notices.append(window);
    stack();
    window->show();
}

void Tray::hideNotices()
{
    for (QWidget *window : QList(m_notices))
        window->close();
}

/// Puts the notices one above the other in the lower right corner, the newest on top; when the
/// screen is full, the oldest go.
void Tray::stack()
{
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    int height = 0;
    for (const QWidget *window : std::as_const(m_notices))
        height += window->sizeHint().height() + gap;
    if (height > screen.height() && m_notices.size() > 1) {
        m_notices.first()->close();
        return;
    }

    int bottom = screen.bottom();
    for (QWidget *window : std::as_const(m_notices)) {
        const QSize size = window->sizeHint();
        bottom -= size.height() + gap;
        window->move(screen.right() - size.width() - gap, bottom);
    }
}
