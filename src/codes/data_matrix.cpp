#include "data_matrix.h"

#include "check_digits.h"
#include "marking_code.h"

#include <QPainter>
#include <QPainterPath>

#include <zint.h>

#include <algorithm>
#include <memory>

namespace
{
DataMatrix encode(const QByteArray &data, int inputMode)
{
    const std::unique_ptr<zint_symbol, decltype(&ZBarcode_Delete)> symbol(ZBarcode_Create(),
                                                                          &ZBarcode_Delete);
    if (!symbol || data.isEmpty())
        return {};
    symbol->symbology = BARCODE_DATAMATRIX;
    symbol->input_mode = inputMode;
    symbol->option_3 = DM_SQUARE;
    const auto *source = reinterpret_cast<const unsigned char *>(data.constData());
    if (ZBarcode_Encode(symbol.get(), source, int(data.size())) >= ZINT_ERROR)
        return {};

    DataMatrix result;
    result.size = symbol->rows;
    result.modules.resize(symbol->rows * symbol->width);
    for (int y = 0; y < symbol->rows; ++y) {
        for (int x = 0; x < symbol->width; ++x) {
            if ((symbol->encoded_data[y][x / 8] >> (x % 8)) & 1)
                result.modules.setBit(y * result.size + x);
        }
    }
    return result;
}

bool isMarkingCode(QStringView text)
{
    return text.startsWith(u"01") && text.size() > 18 && IsDigits(text.sliced(2, 14)) &&
           text.sliced(16).startsWith(u"21");
}

/// The code as the library takes GS1 data: every group with its application identifier in brackets.
/// GTIN and serial number have to be groups of their own, or the separator after the serial number
/// would be left out. Empty when the code can't be a GS1 symbol.
QByteArray withBracketedGroups(QStringView code)
{
    QString result = "[01]" + code.sliced(2, 14).toString();
    for (const QStringView group : code.sliced(16).split(GS, Qt::SkipEmptyParts)) {
        const bool isValid = group.size() > 2 && IsDigits(group.first(2)) &&
                             std::all_of(group.begin(), group.end(), isGs1Character);
        if (!isValid)
            return {};
        result += "[" + group.first(2).toString() + "]" + group.sliced(2).toString();
    }
    return result.toLatin1();
}
} // namespace

DataMatrix encodeDataMatrix(const QString &text)
{
    if (!text.startsWith(FNC1))
        return encode(text.toUtf8(), UNICODE_MODE);

    constexpr int gs1 = GS1_MODE | GS1NOCHECK_MODE;
    const QStringView content = withoutMarker(text);
    if (isMarkingCode(content))
        return encode(withBracketedGroups(content), gs1);
    if (const QString sscc = toSscc20(content); !sscc.isEmpty())
        return encode("[00]" + sscc.sliced(2).toLatin1(), gs1);
    return encode(content.toUtf8(), UNICODE_MODE);
}

void drawDataMatrix(QPainter &painter, const QRectF &area, const DataMatrix &symbol,
                    int quietModules)
{
    if (symbol.isEmpty())
        return;
    const double side = qMin(area.width(), area.height());
    const double module = side / (symbol.size + 2 * quietModules);
    QRectF square(0, 0, side, side);
    square.moveCenter(area.center());

    // One path, so that no light seams show between the modules.
    QPainterPath dark;
    dark.setFillRule(Qt::WindingFill);
    const QPointF origin = square.topLeft() + QPointF(quietModules, quietModules) * module;
    for (int y = 0; y < symbol.size; ++y) {
        for (int x = 0; x < symbol.size; ++x) {
            const int begin = x;
            while (x < symbol.size && symbol.isDark(x, y))
                ++x;
            if (x > begin)
                dark.addRect(QRectF(origin.x() + begin * module, origin.y() + y * module,
                                    (x - begin) * module, module));
        }
    }
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing, false);
    painter.fillRect(square, Qt::white);
    painter.fillPath(dark, Qt::black);
    painter.restore();
}
