#pragma once

#include "catalogue_card.h"

#include <QStringList>

// What can be chosen for a card follows from its customs code: code → category → kinds. Each group
// has this as lists beside its others, one format for all.

/// The customs codes of a group by their headings, and the categories of goods behind each.
class CodeBook
{
public:
    /// Reads the list "codes" of that folder.
    explicit CodeBook(const QString &folder);

    const QStringList &headings() const { return m_headings; } ///< "4011: Шины и покрышки ..."
    /// "4011400000: для мотоциклов": all that begin so.
    QStringList codes(const QString &beginning) const;
    QStringList categories(const QString &code) const;

private:
    struct Code {
        QString entry;
        QStringList categories;
    };

    QStringList m_headings;
    QVector<Code> m_codes;
};

/// A list that depends on a card's category or customs code, as kinds of goods do. It is the `list`
/// of a field as it stands.
class DependentList
{
public:
    explicit DependentList(const QString &name);

    QStringList operator()(const CatalogueCard &card) const;
    /// The entry that is chosen at first.
    QString usual(const CatalogueCard &card) const;
    /// What the catalogue calls the category; "" for an unknown one.
    QString idOf(const QString &category) const { return m_ids.value(category); }

private:
    struct Entries {
        QStringList all;
        QString usual;
    };
    const Entries &entriesOf(const CatalogueCard &card) const;

    QHash<QString, Entries> m_lists; ///< by category, beginning of a code, or "*"
    qsizetype m_longestBeginning = 0;
    QHash<QString, QString> m_ids;
};
