#pragma once

#include <QList>
#include <QRect>
#include <QString>

#include <algorithm>
#include <functional>

class QImage;

// Data Matrix symbols in 8 bit grey images, as pages are rendered.

/// The dark shapes of a page that may be symbols, whose sides have at least so many pixels; the
/// largest first, also those that lie within others. Coloured areas count as paper.
QList<QRect> findSymbolShapes(const QImage &page, int smallestSide);

/// Puts things into reading order: those beside each other are a row, from left to right.
template <typename Thing, typename AreaOf>
QList<QList<Thing>> inRows(QList<Thing> things, AreaOf areaOf)
{
    const auto middle = [&](const Thing &thing) { return areaOf(thing).center(); };
    std::sort(things.begin(), things.end(), [&](const Thing &one, const Thing &other) {
        return middle(one).y() < middle(other).y();
    });
    QList<QList<Thing>> rows;
    for (const Thing &thing : std::as_const(things)) {
        if (rows.isEmpty() || middle(thing).y() > areaOf(rows.last().first()).bottom())
            rows.emplace_back();
        rows.last() << thing;
    }
    for (QList<Thing> &row : rows) {
        std::sort(row.begin(), row.end(), [&](const Thing &one, const Thing &other) {
            return areaOf(one).left() < areaOf(other).left();
        });
    }
    return rows;
}

/// Whether an image changes between dark and light as often as a symbol does, and no letter.
bool looksLikeSymbol(const QImage &image);

/// The image blurred over so many pixels to each side. Modules that are printed as dots grow
/// together.
QImage blurred(const QImage &image, int pixels);

/// Whether no solid edge of the symbol in an image stands upright.
bool isAskew(const QImage &image);

/// The text of the symbol in an image that holds little else; empty when it can't be read within
/// the time; a clear one takes none. GS stands for FNC1.
QString readSymbol(const QImage &image, int milliseconds = 2000);

/// Whether a QR code or another square barcode that is no Data Matrix covers the place.
bool hasOtherBarcode(const QImage &image, const QPoint &place);

struct FoundSymbol {
    QString text;
    QRect area;
};

/// Hands over all symbols, wherever they are in the image and however they are turned, as long as
/// `take` returns true. It is called without a text now and then while none is found. Takes seconds
/// for a whole page; the search ends when it finds no further one within the time.
void searchSymbols(const QImage &image, int milliseconds,
                   const std::function<bool(const FoundSymbol &)> &take);
