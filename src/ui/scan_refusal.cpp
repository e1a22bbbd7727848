#include "scan_refusal.h"

#include "first_click.h"
#include "key_guard.h"

#include <QAbstractSpinBox>
#include <QKeyEvent>

namespace
{
constexpr int mostKeys = 8; // of a number, with its Enter
} // namespace

ScanRefusal::ScanRefusal(QAbstractSpinBox *box, FirstClick *click)
    : QObject(box)
    , m_click(click)
{
    box->installEventFilter(this);
}

bool ScanRefusal::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return false;
    const auto &key = *static_cast<QKeyEvent *>(event);
    if (key.isAutoRepeat())
        return false;
    if (m_keys.count() == 0)
        m_before = watched->property("value");
    if (m_keys.add() <= mostKeys) {
        if (isEnter(key))
            m_keys.forget(); // another number may follow
        return false;
    }
    watched->setProperty("value", m_before);
    static_cast<QAbstractSpinBox *>(watched)->selectAll();
    m_click->await();
    return true;
}
