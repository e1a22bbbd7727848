#include "notice_window.h"

#include "input_lock.h"

#include <QGridLayout>
#include <QIcon>
#include <QLabel>

namespace
{
constexpr int longestText = 400;

QLabel *plainLabel(const QString &text)
{
    auto *label = new QLabel;
    label->setTextFormat(Qt::PlainText);
    label->setText(text);
    label->setWordWrap(true);
    return label;
}
} // namespace

// A tool tip is the one kind of window that no desktop gives the focus or a place in the task bar.
NoticeWindow::NoticeWindow(const QIcon &icon, const QString &title, const QString &text)
    : QFrame(nullptr, Qt::ToolTip | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus)
{
    setAttribute(Qt::WA_ShowWithoutActivating);
    setAttribute(Qt::WA_DeleteOnClose);
    setFrameStyle(QFrame::Box | QFrame::Plain);
    InputLock::keepAlive(this);

    auto *picture = new QLabel;
    picture->setPixmap(icon.pixmap(32));
    QLabel *heading = plainLabel(title);
    QFont bold = heading->font();
    bold.setBold(true);
    heading->setFont(bold);
    QLabel *body =
        plainLabel(text.size() > longestText ? text.left(longestText) + QChar(0x2026) : text);
    body->setFixedWidth(fontMetrics().averageCharWidth() * 45);

    auto *layout = new QGridLayout(this);
    layout->addWidget(picture, 0, 0, 2, 1, Qt::AlignTop);
    layout->addWidget(heading, 0, 1);
    layout->addWidget(body, 1, 1);
    layout->setSizeConstraint(QLayout::SetFixedSize);
}

void NoticeWindow::mouseReleaseEvent(QMouseEvent *)
{
    close();
}
