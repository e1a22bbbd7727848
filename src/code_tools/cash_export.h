#pragma once

#include "grid_model.h"

#include <vector>

struct CashDocument {
    QByteArrayView bytes; ///< in the file
    QString date;         ///< with the time; empty when the document tells none
};

/// What a cash register has exported from its fiscal storage into a ".crpt" file.
struct CashExport {
    /// A register keeps up to 250 000 documents: their texts are made when they are looked at.
    QByteArray file;
    std::vector<CashDocument> documents;
    /// The goods with marking codes, ready for the code table: number, code, date, number of the
    /// document, price, name.
    std::vector<GridModel::Row> products;
    QString error; ///< why nothing could be read

    /// " Кассовый чек"
    static QString typeOf(const CashDocument &document);
    /// The document as text of fixed width: a line or more for each of its records.
    static QString textOf(const CashDocument &document);
    /// The same under its heading, as the report of the whole file has it.
    static QString reportOf(const CashDocument &document);
};

CashExport readCashExport(const QByteArray &bytes);
