#include "wait_notice.h"

#include "activity.h"
#include "progress_window.h"

#include <QApplication>

WaitNotice::WaitNotice(QObject *parent)
    : QObject(parent)
{
    m_delay.setSingleShot(true);
    m_delay.setInterval(ProgressWindow::appearsAfter);
    connect(&m_delay, &QTimer::timeout, this, &WaitNotice::show);
    connect(&Activity::instance(), &Activity::waitChanged, this, &WaitNotice::waitChanged);
}

WaitNotice::~WaitNotice()
{
    delete m_window;
}

void WaitNotice::waitChanged()
{
    delete m_window;
    if (Activity::instance().wait())
        m_delay.start();
    else
        m_delay.stop();
}

void WaitNotice::show()
{
    if (ProgressWindow::exists())
        return;
    QElapsedTimer started;
    started.start();
    m_window = new ProgressWindow(QApplication::activeWindow(), started);
    m_window->appear();
}
