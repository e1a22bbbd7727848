/*
 * Encodes texts as linear or matrix symbols and paints them. encodeBarcode and encodeSymbol
 * describe a symbol in modules, without regard to a device; drawBarcode and drawSymbol then choose
 * the size of a module and the place. Linear symbols pass through bars(), which turns the row made
 * by zint into widths of alternating bars and gaps, and EAN and UPC-A also get guards and captions
 * from encodeEan. Text that cannot be encoded gives an empty result, and drawing that paints
 * nothing. The painter gets its state back after each drawing.
 */
#include "barcode.h"

#include "check_digits.h"
#include "data_matrix.h"
#include "marking_code.h"

#include <QFontMetricsF>
#include <QHash>
#include <QPaintEngine>
#include <QPainter>
#include <QRegularExpression>

#include <zint.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>

namespace
{
/// Of a caption's height, what the bars leave free.
constexpr double captionModules = 12;
// Turns the width a digit may take into the font height that fills it.
constexpr double digitWidth = 0.556; // of its height, in the fonts used for barcodes

// With hasTwoWidths set, elements are only narrow or wide, and encodeBarcode replaces the wide
// ones by the caller's ratio. The other symbologies carry data in several widths, which must stay
// as encoded.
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
    // A text of full length loses its last digit, which is then worked out anew, so a wrong check
    // digit is replaced. A shorter one is taken to have none and gets zeros in front. For length
    // 8, both "1234567" and "12345678" become "12345670".
    const QString data =
        (text.size() == length ? text.chopped(1) : text).rightJustified(length - 1, u'0');
    return data + CheckDigitGS1(data);
}

/// How long the elements are that end without a separator, with their application identifiers.
qsizetype fixedLength(QStringView text)
{
    static const QHash<QStringView, int> lengths = {
        {u"00", 20}, {u"01", 16}, {u"02", 16}, {u"03", 16}, {u"04", 18}, {u"11", 8},
        {u"12", 8},  {u"13", 8},  {u"14", 8},  {u"15", 8},  {u"16", 8},  {u"17", 8},
        {u"18", 8},  {u"19", 8},  {u"20", 4},  {u"31", 10}, {u"32", 10}, {u"33", 10},
        {u"34", 10}, {u"35", 10}, {u"36", 10}, {u"41", 16},
    };
    // Zero means that the element runs to the next separator. Needs at least two characters, which
    // withBrackets makes sure of.
    return lengths.value(text.first(2), 0);
}

/// The text as the library takes GS1 data: application identifiers in square brackets, from which
/// it knows where a separator belongs. People write them in round ones, or none at all and a GS.
QString withBrackets(const QString &text)
{
    static const QRegularExpression identifier("\\((\\d{2,4})\\)");
    QString result;
    const auto append = [&result](QStringView element, QStringView value) {
        result += u'[' + element.toString() + u']' + value.toString();
    };
    // A separator always ends an element, so each part can be read by itself. The separators are
    // dropped here, as the brackets let zint put them back.
    for (const QString &part : text.split(GS, Qt::SkipEmptyParts)) {
        QStringView rest = part;
        while (!rest.isEmpty()) {
            const QRegularExpressionMatch named =
                identifier.match(rest, 0, QRegularExpression::NormalMatch,
                                 QRegularExpression::AnchorAtOffsetMatchOption);
            if (named.hasMatch()) {
                // The value reaches to the next identifier in round brackets or to the end of the
                // part, whatever its length.
                const qsizetype next = rest.indexOf(identifier, named.capturedEnd());
                const qsizetype end = next < 0 ? rest.size() : next;
                append(named.capturedView(1),
                       rest.sliced(named.capturedEnd(), end - named.capturedEnd()));
                rest = rest.sliced(end);
                continue;
            }
            // Two digits of identifier and one character of value are the least an element can
            // have. The empty result makes encode() fail, so the whole text is refused and not
            // just its end.
            if (rest.size() < 3)
                return {};
            const qsizetype length = fixedLength(rest);
            const qsizetype end = length > 0 ? qMin(length, rest.size()) : rest.size();
            // Only two digits go into the brackets, even where the identifier is longer; its other
            // digits lead the value. The number from fixedLength counts the identifier too: "01"
            // takes 16 characters, 14 of them value, and a following "21ABC" becomes "[21]ABC".
            append(rest.first(2), rest.sliced(2, end - 2));
            rest = rest.sliced(end);
        }
    }
    return result;
}

using EncodedSymbol = std::unique_ptr<zint_symbol, decltype(&ZBarcode_Delete)>;

/// Null when the symbology can't hold the text.
EncodedSymbol encode(int symbology, int inputMode, const QString &text)
{
    // The pointer owns the symbol and frees it with the library's own function. As the deleter is
    // a function pointer, a null result has to name it as well.
    EncodedSymbol symbol(ZBarcode_Create(), &ZBarcode_Delete);
    const QByteArray data = text.toUtf8();
    if (!symbol || data.isEmpty())
        return {nullptr, &ZBarcode_Delete};
    symbol->symbology = symbology;
    symbol->input_mode = inputMode;
    // Warnings lie below ZINT_ERROR and still leave a usable symbol.
    if (ZBarcode_Encode(symbol.get(), reinterpret_cast<const unsigned char *>(data.constData()),
                        int(data.size())) >= ZINT_ERROR)
        return {nullptr, &ZBarcode_Delete};
    return symbol;
}

/// The dark modules of a row, those side by side as one.
template <class IsDark>
void appendRow(QList<QRectF> &dark, double top, double height, int width, const IsDark &isDark)
{
    // The inner loop stops at a light module or at the end, and the outer step then skips that
    // light one. Dark, dark, light, dark gives one rectangle of width 2 at 0 and one of width 1 at
    // 3.
    for (int x = 0; x < width; ++x) {
        const int begin = x;
        while (x < width && isDark(x))
            ++x;
        if (x > begin)
            dark << QRectF(begin, top, x - begin, height);
    }
}

// The widths start and end with a bar, so even positions are bars and odd ones gaps; drawBarcode
// relies on this. The modules 0 1 1 0 1 0 give 2, 1, 1. Symbols of more than one row are refused,
// as only the first is read.
QList<double> bars(int symbology, int inputMode, const QString &text)
{
    const EncodedSymbol symbol = encode(symbology, inputMode, text);
    if (!symbol || symbol->rows != 1)
        return {};

    QList<double> widths;
    bool wasDark = false;
    for (int x = 0; x < symbol->width; ++x) {
        // Eight modules share a byte, the leftmost in its lowest bit.
        const bool isDark = (symbol->encoded_data[0][x / 8] >> (x % 8)) & 1;
        // Light modules before the first bar match neither branch and are left out, so positions
        // count from the first bar.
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

// Guards and captions are given in modules from the first bar. EAN-8 has 3 + 28 + 5 + 28 + 3 = 67
// modules, the longer form 3 + 42 + 5 + 42 + 3 = 95, and a digit takes seven in both. The lists
// must fit these sums, or the long bars and the digits move out of place.
Barcode encodeEan(const QString &type, const QString &text)
{
    Barcode result;
    const int length = type == "bcCodeEAN8" ? 8 : type == "bcCodeUPC_A" ? 12 : 13;
    const QString digits = withCheckDigit(text.trimmed(), length);
    if (digits.isEmpty())
        return {};
    if (length == 8) {
        // The check digit stays behind, since zint adds it by itself.
        result.widths = bars(BARCODE_EANX, DATA_MODE, digits.first(7));
        result.guards = {{0, 3}, {31, 5}, {64, 3}};
        result.captions = {{3, 28, digits.first(4)}, {36, 28, digits.last(4)}};
        return result;
    }
    // UPC-A is encoded as an EAN-13 with a zero in front: its 11 digits without the check digit
    // are filled up to 12.
    result.widths = bars(BARCODE_EANX, DATA_MODE, digits.chopped(1).rightJustified(12, u'0'));
    result.guards = {{0, 3}, {45, 5}, {92, 3}};
    result.captions = {{3, 42, digits.last(12).first(6)}, {50, 42, digits.last(6)}};
    // The first of 13 digits stands left of the bars, from module -8 to -1, outside the width that
    // drawBarcode centres. UPC-A shows its twelve digits as six and six.
    if (length == 13)
        result.captions << Barcode::Part{-8, 7, digits.first(1)};
    return result;
}

/// The largest module up to this one that is a whole number of the device's dots, so that all bars
/// come out evenly. A screen keeps the size where that would make the symbol much smaller.
double evenModule(const QPainter &painter, double module)
{
    const QTransform transform = painter.deviceTransform();
    // The root of both matrix entries gives the scale even when the painter is rotated by a
    // quarter turn, where m11 is zero.
    const double dots = module * std::hypot(transform.m11(), transform.m12());
    // The small addition keeps a value such as 2.9999, a rounding error below 3, from falling to
    // 2.
    const double whole = std::floor(dots + 0.001);
    const bool isScreen = painter.paintEngine()->type() == QPaintEngine::Raster;
    // A module below one dot can't be rounded down without vanishing. On a screen 3.1 dots become
    // 3, while 2.5 stay, as 2 is less than 94 percent of them; on other devices 2.5 become 2.
    if (whole < 1 || (isScreen && whole < dots * 0.94))
        return module;
    return module * whole / dots;
}

/// The nearest point between two dots of the device.
QPointF evenPoint(const QPainter &painter, const QPointF &point)
{
    const QTransform transform = painter.deviceTransform();
    return transform.inverted().map(QPointF(transform.map(point).toPoint()));
}

/// All at once, so that no light seams show between them, and counted in modules: short numbers
/// keep a PDF small.
void drawDark(QPainter &painter, const QPointF &corner, double module, const QList<QRectF> &dark)
{
    painter.save();
    // Smoothed edges would turn grey and blur the widths of the bars.
    painter.setRenderHint(QPainter::Antialiasing, false);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::black);
    painter.translate(corner);
    painter.scale(module, module);
    painter.drawRects(dark);
    painter.restore();
}

/// What is drawn into a document meets the printer's dots later. Shapes grow by every dot that they
/// touch then, on a label printer half a bar: the gaps close and no scanner reads them. A picture
/// keeps the widths. It has one row, with a dot for a module or, where wide bars have two and a
/// half, for a tenth of one.
void drawBarsAsPicture(QPainter &painter, const QRectF &place, double module,
                       const QList<Barcode::Part> &bars)
{
    const bool areWhole = std::all_of(bars.begin(), bars.end(), [](const Barcode::Part &bar) {
        return bar.from == std::floor(bar.from) && bar.width == std::floor(bar.width);
    });
    const int dots = areWhole ? 1 : 10;
    QImage picture(int(std::lround(place.width() / module * dots)), 1, QImage::Format_Mono);
    picture.setColorTable({qRgb(0, 0, 0), qRgb(255, 255, 255)}); // only so is it stored as it is
    // Index 1 is white in the table above, so the row starts light and the bars are set to 0.
    picture.fill(1);
    for (const Barcode::Part &bar : bars) {
        // Both ends are rounded from their distance to the start, not the width by itself, so
        // rounding errors don't add up along the row.
        const int end = int(std::lround((bar.from + bar.width) * dots));
        for (int x = int(std::lround(bar.from * dots)); x < end; ++x)
            picture.setPixel(x, 0, 0);
    }
    painter.drawImage(place, picture);
}

void drawBars(QPainter &painter, const QRectF &place, double module,
              const QList<Barcode::Part> &bars)
{
    if (painter.paintEngine()->type() == QPaintEngine::Pdf) {
        drawBarsAsPicture(painter, place, module, bars);
        return;
    }
    QList<QRectF> dark;
    for (const Barcode::Part &bar : bars)
        dark << QRectF(bar.from, 0, bar.width, place.height() / module);
    drawDark(painter, place.topLeft(), module, dark);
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

// Counted in modules, without quiet zones. It is zero when nothing was encoded, which drawBarcode
// takes as nothing to draw.
double Barcode::width() const
{
    return std::accumulate(widths.begin(), widths.end(), 0.0);
}

Barcode encodeBarcode(const QString &type, const QString &text, double wideBarRatio)
{
    const auto found = types().find(type);
    if (found == types().end())
        return {};
    // Catches EAN-8, EAN-13 and UPC-A, which need guards and split captions; UPC-E has a symbology
    // of its own and goes on below.
    if (found->symbology == BARCODE_EANX)
        return encodeEan(type, text);

    Barcode result;
    // GS1NOCHECK_MODE keeps zint from checking identifiers and values, so data that breaks their
    // rules is still encoded.
    if (found->symbology == BARCODE_GS1_128)
        result.widths = bars(BARCODE_GS1_128, GS1_MODE | GS1NOCHECK_MODE, withBrackets(text));
    else
        result.widths = bars(found->symbology, UNICODE_MODE, text);
    // With a ratio of 2.5, widths of 1, 3, 1 become 1, 2.5, 1. This has to come before the
    // caption, which takes its width from the sum.
    if (found->hasTwoWidths) {
        for (double &width : result.widths)
            width = width > 1 ? wideBarRatio : 1;
    }
    if (!result.isEmpty())
        result.captions = {{0, result.width(), QString(text).remove(GS)}};
    return result;
}

void drawBarcode(QPainter &painter, const QRectF &area, const Barcode &barcode, bool showsText)
{
    const double modules = barcode.width();
    if (modules <= 0 || area.isEmpty())
        return;
    // The module may have been made smaller to fit the dots, so the symbol can be narrower than
    // the area and is centred by its real width.
    const double module = evenModule(painter, area.width() / modules);
    const QPointF corner =
        evenPoint(painter, {area.center().x() - modules * module / 2, area.top()});
    // At most a quarter of the height goes to the caption; without text the bars take it all.
    const double captionHeight = showsText ? qMin(area.height() / 4, captionModules * module) : 0;
    const double barsHeight = area.height() - captionHeight;

    QList<Barcode::Part> bars;
    QList<Barcode::Part> guards;
    double x = 0;
    for (qsizetype i = 0; i < barcode.widths.size(); ++i) {
        const double width = barcode.widths.at(i);
        // A bar belongs to a guard when its left edge lies within one. Gaps are tested too, but
        // only bars, at even positions, are collected.
        const bool isGuard = std::any_of(barcode.guards.begin(), barcode.guards.end(),
                                         [x](const Barcode::Part &guard) {
                                             return x >= guard.from && x < guard.from + guard.width;
                                         });
        if (i % 2 == 0)
            bars << Barcode::Part{x, width};
        if (i % 2 == 0 && isGuard)
            guards << bars.last();
        x += width;
    }
    const double width = modules * module;
    drawBars(painter, {corner, QSizeF(width, barsHeight)}, module, bars);
    // Guards reach down into the upper half of the caption. The bars must be drawn before the
    // text, because in a PDF they are pictures with a white ground that would cover it.
    if (showsText && !guards.isEmpty())
        drawBars(painter, {corner + QPointF(0, barsHeight), QSizeF(width, captionHeight / 2)},
                 module, guards);

    painter.save();
    if (showsText) {
        // Whole pixels would be too coarse for a font of some millimetres.
        constexpr double fine = 100;
        const bool spread = !barcode.guards.isEmpty();
        double height = captionHeight * fine;
        // A digit has seven modules of width, which allows a height of 7 / 0.556, about 12.6
        // modules. The caption has at most 12, so this limit takes hold only if captionModules is
        // raised beyond that.
        if (spread)
            height = qMin(height, 7 * module * fine / digitWidth);
        QFont font(painter.font());
        font.setHintingPreference(QFont::PreferNoHinting);
        // Pixel sizes are whole numbers and must be above zero. In units enlarged a hundredfold a
        // height of 3.25 becomes 325 instead of 3, and the scale below brings it back.
        font.setPixelSize(qMax(1, int(height)));
        painter.setFont(font);
        painter.setPen(Qt::black);
        painter.translate(corner.x(), area.top() + barsHeight);
        painter.scale(1 / fine, 1 / fine);
        for (const Barcode::Part &caption : barcode.captions)
            drawCaption(painter,
                        QRectF(caption.from * module * fine, 0, caption.width * module * fine,
                               captionHeight * fine),
                        caption.text, spread);
    }
    painter.restore();
}

MatrixSymbol encodeSymbol(const QString &type, const QString &text)
{
    // A type that is not listed gives 0, which is no symbology of zint, so it can stand for none.
    static const QHash<QString, int> symbologies = {
        {"bcCodeQR", BARCODE_QRCODE},
        {"bcCodeAztec", BARCODE_AZTEC},
        {"bcCodePDF417", BARCODE_PDF417},
    };
    MatrixSymbol result;
    if (type == "bcCodeDataMatrix") {
        const DataMatrix matrix = encodeDataMatrix(text);
        result.size = QSizeF(matrix.size, matrix.size);
        for (int y = 0; y < matrix.size; ++y)
            appendRow(result.dark, y, 1, matrix.size, [&](int x) { return matrix.isDark(x, y); });
        return result;
    }
    const int symbology = symbologies.value(type);
    const EncodedSymbol symbol = symbology ? encode(symbology, UNICODE_MODE, text)
                                           : EncodedSymbol(nullptr, &ZBarcode_Delete);
    if (!symbol)
        return {};
    double top = 0;
    for (int y = 0; y < symbol->rows; ++y) {
        // Rows can be higher than a module, as in PDF417, so the tops are added up and not taken
        // from the row number. A row without a height counts as one module.
        const double height = symbol->row_height[y] > 0 ? double(symbol->row_height[y]) : 1;
        appendRow(result.dark, top, height, symbol->width,
                  [&](int x) { return (symbol->encoded_data[y][x / 8] >> (x % 8)) & 1; });
        top += height;
    }
    result.size = QSizeF(symbol->width, top);
    return result;
}

void drawSymbol(QPainter &painter, const QRectF &area, const MatrixSymbol &symbol)
{
    if (symbol.isEmpty())
        return;
    constexpr double quietModules = 1;
    // The light border is counted on both sides: 22 modules become 24, and in an area of 48 by 60
    // each module is 2 wide. The smaller of the two quotients keeps the modules square.
    const QSizeF modules = symbol.size + QSizeF(2, 2) * quietModules;
    const double module =
        evenModule(painter, qMin(area.width() / modules.width(), area.height() / modules.height()));
    QRectF white(QPointF(), modules * module);
    white.moveCenter(area.center());
    // Moved after centring, so that the corner falls on a dot; with a module of whole dots the
    // edges inside then do so too.
    white.moveTopLeft(evenPoint(painter, white.topLeft()));
    painter.fillRect(white, Qt::white);
    drawDark(painter, white.topLeft() + QPointF(quietModules, quietModules) * module, module,
             symbol.dark);
}
