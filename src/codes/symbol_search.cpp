#include "symbol_search.h"

#include "marking_code.h"

#include <QImage>

#include <dmtx.h>
#define ZX_USE_UTF8 // else it warns of texts that are not used here
#include <ZXing/ReadBarcode.h>

#include <array>
#include <ctime>
#include <memory>
#include <numeric>
#include <optional>
#include <vector>

namespace
{
/// Milliseconds for which this thread has had a core. By the clock, a busy computer would find
/// fewer codes.
qint64 workedTime()
{
    timespec time = {};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return qint64(time.tv_sec) * 1000 + time.tv_nsec / 1000000;
}

/// Finds the symbols of an image one after the other.
class SymbolReader
{
public:
    explicit SymbolReader(const QImage &image)
        : m_pixels(image)
    {
        constexpr int fewest = 8; // pixels; the library ends the program when there is but one
        if (qMin(image.width(), image.height()) < fewest)
            return;
        m_image = dmtxImageCreate(const_cast<uchar *>(m_pixels.constBits()), m_pixels.width(),
                                  m_pixels.height(), DmtxPack8bppK);
        if (!m_image)
            return;
        dmtxImageSetProp(m_image, DmtxPropRowPadBytes,
                         int(m_pixels.bytesPerLine()) - m_pixels.width());
        m_decoder = dmtxDecodeCreate(m_image, 1);
        if (m_decoder)
            dmtxDecodeSetProp(m_decoder, DmtxPropFnc1, GS.unicode());
    }
    ~SymbolReader()
    {
        if (m_decoder)
            dmtxDecodeDestroy(&m_decoder);
        if (m_image)
            dmtxImageDestroy(&m_image);
    }
    SymbolReader(const SymbolReader &) = delete;
    SymbolReader &operator=(const SymbolReader &) = delete;

    /// The next symbol; none when the time is over or there are no more. A further call goes on.
    std::optional<FoundSymbol> next(int milliseconds)
    {
        const qint64 end = workedTime() + milliseconds;
        while (m_decoder) {
            DmtxTime pause = dmtxTimeAdd(dmtxTimeNow(), long(qMax<qint64>(1, end - workedTime())));
            DmtxRegion *region = dmtxRegionFindNext(m_decoder, &pause);
            if (!region) {
                m_isDone = !dmtxTimeExceeded(pause);
                if (m_isDone || workedTime() >= end)
                    break;
                continue;
            }
            FoundSymbol symbol;
            if (DmtxMessage *message = dmtxDecodeMatrixRegion(m_decoder, region, DmtxUndefined)) {
                symbol.text = QString::fromLatin1(reinterpret_cast<const char *>(message->output),
                                                  message->outputIdx);
                symbol.area = areaOf(*region);
                dmtxMessageDestroy(&message);
            }
            dmtxRegionDestroy(&region);
            if (!symbol.text.isEmpty())
                return symbol;
        }
        return {};
    }
    bool isDone() const { return m_isDone || !m_decoder; }

private:
    QRect areaOf(DmtxRegion &region) const
    {
        QPolygonF corners;
        for (const auto &[x, y] : {std::pair{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
            DmtxVector2 corner = {double(x), double(y)};
            dmtxMatrix3VMultiplyBy(&corner, region.fit2raw);
            corners << QPointF(corner.X, m_pixels.height() - corner.Y);
        }
        return corners.boundingRect().toAlignedRect();
    }

    QImage m_pixels;
    DmtxImage *m_image = nullptr;
    DmtxDecode *m_decoder = nullptr;
    bool m_isDone = false;
};

/// Something drawn in one piece. A symbol's solid edges are, and they span the whole of it.
struct Shape {
    QRect area;
    qint64 pixels = 0;
    int paper =
        0; ///< the grey of a coloured area, on which other things stand; 0 for anything else
};

/// The grey that most of the pixels have, when it is no black.
int paperColour(const std::array<int, 256> &counts, qint64 pixels)
{
    constexpr int darkest = 70;
    constexpr int spread = 4; // pictures in files are never quite even
    for (int grey = darkest; grey + spread < int(counts.size()); ++grey) {
        const auto first = counts.begin() + grey - spread;
        if (std::accumulate(first, first + 2 * spread + 1, qint64(0)) * 5 > pixels * 2)
            return grey;
    }
    return 0;
}

/// The shapes of what is darker than `light` in a part of the page.
std::vector<Shape> findShapes(const QImage &page, const QRect &part, int light, int smallestSide)
{
    const int width = part.width();
    const int height = part.height();
    std::vector<char> isOpen(size_t(width) * size_t(height));
    for (int y = 0; y < height; ++y) {
        const uchar *line = page.constScanLine(part.top() + y) + part.left();
        std::transform(line, line + width, isOpen.begin() + qint64(y) * width,
                       [light](uchar grey) { return char(grey < light); });
    }
    std::vector<Shape> shapes;
    std::vector<QPoint> waiting;
    std::array<int, 256> greys{};
    const auto take = [&](int x, int y) {
        char &open = isOpen[size_t(y) * size_t(width) + size_t(x)];
        if (open) {
            waiting.emplace_back(x, y);
            ++greys[page.constScanLine(part.top() + y)[part.left() + x]];
        }
        open = 0;
    };
    for (int startY = 0; startY < height; ++startY) {
        for (int startX = 0; startX < width; ++startX) {
            take(startX, startY);
            if (waiting.empty())
                continue;
            Shape shape;
            int left = startX, right = startX, bottom = startY;
            while (!waiting.empty()) {
                const QPoint point = waiting.back();
                waiting.pop_back();
                ++shape.pixels;
                left = qMin(left, point.x());
                right = qMax(right, point.x());
                bottom = qMax(bottom, point.y());
                for (int y = qMax(0, point.y() - 1); y <= qMin(height - 1, point.y() + 1); ++y) {
                    for (int x = qMax(0, point.x() - 1); x <= qMin(width - 1, point.x() + 1); ++x)
                        take(x, y);
                }
            }
            shape.area = QRect(QPoint(left, startY), QPoint(right, bottom));
            if (qMin(shape.area.width(), shape.area.height()) >= smallestSide) {
                shape.paper = paperColour(greys, shape.pixels);
                shape.area.translate(part.topLeft());
                shapes.push_back(shape);
            }
            greys.fill(0);
        }
    }
    return shapes;
}

/// Symbols are squares, or up to four times as wide as high, and a good part of them is dark: a
/// frame is none.
bool maybeSymbol(const Shape &shape)
{
    const int shorter = qMin(shape.area.width(), shape.area.height());
    const int longer = qMax(shape.area.width(), shape.area.height());
    return longer <= 5 * shorter && shape.pixels * 6 >= qint64(shorter) * longer;
}

/// The same thing, seen once more with another idea of what is dark.
bool isSame(const QRect &one, const QRect &other)
{
    constexpr int difference = 3;
    return qAbs(one.left() - other.left()) <= difference &&
           qAbs(one.right() - other.right()) <= difference &&
           qAbs(one.top() - other.top()) <= difference &&
           qAbs(one.bottom() - other.bottom()) <= difference;
}

qint64 pixelCount(const QRect &area)
{
    return qint64(area.width()) * area.height();
}

ZXing::ImageView viewOf(const QImage &image)
{
    return {image.constBits(), image.width(), image.height(), ZXing::ImageFormat::Lum,
            int(image.bytesPerLine())};
}
} // namespace

QList<QRect> findSymbolShapes(const QImage &page, int smallestSide)
{
    constexpr int light = 200; // of the thin lines between small modules only a shade is left
    constexpr int contrast = 25;
    struct Paper {
        QRect area;
        int light;
    };
    QList<QRect> found;
    qint64 pixelsLeft = 10 * pixelCount(page.rect());
    std::vector<Paper> papers = {{page.rect(), light}};
    while (!papers.empty()) {
        const Paper paper = papers.back();
        papers.pop_back();
        pixelsLeft -= pixelCount(paper.area);
        if (pixelsLeft < 0)
            break; // no page that people print
        for (const Shape &shape : findShapes(page, paper.area, paper.light, smallestSide)) {
            if (shape.paper > contrast)
                papers.push_back({shape.area, qMin(paper.light, shape.paper) - contrast});
            const bool isKnown = std::any_of(found.begin(), found.end(), [&](const QRect &known) {
                return isSame(known, shape.area);
            });
            if (shape.paper == 0 && maybeSymbol(shape) && !isKnown)
                found << shape.area;
        }
    }
    std::stable_sort(found.begin(), found.end(), [](const QRect &one, const QRect &other) {
        return pixelCount(one) > pixelCount(other);
    });
    return found;
}

bool looksLikeSymbol(const QImage &image)
{
    constexpr int fewest = 5; // changes in each line, on average; the smallest codes have seven
    constexpr int dark = 100;
    constexpr int light = 160;
    const auto changes = [&](int lines, int length, auto greyAt) {
        qint64 count = 0;
        for (int line = 0; line < lines; ++line) {
            bool isDark = false;
            for (int i = 0; i < length; ++i) {
                const int grey = greyAt(line, i);
                if (isDark ? grey > light : grey < dark) {
                    isDark = !isDark;
                    ++count;
                }
            }
        }
        return count;
    };
    const int width = image.width();
    const int height = image.height();
    return changes(height, width, [&](int y, int x) { return image.constScanLine(y)[x]; }) >=
               qint64(fewest) * height &&
           changes(width, height, [&](int x, int y) { return image.constScanLine(y)[x]; }) >=
               qint64(fewest) * width;
}

QImage blurred(const QImage &image, int pixels)
{
    const int width = image.width();
    const int height = image.height();
    const int count = 2 * pixels + 1;
    // The paper goes on beyond the edges.
    std::vector<int> columns(size_t(width + 2 * pixels), count * 255);
    const auto greyAt = [&](int x, int y) {
        return y < 0 || y >= height ? 255 : int(image.constScanLine(y)[x]);
    };
    for (int x = 0; x < width; ++x) {
        int &sum = columns[size_t(x + pixels)];
        sum = 0;
        for (int y = -pixels - 1; y < pixels; ++y)
            sum += greyAt(x, y);
    }
    QImage result(image.size(), QImage::Format_Grayscale8);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x)
            columns[size_t(x + pixels)] += greyAt(x, y + pixels) - greyAt(x, y - pixels - 1);
        uchar *line = result.scanLine(y);
        int sum = std::accumulate(columns.begin(), columns.begin() + count - 1, 0);
        for (int x = 0; x < width; ++x) {
            sum += columns[size_t(x + count - 1)];
            line[x] = uchar(sum / (count * count));
            sum -= columns[size_t(x)];
        }
    }
    return result;
}

bool isAskew(const QImage &image)
{
    constexpr int dark = 130;
    std::vector<int> runs(size_t(image.width()));
    int longest = 0;
    int top = image.height();
    int bottom = 0;
    for (int y = 0; y < image.height(); ++y) {
        const uchar *line = image.constScanLine(y);
        for (int x = 0; x < image.width(); ++x) {
            int &run = runs[size_t(x)];
            run = line[x] < dark ? run + 1 : 0;
            longest = qMax(longest, run);
            if (run > 0) {
                top = qMin(top, y);
                bottom = y;
            }
        }
    }
    return longest * 5 < (bottom - top) * 4;
}

QString readSymbol(const QImage &image, int milliseconds)
{
    const ZXing::Result clear = ZXing::ReadBarcode(
        viewOf(image), ZXing::DecodeHints().setFormats(ZXing::BarcodeFormat::DataMatrix));
    if (clear.isValid()) {
        const ZXing::ByteArray &bytes = clear.bytes();
        const QString text = QString::fromLatin1(reinterpret_cast<const char *>(bytes.data()),
                                                 qsizetype(bytes.size()));
        return clear.symbologyIdentifier() == "]d2" ? GS + text : text; // it begins with FNC1
    }
    if (milliseconds == 0)
        return {};
    const std::optional<FoundSymbol> symbol = SymbolReader(image).next(milliseconds);
    return symbol ? symbol->text : QString();
}

bool hasOtherBarcode(const QImage &image, const QPoint &place)
{
    using enum ZXing::BarcodeFormat;
    const ZXing::Results found = ZXing::ReadBarcodes(
        viewOf(image), ZXing::DecodeHints().setFormats(QRCode | MicroQRCode | Aztec | PDF417));
    return std::any_of(found.begin(), found.end(), [&place](const ZXing::Result &barcode) {
        QPolygon corners;
        for (const ZXing::PointI corner : barcode.position())
            corners << QPoint(corner.x, corner.y);
        return barcode.isValid() && corners.boundingRect().contains(place);
    });
}

void searchSymbols(const QImage &image, int milliseconds,
                   const std::function<bool(const FoundSymbol &)> &take)
{
    constexpr int slice = 100;
    SymbolReader reader(image);
    for (int waited = 0; waited < milliseconds && !reader.isDone();) {
        const std::optional<FoundSymbol> symbol = reader.next(slice);
        waited = symbol ? 0 : waited + slice;
        if (!take(symbol.value_or(FoundSymbol())))
            return;
    }
}
