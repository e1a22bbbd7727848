#include "date_input.h"

#include "date_typing.h"
#include "dates.h"
#include "fields.h"

#include <QAction>
#include <QCalendarWidget>
#include <QStyle>

DateInput::DateInput(QWidget *parent)
    : QLineEdit(parent)
{
    setPlaceholderText("дд.мм.гггг");
    setMinimumWidth(fontMetrics().horizontalAdvance("00.00.0000") * 3 / 2);
    QAction *calendar = addAction(style()->standardIcon(QStyle::SP_TitleBarUnshadeButton),
                                  QLineEdit::TrailingPosition);
    calendar->setToolTip("Выбрать дату");
    connect(calendar, &QAction::triggered, this, &DateInput::chooseDate);
    // While somebody types every date is unfinished.
    connect(this, &QLineEdit::editingFinished, this, [this] {
        const std::optional<QDate> date = typedDate(text());
        if (date && dateText(*date) != text())
            setText(dateText(*date));
        showValid(this, text().trimmed().isEmpty() || date);
    });
    connect(this, &QLineEdit::textChanged, this, [this](const QString &text) {
        if (!hasFocus() || text.isEmpty() || toDate(text))
            showValid(this, text.isEmpty() || toDate(text));
    });
}

void DateInput::chooseDate()
{
    auto *calendar = new QCalendarWidget(this);
    calendar->setWindowFlag(Qt::Popup);
    calendar->setAttribute(Qt::WA_DeleteOnClose);
    calendar->setSelectedDate(toDate(text()).value_or(now().date()));
    const auto take = [this, calendar](QDate date) {
        setText(dateText(date));
        calendar->close();
    };
    connect(calendar, &QCalendarWidget::clicked, this, take);
    connect(calendar, &QCalendarWidget::activated, this, take);
    calendar->move(mapToGlobal(rect().bottomLeft()));
    calendar->show();
}
