/*
 * Checks how invoice lines are filled from goods cards, the participant's GTIN list and the
 * stand's catalogue, and how agreed prices go back into the cards. Each test builds its own
 * PracticeCompany, puts fields into cards and passes lines made by lineOf to describeGoods,
 * rememberPrices or takeCard. GtinCards works on company.state while those functions get
 * company.exchange, and both must reach the same cards, since one step checks what another has
 * written.
 */
#include "goods_facts.h"

#include "gtin_cards.h"
#include "gtin_list.h"
#include "practice_company.h"
#include "test_registry.h"
#include "upd_lines.h"

class TestGoodsFacts : public QObject
{
    Q_OBJECT

    static UpdLine lineOf(const QString &gtin, const QString &code)
    {
        UpdLine line;
        line.gtin = gtin;
        // Quantities are in thousandths and money is in kopecks: 2000 is two pieces, and a price
        // of 1250 is 12,50.
        line.quantity = 2000;
        line.price = 0;
        line.vatRate = "без НДС";
        line.codes = {{UpdCode::Item, code}};
        return line;
    }

private slots:
    /// The participant's own words go first, and nobody is asked for what is known already.
    void namesComeFromTheNearestPlace()
    {
        PracticeCompany company;
        company.signIn();
        const QStringList gtins = {"04600000000011", "04600000000028", "04600000000035",
                                   "04600000000042"};
        QVector<UpdLine> lines;
        for (const QString &gtin : gtins) {
            company.stand.books.addCard({.gtin = gtin, .name = "Каталог " + gtin.last(2)});
            // The stand issues codes for the first three lines only. The last line has a code that
            // the stand never emitted, so its name can't depend on the code being known there.
            const bool isUnknownCode = gtin == gtins.last();
            lines << lineOf(gtin, isUnknownCode
                                      ? "01" + gtin + "21AAAAAAAAAAAAA"
                                      : company.stand.books.emitCode(gtin, company.inn).cis);
        }
        GtinCards cards(company.state);
        QVERIFY(cards.writeFields({{gtins.at(0), GtinColumn::NamePrint, "Своё ”имя”"},
                                   {gtins.at(0), GtinColumn::Price, "12.5"},
                                   {gtins.at(0), GtinColumn::VatRate, "22%"},
                                   {gtins.at(0), GtinColumn::OzonId, "777"}}));
        // The list overlaps both the card and the catalogue: the first GTIN has a name in all
        // three places, the second in the list and the catalogue, the other two in the catalogue
        // alone.
        QVERIFY(writeGtinList(gtinListFile(company.state), {"№", "GTIN", "Наименование"},
                              {{"1", gtins.at(0), "Список 11"}, {"2", gtins.at(1), "Список 28"}}));

        describeGoods(lines, company.exchange, "7704217370", [](const QString &, int, int) {});
        QStringList names;
        for (const UpdLine &line : std::as_const(lines))
            names << line.name;
        // Typographic quotes from the card come out as plain ones.
        QCOMPARE(names, QStringList({"Своё \"имя\"", "Список 28", "Каталог 35", "Каталог 42"}));
        // Two pieces at 12,50 make 25,00, and 22% of VAT adds 5,50, which gives 3050 kopecks.
        QCOMPARE(*lines.first().sum, 3050);
        QCOMPARE(lines.first().ozonId, "777");
        QCOMPARE(company.stand.server.requests("/v3/product").size(), 1);

        // The same lines go in again with another third argument. The request count must stay at
        // one, as the names are there already.
        describeGoods(lines, company.exchange, "7707083893", [](const QString &, int, int) {});
        QCOMPARE(company.stand.server.requests("/v3/product").size(), 1);
    }

    void pricesAreRemembered()
    {
        PracticeCompany company;
        company.state.participant.setInn(company.inn);
        UpdLine priced = lineOf("04600000000011", "1");
        priced.price = 4550;
        priced.vatRate = "10%";
        const UpdLine free = lineOf("04600000000028", "2");
        GtinCards cards(company.state);
        QVERIFY(cards.writeFields(
            {{free.gtin, GtinColumn::Price, "7,00"}, {priced.gtin, GtinColumn::OzonId, "777"}}));
        rememberPrices({priced, free}, company.exchange, "7704217370");
        GridModel::Row card;
        cards.read(priced.gtin, card);
        // Price and rate are joined without a separator, so this reads as 45,50 and 10%.
        QCOMPARE(card.value(GtinColumn::Price) + card.value(GtinColumn::VatRate), "45,5010%");
        // Remembering a price must leave the other fields of the card alone.
        QCOMPARE(card.value(GtinColumn::OzonId), "777");
        cards.read(free.gtin, card);
        // The line had a zero price, which must not wipe out the price in the card.
        QCOMPARE(card.value(GtinColumn::Price), "7,00");
    }

    /// What a buyer pays must not fall by the VAT each time.
    void priceWithVatStaysOne()
    {
        PracticeCompany company;
        company.state.participant.setInn(company.inn);
        UpdLine agreed = lineOf("04600000000011", "1");
        agreed.vatRate = "22%";
        setPrice(agreed, 10000, PriceKind::WithVat);
        rememberPrices({agreed}, company.exchange, "7707083893");

        UpdLine next = lineOf(agreed.gtin, "2");
        next.quantity = 3000;
        takeCard(next, goodsCard(agreed.gtin, company.exchange));
        // Three pieces at 100,00 with VAT. Had only the price without VAT been kept, 81,97 × 3
        // plus 22% would come to 300,01.
        QCOMPARE(*next.sum, 30000);
        QVERIFY(next.hasCardPrice);

        // An import or an older version has written another price.
        GtinCards cards(company.state);
        QVERIFY(cards.writeFields({{agreed.gtin, GtinColumn::Price, "50,00"}}));
        takeCard(next, goodsCard(agreed.gtin, company.exchange));
        // A price written straight into the card counts as one without VAT and replaces the agreed
        // one: 50,00 × 3 plus 22% is 183,00.
        QCOMPARE(*next.sum, 18300);

        // Only what was changed in the card comes into a line with a typed price.
        const GoodsCard before = goodsCard(agreed.gtin, company.exchange);
        setPrice(next, 7000, PriceKind::WithoutVat);
        QVERIFY(cards.writeFields({{agreed.gtin, GtinColumn::NamePrint, "Шина"}}));
        // The card still holds 50,00, but that is the same as in the earlier copy, so the typed
        // 70,00 stays and only the name is taken.
        takeCard(next, goodsCard(agreed.gtin, company.exchange), before);
        QCOMPARE(next.name, "Шина");
        QCOMPARE(*next.price, 7000);
    }
};

REGISTER_TEST(TestGoodsFacts)
#include "test_goods_facts.moc"
