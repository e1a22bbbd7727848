/*
 * Measures writing a large УПД against copying its finished XML token by token with Qt's stream
 * reader and writer. The document and the XML to copy are made once, before any clock starts.
 */
#include "bench_upd.h"

#include "measure.h"
#include "upd_text.h"
#include "upd_writer.h"

#include <QDateTime>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

namespace
{
constexpr int lineCount = 10000;
constexpr int codesOfLine = 4;

UpdDocument largeDocument()
{
    UpdDocument document;
    document.date = {2026, 3, 5};
    for (int i = 0; i < lineCount; ++i) {
        UpdLine line;
        line.number = QString::number(i + 1);
        line.name = "Шина летняя 205/55 R16 91V";
        // Quantities are in thousandths: 4000 * 450000 / 1000 gives the cost of 1800000. The tax
        // is 22% of that, 396000, and the sum of both is 2196000.
        line.quantity = codesOfLine * 1000;
        line.unit = "шт";
        line.price = 450000;
        line.cost = 1800000;
        line.vatRate = "22%";
        line.vat = 396000;
        line.sum = 2196000;
        // Numbers run on across the lines, so no code repeats: the second line has 4 to 7, the
        // last ends with 39999.
        for (int code = 0; code < codesOfLine; ++code)
            line.codes.push_back({UpdCode::Item, "0104601234567893215aB<1" +
                                                     QString::number(i * codesOfLine + code)});
        document.lines << line;
    }
    return document;
}
} // namespace

int benchUpd()
{
    const UpdDocument document = largeDocument();
    const QDateTime time({2026, 3, 6}, {9, 5});
    const QString text = updText(writeUpd(document, "guid", time).xml);
    const auto write = [&] { return milliseconds([&] { writeUpd(document, "guid", time); }); };
    // Reading takes about as long as writing, so this is two times the bare writing.
    const auto copy = [&] {
        return milliseconds([&] {
            QByteArray copied;
            QXmlStreamWriter writer(&copied);
            QXmlStreamReader reader(text);
            while (!reader.atEnd()) {
                reader.readNext();
                writer.writeCurrentToken(reader);
            }
        });
    };
    // As the copy counts for two bare writings, 1.5 lets writeUpd() take about three.
    return compare("Writing a УПД, 10 000 lines / copying its XML", 1.5, write, copy) ? 0 : 1;
}
