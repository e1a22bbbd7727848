#include "scan_queue.h"

#include "activity.h"

#include <QApplication>
#include <QScopedValueRollback>
#include <QWidget>

namespace
{
const char allowedProperty[] = "takesScannedCodes";

bool isOtherDialogOpen()
{
    const QWidget *dialog = QApplication::activeModalWidget();
    return dialog && !dialog->property(allowedProperty).toBool();
}
} // namespace

ScanQueue::ScanQueue(QObject *parent)
    : QObject(parent)
{
    m_later.setSingleShot(true);
    m_later.setInterval(100);
    connect(&m_later, &QTimer::timeout, this, &ScanQueue::takeNext);
}

void ScanQueue::add(std::function<void()> take)
{
    m_waiting.append(std::move(take));
    // Not at once: whoever adds codes may have more of them, and a code may open a dialog.
    if (m_waiting.size() == 1)
        QMetaObject::invokeMethod(this, &ScanQueue::takeNext, Qt::QueuedConnection);
}

void ScanQueue::allowWhileOpen(QWidget *dialog)
{
    dialog->setProperty(allowedProperty, true);
}

void ScanQueue::takeNext()
{
    // The one being taken goes on with the next one itself.
    while (!m_taking && !m_waiting.isEmpty()) {
        if (Activity::instance().isRunning()) {
            Activity::instance().whenIdle(this, [this] { takeNext(); });
            return;
        }
        if (isOtherDialogOpen()) {
            m_later.start();
            return;
        }
        const QScopedValueRollback taking(m_taking, true);
        m_waiting.takeFirst()();
    }
}
