#include "info_km_print.h"

#include "ean_bars.h"

#include <QPainter>
#include <QPdfWriter>
#include <QSaveFile>

bool writeInformationPdf(const QString &fileName, const QString &text, const DataMatrix &symbol,
                         const QString &ean)
{
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        return false;
    {
        QPdfWriter writer(&file);
        writer.setTitle("Информация о коде маркировки");
        writer.setPageLayout(QPageLayout(QPageSize(QPageSize::A4), QPageLayout::Portrait,
                                         QMarginsF(10, 10, 10, 20), QPageLayout::Millimeter));
        QPainter painter(&writer);
        const double mm = writer.logicalDpiX() / 25.4;
        drawDataMatrix(painter, QRectF(1 * mm, 1 * mm, 39 * mm, 31 * mm), symbol, 1);
        drawEan13(painter, QRectF(151 * mm, 1 * mm, 38 * mm, 25 * mm), ean);

        QFont font("Courier New");
        font.setStyleHint(QFont::Monospace);
        font.setPixelSize(int(3.4 * mm)); // 87 characters in 190 mm
        painter.setFont(font);
        const int lineHeight = painter.fontMetrics().lineSpacing();
        double y = 44 * mm;
        for (const QString &line : text.split('\n')) {
            if (y + lineHeight > writer.height()) {
                writer.newPage();
                y = 0;
            }
            painter.drawText(QRectF(0, y, writer.width(), lineHeight),
                             Qt::AlignLeft | Qt::TextDontClip, line);
            y += lineHeight;
        }
    }
    return file.commit();
}
