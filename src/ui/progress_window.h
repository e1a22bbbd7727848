#pragma once

#include <QElapsedTimer>
#include <QFrame>
#include <QTimer>

class QLabel;
class QProgressBar;
class QPushButton;

/// What Busy shows: a text, a bar, and a stop button if there is one. It comes up by itself when
/// the operation has lasted half a second, and never takes the focus.
class ProgressWindow : public QFrame
{
public:
    ProgressWindow(QWidget *over, const QElapsedTimer &started);

    void report(const QString &text, int done, int total);
    void allowStop(const QString &caption);
    bool stopRequested() const { return m_stopRequested; }

private:
    void refresh();
    void appear();

    QElapsedTimer m_started;
    QTimer m_timer;
    QLabel *m_label;
    QProgressBar *m_bar;
    QPushButton *m_stop;
    QString m_text;
    int m_done = 0;
    int m_total = 0;
    bool m_stopRequested = false;
};
