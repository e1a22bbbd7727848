#pragma once

#include "activity.h"
#include "input_lock.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QString>

class ProgressWindow;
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
    /// Cheap enough for every row of a long table. A total of 0 means that nobody knows.
    void progress(const QString &text, int done, int total);

    /// From now on the progress window has a button (such as "ПРЕРВАТЬ") that asks to stop.
    void allowStop(const QString &caption);
    bool stopRequested() const;

    /// How many of them there are, one inside the other.
    static int depth();

private:
    ProgressWindow &progressWindow();

    Activity::Mark m_mark;
    QPointer<QWidget> m_window;
    QPointer<ProgressWindow> m_progress;
    QElapsedTimer m_started;
    QElapsedTimer m_painted;
    bool m_cursorSet = false;
};
