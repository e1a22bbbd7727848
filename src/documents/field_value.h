#pragma once

#include <QString>

#include <functional>

class QObject;
class QWidget;

// What the fields of a document tab hold, whatever widgets they are, as text.

/// "" when nothing stands in the field, or a date that follows today's.
QString valueOf(const QWidget *field);
/// A text that a list doesn't have leaves it as it is. A table can only be emptied.
void showValue(QWidget *field, const QString &value);

/// As settings hold it: the date that a field shows, today's or not.
QString storedValue(const QWidget *field);
/// The same as older versions have it, to whom an entry of a list is its index.
QString olderValue(const QWidget *field);
QString fromOlderValue(const QWidget *field, const QString &stored);

/// Calls when the value has changed, and when the same one is typed anew.
void watchValue(QWidget *field, QObject *watcher, const std::function<void()> &changed);
