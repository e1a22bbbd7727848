#pragma once

#include <QDate>

#include <functional>

class QDateEdit;

/// Shows today's date in the field, or one that counts from it, and goes on doing so on the days
/// that follow until somebody changes it: the program may stay open overnight. A field that has
/// followed it before goes on counting as then.
void followToday(QDateEdit *field, std::function<QDate(const QDate &today)> dateOf = {});

/// Whether the field still shows the date that followToday() has put there.
bool followsToday(const QDateEdit *field);

/// Shows a date that is known, and stays even when it is today's.
void showKnownDate(QDateEdit *field, const QDate &date);
