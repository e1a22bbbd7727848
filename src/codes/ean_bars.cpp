#include "ean_bars.h"

#include "barcode.h"
#include "check_digits.h"

#include <QPainter>

bool isEan13(const QString &digits)
{
    return digits.size() == 13 && IsDigits(digits) &&
           CheckDigitGS1(QStringView(digits).first(12)) == digits.back();
}

void drawEan13(QPainter &painter, const QRectF &area, const QString &digits)
{
    constexpr int quietModules = 11; // the first digit stands in the left one
    if (!isEan13(digits))
        return;
    const Barcode barcode = encodeBarcode("bcCodeEAN13", digits);
    const double margin = area.width() * quietModules / (barcode.width() + 2 * quietModules);
    painter.fillRect(area, Qt::white);
    drawBarcode(painter, area.adjusted(margin, 0, -margin, 0), barcode, true);
}
