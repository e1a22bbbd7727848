#pragma once

#include <QElapsedTimer>
#include <QFrame>
#include <QTimer>

class QLabel;
class QProgressBar;
class QPushButton;

/// What Busy shows: a text, a bar, and a stop button if there is one. It comes up by itself when
/// the operation has lasted half a second, and never takes the focus. While the operation waits for
/// a service that may be broken off, it has a stop button in any case.
class ProgressWindow : public QFrame
{
public:
    static constexpr int appearsAfter = 500; // ms

    ProgressWindow(QWidget *over, const QElapsedTimer &started);

    void report(const QString &text, int done, int total);
    void allowStop(const QString &caption);
    bool stopRequested() const { return m_stopRequested; }

    /// At once.
    void appear();
    /// Whether there is any, be it still hidden.
    static bool exists();

private:
    void refresh();
    void showContent();

    QElapsedTimer m_started;
    QTimer m_timer;
    QLabel *m_label;
    QProgressBar *m_bar;
    QPushButton *m_stop;
    const QWidget *m_modalBefore; ///< only compared
    QString m_text;
    int m_done = 0;
    int m_total = 0;
    bool m_stopRequested = false;
};
