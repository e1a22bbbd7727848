#pragma once

#include "card_reading.h"

/// A workbook with cards, of whoever made it.
struct CardWorkbook {
    QVector<CatalogueCard> cards = {};
    /// It was made to be loaded into the catalogue: technical cards without GTIN and country.
    bool isUploadTemplate = false;
    QString failure = {}; ///< for the user; then there are no cards
};

/// Finds columns by their titles, so that workbooks of older versions and of the catalogue read the
/// same.
CardWorkbook readCardWorkbook(const QString &fileName, const WorkbenchGroup &group);

/// The whole cards, to go on with later.
bool writeCardWorkbook(const QString &fileName, const QVector<CatalogueCard> &cards,
                       const WorkbenchGroup &group);

/// Listed cards as a list of GTINs that codes can be ordered by.
bool writeGtinWorkbook(const QString &fileName, const QVector<ListedCard> &cards);
