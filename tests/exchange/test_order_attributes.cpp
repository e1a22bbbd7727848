#include "order_refresh.h"

#include "operator_exchange.h"
#include "order_list.h"
#include "practice_server.h"
#include "quoted.h"
#include "test_registry.h"
#include "test_state.h"

namespace
{
const QString orderPath = "/api/v3/order/product";

/// JSON written with ' for ".
} // namespace

/// The journal of code orders learns what was ordered.
class TestOrderAttributes : public QObject
{
    Q_OBJECT

    struct World : TestState {
        World()
        {
            server.writeHosts(state->settings);
            list.setColumns(OrderColumn::Count);
        }
        void addSubOrder(const QString &orderId, const QString &gtin, const QString &name = {})
        {
            GridModel::Row row(OrderColumn::Count);
            row[OrderColumn::OrderId] = orderId;
            row[OrderColumn::Gtin] = gtin;
            row[OrderColumn::Name] = name;
            list.addRow(row);
        }
        QStringList column(int column) const
        {
            QStringList texts;
            for (int row = 0; row < list.rows(); ++row)
                texts << list.text(row, column);
            return texts;
        }

        PracticeServer server;
        std::unique_ptr<ProgramState> state = start();
        OperatorExchange exchange{*state};
        GridModel list;
        OrderedGoods known;
    };

private slots:
    void eachUnnamedOrderIsAskedAboutOnce()
    {
        World world;
        world.addSubOrder("b", "1");
        world.addSubOrder("b", "2");
        world.addSubOrder("b", "3");
        world.addSubOrder("named", "4", "Камера");
        world.addSubOrder("a", "1");
        world.server.answerNext(orderPath, {400, quoted("{'globalErrors':[{'error':'unknown'}]}")});
        world.server.answerNext(
            orderPath,
            {200, quoted("{'1':{'name':'Шина'},'2':{'name':'Диск'},'3':{'name':'Обод'}}")});
        FillZakazProductSUZ(world.exchange, world.list, world.known);

        const QList<PracticeRequest> requests = world.server.requests();
        QCOMPARE(requests.size(), 2);
        QCOMPARE(requests.at(0).parameter("orderId"), "a");
        QCOMPARE(requests.at(1).parameter("orderId"), "b");
        // A GTIN has the same name in every order.
        QCOMPARE(world.column(OrderColumn::Name),
                 QStringList({"Шина", "Диск", "Обод", "Камера", "Шина"}));
        QCOMPARE(world.column(OrderColumn::Kind).join(""), "");
    }

    /// The list comes without names each time it is asked for.
    void whatIsKnownIsNotAskedFor()
    {
        World world;
        for (const QString &orderId : QStringList{"a", "b", "c"})
            world.addSubOrder(orderId, orderId == "c" ? "2" : "1");
        world.server.answerNext(orderPath, {200, quoted("{'1':{'name':'Шина'}}")});
        world.server.answerNext(orderPath, {200, quoted("{'2':{'name':'Диск'}}")});
        QStringList progress;
        const auto show = [&progress](int done, int total) {
            progress << QString("%1/%2").arg(done).arg(total);
        };
        FillZakazProductSUZ(world.exchange, world.list, world.known, show);
        QCOMPARE(world.server.requests().size(), 2); // "b" has the goods of "a"
        QCOMPARE(world.server.requests().last().parameter("orderId"), "c");
        QCOMPARE(progress, (QStringList{"0/3", "1/3", "2/3"}));

        for (int row = 0; row < world.list.rows(); ++row)
            world.list.setText(row, OrderColumn::Name, {});
        world.addSubOrder("d", "3");
        world.server.answerNext(orderPath, {200, quoted("{'3':{'name':'Обод'}}")});
        FillZakazProductSUZ(world.exchange, world.list, world.known);
        QCOMPARE(world.server.requests().size(), 3);
        QCOMPARE(world.column(OrderColumn::Name), (QStringList{"Шина", "Шина", "Диск", "Обод"}));
    }

    void clothesShowTheirDetails()
    {
        World world;
        world.state->group.select("ПРЕДМЕТЫ ОДЕЖДЫ, БЕЛЬЕ");
        for (const QString &gtin : QStringList{"1", "2", "3", "4"})
            world.addSubOrder("a", gtin);
        world.server.answerNext(
            orderPath,
            {200,
             quoted("{'1':{'name':'n','color':'синий','size':'48','isSet':'true','isKit':'true'},"
                    "'2':{'name':'n','isSet':'false','isKit':'true','isTechGtin':'true'},"
                    "'3':{'name':'n','isSet':'false','isKit':'false','isTechGtin':'true'},"
                    "'4':{'name':'n','isSet':'false','isKit':'false','isTechGtin':'false'}}")});
        FillZakazProductSUZ(world.exchange, world.list, world.known);
        QCOMPARE(world.column(OrderColumn::Colour), QStringList({"синий", "", "", ""}));
        QCOMPARE(world.column(OrderColumn::Size), QStringList({"48", "", "", ""}));
        QCOMPARE(world.column(OrderColumn::Kind),
                 QStringList({"Набор", "Комплект", "Техническая карточка", "Единица товара"}));
    }
};

REGISTER_TEST(TestOrderAttributes)

#include "test_order_attributes.moc"
