#pragma once

#include "workbench_group.h"

#include <QSet>

/// Remembers technical cards that went to the catalogue, or may have: it makes another one each
/// time, since they have no GTIN that it would know them by. What counts is what was sent,
/// whichever table or window has it now, also after the program was closed.
class SentCards
{
public:
    SentCards(const QString &fileName, const WorkbenchGroup &group);

    /// Whether sending the card would make it a second time.
    bool wouldRepeat(const CatalogueCard &card) const;
    void add(const QVector<CatalogueCard> &cards);

private:
    void load();
    QByteArray markOf(const CatalogueCard &card) const;

    QString m_fileName;
    const WorkbenchGroup &m_group;
    QSet<QByteArray> m_marks;
};
