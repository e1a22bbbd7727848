/*
 * Checks the ways to change prices and VAT rates on many invoice lines at once: by apply with a
 * LineChanges, from a text price list and from a price workbook. Each takes the lines by reference
 * and recomputes their amounts, and a PriceKind tells whether incoming prices include VAT. Money
 * is in kopecks and quantity in thousandths throughout. Lines come from lineWith, which makes one
 * piece without VAT, so the sum equals the price until a test changes something.
 */
#include "code_lines.h"
#include "line_changes.h"

#include "money.h"
#include "test_registry.h"
#include "xlsx.h"

#include <QTemporaryDir>
#include <QTest>

namespace
{
UpdLine lineWith(qint64 price, const QString &gtin = "04600000000011")
{
    UpdLine line;
    line.gtin = gtin;
    line.quantity = 1000;
    line.price = price;
    line.vatRate = "без НДС";
    // Price, VAT and sum are separate fields, so a test that changes the quantity or the rate by
    // hand has to compute the line again.
    computeLine(line);
    return line;
}
} // namespace

class TestLineChanges : public QObject
{
    Q_OBJECT

private slots:
    void allLinesAtOnce_data()
    {
        QTest::addColumn<qint64>("before");
        QTest::addColumn<LineChanges>("changes");
        QTest::addColumn<QString>("amounts"); // price, VAT, sum
        // The LL suffix is needed: QtTest checks the type of each value against its column, and a
        // plain int isn't a qint64.
        QTest::newRow("one price") << 500LL << LineChanges{.price = 1000} << "10,00 0,00 10,00";
        QTest::newRow("only where there is none")
            << 500LL << LineChanges{.price = 1000, .onlyWherePriceIsZero = true}
            << "5,00 0,00 5,00";
        QTest::newRow("there is none")
            << 0LL << LineChanges{.price = 1000, .onlyWherePriceIsZero = true}
            << "10,00 0,00 10,00";
        // The percentage is in hundredths, so 10'00 is 10%. Taken off 99,99 it leaves 89,991,
        // which rounds to 89,99.
        QTest::newRow("less") << 9999LL << LineChanges{.percentOff = 10'00} << "89,99 0,00 89,99";
        // 5'50 is 5.5%, which shows that fractions of a percent count: 100,00 less 5,50.
        QTest::newRow("a little less")
            << 10000LL << LineChanges{.percentOff = 5'50} << "94,50 0,00 94,50";
        QTest::newRow("VAT on top")
            << 10000LL << LineChanges{.vatRate = "22%"} << "100,00 22,00 122,00";
        // The price is taken as what the buyer pays: 122,00 / 1.22 leaves 100,00, and the sum
        // stays 122,00.
        QTest::newRow("VAT included")
            << 12200LL << LineChanges{.vatRate = "22%", .isVatIncluded = true}
            << "100,00 22,00 122,00";
    }
    void allLinesAtOnce()
    {
        QFETCH(qint64, before);
        QFETCH(LineChanges, changes);
        QVector<UpdLine> lines = {lineWith(before)};
        apply(changes, lines, PriceKind::WithoutVat);
        const UpdLine &line = lines.first();
        QTEST(moneyText(*line.price) + " " + moneyText(*line.vat) + " " + moneyText(*line.sum),
              "amounts");
    }

    void includedVatIsTakenOutOnce()
    {
        QVector<UpdLine> lines = {lineWith(12200)};
        const LineChanges included{.vatRate = "22%", .isVatIncluded = true};
        apply(included, lines, PriceKind::WithoutVat);
        // The second call must change nothing. Dividing by 1.22 again would bring 100,00 down to
        // 81,97.
        apply(included, lines, PriceKind::WithoutVat);
        QCOMPARE(*lines.first().price, 10000);
        // Setting the same rate without the box must not put the VAT back into the price either.
        apply({.vatRate = "22%"}, lines, PriceKind::WithoutVat);
        QCOMPARE(*lines.first().price, 10000);
        QCOMPARE(*lines.first().sum, 12200);
    }

    /// The box means prices that were typed with VAT, not those that the cards know without it.
    void includedVatLeavesWhatTheBuyerPays()
    {
        UpdLine known = lineWith(3333);
        known.quantity = 3000;
        known.vatRate = "22%";
        // Marks the price as one that came from a card, which is what keeps it from being treated
        // as typed with VAT.
        known.hasCardPrice = true;
        computeLine(known);
        const qint64 paid = *known.sum;
        // The three cases side by side: a price from a card, a typed price and no price at all.
        QVector<UpdLine> lines = {known, lineWith(12200), lineWith(0)};
        apply({.vatRate = "22%", .isVatIncluded = true}, lines, PriceKind::WithoutVat);
        QCOMPARE(*lines.at(0).sum, paid);
        QCOMPARE(*lines.at(1).sum, 12200);

        // Where only some lines get a price, the rate is theirs alone.
        apply(
            {.price = 11000, .onlyWherePriceIsZero = true, .vatRate = "10%", .isVatIncluded = true},
            lines, PriceKind::WithoutVat);
        QCOMPARE(*lines.at(0).sum, paid);
        QCOMPARE(lines.at(1).vatRate, "22%");
        // Only this line had no price, so it alone gets 110,00 with 10% inside: 100,00 and 10,00
        // of VAT.
        QCOMPARE(*lines.at(2).sum, 11000);
        QCOMPARE(*lines.at(2).vat, 1000);
    }

    /// VAT that was included in the prices before doesn't hold for those that come now.
    void newPriceIsWhatItsTitleSays()
    {
        for (const auto &[kind, sum] :
             {std::pair(PriceKind::WithoutVat, 12200), std::pair(PriceKind::WithVat, 10000)}) {
            UpdLine line = lineWith(500);
            line.vatRate = "22%";
            // The line starts with a price that includes VAT, 61,00. If that mark outlived the new
            // price, 100,00 would be taken as including VAT in both rounds.
            setPrice(line, 6100, PriceKind::WithVat);
            const QVector<UpdLine> before = {line};

            QVector<UpdLine> lines = before;
            QCOMPARE(readPriceList("04600000000011;100\r\n", lines, kind), 1);
            // 100,00 without VAT comes to 122,00 at 22%, and 100,00 with VAT stays 100,00.
            QCOMPARE(*lines.first().sum, sum);
            // Start again from the untouched line, so that apply is tested by itself and not on
            // top of the price list.
            lines = before;
            apply({.price = 10000}, lines, kind);
            QCOMPARE(*lines.first().sum, sum);
        }
    }

    void templateComesBackWithPrices()
    {
        const QTemporaryDir folder;
        const QString file = folder.filePath("Цены.xlsx");
        QVector<UpdLine> lines = {lineWith(100), lineWith(100, "04600000000028")};
        QVERIFY(writePriceWorkbook(file, lines, PriceKind::WithoutVat));
        QList<Xlsx::Sheet> sheets = Xlsx::read(file).value();
        QCOMPARE(sheets.first().name, "Цены на товары");
        // Row 0 holds the titles, so row 2 is the second line. It is a reference: the edits below
        // go into the sheets that are written back.
        QStringList &filled = sheets.first().rows[2];
        QCOMPARE(filled.value(1), "04600000000028");
        // A row may be read shorter than the table, and writing to cell 5 past its end would be
        // out of range.
        filled.resize(6);
        filled[0] = "12.5";
        filled[1].remove(0, 1); // a number has no zero in front
        filled[5] = "777";
        QVERIFY(Xlsx::write(file, sheets));
        // Only the filled row counts. The first line was left without a new price and keeps its
        // 1,00.
        QCOMPARE(readPriceWorkbook(file, lines, PriceKind::WithoutVat).value(), 1);
        QCOMPARE(*lines.first().price, 100);
        QCOMPARE(*lines.last().price, 1250);
        QCOMPARE(lines.last().ozonId, "777");

        // The title says what the price is, also where the document has the other kind.
        lines.last().vatRate = "22%";
        QCOMPARE(readPriceWorkbook(file, lines, PriceKind::WithVat).value(), 1);
        // The workbook was written for prices without VAT, so 12,50 still means that although
        // WithVat is passed: with 22% it makes 15,25.
        QCOMPARE(lines.last().priceWithVat.value(), 1525);
        // A file that can't be read gives no value at all, which differs from a count of zero.
        QVERIFY(!readPriceWorkbook(folder.filePath("none.xlsx"), lines, PriceKind::WithoutVat));
    }

    void listOfPrices()
    {
        QVector<UpdLine> lines = {lineWith(100), lineWith(100, "04600000000028")};
        // The list goes out with empty prices to be filled in, though both lines have a price of
        // 1,00.
        QCOMPARE(priceList(lines), "04600000000011;\r\n04600000000028;\r\n");
        // A spreadsheet has taken the zero off, and one line has no price.
        QCOMPARE(readPriceList("4600000000011\r\n4600000000011;\r\n4600000000011;125.5\r\n", lines,
                               PriceKind::WithoutVat),
                 1);
        QCOMPARE(*lines.first().price, 12550);
        QCOMPARE(*lines.last().price, 100);
        // Spreadsheets save it in the one encoding or the other.
        const QString text = u"\uFEFF04600000000011;7\r\n"_qs;
        // The length is in bytes, and size() counts 16-bit units, hence the doubling. Both
        // variants begin with a byte order mark, which has to go before the GTIN can match.
        const QByteArray wide(reinterpret_cast<const char *>(text.utf16()), text.size() * 2);
        for (const QByteArray &file : {text.toUtf8(), wide}) {
            // Put the old price back, or the second encoding would pass on the result of the
            // first.
            lines.first().price = 12550;
            QCOMPARE(readPriceList(decodeCodeText(file), lines, PriceKind::WithoutVat), 1);
            QCOMPARE(*lines.first().price, 700);
        }
        // Text in place of a price is skipped and not read as zero.
        QCOMPARE(readPriceList("04600000000011;по запросу\r\n", lines, PriceKind::WithoutVat), 0);
        QCOMPARE(*lines.first().price, 700);
    }
};

REGISTER_TEST(TestLineChanges)
#include "test_line_changes.moc"
