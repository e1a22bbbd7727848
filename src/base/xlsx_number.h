#pragma once

#include <QString>

/// How a workbook shows a number, as far as it changes what people read.
struct XlsxNumberFormat {
    enum Kind { Plain, Percent, Date } kind = Plain;
    int digits = 0; ///< whole numbers are filled up with zeros, as in a GTIN column

    /// From the format's code ("dd/mm/yyyy"), or from its number when the file has no code for it.
    static XlsxNumberFormat fromCode(QString code);
    static XlsxNumberFormat fromId(int id);
};

/// A stored number as its reader sees it.
QString xlsxNumberText(const QString &stored, const XlsxNumberFormat &format, bool from1904);
