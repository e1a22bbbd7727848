#pragma once

#include "code_layout.h"
#include "json.h"
#include "label_attributes.h"

/// The columns of the code table that labels print product data from, as cards of the national
/// catalogue fill them. A card may leave attributes out: what is missing must not move the others
/// under a wrong title.
///
/// Some groups have a place for each attribute. In the others the columns follow the answer.
class FilledColumns
{
public:
    static constexpr int First = 4;                      ///< of these columns in the table
    using Cards = std::vector<std::pair<QString, Json>>; ///< with what was asked for

    /// Of the columns that the table has already, those stay that `present` names: some rows keep
    /// their texts.
    FilledColumns(const QList<LabelAttribute> &places, const QList<CodeColumn> &present,
                  const Cards &cards);

    /// What the card tells, from the column `First` on.
    GridModel::Row cellsOf(const Json &card) const;
    /// The texts of present columns, in the same order.
    GridModel::Row arranged(const QStringList &texts) const;
    /// The whole table's.
    CodeLayout layout() const;

private:
    struct Column {
        QString attribute = {}; ///< tells which one it is; empty while that isn't known
        LabelAttribute::Part part = LabelAttribute::Value;
        QString title = {};
        Fact fact = nullptr;
        QString partTitle = {}; ///< of a unit or a date
    };
    int find(const QString &attribute, LabelAttribute::Part part) const;
    int keep(const CodeColumn &present);
    void learn(const Json &card);

    bool m_hasPlaces;
    int m_ofCardItself = 0; ///< the first of the columns that labels can't name
    QList<Column> m_columns;
    QList<int> m_kept; ///< where present columns are now; -1 for one too many
};

/// The number that the catalogue tells a card's goods by, as it is asked for; "" when it has none.
QString cardEan(const Json &card);
