#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>

#include <vector>

/// Keeps keyboard, mouse and the closing of windows away from the program while something runs
/// (see Activity). app/ installs one for the whole run.
///
/// Still answered are widgets marked with keepAlive(), message boxes, and modal dialogs that the
/// running work itself has opened, until they start a Busy of their own.
class InputLock : public QObject
{
public:
    explicit InputLock(QObject *parent = nullptr);
    ~InputLock() override;

    /// A stop button and the like: it and what is in it takes input even while something runs.
    static void keepAlive(QWidget *widget);

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// A modal dialog opened by running work.
    struct Question {
        QPointer<QWidget> window;
        int busyDepth;
    };

    bool takesInput(const QObject *object) const;
    bool isClosedByUser(QWindow *window);
    void questionOpened(QWidget *window);
    void questionClosed(const QWidget *window);
    void runningChanged(bool running);

    std::vector<Question> m_questions;
    QWindow *m_askedToClose = nullptr;
    bool m_askedAgain = false;
};
