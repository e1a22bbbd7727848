#pragma once

#include <QObject>

#include <functional>

class QWidget;

/// Calls a function each time the user comes to a window from inside the program: when it is shown,
/// and, unless told otherwise, when a dialog or window that was opened from it closes.
///
/// Returning from another program does not count, nor does answering a message box or a file
/// dialog: typed values would be lost to whatever is reloaded here. What the function itself opens
/// and closes does not call it again.
///
/// After showing, the window is on the screen before the function runs, so that it may ask
/// questions. After a dialog, it runs before QDialog::exec() returns to whoever opened it, so that
/// what the opener then does with the answer stands.
class Activation : public QObject
{
public:
    enum class When { Shown, ShownOrReturnedTo };

    Activation(QWidget *window, When when, std::function<void()> function);

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void call();

    QWidget *m_window;
    When m_when;
    std::function<void()> m_function;
    bool m_calling = false;
};
