#pragma once

#include "grid_model.h"

#include <vector>

/// A document of a cash register as text of fixed width.
struct CashDocument {
    QString type; ///< " Кассовый чек"
    QString date; ///< with the time; empty when the document tells none
    QString text; ///< its records, a line or more for each
};

/// What a cash register has exported from its fiscal storage into a ".crpt" file.
struct CashExport {
    std::vector<CashDocument> documents;
    /// The goods with marking codes, ready for the code table: number, code, date, number of the
    /// document, price, name.
    std::vector<GridModel::Row> products;
    QString error; ///< why nothing could be read

    QString report() const;
};

CashExport readCashExport(const QByteArray &bytes);
