#pragma once

#include "file_version.h"
#include "workbench_group.h"

#include <QHash>
#include <QStringList>

class Participant;

/// Remembers which card has which GTIN, also after the program was closed. A card that is sent with
/// the GTIN of another replaces it in the catalogue. Technical cards are sent without any, and the
/// catalogue makes a further one each time. What counts is what was sent, or may have been,
/// whichever table, window or running program has it now.
class SentCards
{
public:
    SentCards(const QString &fileName, const WorkbenchGroup &group, const Participant &company);

    /// Whether the catalogue may have the card: by its GTIN, a technical one by name and article.
    bool has(const CatalogueCard &card) const;
    /// The name under which the card's GTIN was sent last, where that is another one: that card is
    /// replaced when this one goes.
    QString replacedName(const CatalogueCard &card) const;
    /// How many of them are new to the catalogue, but were sent with this name under another GTIN.
    qsizetype countNamesakes(const QVector<CatalogueCard> &cards) const;
    /// Whether a card has the GTIN that was sent, or stands in a workbook.
    bool isTaken(const QString &gtin) const;

    /// Before the cards go: a lost answer says nothing of them.
    void add(const QVector<CatalogueCard> &cards);
    /// The catalogue has taken none of those that were added last.
    void takeBack();
    /// The cards stand in a workbook, and may be sent out of it one day.
    void addWorkbook(const QString &company, const QVector<CatalogueCard> &cards);

private:
    void refresh() const;
    void load() const;
    void note(const QStringList &lines);
    void write(const QStringList &lines);
    QString keyOf(const QString &gtin) const;
    QString lineOf(const CatalogueCard &card) const;
    /// As older versions know technical cards.
    QString markOf(const CatalogueCard &card) const;

    QString m_fileName;
    const WorkbenchGroup &m_group;
    const Participant &m_company;
    mutable FileVersion m_version; ///< of the file as it was read
    mutable QStringList m_lines;
    mutable QHash<QString, QString> m_names; ///< by the beginning of a line
    QStringList m_added;
    QStringList m_unwritten; ///< only the memory has them
};
