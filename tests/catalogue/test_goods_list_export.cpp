/*
 * Exports catalogue cards into the signed-in company's GTIN list and checks what the list holds
 * afterwards. The first test seeds the file with a foreign row, exports twice and reads it back,
 * so both keeping and replacing are seen in one result. The second makes the file unreadable and
 * expects an error text, where success gives an empty one.
 */
#include "goods_list_export.h"

#include "card_samples.h"
#include "gtin_list.h"
#include "practice_company.h"
#include "test_registry.h"
#include "text.h"
#include "whole_file.h"

#include <QDir>
#include <QTest>

using namespace CardFields;

class TestGoodsListExport : public QObject
{
    Q_OBJECT

private slots:
    void cardsReplaceTheirOwnLinesAndNoOthers()
    {
        PracticeCompany company;
        company.signIn();
        const QString file = gtinListFile(company.state);
        QVERIFY(writeWholeFile(
            file, toWindows1251(u"№;GTIN;\"Наименование товара\"\r\n"
                                "1;04600000000077;\"Шина &quot;Другая&quot;\";Бренд\r\n")));

        const WorkbenchGroup &tyres = *workbenchOf("tires");
        CatalogueCard unread = sampleTyre("B", "4600000000022");
        unread.unread = true;
        CatalogueCard card = sampleTyre("A; \"зима\"", "4600000000015");
        // Only the first of these cards reaches the list: the second is marked unread and the
        // third has no GTIN. Hence three rows at the end: titles, the foreign row and this card.
        const QVector<CatalogueCard> cards{card, unread, sampleTyre("C", "")};
        QCOMPARE(exportToGoodsList(company.state, cards, tyres), "");
        card.set(Brand, "Новый");
        QCOMPARE(exportToGoodsList(company.state, {card}, tyres), "");

        const std::vector<GridModel::Row> rows = readGtinList(file);
        QCOMPARE(rows.size(), 3);
        QCOMPARE(rows.at(0).size(), 19);
        QCOMPARE(rows.at(1).value(2), "Шина \"Другая\"");
        QCOMPARE(rows.at(2).mid(0, 6),
                 QStringList({"2", "04600000000015", card[Name], "Новый", "A; \"зима\"", "195"}));
        QCOMPARE(rows.at(2).value(18), "Единица товара");
    }

    void aListThatCanNotBeReadStaysAsItIs()
    {
        PracticeCompany company;
        company.signIn();
        const QString file = gtinListFile(company.state);
        // A directory in the file's place can't be read as a file, whatever the permissions.
        QVERIFY(QDir().mkpath(file)); // whoever runs the tests as root may read every file
        QVERIFY(exportToGoodsList(company.state, {sampleTyre("A", "4600000000015")},
                                  *workbenchOf("tires"))
                    .startsWith("Не удалось прочитать список товаров"));
    }
};

REGISTER_TEST(TestGoodsListExport)
#include "test_goods_list_export.moc"
