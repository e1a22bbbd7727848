#pragma once

#include <QList>
#include <QObject>
#include <QString>

class QSystemTrayIcon;
class QWidget;

/// Notices beside the clock. Where the desktop has no tray, they appear as small windows of our own
/// in the corner of the screen, which never take the focus.
class Tray : public QObject
{
    Q_OBJECT

public:
    enum class Kind { Information, Warning, Message };

    /// The first call shows the program's icon in the tray.
    static Tray &instance();

    /// The title follows from the kind: "Gondavel информация!!!" and so on.
    void notice(Kind kind, const QString &text, int seconds = 10);

    /// Takes away the notices that are still shown, as far as the desktop lets us.
    void hideNotices();

signals:
    void noticed(Tray::Kind kind, const QString &text);

private:
    explicit Tray(QObject *parent);
    void stack();

    QSystemTrayIcon *m_icon = nullptr;
    QList<QWidget *> m_notices; ///< the oldest lowest
};
