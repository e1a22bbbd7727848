#pragma once

#include <QObject>
#include <QPointer>
#include <QTimer>

class ProgressWindow;

/// Tells the user whose answer is awaited once a request has taken half a second, with a button
/// that breaks it off where that does no harm. app/ installs one for the whole run.
///
/// Work that shows its own progress gets no second window: the button appears in its first one.
class WaitNotice : public QObject
{
public:
    explicit WaitNotice(QObject *parent = nullptr);
    ~WaitNotice() override;

private:
    void waitChanged();
    void show();

    QTimer m_delay;
    QPointer<ProgressWindow> m_window;
};
