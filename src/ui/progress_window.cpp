#include "progress_window.h"

#include "activity.h"
#include "input_lock.h"

#include <QApplication>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QScreen>
#include <QVBoxLayout>

#include <algorithm>

namespace
{
constexpr int refreshInterval = 50; // ms

/// Said while there is nothing better.
QString waitText(const Activity::Wait &wait)
{
    const QString text =
        "Ожидание ответа: " + (wait.awaited().isEmpty() ? u"сервер"_qs : wait.awaited());
    return wait.canStop() ? text
                          : text + "\nОтвет может идти несколько минут. Не закрывайте программу";
}
} // namespace

ProgressWindow::ProgressWindow(QWidget *over, const QElapsedTimer &started)
    : QFrame(over, Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus)
    , m_started(started)
    , m_label(new QLabel)
    , m_bar(new QProgressBar)
    , m_stop(new QPushButton)
    , m_modalBefore(QApplication::activeModalWidget())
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
        showContent();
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
    // A question of the running work must not stand under this window.
    const QWidget *modal = QApplication::activeModalWidget();
    if (modal && modal != m_modalBefore)
        hide();
    else if (isVisible())
        showContent();
    else if (m_started.elapsed() >= appearsAfter)
        appear();
}

void ProgressWindow::showContent()
{
    Activity::Wait *wait = Activity::instance().wait();
    if (wait && m_stopRequested)
        wait->stop();
    const QString text = m_text.isEmpty() && wait ? waitText(*wait) : m_text;
    if (m_label->text() != text)
        m_label->setText(text);
    m_bar->setRange(0, m_total);
    m_bar->setValue(qBound(0, m_done, m_total));
    if (wait && wait->canStop() && m_stop->isHidden()) {
        allowStop("ПРЕРВАТЬ");
        adjustSize();
    }
    m_stop->setEnabled(!m_stopRequested);
}

bool ProgressWindow::exists()
{
    const QWidgetList windows = QApplication::topLevelWidgets();
    return std::any_of(windows.begin(), windows.end(), [](const QWidget *window) {
        return dynamic_cast<const ProgressWindow *>(window);
    });
}

void ProgressWindow::appear()
{
    showContent();
    adjustSize();
    const QWidget *over = parentWidget();
    const QRect area = over && over->isVisible()
                           ? over->frameGeometry()
                           : QGuiApplication::primaryScreen()->availableGeometry();
    move(area.center() - rect().center());
    show();
}
