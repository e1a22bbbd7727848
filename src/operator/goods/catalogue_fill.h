#pragma once

#include "grid_model.h"
#include "json.h"

class OperatorExchange;
class QWidget;
class StringGrid;

/// The columns of the code table that labels print product data from, as cards of the national
/// catalogue fill them. A card may leave attributes out: what is missing must not move the others
/// under a wrong title.
class CardColumns
{
public:
    /// What the catalogue tells of goods, from the column of the extended status on.
    GridModel::Row cellsOf(const Json &card);
    /// The titles of these columns, for the cards read so far.
    QStringList titles() const;

private:
    QStringList m_attributes;
};

/// "Заполнить таблицу данными из ГС1": asks the catalogue once for each GTIN in the code table.
void btnCheckGSClick(QWidget *asking, OperatorExchange &exchange, StringGrid &sgKod);
