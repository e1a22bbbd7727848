#include "today_field.h"

#include "activity.h"
#include "dates.h"

#include <QApplication>
#include <QDateEdit>
#include <QTimer>

namespace
{
/// What the field has shown of itself; an invalid date in one that somebody else has filled.
constexpr char offeredDate[] = "offeredDate";

QTimer *dayTimer()
{
    const QString name = "dayTimer";
    auto *timer = qApp->findChild<QTimer *>(name, Qt::FindDirectChildrenOnly);
    if (!timer) {
        timer = new QTimer(qApp);
        timer->setObjectName(name);
        // The clock may be set and the computer may sleep, so waiting for midnight is not enough.
        timer->start(std::chrono::seconds(1));
    }
    return timer;
}

void offer(QDateEdit *field, const QDate &date)
{
    field->setProperty(offeredDate, date);
    field->setDate(date);
}
} // namespace

void followToday(QDateEdit *field, std::function<QDate(const QDate &today)> dateOf)
{
    if (!dateOf)
        dateOf = [](const QDate &today) { return today; };
    const bool isFollowing = field->property(offeredDate).isValid();
    offer(field, dateOf(now().date()));
    if (isFollowing)
        return;
    QObject::connect(dayTimer(), &QTimer::timeout, field, [field, dateOf] {
        const QDate offered = field->property(offeredDate).toDate();
        if (Activity::instance().isRunning() || !offered.isValid() || field->date() != offered)
            return;
        if (const QDate date = dateOf(now().date()); date != offered)
            offer(field, date);
    });
}

void showKnownDate(QDateEdit *field, const QDate &date)
{
    field->setProperty(offeredDate, QDate());
    field->setDate(date);
}
