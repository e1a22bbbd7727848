#pragma once

#include <QRectF>
#include <QString>

class QPainter;

/// 13 digits with the right check digit.
bool isEan13(const QString &digits);

/// Draws the barcode with its digits under it, on white, into the whole area. Draws nothing when
/// the text is no EAN-13.
void drawEan13(QPainter &painter, const QRectF &area, const QString &digits);
