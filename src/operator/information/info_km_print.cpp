/*
 * Lays a report out in millimetres: both pictures at fixed places at the top of the first page,
 * then the text line by line below them.
 */
#include "info_km_print.h"

#include "ean_bars.h"

#include <QPagedPaintDevice>
#include <QPainter>

void printInformation(QPagedPaintDevice &pages, const QString &text, const DataMatrix &symbol,
                      const QString &ean)
{
    QPainter painter(&pages);
    // Device dots in a millimetre: at 300 dpi this is 11.8, so text starting at 44 mm begins near
    // dot 520.
    const double mm = pages.logicalDpiX() / 25.4;
    drawDataMatrix(painter, QRectF(1 * mm, 1 * mm, 39 * mm, 31 * mm), symbol, 1);
    drawEan13(painter, QRectF(151 * mm, 1 * mm, 38 * mm, 25 * mm), ean);

    QFont font("Courier New");
    font.setStyleHint(QFont::Monospace);
    font.setPixelSize(int(3.4 * mm)); // 87 characters in 190 mm
    painter.setFont(font);
    const int lineHeight = painter.fontMetrics().lineSpacing();
    double y = 44 * mm;
    for (const QString &line : text.split('\n')) {
        if (y + lineHeight > pages.height()) {
            pages.newPage();
            y = 0;
        }
        painter.drawText(QRectF(0, y, pages.width(), lineHeight), Qt::AlignLeft | Qt::TextDontClip,
                         line);
        y += lineHeight;
    }
}
