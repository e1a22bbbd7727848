#pragma once

#include <QFrame>

/// A notice as a small window of our own, where the desktop shows none. A click closes it; it is
/// deleted when closed.
class NoticeWindow : public QFrame
{
public:
    NoticeWindow(const QIcon &icon, const QString &title, const QString &text);

protected:
    void mouseReleaseEvent(QMouseEvent *event) override;
};
