#include "input_lock.h"

#include "activity.h"
#include "busy.h"

#include <QAbstractButton>
#include <QApplication>
#include <QEvent>
#include <QMessageBox>
#include <QWindow>

namespace
{
const char aliveProperty[] = "takesInputWhileBusy";

QWidget *widgetOf(const QWindow *window)
{
    for (QWidget *widget : QApplication::topLevelWidgets()) {
        if (widget->windowHandle() == window)
            return widget;
    }
    return nullptr;
}
} // namespace

InputLock::InputLock(QObject *parent)
    : QObject(parent)
{
    qApp->installEventFilter(this);
    connect(&Activity::instance(), &Activity::runningChanged, this, &InputLock::runningChanged);
}

InputLock::~InputLock()
{
    runningChanged(false);
}

void InputLock::keepAlive(QWidget *widget)
{
    widget->setProperty(aliveProperty, true);
}

bool InputLock::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type()) {
    case QEvent::Show:
        if (!event->spontaneous() && watched->isWidgetType())
            questionOpened(static_cast<QWidget *>(watched));
        return false;
    case QEvent::Hide:
        if (!event->spontaneous() && watched->isWidgetType())
            questionClosed(static_cast<QWidget *>(watched));
        return false;

    case QEvent::Close: {
        if (!watched->isWindowType())
            return false;
        auto *window = static_cast<QWindow *>(watched);
        if (window == m_askedToClose) {
            m_askedAgain = true;
            event->ignore();
            return true;
        }
        if (!Activity::instance().isRunning() || takesInput(widgetOf(window)) ||
            !isClosedByUser(window))
            return false;
        event->ignore();
        return true;
    }

    case QEvent::MouseButtonRelease:
        if (!Activity::instance().isRunning() || !watched->isWidgetType() || takesInput(watched))
            return false;
        // Pressed before the work began: it would look pressed for ever.
        if (auto *button = qobject_cast<QAbstractButton *>(watched))
            button->setDown(false);
        return true;

    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
    case QEvent::Wheel:
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
    case QEvent::InputMethod:
    case QEvent::ContextMenu:
    case QEvent::ShortcutOverride:
        if (!Activity::instance().isRunning() || !watched->isWidgetType() || takesInput(watched))
            return false;
        event->accept(); // or a parent, and for a key the shortcuts, would be asked next
        return true;

    case QEvent::Shortcut:
        return Activity::instance().isRunning() && !takesInput(watched);

    case QEvent::DragEnter:
    case QEvent::DragMove:
    case QEvent::Drop:
        if (!Activity::instance().isRunning() || !watched->isWidgetType() || takesInput(watched))
            return false;
        event->ignore();
        return true;

    default:
        return false;
    }
}

bool InputLock::takesInput(const QObject *object) const
{
    for (; object; object = object->parent()) {
        if (object->property(aliveProperty).toBool() || qobject_cast<const QMessageBox *>(object))
            return true;
        for (const Question &question : m_questions) {
            if (question.window == object)
                return question.busyDepth == Busy::depth();
        }
        // What a field offers to complete its text has no parent. Popups were closed when the work
        // began, so a question has opened this one; without keys the field itself would be dead.
        const auto *popup = qobject_cast<const QWidget *>(object);
        if (popup && !popup->parent() && popup->windowType() == Qt::Popup)
            return !m_questions.empty() && m_questions.back().busyDepth == Busy::depth();
    }
    return false;
}

/// Whether a close event comes from the window's frame. The program itself may close its windows
/// at any time; Qt sends the same event for both, but ignores a second QWindow::close() only while
/// the first one is under way.
bool InputLock::isClosedByUser(QWindow *window)
{
    m_askedToClose = window;
    m_askedAgain = false;
    window->close();
    m_askedToClose = nullptr;
    return m_askedAgain;
}

void InputLock::questionOpened(QWidget *window)
{
    if (!window->isWindow() || !window->isModal() || !Activity::instance().isRunning())
        return;
    m_questions.push_back({window, Busy::depth()});
    QGuiApplication::setOverrideCursor(Qt::ArrowCursor);
}

void InputLock::questionClosed(const QWidget *window)
{
    const auto closed = std::erase_if(
        m_questions, [window](const Question &question) { return question.window == window; });
    if (closed)
        QGuiApplication::restoreOverrideCursor();
}

void InputLock::runningChanged(bool running)
{
    for ([[maybe_unused]] const Question &question : m_questions)
        QGuiApplication::restoreOverrideCursor();
    m_questions.clear();

    // An open menu holds the mouse of the whole desktop, and could not be closed any more.
    while (running && QApplication::activePopupWidget()) {
        if (!QApplication::activePopupWidget()->close())
            break;
    }
}
