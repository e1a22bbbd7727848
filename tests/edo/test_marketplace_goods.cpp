/*
 * Checks how marketplace documents, given as rows of cells, turn into data for an invoice.
 * marketplaceSheet first recognises the document, and its result goes together with the same rows
 * to acceptedGoods for an acceptance act or to boughtOut for a buyout notice. The sheets are built
 * by sheetOf, which lays out the head, with the rows of the table added after it. Sums of a notice
 * include VAT and are kept as they stand, while the cost, the VAT and the price of one piece are
 * derived from them.
 */
#include "acceptance_act.h"
#include "buyout_notice.h"
#include "line_changes.h"
#include "marketplace_sheet.h"
#include "test_registry.h"

#include <QTest>

/// Goods that Wildberries has accepted or bought, on their way into an invoice.
class TestMarketplaceGoods : public QObject
{
    Q_OBJECT

    static inline const QString code = "0104601234567893215a'b<&\"c45678";

    /// The head of a sheet: what it is in the first line, the titles of its table in the eleventh.
    static QList<QStringList> sheetOf(const QString &title, const QStringList &below,
                                      const QStringList &titles)
    {
        // All eleven rows exist from the start, so the titles can be set at index 10 and whatever
        // is added later begins right below them.
        QList<QStringList> sheet(11, QStringList());
        sheet[0] = {"", title};
        sheet[1] = below;
        sheet[2] = {"Покупатель", "ООО \"РВБ\", ИНН 9714053621"};
        sheet[10] = titles;
        return sheet;
    }

private slots:
    void acceptanceAct()
    {
        // Besides goods the table has rows that must not become goods: the column numbers under
        // the titles, a total that even carries a code, and the signatures.
        const QList<QStringList> sheet =
            sheetOf("Акт приемки товара № 12/3", {"", "\"5\" 03 2026 г.", ""},
                    {"№", "Наименование", "", "Баркод", "Артикул", "Размер", "КИЗ", "Склад",
                     "Короб", "Количество"}) +
            QList<QStringList>{
                {"1", "2", "3", "4", "5", "6", "7", "8", "9", "10"},
                {"1", "Шина", "", "460", "А-1", "R16", code + "91EE", "", "", "1"},
                {"2", "Диск", "", "461", "А-2", "0", "#wi01;диск", "", "", "1"},
                {"3", "Шина", "", "460", "А-1", "0", "", "Тула", "(00)146012345678900007", "4"},
                {"4", "Шина", "", "460", "А-1", "0", "нет", "Тула", "", "4"},
                {"", "Итого", "", "", "", "", code},
                {"Итого:", "5 мест"},
                {"Сдал", "Нил"}};
        const MarketplaceSheet kind = marketplaceSheet(sheet);
        QCOMPARE(kind.kind, MarketplaceSheet::Kind::AcceptanceAct);

        const AcceptedGoods goods = acceptedGoods(kind, sheet);
        QCOMPARE(goods.act.number, "12/3");
        // The day stands in quotes in the second line of the sheet and the month is a number: "5"
        // 03 2026 is 5 March 2026.
        QCOMPARE(goods.act.date, QDate(2026, 3, 5));
        QVERIFY(goods.act.listsBoxes);
        // The second row has something other than a marking code in the code column and is only
        // counted.
        QCOMPARE(goods.unmarked, 1);
        // The fourth row names neither a code nor a box, so there is nothing to identify its goods
        // by.
        QCOMPARE(goods.withoutCode, QList<int>{4});
        QStringList found;
        for (const GridModel::Row &row : goods.rows) {
            const CodeFacts facts = factsOf(codeLayout(TableContent::Act), row);
            found << QStringList{facts.identifier, facts.actName, facts.article,
                                 facts.size,       facts.barcode, facts.contentCount}
                         .join('|');
        }
        // The first code loses its tail beginning with 91. The third row has no code of its own
        // and is identified by its box, without the (00) in front, with 4 as the number of pieces
        // inside.
        QCOMPARE(found, (QStringList{code + "|Шина|А-1|R16|460|1",
                                     "146012345678900007|Шина|А-1|0|460|4"}));
    }

    void noticeOfBuyout()
    {
        const QList<QStringList> sheet =
            sheetOf("УВЕДОМЛЕНИЕ О ВЫКУПЕ № 77 от 2024-05-17", {},
                    {"№", "Артикул", "Наименование", "Кол-во", "Сумма выкупа", "НДС"}) +
            QList<QStringList>{{"1", "А-1", "Шина", "3", "1 220,00", "22%"},
                               {"2", "А-2", "Диск", "0", "x", "без НДС"},
                               {"Итого: 2", "", "", "3", "1 220,00"}};
        const MarketplaceSheet kind = marketplaceSheet(sheet);
        QCOMPARE(kind.kind, MarketplaceSheet::Kind::BuyoutNotice);

        // The last argument is the rate to fall back on. It's empty here because the rows have
        // rates of their own.
        const OutgoingUpd invoice = boughtOut(kind, sheet, {});
        QCOMPARE(invoice.basis.number, "77");
        QCOMPARE(invoice.basis.date, QDate(2024, 5, 17));
        // The date of the notice serves both as the date of the basis and as that of the shipment.
        QCOMPARE(invoice.shipment.date, QDate(2024, 5, 17));
        // The total is left out, but the row with zero pieces stays a line.
        QCOMPARE(invoice.lines.size(), 2);
        const UpdLine line = invoice.lines.first();
        QCOMPARE(line.name, "Шина А-1");
        QCOMPARE(line.productCode, "А-1");
        QCOMPARE(line.quantity.value(), 3000);
        QCOMPARE(line.sum.value(), 122000);
        // The VAT is taken out of the sum: 1220,00 × 22 / 122 is 220,00, which leaves a cost of
        // 1000,00.
        QCOMPARE(line.vat.value(), 22000);
        QCOMPARE(line.cost.value(), 100000);
        // 1000,00 / 3 is rounded to 333,33. Three times that is only 999,99, so the cost and the
        // sum can't be computed back from the price.
        QCOMPARE(line.price.value(), 33333);
        // The sum cell holds an x, which comes out as zero and doesn't fail the whole notice.
        QCOMPARE(invoice.lines.last().sum.value(), 0);
    }

    /// The last ordinary invoice knows nothing of the marketplace's rate.
    void noticeHasItsOwnRate_data()
    {
        QTest::addColumn<QString>("cell");
        QTest::addColumn<QString>("rate");
        // A rate may come as a percentage, as a fraction (0.22 is 22%) or inside a text. A plain 0
        // is the rate 0%, which isn't the same as no VAT, and a cell without any rate falls back
        // to the 7% passed below.
        for (const auto &[cell, rate] :
             {std::pair("22", "22%"), std::pair("22 %", "22%"), std::pair("0.22", "22%"),
              std::pair("0,05", "5%"), std::pair("Без НДС", "без НДС"), std::pair("НДС 10%", "10%"),
              std::pair("0", "0%"), std::pair("по договору", "7%"), std::pair("", "7%")})
            QTest::newRow(cell) << QString::fromUtf8(cell) << QString::fromUtf8(rate);
    }
    void noticeHasItsOwnRate()
    {
        QFETCH(QString, cell);
        const QList<QStringList> sheet =
            sheetOf("УВЕДОМЛЕНИЕ О ВЫКУПЕ № 77 от 2024-05-17", {},
                    {"№", "Артикул", "Наименование", "Кол-во", "Сумма выкупа", "НДС"}) +
            QList<QStringList>{{"1", "А-1", "Шина", "3", "100,00", cell}, {"Итого: 1"}};
        QVector<UpdLine> lines = boughtOut(marketplaceSheet(sheet), sheet, "7%").lines;
        QTEST(lines.first().vatRate, "rate");
        // A third of the sum is no whole number of kopecks, and the sum stays all the same.
        apply({.vatRate = "22%", .isVatIncluded = true}, lines, PriceKind::WithVat);
        QCOMPARE(*lines.first().sum, 10000);
        // 100,00 × 22 / 122 is 18,03 after rounding.
        QCOMPARE(*lines.first().vat, 1803);
    }
};

REGISTER_TEST(TestMarketplaceGoods)
#include "test_marketplace_goods.moc"
