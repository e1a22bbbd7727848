#pragma once

#include <QList>
#include <QString>

/// The pages that a text such as "1,3-5,7" names, counted from 1, in its order. An empty text means
/// all of them. What names no page of the document is passed over.
QList<int> pagesOfRange(const QString &range, int pageCount);
