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

/// The largest module up to this one that is a whole number of the device's dots, so that all bars
/// come out evenly. A screen keeps the size where that would make the symbol much smaller.
double evenModule(const QPainter &painter, double module);
/// The nearest point between two dots of the device.
QPointF evenPoint(const QPainter &painter, const QPointF &point);
