#pragma once

#include <QList>
#include <QObject>
#include <QTimer>

#include <functional>

/// Scanned codes wait here for their turn: one after the other, none while the program is at work,
/// and none while a dialog is open that may count on the code table as it is.
class ScanQueue : public QObject
{
public:
    explicit ScanQueue(QObject *parent = nullptr);

    void add(std::function<void()> take);

    /// Codes are taken while this dialog is open.
    static void allowWhileOpen(QWidget *dialog);

private:
    void takeNext();

    QList<std::function<void()>> m_waiting;
    QTimer m_later;
    bool m_taking = false;
};
