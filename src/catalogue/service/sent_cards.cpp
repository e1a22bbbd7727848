#include "sent_cards.h"

#include "card_json.h"
#include "whole_file.h"

#include <QCryptographicHash>

using namespace CardFields;

SentCards::SentCards(const QString &fileName, const WorkbenchGroup &group)
    : m_fileName(fileName)
    , m_group(group)
{
    load();
}

void SentCards::load()
{
    for (const QByteArray &mark : readWholeFile(m_fileName).value_or(QByteArray()).split('\n')) {
        if (!mark.isEmpty())
            m_marks << mark;
    }
}

/// Nothing for cards that the catalogue knows again.
QByteArray SentCards::markOf(const CatalogueCard &card) const
{
    if (card.kind() != CardKind::Technical || !card[GoodId].isEmpty())
        return {};
    const QByteArray sent = cardFeed({card}, m_group, FeedSource::Table, false).body;
    return QCryptographicHash::hash(sent, QCryptographicHash::Sha1).toHex();
}

bool SentCards::wouldRepeat(const CatalogueCard &card) const
{
    const QByteArray mark = markOf(card);
    return !mark.isEmpty() && m_marks.contains(mark);
}

void SentCards::add(const QVector<CatalogueCard> &cards)
{
    load(); // the workbenches of other groups write there as well
    const qsizetype before = m_marks.size();
    for (const CatalogueCard &card : cards) {
        if (const QByteArray mark = markOf(card); !mark.isEmpty())
            m_marks << mark;
    }
    // A file that can't be written costs the question after the next start, and no more.
    if (m_marks.size() > before)
        writeWholeFile(m_fileName, m_marks.values().join('\n') + '\n');
}
