/*
 * Pins the exact bytes of an order's JSON body and the way a table of lines is cut into orders.
 * The bodies test fills an OrderTable from a data row, hands orderBody the row numbers with the
 * options of the order, and compares the result with a quoted() literal, so the sequence of the
 * JSON keys matters too. A set has its own test, as its lines override some of those options. The
 * cutting test works with lists of row numbers, the same kind of list that orderBody takes.
 */
#include "test_registry.h"

#include "order_body.h"
#include "order_group.h"
#include "quoted.h"

namespace
{
// The name must match an entry of productGroups() exactly, down to the inner spaces of "ОДЕЖДА ( 1
// СЛОЙ, ДЕТСКАЯ)", because the result of the search is dereferenced directly.
const ProductGroup &groupNamed(const QString &name)
{
    const QList<ProductGroup> &groups = productGroups();
    return *std::find_if(groups.begin(), groups.end(),
                         [&](const ProductGroup &group) { return group.name == name; });
}

/// Single quotes spare the backslashes.
OrderLine unit(const QString &gtin, const QString &quantity = "5", const QString &setId = {})
{
    return {.gtin = gtin,
            .releaseMethod = ReleaseMethod::Import,
            .quantity = quantity,
            .codeType = CodeType::Unit,
            .setId = setId};
}
} // namespace

class TestOrderBody : public QObject
{
    Q_OBJECT

private slots:
    // The rows share the GTIN, quantity, order id and owner that bodies() sets. They differ in
    // group, release method, code types and payment flag, so an attribute that comes or goes
    // between two expected bodies is due to one of these four.
    void bodies_data()
    {
        QTest::addColumn<QString>("group");
        QTest::addColumn<QString>("method");
        QTest::addColumn<QStringList>("codeTypes");
        QTest::addColumn<bool>("paidOnEmission");
        QTest::addColumn<QByteArray>("body");

        // The flag is true and an owner is given, yet this body holds neither paymentType nor
        // producer.
        QTest::newRow("tyres")
            << "ШИНЫ И ПОКРЫШКИ" << ReleaseMethod::Production << QStringList(CodeType::Unit) << true
            << quoted("{'products':[{'gtin':'04600000000001','quantity':7,"
                      "'serialNumberType':'OPERATOR','templateId':'7','cisType':'UNIT'}],"
                      "'productGroup':'tires','attributes':{'releaseMethodType':"
                      "'PRODUCTION','createMethodType':'SELF_MADE',"
                      "'productionOrderId':'A \\'1\\'\\\\'}}");
        // Two code types make two products with the same GTIN and quantity but different cisType.
        // This is the one row where paymentType is expected, and where the owner appears, as the
        // producer of both products.
        QTest::newRow("paid on emission, marked again")
            << "МЕДИЦИНСКИЕ ИЗДЕЛИЯ" << ReleaseMethod::Remains
            << QStringList{CodeType::Unit, CodeType::GroupPack} << true
            << quoted("{'products':[{'gtin':'04600000000001','quantity':7,"
                      "'serialNumberType':'OPERATOR','templateId':'12','cisType':'UNIT',"
                      "'attributes':{'producer':'7700000016'}},"
                      "{'gtin':'04600000000001','quantity':7,"
                      "'serialNumberType':'OPERATOR','templateId':'12','cisType':'GROUP',"
                      "'attributes':{'producer':'7700000016'}}],"
                      "'productGroup':'wheelchairs','attributes':{'releaseMethodType':"
                      "'REMAINS','createMethodType':'SELF_MADE','paymentType':1,"
                      "'productionOrderId':'A \\'1\\'\\\\'}}");
        // With the flag false there is no paymentType. CodeType::Set becomes the cisType SET, the
        // same word that SetWithContents gives in bodyOfSet().
        QTest::newRow("paid on utilisation")
            << "БИОЛОГИЧЕСКИ АКТИВНЫЕ ДОБАВКИ" << ReleaseMethod::Import
            << QStringList(CodeType::Set) << false
            << quoted("{'products':[{'gtin':'04600000000001','quantity':7,"
                      "'serialNumberType':'OPERATOR','templateId':'30','cisType':'SET'}],"
                      "'productGroup':'bio','attributes':{'releaseMethodType':'IMPORT',"
                      "'createMethodType':'SELF_MADE','productionOrderId':'A \\'1\\'\\\\'}}");
        // The flag is true as in the row for medical goods, but paymentType must stay out of the
        // body.
        QTest::newRow("a group that tells nothing of payment")
            << "МОТОРНЫЕ МАСЛА" << ReleaseMethod::Production << QStringList(CodeType::Unit) << true
            << quoted("{'products':[{'gtin':'04600000000001','quantity':7,"
                      "'serialNumberType':'OPERATOR','templateId':'61','cisType':'UNIT'}],"
                      "'productGroup':'autofluids','attributes':{'releaseMethodType':"
                      "'PRODUCTION','createMethodType':'SELF_MADE',"
                      "'productionOrderId':'A \\'1\\'\\\\'}}");
        QTest::newRow("clothes")
            << "ПРЕДМЕТЫ ОДЕЖДЫ, БЕЛЬЕ" << ReleaseMethod::Commission
            << QStringList(CodeType::Bundle) << false
            << quoted("{'products':[{'gtin':'04600000000001','quantity':7,"
                      "'serialNumberType':'OPERATOR','templateId':'10','cisType':'BUNDLE'}],"
                      "'productGroup':'lp','attributes':{'releaseMethodType':'COMMISSION',"
                      "'createMethodType':'SELF_MADE','productionOrderId':'A \\'1\\'\\\\'}}");
    }
    void bodies()
    {
        QFETCH(QString, group);
        QFETCH(QString, method);
        QFETCH(QStringList, codeTypes);
        QFETCH(bool, paidOnEmission);
        OrderTable orders;
        QList<int> rows;
        for (const QString &type : codeTypes) {
            // Noted before the append, when the count still equals the index of the line about to
            // be added: two code types give rows 0 and 1.
            rows << orders.rows();
            // The GTIN has thirteen digits and must come out with a leading zero as fourteen; the
            // quantity "007" must become the JSON number 7.
            orders.append({.gtin = "4600000000001", .quantity = "007", .codeType = type});
        }
        // The order id holds two quotes and a backslash, and each of the three must be escaped in
        // the body.
        const QByteArray body = orderBody(orders, rows,
                                          {.group = groupNamed(group),
                                           .releaseMethod = method,
                                           .paidOnEmission = paidOnEmission,
                                           .productionOrderId = "A \"1\"\\",
                                           .owner = "7700000016"});
        QTEST(body, "body");
    }

    /// A set goes with its contents and its own release method, and never tells an owner.
    void bodyOfSet()
    {
        OrderTable orders;
        orders.append({.gtin = "04600000000001",
                       .releaseMethod = ReleaseMethod::Import,
                       .quantity = "4",
                       .codeType = CodeType::SetWithContents,
                       .setId = "Nabor11"});
        orders.append(unit("04600000000002", "8", "Nabor11"));
        // The setId of the lines, Nabor11, has to take the place of "of other orders" as
        // productionOrderId, and Import from the lines that of Remains.
        QCOMPARE(orderBody(orders, {0, 1},
                           {.group = groupNamed("ОДЕЖДА ( 1 СЛОЙ, ДЕТСКАЯ)"),
                            .releaseMethod = ReleaseMethod::Remains,
                            .productionOrderId = "of other orders",
                            .owner = "7700000016"}),
                 quoted("{'products':[{'gtin':'04600000000001','quantity':4,"
                        "'serialNumberType':'OPERATOR','templateId':'10','cisType':'SET'},"
                        "{'gtin':'04600000000002','quantity':8,"
                        "'serialNumberType':'OPERATOR','templateId':'10','cisType':'UNIT'}],"
                        "'productGroup':'lp','attributes':{'releaseMethodType':'IMPORT',"
                        "'createMethodType':'SELF_MADE','productionOrderId':'Nabor11'}}"));
    }

    // An order holds at most ten rows, a set doesn't share an order with other lines, and the
    // orders of sets come before those of loose lines.
    void cutsIntoTens()
    {
        OrderTable orders;
        QVERIFY(cutIntoOrders(orders).isEmpty());
        // Others around a set with twelve parts and a small set.
        orders.append(unit("1"));
        // These are rows 1 to 13, which is more than one order can hold.
        for (int i = 0; i < 13; ++i)
            orders.append(unit("2", "5", "Nabor2"));
        for (int i = 0; i < 11; ++i)
            orders.append(unit("3"));
        // Row 25. Its id begins with "Nabor2", so comparing ids by prefix would wrongly join it to
        // the larger set.
        orders.append(unit("4", "5", "Nabor26"));
        const QList<QList<int>> cut = cutIntoOrders(orders);
        // The thirteen rows of Nabor2 give orders of 10 and 3, and row 25 stands alone. The twelve
        // loose rows give 10 and 2: row 0 is joined with 14 to 22 although a set lies between
        // them.
        QCOMPARE(cut, (QList<QList<int>>{{1, 2, 3, 4, 5, 6, 7, 8, 9, 10},
                                         {11, 12, 13},
                                         {25},
                                         {0, 14, 15, 16, 17, 18, 19, 20, 21, 22},
                                         {23, 24}}));
    }
};

REGISTER_TEST(TestOrderBody)
#include "test_order_body.moc"
