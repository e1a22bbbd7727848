#include "deaf_to_enter.h"

#include <QKeyEvent>
#include <QPushButton>

namespace
{
/// Some desktops have the button with the focus pressed by Enter, whether it is a default one or
/// not.
class EnterFilter : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() != QEvent::KeyPress)
            return false;
        const int key = static_cast<QKeyEvent *>(event)->key();
        return key == Qt::Key_Return || key == Qt::Key_Enter;
    }
};
} // namespace

void makeDeafToEnter(QWidget &dialog)
{
    auto *filter = new EnterFilter(&dialog);
    for (QPushButton *button : dialog.findChildren<QPushButton *>()) {
        button->setAutoDefault(false);
        button->setDefault(false);
        button->installEventFilter(filter);
    }
}
