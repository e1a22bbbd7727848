#include "bench_upd.h"

#include "measure.h"
#include "upd_codes.h"
#include "upd_text.h"
#include "upd_writer.h"

#include <QDateTime>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

namespace
{
constexpr int lineCount = 10000;
constexpr int codesOfLine = 4;

QString gtinOfLine(int line)
{
    return "0460" + QString::number(line).rightJustified(10, '0');
}

UpdDocument largeDocument()
{
    UpdDocument document;
    document.date = {2026, 3, 5};
    QVector<ShippedCode> codes;
    for (int i = 0; i < lineCount; ++i) {
        UpdLine line;
        line.number = QString::number(i + 1);
        line.gtin = gtinOfLine(i);
        line.name = "Шина летняя 205/55 R16 91V";
        line.quantity = codesOfLine * 1000;
        line.unit = "шт";
        line.price = 450000;
        line.cost = 1800000;
        line.vatRate = "22%";
        line.vat = 396000;
        line.sum = 2196000;
        document.lines << line;
        for (int code = 0; code < codesOfLine; ++code)
            codes.push_back({"01" + gtinOfLine(i) + "215aBcDeF89<1" + QString::number(code), {}});
    }
    assignCodes(document.lines, codes, CodesBy::Gtin);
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
    return compare("Writing a УПД, 10 000 lines / copying its XML", 1.5, write, copy) ? 0 : 1;
}
