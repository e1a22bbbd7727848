/*
 * Checks how an OrderTable changes its lines and which lines the order rules refuse. Merging,
 * editing and deleting are followed through quantities(), which shows row numbers as well, so
 * renumbering is checked along the way. The rules are asked through faultOfLine, for one line
 * against those already in the table, and through faultOfOrder, for the whole table with the
 * chosen release method. Groups come from productGroups() by position, so these tests depend on
 * its order.
 */
#include "test_registry.h"

#include "order_group.h"
#include "order_rules.h"
#include "order_table.h"

namespace
{
OrderLine line(const QString &gtin, const QString &quantity, const QString &type = CodeType::Unit,
               const QString &setId = {})
{
    return {.gtin = gtin,
            .releaseMethod = ReleaseMethod::Production,
            .quantity = quantity,
            .codeType = type,
            .setId = setId};
}

QStringList quantities(const OrderTable &orders)
{
    QStringList texts;
    for (int row = 0; row < orders.rows(); ++row)
        texts << orders.text(row, OrderTable::Number) + ':' +
                     orders.text(row, OrderTable::Quantity);
    return texts;
}

const ProductGroup &tyres()
{
    return productGroups().at(4);
}
} // namespace

class TestOrderTable : public QObject
{
    Q_OBJECT

private slots:
    void mergesEqualLines()
    {
        OrderTable orders;
        orders.append(line("1", "5", CodeType::Unit, "Nabor1"));
        // Same GTIN and type, but the existing line belongs to a set, where quantities depend on
        // each other. The table is left unchanged.
        QCOMPARE(orders.merge(line("1", "3")), OrderTable::Merged::No); // what is in a set stays
        orders.append(line("1", "100000"));
        QCOMPARE(orders.merge(line("1", "3")), OrderTable::Merged::Yes);
        // A different code type is a different line, even for the same GTIN.
        QCOMPARE(orders.merge(line("1", "3", CodeType::Set)), OrderTable::Merged::No);
        QCOMPARE(quantities(orders), (QStringList{"1:5", "2:100003"}));
        // 100003 and 60000 would make 160003, above the limit of 150000. The sum is dropped and
        // the line takes the new quantity in place of the old one.
        QCOMPARE(orders.merge(line("1", "60000")), OrderTable::Merged::TooMany);
        QCOMPARE(quantities(orders), (QStringList{"1:5", "2:60000"}));
    }

    void setsStayWhole()
    {
        OrderTable orders;
        orders.append(line("1", "5"));
        orders.append(line("2", "4", CodeType::SetWithContents, "Nabor2"));
        orders.append(line("3", "8", CodeType::Unit, "Nabor2"));
        orders.append(line("4", "12", CodeType::Unit, "Nabor2"));
        orders.append(line("5", "6"));

        const QModelIndex quantity = orders.index(1, OrderTable::Quantity);
        // Each text must be refused: empty, zero, negative, hexadecimal, with a space, one above
        // the limit, and too big for 32 bits.
        for (const char *wrong : {"", "0", "-1", "0x5", " 5", "150001", "99999999999"})
            QVERIFY2(!orders.setData(quantity, wrong), wrong);
        QVERIFY(orders.setData(quantity, "10,000")); // as accounting programs write ten
        // The set goes from 4 to 10, so its parts keep their share per set: 8 / 4 * 10 = 20 and 12
        // / 4 * 10 = 30. The lines around the set keep their quantities.
        QCOMPARE(quantities(orders), (QStringList{"1:5", "2:10", "3:20", "4:30", "5:6"}));

        // Deleting one line of a set removes all three, and the line behind them moves up to
        // number 2.
        orders.deleteLine(1);
        QCOMPARE(quantities(orders), (QStringList{"1:5", "2:6"}));
        orders.deleteLine(1);
        orders.deleteLine(0);
        QCOMPARE(orders.rows(), 0);
    }

    void quantitiesThatCanBeOrdered_data()
    {
        QTest::addColumn<QString>("quantity");
        QTest::addColumn<QString>("fault");
        const QString zero = "Количество заказываемых кодов не должно быть нулевым";
        const QString large = "Количество кодов по одному GTIN не должно превышать 150 000";
        QTest::newRow("most") << "150000"
                              << "";
        QTest::newRow("one more") << "150001" << large;
        // Twenty digits don't fit into 64 bits, yet the answer must be that the number is too
        // large, not that it is zero.
        QTest::newRow("endless") << "99999999999999999999" << large;
        for (const char *text : {"0", "-5", "0x10", " 5", "5.5", "5e3"})
            QTest::newRow(text) << text << zero;
        // The message counts rows from 1, so it says 2 where fault.row is 1.
        QTest::newRow("none") << " "
                              << "Не во всех строках таблицы заполнено количество (первая строка 2)"
                                 "\r\nИсправьте таблицу и загрузите заново";
    }
    void quantitiesThatCanBeOrdered()
    {
        QFETCH(QString, quantity);
        OrderTable orders;
        // A valid first line makes sure that the fault is pinned to the row that has it.
        orders.append(line("04600000000001", "1"));
        orders.append(line("04600000000002", quantity));
        const OrderFault fault =
            faultOfOrder(orders, orderGroup(tyres()), ReleaseMethod::Production)
                .value_or(OrderFault());
        QTEST(fault.text, "fault");
        // The default OrderFault used when nothing is wrong has an empty text and row -1.
        QCOMPARE(fault.row, fault.text.isEmpty() ? -1 : 1);
    }

    void technicalCards()
    {
        OrderTable orders;
        const OrderGroup &tyreOrders = orderGroup(tyres());
        // A GTIN of this kind limits the release methods by group. The table is still empty, so
        // the first three faults come from the line itself and not from a clash with others.
        OrderLine technical = line("02900000000001", "1");
        auto fault = faultOfLine(technical, tyreOrders, orders);
        QVERIFY(fault);
        QCOMPARE(fault->text, "Вы добавляете ГТИН технической карточки!\r\nСпособ выпуска для него "
                              "может быть только ПЕРЕМАРКИРОВКА");
        QCOMPARE(fault->proposal, ReleaseMethod::Remark);

        fault = faultOfLine(technical, orderGroup(productGroups().at(0)), orders);
        QVERIFY(fault && fault->text.endsWith("только ПЕРЕМАРКИРОВКА или ПРИНЯТ НА КОМИССИЮ"));
        fault = faultOfLine(technical, orderGroup(productGroups().at(1)), orders);
        QVERIFY(fault &&
                fault->text.endsWith("\"Маркировка остатков\", \"Перемаркировка\" или \"Принят на "
                                     "комиссию\""));
        // The proposal is the first of the three methods named, so it differs from the one for
        // tyres.
        QCOMPARE(fault->proposal, ReleaseMethod::Remains);

        technical.releaseMethod = ReleaseMethod::Remark;
        QVERIFY(!faultOfLine(technical, tyreOrders, orders));
        orders.append(technical);
        QVERIFY(!faultOfOrder(orders, tyreOrders, ReleaseMethod::Remark));
        // The same table fails once the order's method is no longer that of its line.
        QVERIFY(faultOfOrder(orders, tyreOrders, ReleaseMethod::Production));
        // One order is released in one way.
        fault = faultOfLine(line("04600000000001", "1"), tyreOrders, orders);
        QVERIFY(fault && fault->text.endsWith(": Перемаркировка"));
        // With the permitted method and a matching table, the code type alone now causes the
        // fault.
        technical.codeType = CodeType::Set;
        QVERIFY(faultOfLine(technical, tyreOrders, orders));
    }
};

REGISTER_TEST(TestOrderTable)
#include "test_order_table.moc"
