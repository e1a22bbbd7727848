#include "progress_window.h"

#include "input_lock.h"

#include <QGuiApplication>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QScreen>
#include <QVBoxLayout>

namespace
{
constexpr int appearsAfter = 500;   // ms
constexpr int refreshInterval = 50; // ms
} // namespace

ProgressWindow::ProgressWindow(QWidget *over, const QElapsedTimer &started)
    : QFrame(over, Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus)
    , m_started(started)
    , m_label(new QLabel)
    , m_bar(new QProgressBar)
    , m_stop(new QPushButton)
{
    setAttribute(Qt::WA_ShowWithoutActivating);
    setWindowTitle("Подождите…");
    setFrameStyle(QFrame::Box | QFrame::Plain);
    m_label->setTextFormat(Qt::PlainText);
    m_label->setWordWrap(true);
    m_label->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    // Two lines from the start, so that a longer text does not make the window jump.
    m_label->setMinimumSize(fontMetrics().averageCharWidth() * 60, fontMetrics().lineSpacing() * 2);
    m_stop->setFocusPolicy(Qt::NoFocus);
    m_stop->hide();
    InputLock::keepAlive(m_stop);
    connect(m_stop, &QPushButton::clicked, this, [this] {
        m_stopRequested = true;
        m_stop->setEnabled(false);
    });

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_label);
    layout->addWidget(m_bar);
    layout->addWidget(m_stop, 0, Qt::AlignHCenter);

    connect(&m_timer, &QTimer::timeout, this, &ProgressWindow::refresh);
    m_timer.start(refreshInterval);
}

void ProgressWindow::report(const QString &text, int done, int total)
{
    m_text = text;
    m_done = done;
    m_total = total;
}

void ProgressWindow::allowStop(const QString &caption)
{
    m_stop->setText(caption);
    m_stop->show();
}

void ProgressWindow::refresh()
{
    if (!isVisible() && m_started.elapsed() < appearsAfter)
        return;
    if (m_label->text() != m_text)
        m_label->setText(m_text);
    m_bar->setRange(0, m_total);
    m_bar->setValue(qBound(0, m_done, m_total));
    if (!isVisible())
        appear();
}

void ProgressWindow::appear()
{
    adjustSize();
    const QWidget *over = parentWidget();
    const QRect area = over && over->isVisible()
                           ? over->frameGeometry()
                           : QGuiApplication::primaryScreen()->availableGeometry();
    move(area.center() - rect().center());
    show();
}
