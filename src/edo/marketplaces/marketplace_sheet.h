#pragma once

#include <QStringList>

/// What a sheet of a Wildberries workbook is, and where the things stand that tell it.
struct MarketplaceSheet {
    enum class Kind {
        Sales,
        AcceptanceAct, ///< goods that the marketplace has taken, with their codes
        BuyoutNotice   ///< goods that it has bought, with their sums
    };
    Kind kind = Kind::Sales;
    QString buyerInn;  ///< of the marketplace's company, when the sheet names it
    int titleRow = -1; ///< of the cell with name and number of an act or notice
    int titleColumn = -1;
    int codeRow = -1; ///< of the title above an act's codes
    int codeColumn = -1;
    int headerRow = -1; ///< of a notice: the titles of its table
};

MarketplaceSheet marketplaceSheet(const QList<QStringList> &rows);

/// A marking code as the cells of reports and acts spell it, with its special characters as in XML.
QString codeInCell(QString cell);
