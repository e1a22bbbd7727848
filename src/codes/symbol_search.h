#pragma once

#include <QList>
#include <QRect>
#include <QString>

class QImage;

// Data Matrix symbols in 8 bit grey images, as pages are rendered.

/// The dark shapes of a page that may be symbols, whose sides have at least so many pixels. In
/// reading order: a list of rows, each from left to right.
QList<QList<QRect>> findSymbolRows(const QImage &page, int smallestSide);

/// Whether an image changes between dark and light as often as a symbol does, and no letter.
bool looksLikeSymbol(const QImage &image);

/// The text of the symbol in an image that holds little else; empty when it can't be read within
/// the time. GS stands for FNC1.
QString readSymbol(const QImage &image, int milliseconds = 2000);

/// The texts of all symbols, wherever they are in the image and however they are turned, in reading
/// order. Takes seconds for a whole page.
QStringList searchSymbols(const QImage &image);
