#include "pdf_codes.h"

#include "side_by_side.h"
#include "symbol_search.h"

#include <QFile>
#include <QImage>
#include <QPainter>

#include <poppler-qt6.h>

#include <memory>

namespace
{
constexpr double kOverviewDpi = 150;
constexpr double kSmallestSymbol = 2; // mm
constexpr double kMillimetresPerInch = 25.4;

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

/// The library misses a symbol now and then, depending on how its modules meet the pixels.
QString readScaled(const QImage &symbol)
{
    QString text;
    for (const double factor : {1.0, 1.3, 0.8}) {
        text = readSymbol(
            symbol.scaled(symbol.size() * factor, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
        if (!text.isEmpty())
            break;
    }
    return text;
}

/// The page is drawn once in little detail, to find what may be symbols, and then row by row in as
/// much as these need: a sheet of small codes would take a gigabyte otherwise.
QStringList readPage(const Poppler::Page &page, const std::atomic_bool &stop)
{
    constexpr int kWantedSide = 200; // enough for 48 modules
    const QImage overview = render(page, kOverviewDpi);
    const int smallest = int(kSmallestSymbol / kMillimetresPerInch * kOverviewDpi);

    QStringList texts;
    for (const QList<QRect> &row : findSymbolRows(overview, smallest)) {
        if (stop)
            return {};
        QRect strip;
        int side = INT_MAX;
        for (const QRect &area : row) {
            strip |= area;
            side = qMin(side, qMin(area.width(), area.height()));
        }
        const double detail = double(kWantedSide) / side;
        strip = scaled(strip, detail);
        const QImage image = render(page, kOverviewDpi * detail, strip);
        for (const QRect &area : row) {
            const QRect symbol = scaled(area, detail).translated(-strip.topLeft());
            // The paper around it may be cut off, and belong to the next thing.
            constexpr int kMargin = 20;
            QImage alone(symbol.size() + QSize(2 * kMargin, 2 * kMargin),
                         QImage::Format_Grayscale8);
            alone.fill(Qt::white);
            QPainter(&alone).drawImage(QPoint(kMargin, kMargin), image, symbol);
            if (const QString text = readScaled(alone); !text.isEmpty())
                texts << text;
        }
    }
    if (texts.isEmpty() && !stop) {
        constexpr double kSearchDpi = 200;
        texts = searchSymbols(render(page, kSearchDpi));
    }
    return texts;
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
    QList<QStringList> texts(pages);
    QStringList *const ofPage = texts.data(); // each is written by one thread
    const auto makeWork = [&]() -> PieceWork {
        // Two threads can't use one document.
        QString error;
        return [own = std::shared_ptr(open(bytes, error)), ofPage](int number,
                                                                   const std::atomic_bool &stop) {
            if (const std::unique_ptr<Poppler::Page> page = own->page(number))
                ofPage[number] = readPage(*page, stop);
        };
    };
    const auto follow = [&](int done) { return !progress || progress(done, pages); };
    result.cancelled = !doSideBySide(pages, makeWork, follow);
    if (result.cancelled)
        return result;
    for (int number = 0; number < pages; ++number) {
        result.texts += texts.at(number);
        if (texts.at(number).isEmpty())
            result.emptyPages << number + 1;
    }
    return result;
}
