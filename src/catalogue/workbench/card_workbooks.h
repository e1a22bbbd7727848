#pragma once

#include "card_reading.h"

/// A workbook with cards, of whoever made it.
struct CardWorkbook {
    QVector<CatalogueCard> cards = {};
    /// It was made to be loaded into the catalogue: technical cards without GTIN and country.
    bool isUploadTemplate = false;
    QStringList unknownTitles = {}; ///< of columns that have values, which no card has now
    QString failure = {};           ///< for the user; then there are no cards
};

/// Told when somebody means to send the table of a client's order.
inline const QString PaidOrderRefusal = QStringLiteral(
    "Вы загрузили таблицу для платного заказа. Работа с ней в программе не возможна");

/// Finds columns by their titles, so that workbooks of older versions and of the catalogue read the
/// same. Columns with one title are told apart by their order.
CardWorkbook readCardWorkbook(const QString &fileName, const WorkbenchGroup &group);

/// The whole cards, to go on with later.
bool writeCardWorkbook(const QString &fileName, const QVector<CatalogueCard> &cards,
                       const WorkbenchGroup &group);

/// The cards of one heading as the workbook that the catalogue loads, in a file of its own.
bool writeUploadWorkbook(const QString &folder, const QString &heading,
                         const QVector<CatalogueCard> &cards, const WorkbenchGroup &group);
QString uploadFileName(const QString &heading);

/// Listed cards as a list of GTINs that codes can be ordered by.
bool writeGtinWorkbook(const QString &fileName, const QVector<ListedCard> &cards);
