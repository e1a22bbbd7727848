#pragma once

#include "grid_model.h"
#include "json.h"

class CodeTable;
class OperatorExchange;
class QWidget;

/// The columns of the code table that labels print product data from, as cards of the national
/// catalogue fill them. A card may leave attributes out: what is missing must not move the others
/// under a wrong title.
class FilledColumns
{
public:
    /// The attributes that have a column already.
    explicit FilledColumns(const QStringList &attributes = {})
        : m_attributes(attributes)
    {
    }

    /// What the catalogue tells of goods, from the status in the catalogue on.
    GridModel::Row cellsOf(const Json &card);
    /// The titles of these columns, for the cards read so far.
    QStringList titles() const;

private:
    QStringList m_attributes;
};

/// "Заполнить таблицу данными из ГС1": asks the catalogue once for each GTIN in the code table.
void fillFromCatalogue(QWidget *asking, OperatorExchange &exchange, CodeTable &table);
