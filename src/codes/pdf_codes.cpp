#include "pdf_codes.h"

#include "side_by_side.h"
#include "symbol_search.h"

#include <QFile>
#include <QImage>
#include <QMap>
#include <QPainter>

#include <poppler-qt6.h>

#include <cmath>
#include <memory>

namespace
{
constexpr double overviewDpi = 150;
constexpr double smallestSymbol = 2; // mm
constexpr double millimetresPerInch = 25.4;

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

/// A part of the page, in pixels of the resolution; the whole page by default.
QImage render(const Poppler::Page &page, double dpi, const QRect &area = QRect(-1, -1, -1, -1))
{
    return page.renderToImage(dpi, dpi, area.x(), area.y(), area.width(), area.height())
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

/// The library misses a symbol now and then, depending on how its modules meet the pixels, and more
/// often when it is large. It finds most at once, and searches for seconds where it finds nothing.
QString readScaled(const QImage &symbol)
{
    constexpr int atOnce = 50;    // ms
    constexpr int thorough = 300; // ms
    for (const int time : {atOnce, thorough}) {
        for (const double side : {240, 300, 190, 270, 350}) {
            const double factor = side / sideOf(symbol.rect());
            const QString text =
                readSymbol(symbol.scaled(symbol.size() * factor, Qt::IgnoreAspectRatio,
                                         Qt::SmoothTransformation),
                           time);
            if (!text.isEmpty())
                return text;
        }
    }
    return {};
}

struct PageCodes {
    QStringList texts;
    int unread = 0; ///< things that look like symbols and can't be read
};

/// Reads things of about the same size that stand in one row.
void readRow(const Poppler::Page &page, const QMap<int, QRect> &things, QStringList &texts,
             int &unread, const std::atomic_bool &stop)
{
    constexpr int wantedSide = 200; // enough for 48 modules
    QRect strip;
    int side = INT_MAX;
    for (const QRect &area : things) {
        strip |= area;
        side = qMin(side, sideOf(area));
    }
    const double detail = double(wantedSide) / side;
    strip = scaled(strip, detail);
    const QImage image = render(page, overviewDpi * detail, strip);
    for (auto thing = things.begin(); thing != things.end() && !stop; ++thing) {
        const QRect symbol = scaled(thing.value(), detail).translated(-strip.topLeft());
        if (!looksLikeSymbol(image.copy(symbol)))
            continue;
        // The paper around it may be cut off, and belong to the next thing.
        constexpr int margin = 20;
        QImage alone(symbol.size() + QSize(2 * margin, 2 * margin), QImage::Format_Grayscale8);
        alone.fill(Qt::white);
        QPainter(&alone).drawImage(QPoint(margin, margin), image, symbol);
        texts[thing.key()] = readScaled(alone);
        unread += texts.at(thing.key()).isEmpty();
    }
}

/// The page is drawn once in little detail, to find what may be symbols, and then row by row in as
/// much as these need: a sheet of small codes would take a gigabyte otherwise.
PageCodes readPage(Poppler::Document &document, int number, const std::atomic_bool &stop)
{
    const std::unique_ptr<Poppler::Page> own = document.page(number);
    if (!own)
        return {};
    const Poppler::Page &page = *own;
    document.setRenderBackend(Poppler::Document::SplashBackend);
    const QImage overview = render(page, overviewDpi);
    // Of a scanned page this one enlarges only the wanted part. The other one takes seconds for
    // each row, even if there are only letters in it.
    document.setRenderBackend(Poppler::Document::QPainterBackend);
    const int smallest = int(smallestSymbol / millimetresPerInch * overviewDpi);

    PageCodes result;
    for (const QList<QRect> &row : findSymbolRows(overview, smallest)) {
        // Letters beside a symbol need much more detail than it does.
        QMap<int, QMap<int, QRect>> bySize;
        for (int i = 0; i < row.size(); ++i)
            bySize[int(std::log2(sideOf(row.at(i))))][i] = row.at(i);
        QStringList texts(row.size());
        for (const QMap<int, QRect> &things : std::as_const(bySize)) {
            if (stop)
                return {};
            readRow(page, things, texts, result.unread, stop);
        }
        texts.removeAll(QString());
        result.texts += texts;
    }
    if (result.texts.isEmpty() && !stop) {
        constexpr double searchDpi = 200;
        result.texts = searchSymbols(render(page, searchDpi));
        result.unread -= int(result.texts.size());
    }
    return result;
}
} // namespace

PdfCodes readPdfCodes(const QString &fileName, const CodeProgress &progress)
{
    // It complains of every little fault in a file that it can read all the same.
    static const bool silent =
        (Poppler::setDebugErrorFunction([](const QString &, const QVariant &) {}, {}), true);
    Q_UNUSED(silent)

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

    const int pages = document->numPages();
    QList<PageCodes> found(pages);
    PageCodes *const ofPage = found.data(); // each is written by one thread
    const auto makeWork = [&]() -> PieceWork {
        // Two threads can't use one document.
        QString error;
        return [own = std::shared_ptr(open(bytes, error)), ofPage](int number,
                                                                   const std::atomic_bool &stop) {
            if (own) // else memory ran out, and the pages are named as those without codes
                ofPage[number] = readPage(*own, number, stop);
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
