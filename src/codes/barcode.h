#pragma once

#include <QList>
#include <QRectF>
#include <QString>

class QPainter;

/// A linear barcode: bars and spaces in turns, the first one a bar. Lengths are modules.
struct Barcode {
    struct Part {
        double from = 0;
        double width = 0;
        QString text = {};
    };

    QList<double> widths;
    QList<Part> captions; ///< what people read under the bars
    QList<Part> guards;   ///< where bars reach down between the captions

    bool isEmpty() const { return widths.isEmpty(); }
    double width() const;
};

/// The barcode of a text. The type is one of the names that report templates use: "bcCodeEAN13",
/// "bcCode39", "bcCode128" and so on. An EAN-13 takes its check digit from the first 12 digits.
/// Where wide and narrow bars are all there is, a wide one has `wideBarRatio` modules. There is
/// none when the type does not know the text or nobody the type.
Barcode encodeBarcode(const QString &type, const QString &text, double wideBarRatio = 2);

/// Draws the bars as wide as the area, on whatever lies there. The digit in front of an EAN-13
/// stands left of the area, in the quiet zone. Every module is a whole number of the device's dots.
void drawBarcode(QPainter &painter, const QRectF &area, const Barcode &barcode, bool showsText);

/// A two-dimensional symbol. Lengths are modules.
struct MatrixSymbol {
    QSizeF size;
    QList<QRectF> dark;

    bool isEmpty() const { return dark.isEmpty(); }
};

/// The type is "bcCodeDataMatrix", "bcCodeQR", "bcCodeAztec" or "bcCodePDF417". A Data Matrix is
/// the one of encodeDataMatrix().
MatrixSymbol encodeSymbol(const QString &type, const QString &text);

/// Draws the symbol on white, as large as fits in the middle of the area with a module of white
/// around it. Every module is a whole number of the device's dots.
void drawSymbol(QPainter &painter, const QRectF &area, const MatrixSymbol &symbol);
