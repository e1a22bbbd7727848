#include "ean_bars.h"

#include "check_digits.h"

#include <QPainter>

#include <zint.h>

#include <cmath>
#include <memory>

namespace
{
constexpr int quietModules = 11; // the first digit stands in the left one
constexpr double digitsPart = 0.2;

/// The bars that reach down between the digits.
bool isGuard(int module)
{
    return module < 3 || (module >= 45 && module < 50) || module >= 92;
}

void drawDigits(QPainter &painter, const QRectF &bars, double module, const QString &digits)
{
    QFont font(painter.font());
    // A digit is 7 modules wide, and a little more than half as wide as it is high.
    font.setPixelSize(qMax(1, int(qMin(bars.height() * digitsPart, module * 7 / 0.62))));
    painter.setFont(font);
    const QRectF line(bars.left(), bars.bottom() - bars.height() * digitsPart, module,
                      bars.height() * digitsPart);
    const auto draw = [&](int from, int modules, const QString &text) {
        for (int i = 0; i < text.size(); ++i) {
            const double width = module * modules / double(text.size());
            painter.drawText(
                QRectF(line.left() + from * module + i * width, line.top(), width, line.height()),
                Qt::AlignCenter | Qt::TextDontClip, text.mid(i, 1));
        }
    };
    draw(-8, 7, digits.left(1));
    draw(3, 42, digits.mid(1, 6));
    draw(50, 42, digits.mid(7, 6));
}
} // namespace

bool isEan13(const QString &digits)
{
    return digits.size() == 13 && IsDigits(digits) &&
           CheckDigitGS1(QStringView(digits).first(12)) == digits.back();
}

void drawEan13(QPainter &painter, const QRectF &area, const QString &digits)
{
    if (!isEan13(digits))
        return;
    const std::unique_ptr<zint_symbol, decltype(&ZBarcode_Delete)> symbol(ZBarcode_Create(),
                                                                          &ZBarcode_Delete);
    if (!symbol)
        return;
    symbol->symbology = BARCODE_EANX;
    const QByteArray data = digits.toLatin1();
    if (ZBarcode_Encode(symbol.get(), reinterpret_cast<const unsigned char *>(data.constData()),
                        int(data.size())) >= ZINT_ERROR)
        return;

    // Whole pixels, or the bars of a small picture would be of uneven width.
    double module = area.width() / (symbol->width + 2 * quietModules);
    if (module > 1)
        module = std::floor(module);
    const double margin = (area.width() - symbol->width * module) / 2;
    const QRectF bars = area.adjusted(margin, 0, -margin, 0);
    painter.save();
    painter.fillRect(area, Qt::white);
    for (int x = 0; x < symbol->width; ++x) {
        if (!((symbol->encoded_data[0][x / 8] >> (x % 8)) & 1))
            continue;
        const double height = bars.height() * (1 - (isGuard(x) ? digitsPart / 2 : digitsPart));
        painter.fillRect(QRectF(bars.left() + x * module, bars.top(), module, height), Qt::black);
    }
    painter.setPen(Qt::black);
    drawDigits(painter, bars, module, digits);
    painter.restore();
}
