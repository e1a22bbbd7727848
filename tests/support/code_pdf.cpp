#include "code_pdf.h"

#include "data_matrix.h"

#include <QPainter>
#include <QPdfWriter>

void writeCodePdf(const QString &fileName, const CodePdf &content)
{
    constexpr int kDpi = 1200;
    constexpr double kDotsPerMillimetre = kDpi / 25.4;
    QPdfWriter writer(fileName);
    writer.setResolution(kDpi);
    writer.setPageSize(
        QPageSize(QSizeF(content.pageWidth, content.pageHeight), QPageSize::Millimeter));
    writer.setPageMargins({});
    QPainter painter(&writer);
    painter.scale(kDotsPerMillimetre, kDotsPerMillimetre);
    QFont font("Liberation Sans");
    font.setPixelSize(2);
    painter.setFont(font);

    const int perPage = content.columns * content.rows;
    for (int i = 0; i < content.codes.size(); ++i) {
        if (i > 0 && i % perPage == 0)
            writer.newPage();
        const int place = i % perPage;
        const QPointF corner(2 + place % content.columns * content.pageWidth / content.columns,
                             2 + place / content.columns * content.pageHeight / content.rows);
        drawDataMatrix(painter, QRectF(corner, QSizeF(content.side, content.side)),
                       encodeDataMatrix(content.codes.at(i)));
        painter.drawText(corner + QPointF(0, content.side + 3), "Шина летняя 205/55 R16");
    }
}
