#pragma once

#include <QObject>
#include <QString>

/// Notices beside the clock. Where the desktop has no tray, they appear as small windows of our own
/// in the corner of the screen, which never take the focus.
class Tray : public QObject
{
    Q_OBJECT

public:
    enum class Kind { Information, Warning, Message };

    static Tray &instance();

    /// The title follows from the kind: "Gondavel информация!!!" and so on.
    virtual void notice(Kind kind, const QString &text);
};
