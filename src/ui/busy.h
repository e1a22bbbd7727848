#pragma once

#include "activity.h"

#include <QObject>
#include <QPointer>
#include <QString>

#include <memory>

class QProgressDialog;
class QWidget;

/// A long operation of a window: hourglass, no input, and progress when it goes on for a while.
/// Everything is as before once the object goes, on whatever way out.
class Busy
{
public:
    explicit Busy(QWidget *window);
    ~Busy();
    Busy(const Busy &) = delete;
    Busy &operator=(const Busy &) = delete;

    /// Shows how far the operation is, once it has taken half a second, and lets windows paint.
    void progress(const QString &text, int done, int total);

    /// From now on the progress window has a button (such as "ПРЕРВАТЬ") that asks to stop.
    void allowStop(const QString &caption);
    bool stopRequested() const;

private:
    Activity::Mark m_mark;
    QPointer<QWidget> m_window;
    std::unique_ptr<QProgressDialog> m_progress;
};

/// Keeps keyboard, mouse and the closing of windows away from the program while something runs
/// (see Activity), but for widgets marked with keepAlive(). app/ installs one for the whole run.
class InputLock : public QObject
{
    Q_OBJECT

public:
    explicit InputLock(QObject *parent = nullptr);

    /// A stop button and the like: takes input even while something runs.
    static void keepAlive(QWidget *widget);

    bool eventFilter(QObject *watched, QEvent *event) override;
};
