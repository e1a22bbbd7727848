#pragma once

#include <QList>
#include <QString>

/// The numbers that a text such as "1,3-5,7" names, in its order. An empty text means all of them,
/// from the first to the last. What there isn't is passed over.
QList<int> numbersOfRange(const QString &range, int first, int last);
