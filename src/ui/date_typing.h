#pragma once

#include <QDate>
#include <QObject>
#include <QPointer>

#include <optional>

class QDateTimeEdit;
class QKeyEvent;

/// The date that somebody has typed or pasted: "5.3.26", "05/03/2026", "050326", "2026-03-05",
/// "05.03.2026 г.". What is left out, as in "05.03", is as the field shows it, if it has a date.
std::optional<QDate> typedDate(const QString &typed, QDate shown = {});

/// Lets dates be typed, changed and pasted as text, and reads it when the user goes on to something
/// else. Qt takes each digit for the day, month or year at once, so that on the way from 15.02. to
/// 31.01. the day is lost. app/ installs one for the run.
class DateTyping : public QObject
{
    Q_OBJECT

public:
    explicit DateTyping(QObject *parent = nullptr);

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool type(QDateTimeEdit *field, QKeyEvent *key);
    void read(QDateTimeEdit *field);

    QPointer<QDateTimeEdit> m_typedInto;
    QDate m_before; ///< its date until then
};
