#pragma once

#include "gtin_cards.h"

struct ProgramState;

/// The participant's goods, each with its card: first those that the catalogue has listed, then
/// those that have a card alone. What is changed here stands in the file of cards.
class GtinCardTable : public GridModel
{
    Q_OBJECT

public:
    explicit GtinCardTable(const ProgramState &state);

    /// Reads everything again.
    void load();

    QStringList brands() const;
    int rowOf(const QString &gtin) const; ///< -1 when it is not listed

    /// Keeps the card, see GtinCards::write(), and lists its goods. Their row, or -1 when the file
    /// can't be written; the user knows why.
    int save(const Row &card, const Row &shown);
    /// False when it still stands in the file.
    bool erase(const QString &gtin);

    struct Imported {
        int goods = 0; ///< that the file names
        bool isWritten = false;
    };
    /// Puts values from the lines of a file into the cards; load() shows them. Goods that get a
    /// price get the rate too, if there is one.
    Imported import(const QStringList &lines, CardImport kind, const QString &rate);

private:
    QString m_listFile;
    GtinCards m_cards;
};
