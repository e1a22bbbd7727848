#include "barcode.h"

#include "check_digits.h"
#include "marking_code.h"

#include <QFontMetricsF>
#include <QHash>
#include <QPaintEngine>
#include <QPainter>

#include <zint.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>

namespace
{
/// Of a caption's height, what the bars leave free.
constexpr double captionModules = 12;
constexpr double digitWidth = 0.556; // of its height, in the fonts used for barcodes

struct Type {
    int symbology;
    bool hasTwoWidths = false;
};

const QHash<QString, Type> &types()
{
    static const QHash<QString, Type> table = {
        {"bcCode_2_5_interleaved", {BARCODE_C25INTER, true}},
        {"bcCode_2_5_industrial", {BARCODE_C25IND, true}},
        {"bcCode_2_5_matrix", {BARCODE_C25STANDARD, true}},
        {"bcCodeITF14", {BARCODE_C25INTER, true}},
        {"bcCode39", {BARCODE_CODE39, true}},
        {"bcCode39Extended", {BARCODE_EXCODE39, true}},
        {"bcCodeCodabar", {BARCODE_CODABAR, true}},
        {"bcCode128", {BARCODE_CODE128}},
        {"bcCode128A", {BARCODE_CODE128}},
        {"bcCode128B", {BARCODE_CODE128B}},
        {"bcCode128C", {BARCODE_CODE128}},
        {"bcCode93", {BARCODE_CODE93}},
        {"bcCode93Extended", {BARCODE_CODE93}},
        {"bcCodeMSI", {BARCODE_MSI_PLESSEY}},
        {"bcCodeEAN8", {BARCODE_EANX}},
        {"bcCodeEAN13", {BARCODE_EANX}},
        {"bcCodeUPC_A", {BARCODE_EANX}},
        {"bcCodeUPC_E0", {BARCODE_UPCE}},
        {"bcCodeUPC_E1", {BARCODE_UPCE}},
        {"bcCodeEAN128", {BARCODE_GS1_128}},
        {"bcCodeEAN128A", {BARCODE_GS1_128}},
        {"bcCodeEAN128B", {BARCODE_GS1_128}},
        {"bcCodeEAN128C", {BARCODE_GS1_128}},
        {"bcGS1Code128", {BARCODE_GS1_128}},
    };
    return table;
}

/// So many digits with the right check digit as the last; empty when the text is no number or too
/// long.
QString withCheckDigit(const QString &text, int length)
{
    if (!IsDigits(text) || text.isEmpty() || text.size() > length)
        return {};
    const QString data =
        (text.size() == length ? text.chopped(1) : text).rightJustified(length - 1, u'0');
    return data + CheckDigitGS1(data);
}

/// The text as the library takes GS1 data: application identifiers in square brackets.
QString withBrackets(const QString &text)
{
    QString plain = text;
    plain.remove(u'(').remove(u')');
    QString result;
    for (const QString &group : plain.split(GS, Qt::SkipEmptyParts)) {
        if (group.size() < 3)
            return {};
        result += "[" + group.first(2) + "]" + group.sliced(2);
    }
    return result;
}

QList<double> bars(int symbology, int inputMode, const QString &text)
{
    const std::unique_ptr<zint_symbol, decltype(&ZBarcode_Delete)> symbol(ZBarcode_Create(),
                                                                          &ZBarcode_Delete);
    const QByteArray data = text.toUtf8();
    if (!symbol || data.isEmpty())
        return {};
    symbol->symbology = symbology;
    symbol->input_mode = inputMode;
    if (ZBarcode_Encode(symbol.get(), reinterpret_cast<const unsigned char *>(data.constData()),
                        int(data.size())) >= ZINT_ERROR ||
        symbol->rows != 1)
        return {};

    QList<double> widths;
    bool wasDark = false;
    for (int x = 0; x < symbol->width; ++x) {
        const bool isDark = (symbol->encoded_data[0][x / 8] >> (x % 8)) & 1;
        if (isDark == wasDark && !widths.isEmpty())
            ++widths.last();
        else if (isDark || !widths.isEmpty())
            widths << 1;
        wasDark = isDark;
    }
    if (widths.size() % 2 == 0 && !widths.isEmpty())
        widths.removeLast(); // white behind the last bar
    return widths;
}

Barcode encodeEan(const QString &type, const QString &text)
{
    Barcode result;
    const int length = type == "bcCodeEAN8" ? 8 : type == "bcCodeUPC_A" ? 12 : 13;
    const QString digits = withCheckDigit(text.trimmed(), length);
    if (digits.isEmpty())
        return {};
    if (length == 8) {
        result.widths = bars(BARCODE_EANX, DATA_MODE, digits.first(7));
        result.guards = {{0, 3}, {31, 5}, {64, 3}};
        result.captions = {{3, 28, digits.first(4)}, {36, 28, digits.last(4)}};
        return result;
    }
    result.widths = bars(BARCODE_EANX, DATA_MODE, digits.chopped(1).rightJustified(12, u'0'));
    result.guards = {{0, 3}, {45, 5}, {92, 3}};
    result.captions = {{3, 42, digits.last(12).first(6)}, {50, 42, digits.last(6)}};
    if (length == 13)
        result.captions << Barcode::Part{-8, 7, digits.first(1)};
    return result;
}

/// Each character in its equal share of the width, as the bars above it.
void drawCaption(QPainter &painter, const QRectF &place, const QString &text, bool spread)
{
    if (!spread) {
        painter.drawText(place, Qt::AlignHCenter | Qt::AlignVCenter | Qt::TextDontClip, text);
        return;
    }
    const double width = place.width() / double(text.size());
    for (int i = 0; i < text.size(); ++i)
        painter.drawText(QRectF(place.left() + i * width, place.top(), width, place.height()),
                         Qt::AlignCenter | Qt::TextDontClip, text.mid(i, 1));
}
} // namespace

double Barcode::width() const
{
    return std::accumulate(widths.begin(), widths.end(), 0.0);
}

Barcode encodeBarcode(const QString &type, const QString &text, double wideBarRatio)
{
    const auto found = types().find(type);
    if (found == types().end())
        return {};
    if (found->symbology == BARCODE_EANX)
        return encodeEan(type, text);

    Barcode result;
    if (found->symbology == BARCODE_GS1_128)
        result.widths = bars(BARCODE_GS1_128, GS1_MODE | GS1NOCHECK_MODE, withBrackets(text));
    else
        result.widths = bars(found->symbology, UNICODE_MODE, text);
    if (found->hasTwoWidths) {
        for (double &width : result.widths)
            width = width > 1 ? wideBarRatio : 1;
    }
    if (!result.isEmpty())
        result.captions = {{0, result.width(), text}};
    return result;
}

double evenModule(const QPainter &painter, double module)
{
    const QTransform transform = painter.deviceTransform();
    const double dots = module * std::hypot(transform.m11(), transform.m12());
    const double whole = std::floor(dots + 0.001);
    const bool isScreen = painter.paintEngine()->type() == QPaintEngine::Raster;
    if (whole < 1 || (isScreen && whole < dots * 0.88))
        return module;
    return module * whole / dots;
}

QPointF evenPoint(const QPainter &painter, const QPointF &point)
{
    const QTransform transform = painter.deviceTransform();
    return transform.inverted().map(QPointF(transform.map(point).toPoint()));
}

void drawBarcode(QPainter &painter, const QRectF &area, const Barcode &barcode, bool showsText)
{
    const double modules = barcode.width();
    if (modules <= 0 || area.isEmpty())
        return;
    const double module = evenModule(painter, area.width() / modules);
    const double left =
        evenPoint(painter, {area.center().x() - modules * module / 2, area.top()}).x();
    const double captionHeight = showsText ? qMin(area.height() / 4, captionModules * module) : 0;
    const double barsHeight = area.height() - captionHeight;

    painter.save();
    painter.setRenderHint(QPainter::Antialiasing, false);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::black);
    QList<QRectF> dark;
    double x = 0;
    for (qsizetype i = 0; i < barcode.widths.size(); ++i) {
        const double width = barcode.widths.at(i);
        if (i % 2 == 0) {
            const bool isGuard = std::any_of(
                barcode.guards.begin(), barcode.guards.end(), [&](const Barcode::Part &guard) {
                    return x >= guard.from && x < guard.from + guard.width;
                });
            dark << QRectF(left + x * module, area.top(), width * module,
                           barsHeight + (isGuard ? captionHeight / 2 : 0));
        }
        x += width;
    }
    painter.drawRects(dark);

    if (showsText) {
        // Whole pixels would be too coarse for a font of some millimetres.
        constexpr double fine = 100;
        const bool spread = !barcode.guards.isEmpty();
        double height = captionHeight * fine;
        if (spread)
            height = qMin(height, 7 * module * fine / digitWidth);
        QFont font(painter.font());
        font.setHintingPreference(QFont::PreferNoHinting);
        font.setPixelSize(qMax(1, int(height)));
        painter.setFont(font);
        painter.setPen(Qt::black);
        painter.translate(left, area.top() + barsHeight);
        painter.scale(1 / fine, 1 / fine);
        for (const Barcode::Part &caption : barcode.captions)
            drawCaption(painter,
                        QRectF(caption.from * module * fine, 0, caption.width * module * fine,
                               captionHeight * fine),
                        caption.text, spread);
    }
    painter.restore();
}
