#include "acceptance_act.h"
#include "buyout_notice.h"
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
        const QList<QStringList> sheet =
            sheetOf("Акт приемки товара № 12/3", {"", "\"5\" 03 2026 г.", ""},
                    {"№", "Наименование", "", "Баркод", "Артикул", "Размер", "КИЗ", "Короб",
                     "Количество"}) +
            QList<QStringList>{
                {"1", "2", "3", "4", "5", "6", "7", "8", "9"},
                {"1", "Шина", "", "460", "А-1", "R16", code + "91EE", "", "1"},
                {"2", "Диск", "", "461", "А-2", "0", "#wi01;диск", "", "1"},
                {"3", "Шина", "", "460", "А-1", "0", "", "(00)146012345678900007", "4"},
                {"", "Итого", "", "", "", "", code}};
        const MarketplaceSheet kind = marketplaceSheet(sheet);
        QCOMPARE(kind.kind, MarketplaceSheet::Kind::AcceptanceAct);

        const AcceptedGoods goods = acceptedGoods(kind, sheet);
        QCOMPARE(goods.act.number, "12/3");
        QCOMPARE(goods.act.date, QDate(2026, 3, 5));
        QVERIFY(goods.act.listsBoxes);
        QCOMPARE(goods.unmarked, 1);
        QStringList found;
        for (const GridModel::Row &row : goods.rows) {
            const CodeFacts facts = factsOf(codeLayout(TableContent::Act), row);
            found << QStringList{facts.identifier, facts.actName, facts.article,
                                 facts.size,       facts.barcode, facts.contentCount}
                         .join('|');
        }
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

        const OutgoingUpd invoice = boughtOut(kind, sheet, {});
        QCOMPARE(invoice.basis.number, "77");
        QCOMPARE(invoice.basis.date, QDate(2024, 5, 17));
        QCOMPARE(invoice.shipment.date, QDate(2024, 5, 17));
        QCOMPARE(invoice.lines.size(), 2);
        const UpdLine line = invoice.lines.first();
        QCOMPARE(line.name, "Шина А-1");
        QCOMPARE(line.productCode, "А-1");
        QCOMPARE(line.quantity.value(), 3000);
        QCOMPARE(line.sum.value(), 122000);
        QCOMPARE(line.vat.value(), 22000);
        QCOMPARE(line.cost.value(), 100000);
        QCOMPARE(line.price.value(), 33333);
        QCOMPARE(invoice.lines.last().sum.value(), 0);
        QCOMPARE(boughtOut(kind, sheet, "10%").lines.first().vat.value(), 11091);
    }
};

REGISTER_TEST(TestMarketplaceGoods)
#include "test_marketplace_goods.moc"
