#include "pdf_codes.h"

#include "side_by_side.h"
#include "symbol_search.h"

#include <QDeadlineTimer>
#include <QFile>
#include <QImage>
#include <QMap>
#include <QPainter>
#include <QRegularExpression>

#include <poppler-qt6.h>

#include <cmath>
#include <memory>
#include <vector>

namespace
{
constexpr double pointsPerInch = 72;
constexpr double millimetresPerInch = 25.4;
constexpr double smallestSymbol = 2; // mm

/// A page may claim to be as large as a football field.
constexpr double mostPixels = 20e6;

using Document = std::unique_ptr<Poppler::Document>;

Document open(const QByteArray &bytes, QString &error)
{
    Document document = Poppler::Document::loadFromData(bytes);
    if (!document) {
        error = "файл поврежден или не является файлом pdf";
    } else if (document->isLocked()) {
        error = "файл защищен паролем";
        document.reset();
    } else {
        document->setRenderHint(Poppler::Document::Antialiasing);
    }
    return document;
}

/// The longest side of that name among all pictures. A size that stands elsewhere counts as
/// endless.
double longestSide(const QByteArray &bytes, const QByteArray &name)
{
    static const QRegularExpression number(R"(^\s+(\d+)(\s+\d+\s+R)?)");
    double longest = 0;
    for (qsizetype at = bytes.indexOf(name); at >= 0; at = bytes.indexOf(name, at)) {
        at += name.size();
        const auto side = number.match(QString::fromLatin1(bytes.mid(at, 40)));
        if (side.hasCaptured(2))
            return HUGE_VAL;
        longest = qMax(longest, side.captured(1).toDouble());
    }
    return longest;
}

/// A file of some KB can have a picture of many gigabytes, which must not be unpacked whole.
/// Pictures have their size in the open, beside their packed points.
bool hasHugePicture(const QByteArray &bytes)
{
    constexpr double mostPoints = 80e6; // a sheet of A3, scanned with 600 dots an inch
    return longestSide(bytes, "/Width") * longestSide(bytes, "/Height") > mostPoints;
}

/// Whether the page that this thread reads has text in a font that can't be loaded.
thread_local bool lacksFont = false;

/// The library complains of every little fault in a file that it can read all the same.
void hearComplaint(const QString &complaint, const QVariant &)
{
    static const QRegularExpression font("Couldn't (find|create) a font");
    if (complaint.contains(font))
        lacksFont = true;
}

/// Tells when to leave a page: the user stops, or it is one of those whose few bytes ask for
/// drawings that never end.
struct PageWatch {
    const std::atomic_bool &stop;
    bool isEndless = false;
    QDeadlineTimer drawing = {};
    bool isOver() const { return stop || isEndless; }
};

/// A part of the page, in pixels of the resolution; the whole page by default.
QImage render(const Poppler::Page &page, double dpi, PageWatch &watch,
              const QRect &area = QRect(-1, -1, -1, -1))
{
    constexpr int longest = 60000; // ms
    watch.drawing.setRemainingTime(longest);
    const auto isOver = [](const QVariant &pointer) {
        auto *asked = static_cast<PageWatch *>(pointer.value<void *>());
        asked->isEndless = asked->isEndless || asked->drawing.hasExpired();
        return asked->isOver();
    };
    return page
        .renderToImage(dpi, dpi, area.x(), area.y(), area.width(), area.height(),
                       Poppler::Page::Rotate0, nullptr, nullptr, isOver,
                       QVariant::fromValue<void *>(&watch))
        .convertToFormat(QImage::Format_Grayscale8);
}

QRect scaled(const QRect &area, double factor)
{
    return QRectF(area.x() * factor, area.y() * factor, area.width() * factor,
                  area.height() * factor)
        .toAlignedRect();
}

int sideOf(const QRect &area)
{
    return qMin(area.width(), area.height());
}

double pixelsOf(const QRect &area)
{
    return double(area.width()) * area.height();
}

/// The parts of a long strip, which share so much that each symbol lies whole in one of them. The
/// library takes as long for a strip as for a square of its length.
QList<QRect> cutUp(const QRect &page)
{
    constexpr int shortest = 500;
    const int shared = qMax(shortest, sideOf(page));
    const int length = 4 * shared;
    QList<QRect> parts;
    for (int x = 0; x == 0 || x + shared < page.width(); x += length - shared) {
        for (int y = 0; y == 0 || y + shared < page.height(); y += length - shared)
            parts << (QRect(x, y, length, length) & page);
    }
    return parts;
}

/// The resolution at which a page is drawn whole.
double wholePageDpi(const Poppler::Page &page, double wanted)
{
    const QSizeF inches = page.pageSizeF() / pointsPerInch;
    return qMin(wanted, std::sqrt(mostPixels / qMax(1e-6, inches.width() * inches.height())));
}

/// The thing alone on white paper. Coloured paper becomes white: its edge would be taken for one of
/// the symbol. What stands around the thing may belong to the next one.
QImage alone(const QImage &image, const QRect &thing)
{
    constexpr int margin = 20;
    constexpr int darkestPaper = 90;
    const QRect area = thing & image.rect();
    std::vector<uchar> border;
    for (int x = area.left(); x <= area.right(); ++x)
        border.insert(border.end(),
                      {image.constScanLine(area.top())[x], image.constScanLine(area.bottom())[x]});
    for (int y = area.top(); y <= area.bottom(); ++y)
        border.insert(border.end(),
                      {image.constScanLine(y)[area.left()], image.constScanLine(y)[area.right()]});
    std::nth_element(border.begin(), border.begin() + qsizetype(border.size() / 2), border.end());
    const int paper = border.at(border.size() / 2);

    QImage result(area.size() + QSize(2 * margin, 2 * margin), QImage::Format_Grayscale8);
    result.fill(Qt::white);
    for (int y = 0; y < area.height(); ++y) {
        const uchar *from = image.constScanLine(area.top() + y) + area.left();
        std::transform(
            from, from + area.width(), result.scanLine(margin + y) + margin, [paper](uchar grey) {
                return paper < darkestPaper ? grey : uchar(qMin(255, grey * 255 / paper));
            });
    }
    return result;
}

/// A symbol is missed now and then, depending on how its modules meet the pixels, or when they are
/// dots. The search comes last: it takes its whole time where it finds nothing.
QString readScaled(const QImage &symbol, bool isGuess)
{
    constexpr int longer = 50; // ms
    struct Try {
        double side;
        int blur;
        int milliseconds;
    };
    for (const auto &[side, blur, milliseconds] : {Try{240, 0, 0},
                                                   {120, 0, 0},
                                                   {240, 2, 0},
                                                   {150, 1, 0},
                                                   {150, 2, 0},
                                                   {240, 4, 0},
                                                   {240, 0, longer},
                                                   {300, 0, longer},
                                                   {190, 0, longer},
                                                   {350, 0, longer}}) {
        if (isGuess && milliseconds > 0)
            break;
        const double factor = side / sideOf(symbol.rect());
        const QImage image =
            symbol.scaled(symbol.size() * factor, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        const QString text = readSymbol(blur > 0 ? blurred(image, blur) : image, milliseconds);
        if (!text.isEmpty())
            return text;
    }
    return {};
}

/// Reads the symbols of one page. It is drawn once in little detail, to find what may be symbols,
/// and then row by row in as much as these need: a sheet of small codes would take a gigabyte
/// otherwise.
class PageReader
{
public:
    PageReader(Poppler::Document &document, const Poppler::Page &page, bool isHuge,
               PageWatch &watch)
        : m_document(document)
        , m_page(page)
        , m_watch(watch)
        , m_dpi(wholePageDpi(page, 150))
    {
        // This one reads a picture line by line.
        m_document.setRenderBackend(Poppler::Document::SplashBackend);
        if (isHuge)
            m_paper = render(m_page, paperDpi(), m_watch);
    }

    /// Things that look like symbols and can't be read.
    int unread() const { return int(m_unread.size()); }

    QStringList read()
    {
        const int smallest = qMax(5, int(smallestSymbol / millimetresPerInch * m_dpi));
        const QImage overview = draw(m_dpi);
        m_wholePage = overview.rect();
        QList<QRect> things = findSymbolShapes(overview, smallest);
        // Of a scanned page this one enlarges only the wanted part. The other one takes seconds for
        // each row, even if there are only letters in it.
        m_document.setRenderBackend(enlarging());
        readDottedSymbols(overview, things);
        things.removeIf([this](const QRect &thing) { return isRead(thing); });
        m_document.setRenderBackend(Poppler::Document::SplashBackend);
        findAskewSymbols(overview, things);
        m_document.setRenderBackend(enlarging());
        while (!things.isEmpty() && !m_watch.isOver()) {
            QList<QRect> outer;
            QList<QRect> inner; // parts of symbols, unless what is around them is none
            for (const QRect &thing : std::as_const(things))
                (isWithin(thing, outer) ? inner : outer) << thing;
            readThings(outer);
            things.clear();
            for (const QRect &thing : std::as_const(inner)) {
                if (!isRead(thing))
                    things << thing;
            }
        }
        readThoroughly();
        const auto isKnown = [this](const QRect &thing) { return isRead(thing); };
        m_unread.removeIf(isKnown);
        if (m_symbols.isEmpty())
            searchPage(thorough);
        else if (!m_unread.isEmpty())
            searchPage(patient);
        m_unread.removeIf(isKnown);

        QStringList texts;
        const auto areaOf = [](const FoundSymbol &symbol) { return symbol.area; };
        for (const auto &row : inRows(m_symbols, areaOf)) {
            for (const FoundSymbol &symbol : row)
                texts << symbol.text;
        }
        return texts;
    }

private:
    // Of a search in the whole page, in milliseconds
    static constexpr int brief = 200;
    static constexpr int patient = 1000;
    static constexpr int thorough = 10000;

    static constexpr double wantedSide = 200; // enough for 48 modules

    double paperDpi() const { return wholePageDpi(m_page, 600); }

    /// The one for parts of the page. It crashes at text whose font is broken.
    static Poppler::Document::RenderBackend enlarging()
    {
        return lacksFont ? Poppler::Document::SplashBackend : Poppler::Document::QPainterBackend;
    }

    /// Like render(), but a page with a huge picture is drawn only once.
    QImage draw(double dpi, const QRect &area = QRect(-1, -1, -1, -1)) const
    {
        if (m_paper.isNull())
            return render(m_page, dpi, m_watch, area);
        const double detail = dpi / paperDpi();
        const QRect wanted = area.isValid() ? area : scaled(m_paper.rect(), detail);
        const QRect source = scaled(wanted, 1 / detail) & m_paper.rect();
        QImage result(wanted.size(), QImage::Format_Grayscale8);
        result.fill(Qt::white);
        if (!source.isEmpty()) {
            const QRect target = scaled(source, detail);
            QPainter(&result).drawImage(target.topLeft() - wanted.topLeft(),
                                        m_paper.copy(source).scaled(target.size(),
                                                                    Qt::IgnoreAspectRatio,
                                                                    Qt::SmoothTransformation));
        }
        return result;
    }

    static bool isWithin(const QRect &thing, const QList<QRect> &others)
    {
        return std::any_of(others.begin(), others.end(),
                           [&](const QRect &other) { return other.contains(thing); });
    }
    bool isRead(const QRect &thing) const
    {
        return std::any_of(m_symbols.begin(), m_symbols.end(), [&](const FoundSymbol &symbol) {
            return symbol.area.contains(thing.center());
        });
    }

    /// Symbols whose modules are dots, as some printers make them. They are in one piece only where
    /// the page is blurred; each dot would be looked at otherwise, for minutes.
    void readDottedSymbols(const QImage &overview, const QList<QRect> &things)
    {
        const int smallest = int(5 / millimetresPerInch * m_dpi); // the dots of others touch there
        QList<QRect> dotted;
        for (const QRect &whole : findSymbolShapes(blurred(overview, 1), smallest)) {
            const bool isInOnePiece =
                std::any_of(things.begin(), things.end(), [&](const QRect &thing) {
                    return whole.intersects(thing) && sideOf(thing) * 10 > sideOf(whole) * 9;
                });
            if (!isInOnePiece && !isWithin(whole, dotted) && looksLikeSymbol(overview.copy(whole)))
                dotted << whole;
        }
        m_isGuessing = true;
        readThings(dotted);
        m_isGuessing = false;
    }

    /// Symbols that are askew are found best in the whole page: a corner of them stands outside of
    /// their solid edges.
    void findAskewSymbols(const QImage &overview, const QList<QRect> &things)
    {
        const double clearSide = 14 / millimetresPerInch * m_dpi; // others are too coarse there
        bool areAskew = false;
        for (const QRect &thing : things) {
            const QImage image = overview.copy(thing);
            if (looksLikeSymbol(image)) {
                m_expected << thing;
                areAskew = areAskew || (sideOf(thing) > clearSide && isAskew(image));
            }
        }
        if (areAskew)
            searchPage(brief);
    }

    bool areExpectedRead() const
    {
        return !m_expected.isEmpty() &&
               std::all_of(m_expected.begin(), m_expected.end(),
                           [this](const QRect &thing) { return isRead(thing); });
    }

    void readThings(const QList<QRect> &things)
    {
        for (const QList<QRect> &row : inRows(things, [](const QRect &area) { return area; })) {
            // Letters beside a symbol need much more detail than it does.
            QMap<int, QList<QRect>> bySize;
            for (const QRect &thing : row)
                bySize[int(std::log2(sideOf(thing)))] << thing;
            for (const QList<QRect> &alike : std::as_const(bySize))
                readRow(alike);
        }
    }

    /// Reads things of about the same size that stand in one row.
    void readRow(QList<QRect> things)
    {
        things.removeIf([this](const QRect &thing) { return isRead(thing); });
        int side = INT_MAX;
        for (const QRect &thing : things)
            side = qMin(side, sideOf(thing));
        const double detail = wantedSide / side;
        for (qsizetype first = 0; first < things.size() && !m_watch.isOver();) {
            QRect strip;
            qsizetype end = first;
            while (end < things.size()) {
                const QRect longer = strip | withEdge(things.at(end));
                if (end > first && pixelsOf(longer) * detail * detail > mostPixels)
                    break;
                strip = longer;
                ++end;
            }
            const QRect drawn = scaled(strip, detail);
            const QImage image = draw(m_dpi * detail, drawn);
            if (image.isNull())
                return;
            for (; first < end && !m_watch.isOver(); ++first) {
                const QRect &thing = things.at(first);
                readThing(thing, image,
                          scaled(withEdge(thing), detail).translated(-drawn.topLeft()));
            }
        }
    }

    /// The outermost modules of a small symbol are but a shade in the overview.
    static QRect withEdge(const QRect &thing) { return thing.adjusted(-1, -1, 1, 1); }

    void readThing(const QRect &thing, const QImage &image, const QRect &place)
    {
        if (isRead(thing))
            return;
        const QImage symbol = alone(image, place);
        if (!looksLikeSymbol(symbol))
            return;
        if (const QString text = readScaled(symbol, m_isGuessing); !text.isEmpty()) {
            m_symbols << FoundSymbol{text, thing};
        } else if (!m_isGuessing && !isOtherBarcode(thing)) {
            m_unread << thing;
            searchPage(brief);
        }
    }

    /// Labels have QR codes too. What was taken for a symbol may be but a part of one.
    bool isOtherBarcode(const QRect &thing) const
    {
        const int more = sideOf(thing);
        const double detail = wantedSide / more;
        const QRect around = scaled(thing.adjusted(-more, -more, more, more), detail);
        const QImage image = draw(m_dpi * detail, around);
        return !image.isNull() && hasOtherBarcode(image, image.rect().center());
    }

    /// Until the search has found nothing for so long. Does nothing when that has been done.
    void searchPage(int milliseconds)
    {
        if (std::exchange(m_patience, qMax(milliseconds, m_patience)) >= milliseconds)
            return;
        const Poppler::Document::RenderBackend backend = m_document.renderBackend();
        m_document.setRenderBackend(Poppler::Document::SplashBackend);
        for (const QRect &part : cutUp(m_wholePage))
            search(part, wholePageDpi(m_page, 200), milliseconds);
        m_document.setRenderBackend(backend);
    }

    /// With what is around it: a letter that touches a symbol makes the thing larger or smaller.
    void readThoroughly()
    {
        constexpr int longer = 100; // ms
        for (const QRect &thing : std::as_const(m_unread)) {
            const int more = sideOf(thing) / 3;
            if (!isRead(thing))
                search(thing.adjusted(-more, -more, more, more), m_dpi * wantedSide / sideOf(thing),
                       longer);
        }
    }

    /// Takes the symbols of a part of the page that are not known yet.
    void search(const QRect &part, double dpi, int milliseconds)
    {
        if (m_watch.isOver())
            return;
        const double detail = dpi / m_dpi;
        const QRect drawn = scaled(part, detail);
        searchSymbols(draw(dpi, drawn), milliseconds, [&](FoundSymbol symbol) {
            symbol.area = scaled(symbol.area.translated(drawn.topLeft()), 1 / detail);
            if (!symbol.text.isEmpty() && !isRead(symbol.area))
                m_symbols << symbol;
            return !m_watch.isOver() && !areExpectedRead();
        });
    }

    Poppler::Document &m_document;
    const Poppler::Page &m_page;
    PageWatch &m_watch;
    const double m_dpi; ///< of the overview, whose pixels are the measure of all areas
    QImage m_paper;     ///< the whole page, when it must not be drawn again
    QRect m_wholePage;
    QList<QRect> m_expected;   ///< look like symbols in the overview
    bool m_isGuessing = false; ///< what can't be read then is looked at again
    int m_patience = 0;        ///< with which the whole page has been searched
    QList<FoundSymbol> m_symbols;
    QList<QRect> m_unread;
};

struct PageCodes {
    QStringList texts;
    int unread = 0;
};

PageCodes readPage(Poppler::Document &document, int number, bool isHuge,
                   const std::atomic_bool &stop)
{
    const std::unique_ptr<Poppler::Page> page = document.page(number);
    if (!page)
        return {};
    PageWatch watch = {stop};
    lacksFont = false;
    PageReader reader(document, *page, isHuge, watch);
    const QStringList texts = reader.read();
    return {texts, reader.unread() + int(watch.isEndless)};
}
} // namespace

PdfCodes readPdfCodes(const QString &fileName, const CodeProgress &progress)
{
    static const bool isHeard = (Poppler::setDebugErrorFunction(hearComplaint, {}), true);
    Q_UNUSED(isHeard)

    PdfCodes result;
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) {
        result.error = "Unable to open file for reading\r\n"
                       "Синтаксическая ошибка в имени файла, имени папки или метке тома";
        return result;
    }
    const QByteArray bytes = file.readAll();
    const Document document = open(bytes, result.error);
    if (!document)
        return result;

    const bool isHuge = hasHugePicture(bytes);
    const int pages = document->numPages();
    QList<PageCodes> found(pages);
    PageCodes *const ofPage = found.data(); // each is written by one thread
    const auto makeWork = [&]() -> PieceWork {
        // Two threads can't use one document.
        QString error;
        return [own = std::shared_ptr(open(bytes, error)), ofPage,
                isHuge](int number, const std::atomic_bool &stop) {
            if (own) // else memory ran out, and the pages are named as those without codes
                ofPage[number] = readPage(*own, number, isHuge, stop);
        };
    };
    const auto follow = [&](int done) { return !progress || progress(done, pages); };
    result.cancelled = !doSideBySide(pages, makeWork, follow);
    if (result.cancelled)
        return result;
    for (int number = 0; number < pages; ++number) {
        result.texts += found.at(number).texts;
        if (found.at(number).texts.isEmpty())
            result.emptyPages << number + 1;
        else if (found.at(number).unread > 0)
            result.unreadPages << number + 1;
    }
    return result;
}
