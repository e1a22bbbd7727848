#pragma once

#include "upd_document.h"

/// A code of the code table that is to be shipped.
struct ShippedCode {
    QString identifier;
    QString name = {}; ///< of its goods, as a marketplace's act calls them
};

/// How the codes find their lines.
enum class CodesBy {
    Gtin,       ///< the line has their GTIN, or is the package's own line
    Name,       ///< the line has their name
    PackageName ///< the same, and each line takes one transport package
};

/// Gives the lines their codes in place of those that they had. Each code goes to one line, also
/// when the table holds it twice; codes that no line asks for are left out.
void assignCodes(QVector<UpdLine> &lines, const QVector<ShippedCode> &codes, CodesBy by);
