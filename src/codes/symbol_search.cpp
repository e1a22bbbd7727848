#include "symbol_search.h"

#include "marking_code.h"

#include <QImage>

#include <dmtx.h>

#include <algorithm>
#include <memory>
#include <vector>

namespace
{
/// Finds the symbols of an image one after the other.
class SymbolReader
{
public:
    explicit SymbolReader(const QImage &image)
        : m_pixels(image)
        , m_image(dmtxImageCreate(const_cast<uchar *>(m_pixels.constBits()), m_pixels.width(),
                                  m_pixels.height(), DmtxPack8bppK))
    {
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

    struct Symbol {
        QString text; ///< empty: there are no more
        QRect area;
    };
    Symbol next(int milliseconds)
    {
        DmtxTime end = dmtxTimeAdd(dmtxTimeNow(), milliseconds);
        while (m_decoder) {
            DmtxRegion *region = dmtxRegionFindNext(m_decoder, &end);
            if (!region)
                break;
            Symbol symbol;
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
    DmtxImage *m_image;
    DmtxDecode *m_decoder = nullptr;
};

/// Something drawn in one piece. A symbol's solid edges are, and they span the whole of it.
struct Shape {
    QRect area;
    qint64 pixels = 0;
};

std::vector<Shape> findShapes(const QImage &page)
{
    // Of the thin lines between small modules only a shade is left.
    constexpr uchar light = 200;
    const int width = page.width();
    const int height = page.height();
    std::vector<char> isOpen(size_t(width) * size_t(height));
    for (int y = 0; y < height; ++y) {
        const uchar *line = page.constScanLine(y);
        std::transform(line, line + width, isOpen.begin() + qint64(y) * width,
                       [](uchar grey) { return char(grey < light); });
    }
    std::vector<Shape> shapes;
    std::vector<QPoint> waiting;
    const auto take = [&](int x, int y) {
        char &open = isOpen[size_t(y) * size_t(width) + size_t(x)];
        if (open)
            waiting.emplace_back(x, y);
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
            shapes.push_back(shape);
        }
    }
    return shapes;
}

/// Symbols are squares, or up to four times as wide as high, and a good part of them is dark: a
/// frame is none.
bool maybeSymbol(const Shape &shape, int smallestSide)
{
    const int shorter = qMin(shape.area.width(), shape.area.height());
    const int longer = qMax(shape.area.width(), shape.area.height());
    return shorter >= smallestSide && longer <= 5 * shorter &&
           shape.pixels * 6 >= qint64(shorter) * longer;
}

/// Things stand in one row when the middle of each is beside the first one.
template <typename Thing, typename AreaOf>
QList<QList<Thing>> inRows(QList<Thing> things, AreaOf areaOf)
{
    std::sort(things.begin(), things.end(), [&](const Thing &one, const Thing &other) {
        return areaOf(one).center().y() < areaOf(other).center().y();
    });
    QList<QList<Thing>> rows;
    for (const Thing &thing : std::as_const(things)) {
        if (rows.isEmpty() || areaOf(thing).center().y() > areaOf(rows.last().first()).bottom())
            rows.emplace_back();
        rows.last() << thing;
    }
    for (QList<Thing> &row : rows) {
        std::sort(row.begin(), row.end(), [&](const Thing &one, const Thing &other) {
            return areaOf(one).left() < areaOf(other).left();
        });
    }
    return rows;
}
} // namespace

QList<QList<QRect>> findSymbolRows(const QImage &page, int smallestSide)
{
    std::vector<Shape> shapes = findShapes(page);
    std::erase_if(shapes, [=](const Shape &shape) { return !maybeSymbol(shape, smallestSide); });
    // What lies within a symbol is a part of it.
    QList<QRect> areas;
    for (const Shape &shape : shapes) {
        const bool isPart = std::any_of(shapes.begin(), shapes.end(), [&](const Shape &other) {
            return other.area != shape.area && other.area.contains(shape.area);
        });
        if (!isPart)
            areas << shape.area;
    }
    return inRows(areas, [](const QRect &area) { return area; });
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

QString readSymbol(const QImage &image, int milliseconds)
{
    return SymbolReader(image).next(milliseconds).text;
}

QStringList searchSymbols(const QImage &image)
{
    constexpr int longest = 20000; // ms
    SymbolReader reader(image);
    QList<SymbolReader::Symbol> symbols;
    for (;;) {
        const SymbolReader::Symbol symbol = reader.next(longest);
        if (symbol.text.isEmpty())
            break;
        symbols << symbol;
    }
    QStringList texts;
    const auto areaOf = [](const SymbolReader::Symbol &symbol) { return symbol.area; };
    for (const auto &row : inRows(symbols, areaOf)) {
        for (const SymbolReader::Symbol &symbol : row)
            texts << symbol.text;
    }
    return texts;
}
