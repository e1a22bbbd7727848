/*
 * Checks the path of a station's orders from JSON to files: orderRows turns the answer into grid
 * rows, subOrderActions decides from status and available count what may be done with a row, and
 * the naming functions choose where its codes are saved. Most rows are made by subOrder(), which
 * fills just the columns these functions need. The clock is replaced where the age of an order
 * matters, and cleanup() puts it back after every test.
 */
#include "test_registry.h"

#include "code_download.h"
#include "code_file.h"
#include "code_file_names.h"
#include "dates.h"
#include "order_list.h"
#include "station_orders.h"

#include <QTemporaryDir>
#include <QTimeZone>

namespace
{
GridModel::Row subOrder(const QString &status, const QString &available)
{
    GridModel::Row row(OrderColumn::Count);
    row[OrderColumn::OrderId] = "b1";
    row[OrderColumn::Gtin] = "04601234567893";
    row[OrderColumn::Quantity] = "12";
    row[OrderColumn::Status] = status;
    row[OrderColumn::Available] = available;
    return row;
}
} // namespace

class TestOrderList : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test calls this after a failed test as well, so a fixed clock can't leak into the next
    // one.
    void cleanup() { setClock({}); }

    void readsTheStationsOrders()
    {
        setClock([] { return QDateTime(QDate(2026, 12, 25), QTime(12, 0), QTimeZone("UTC")); });
        // Seen from the fixed noon, the timestamps ending in 110000000 and 196400000 are 25 hours
        // and one hour old. They come as strings, the others as numbers, and both forms occur in
        // real input to the parser.
        const QByteArray answer = R"({"omsId":"1","orderInfos":[
            {"orderId":"old","productGroup":"tires","orderStatus":"READY",
             "createdTimestamp":1766000000000,"buffers":[
               {"gtin":"1","totalCodes":5,"bufferStatus":"ACTIVE","totalPassed":2,
                "availableCodes":3,"productionOrderId":"П-7"},
               {"gtin":"2","totalCodes":6,"bufferStatus":"CLOSED","totalPassed":6,
                "availableCodes":0}]},
            {"orderId":"shoes","productGroup":"shoes","orderStatus":"READY",
             "createdTimestamp":1766000000000,"buffers":[{"gtin":"3"}]},
            {"orderId":"rejected 25 hours ago","productGroup":"tires","orderStatus":"REJECTED",
             "createdTimestamp":"1798110000000","buffers":[{"gtin":"4"}]},
            {"orderId":"rejected an hour ago","productGroup":"tires","orderStatus":"DECLINED",
             "createdTimestamp":"1798196400000","buffers":[
               {"gtin":"5","bufferStatus":"REJECTED","rejectionReason":"нет карточки"}]}]})";
        const auto rows = orderRows(parseJson(answer).value(), "tires");

        QStringList found;
        // Columns 0, 1 and 3 are the row number, order id and GTIN; 6 to 9 are status, ordered,
        // passed and available; 13 is the rejection reason and 17 the production order id.
        for (const GridModel::Row &row : rows)
            found << row[0] + "|" + row[1] + "|" + row[3] + "|" + row[6] + "|" + row[7] + "|" +
                         row[8] + "|" + row[9] + "|" + row[13] + "|" + row[17];
        // The other group and the order rejected 25 hours ago are gone, while the READY order
        // stays though it is a year old. The newest order leads, the buffers of one order keep
        // their sequence, and numbering runs over the rows that remain. Counts absent from the
        // answer stay blank, but a count of 0 is shown.
        QCOMPARE(found, QStringList({"1|rejected an hour ago|5|Отклонен||||нет карточки|",
                                     "2|old|1|Активен|5|2|3||П-7", "3|old|2|Закрыт|6|6|0||"}));
        // The order was created at 11:00 UTC, so the time is shown three hours ahead of UTC.
        QCOMPARE(rows[0][OrderColumn::Time], "25.12.2026  14:00");
    }

    void offersWhatASubOrderAllows_data()
    {
        QTest::addColumn<QString>("status");
        QTest::addColumn<QString>("available");
        QTest::addColumn<SubOrderActions>("expected");
        using A = SubOrderActions;
        QTest::newRow("ready") << "Активен"
                               << "12" << A{.download = true, .getCodes = true, .close = true};
        QTest::newRow("taken") << "Получен"
                               << "0" << A{.downloadAgain = true, .getCodes = true, .close = true};
        QTest::newRow("closed") << "Закрыт"
                                << "0" << A{.remove = true};
        // Five codes are available, yet the status rules out a download.
        QTest::newRow("rejected") << "Отклонен"
                                  << "5" << A{.close = true, .remove = true};
        QTest::newRow("pending")
            << "Ожидание"
            << "0" << A{.getCodes = true, .close = true, .remove = true, .cancel = true};
        // Without a readable count nothing is offered, even for a status that otherwise allows
        // downloads.
        QTest::newRow("no count") << "Активен"
                                  << " " << A{};
        QTest::newRow("count is no number") << "Активен"
                                            << "много" << A{};
    }
    void offersWhatASubOrderAllows()
    {
        QFETCH(QString, status);
        QFETCH(QString, available);
        QFETCH(SubOrderActions, expected);
        QVERIFY(subOrderActions(subOrder(status, available)) == expected);
    }

    void namesCodeFiles_data()
    {
        QTest::addColumn<QStringList>("goods"); // name, colour, size, kind
        QTest::addColumn<CodeFileNaming>("naming");
        QTest::addColumn<QString>("available");
        QTest::addColumn<QString>("expected");
        const QString usual = "order_b1_gtin_04601234567893_quantity_12.csv";
        // Quotes, outer spaces and a slash are here because they can't go into the file name as
        // they are: the quotes turn into spaces, which leaves two before "Лето", and the slash
        // into a hyphen.
        const QStringList shirt{" Рубашка \"Лето\" ", "белый/синий", "48", "Единица товара"};
        const CodeFileNaming byGoods{.byGoods = true};
        QTest::newRow("tyres") << shirt << CodeFileNaming{} << "12" << usual;
        QTest::newRow("clothing") << shirt << byGoods << "12"
                                  << "Рубашка  Лето, белый-синий, 48_gtin_04601234567893_12 шт.csv";
        QTest::newRow("only the size")
            << shirt << CodeFileNaming{.byGoods = true, .name = false, .colour = false} << "12"
            << "48_gtin_04601234567893_12 шт.csv";
        // The kind "Набор" leaves colour and size out of the name even when they are filled in.
        QTest::newRow("a set") << QStringList{"Набор", "белый", "48", "Набор"} << byGoods << "12"
                               << "Набор_gtin_04601234567893_12 шт.csv";
        QTest::newRow("nothing known") << QStringList{"", "", "", ""} << byGoods << "12" << usual;
        // Four codes are available out of twelve ordered, so naming by goods gives way to the
        // usual name, with 4 as its quantity.
        QTest::newRow("a part of the codes") << shirt << byGoods << "4"
                                             << "order_b1_gtin_04601234567893_quantity_4.csv";
    }
    void namesCodeFiles()
    {
        QFETCH(QStringList, goods);
        QFETCH(CodeFileNaming, naming);
        QFETCH(QString, available);
        GridModel::Row row = subOrder("Активен", available);
        row[OrderColumn::Name] = goods[0];
        row[OrderColumn::Colour] = goods[1];
        row[OrderColumn::Size] = goods[2];
        row[OrderColumn::Kind] = goods[3];
        QTEST(codeFileName(row, availableCodes(row).value_or(0), naming), "expected");
    }

    void keepsFileNamesInsideTheFolder()
    {
        QVERIFY(!downloadName("../../x", "1", 2).contains('/'));

        GridModel::Row row = subOrder("Активен", "12");
        // 300 Cyrillic letters take 600 bytes in UTF-8, so a limit counted in characters wouldn't
        // do. The goods' name must be cut while the tail with GTIN and count survives whole.
        row[OrderColumn::Name] = QString(300, QChar(u'Ш'));
        const QString name = codeFileName(row, availableCodes(row).value_or(0), {.byGoods = true});
        QVERIFY(name.toUtf8().size() <= 250);
        QVERIFY(name.endsWith("_gtin_04601234567893_12 шт.csv"));
    }

    void takesTheNextFreeName()
    {
        const QTemporaryDir folder;
        QStringList names;
        for (int i = 0; i < 3; ++i) {
            // Asked before saving, so the name is compared with the files of the earlier rounds.
            // The save gets the plain name each time and must itself step aside, or the third
            // round would not find "a.b(1).csv" taken.
            names << freeFileName(folder.path(), "a.b.csv");
            QVERIFY(!saveCodes(folder.path(), "a.b.csv", {"code"}).isEmpty());
        }
        QCOMPARE(names, QStringList({"a.b.csv", "a.b(1).csv", "a.b(2).csv"}));
        // Folder and file name together may have 257 characters, not counting a separator; 258 are
        // too many.
        QVERIFY(pathFits(QString(200, 'x'), QString(57, 'y')));
        QVERIFY(!pathFits(QString(200, 'x'), QString(58, 'y')));
    }

    void writesClosingBodies()
    {
        QCOMPARE(closingBody("a-1", "046"), R"({"orderId":"a-1","gtin":"046"})");
        // A blank GTIN leaves the key out altogether, and the quote in the order id is escaped.
        QCOMPARE(closingBody("a\"1", " "), "{\"orderId\":\"a\\\"1\"}");
    }
};

REGISTER_TEST(TestOrderList)
#include "test_order_list.moc"
