#pragma once

#include <QList>
#include <QString>

/// The numbers that a text such as "1,3-5;7" names, in its order. An empty text means all of them,
/// from the first to the last. What there isn't is passed over, but a text that can't be read as a
/// whole names none.
QList<int> numbersOfRange(const QString &range, int first, int last);

/// The first part of the text that can't be read, such as "7 до 9"; empty when there is none.
QString unreadPartOfRange(const QString &range);
