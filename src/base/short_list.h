#pragma once

#include <QStringList>

/// The first of the texts, so that a message fits on the screen, and how many there are in all.
inline QString shortList(const QStringList &texts, const QString &separator, qsizetype most = 20)
{
    if (texts.size() <= most)
        return texts.join(separator);
    return texts.first(most).join(separator) + separator + "... и другие (всего " +
           QString::number(texts.size()) + ")";
}
