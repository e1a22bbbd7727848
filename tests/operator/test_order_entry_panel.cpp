#include "test_registry.h"

#include "journal.h"
#include "order_entry_panel.h"
#include "order_group.h"
#include "order_table.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_state.h"
#include "tray.h"
#include "xlsx.h"

#include <QAction>
#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QPushButton>
#include <QSignalSpy>

namespace
{
const QString tyre = "04600000000001";
const QString clothesOfOneLayer = "ОДЕЖДА ( 1 СЛОЙ, ДЕТСКАЯ)";
} // namespace

class TestOrderEntryPanel : public QObject
{
    Q_OBJECT

    struct World {
        World()
        {
            state->participant.setInn(PracticeInn);
            stand.server.writeHosts(state->settings);
            stand.station.acceptUnsigned();
            exchange.station().setConnectionId(QString(36, 'a'));
            exchange.station().setOmsId(StationService::omsId(PracticeInn));
            exchange.station().setClientToken(stand.signIn.giveClientToken(PracticeInn));
            state->session.accept(stand.signIn.giveBearerToken(PracticeInn));
            panel.show();
            panel.shown();
        }

        template <typename Widget>
        Widget *find(const QString &name)
        {
            return panel.findChild<Widget *>(name);
        }
        void choose(const QString &box, const QString &caption)
        {
            find<QComboBox>(box)->setCurrentText(caption);
        }
        void add(const QString &gtin, const QString &quantity)
        {
            find<QComboBox>("cbGtin")->setEditText(gtin);
            find<QLineEdit>("edQuantity")->setText(quantity);
            find<QAction>("actionAddGtinZakaz")->trigger();
        }
        void create() { find<QPushButton>("btnZakasCreate")->click(); }
        QStringList lines() const
        {
            QStringList texts;
            for (int row = 0; row < orders.rows(); ++row) {
                const OrderLine line = orders.line(row);
                texts << line.gtin + '|' + line.quantity + '|' + line.codeType + '|' + line.name;
            }
            return texts;
        }

        PracticeOperator stand;
        TestState folder;
        std::unique_ptr<ProgramState> state = folder.start();
        OperatorExchange exchange{*state};
        Journal journal{*state};
        OrderTable orders;
        OrderEntryPanel panel{{exchange, journal, orders}};
        QSignalSpy errors{&panel, &OperatorPanel::errorText};
        QSignalSpy done{&panel, &OperatorPanel::doneText};
        QSignalSpy changed{&panel, &OrderEntryPanel::ordersChanged};
    };

private slots:
    void offersWhatTheGroupHas()
    {
        World world;
        QCOMPARE(world.find<QComboBox>("cbTipKM")->count(), 1);
        QVERIFY(!world.find<QComboBox>("cbTipKM")->isEnabled());
        world.choose("cbMetod", ReleaseMethod::Remark);
        QVERIFY(world.find<QWidget>("pProdInn")->isHidden());
        world.add("4600000000001", "5");
        QCOMPARE(world.orders.rows(), 1);

        world.state->group.select("АНТИСЕПТИКИ");
        world.panel.shown();
        QCOMPARE(world.orders.rows(), 0);
        QCOMPARE(world.find<QComboBox>("cbMetod")->currentText(), ReleaseMethod::Remains);
        QVERIFY(!world.find<QWidget>("pProdInn")->isHidden());
        QCOMPARE(world.find<QComboBox>("cbOplata")->currentText(), "Оплата по нанесению");

        world.add(tyre, "5");
        world.state->participant.setUserName("Другое имя");
        QCOMPARE(world.orders.rows(), 1);
        world.find<QLineEdit>("edID")->setText("партия 7");
        world.state->participant.setInn("7700000023");
        QCOMPARE(world.orders.rows(), 0);
        QCOMPARE(world.find<QLineEdit>("edID")->text(), "");
    }

    void aPastedQuantityIsWhatItSays()
    {
        World world;
        world.find<QComboBox>("cbGtin")->setEditText(tyre);
        auto *quantity = world.find<QLineEdit>("edQuantity");
        const auto order = [&](const QString &pasted) {
            QGuiApplication::clipboard()->setText(pasted);
            quantity->selectAll();
            QTest::keyClick(quantity, Qt::Key_V, Qt::ControlModifier);
            world.find<QAction>("actionAddGtinZakaz")->trigger();
        };
        order("10,000");
        QCOMPARE(world.orders.line(0).quantity, "10");
        const ScriptedDialogs dialogs({{"Введите количество кодов для заказа", QMessageBox::Ok}});
        order("12,5");
        QCOMPARE(quantity->text(), "12,5");
        QCOMPARE(world.orders.line(0).quantity, "10");
    }

    void theNextQuantityTakesThePlaceOfTheLast()
    {
        World world;
        world.find<QComboBox>("cbGtin")->setEditText(tyre);
        auto *quantity = world.find<QLineEdit>("edQuantity");
        world.panel.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&world.panel));
        quantity->setFocus(Qt::TabFocusReason);
        for (const char typed : {'7', '3'}) {
            QTest::keyClick(quantity, typed);
            QTest::keyClick(quantity, Qt::Key_F2);
        }
        world.panel.hide(); // else the field tells of its end when the panel is half gone
        QCOMPARE(world.orders.line(0).quantity, "10");
    }

    /// In the table this key is the one that opens a cell. Else more codes would be ordered.
    void f2OpensAQuantity()
    {
        World world;
        world.add(tyre, "5");
        auto *table = world.find<StringGrid>("sgNew");
        world.panel.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&world.panel));
        table->setFocus();
        table->setCurrentIndex(world.orders.index(0, OrderTable::Quantity));
        QTest::keyClick(table, Qt::Key_F2);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_F2); // it is open already
        QTest::keyClicks(QApplication::focusWidget(), "7");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QTRY_COMPARE(world.orders.line(0).quantity, "7");

        table->setCurrentIndex(world.orders.index(0, OrderTable::Number));
        QTest::keyClick(table, Qt::Key_F2);
        QCOMPARE(world.orders.line(0).quantity, "7");

        QTest::keyClick(world.find<QComboBox>("cbMetod"), Qt::Key_F2);
        QCOMPARE(world.orders.line(0).quantity, "12");
    }

    void takesNamesFromCards()
    {
        World world;
        world.journal.show(ZakazGridMode::GTIN, {"№", "GTIN", "Наименование"},
                           {{"", tyre, "Шина зимняя"}, {"", "04600000000002", "Шина летняя"}});
        QCOMPARE(world.find<QComboBox>("cbGtin")->currentText(), tyre);
        QCOMPARE(world.find<QComboBox>("cbGtin")->count(), 2);
        world.add("4600000000002", "5");
        QCOMPARE(world.lines(), QStringList("04600000000002|5|Единица товара|Шина летняя"));
        QCOMPARE(world.journal.list().text(1, Journal::Ordered), "1");
        world.orders.deleteLine(0);
        QCOMPARE(world.journal.list().text(1, Journal::Ordered), "");
        QVERIFY(!world.find<QPushButton>("btnZakasCreate")->isEnabled());

        const QString file = world.folder.folder.filePath("order.xlsx");
        QVERIFY(
            Xlsx::write(file, {{.name = "1", .rows = {{"N"}, {"7", tyre}}, .columnWidths = {}}}));
        const ScriptedDialogs dialogs({{"Выбор файла для заказа кодов", QStringList(file)}});
        world.find<QAbstractButton>("sbOpenXls")->click();
        QCOMPARE(world.lines(), QStringList(tyre + "|7|Единица товара|Шина зимняя"));
        QCOMPARE(world.journal.mode(), ZakazGridMode::EXCEL);
    }

    void aFileOrdersEachGtinOnce()
    {
        World world;
        world.journal.show(ZakazGridMode::GTIN, {"№", "GTIN", "Наименование"},
                           {{"", tyre, "Шина зимняя"}});
        const QString other = "04600000000002";
        const QString file = world.folder.folder.filePath("order.xlsx");
        QVERIFY(Xlsx::write(file, {{.name = "1",
                                    .rows = {{"N"},
                                             {"7", tyre},
                                             {"5", other},
                                             {"100000", tyre},
                                             {"десять", tyre},
                                             {"60000", tyre}},
                                    .columnWidths = {}}}));
        const ScriptedDialogs dialogs({{"Выбор файла для заказа кодов", QStringList(file)},
                                       {"объединено строк: 2", QMessageBox::Ok}});
        world.find<QAbstractButton>("sbOpenXls")->click();
        // More than can be ordered, and no number: both are for the user to put right.
        QCOMPARE(world.lines(), QStringList({tyre + "|160007|Единица товара|Шина зимняя",
                                             other + "|5|Единица товара|",
                                             tyre + "|десять|Единица товара|Шина зимняя"}));
    }

    void ordersOnceAndTellsWhenReady()
    {
        World world;
        world.stand.station.setPreparation(1600);
        world.add(tyre, "5");
        world.add(tyre, "2");
        QSignalSpy noticed(&Tray::instance(), &Tray::noticed);
        {
            const ScriptedDialogs dialogs(
                {{"Вы уверены, что хотите создать заказ в СУЗ?", QMessageBox::Yes},
                 {"Примерное время подготовки заказа 1 сек.", QMessageBox::Yes}});
            world.create();
            world.create();
        }
        const QList<StationOrder> orders = world.stand.station.orders();
        QCOMPARE(orders.size(), 1);
        QCOMPARE(orders.first().buffers.first().total, 7);
        QCOMPARE(world.orders.rows(), 0);
        QCOMPARE(world.done.last().first().toString(),
                 "Все заказы успешно созданы в СУЗ. Дождитесь их обработки");
        QCOMPARE(world.changed.size(), 1);
        QTRY_COMPARE(noticed.size(), 1);
        QCOMPARE(noticed.first().at(1).toString(),
                 "Заказ " + orders.first().id + " готов к получению");
        QCOMPARE(world.changed.size(), 2);
        Tray::instance().hideNotices();
    }

    /// The order exists although its answer got lost: whoever tries again pays twice.
    void asksBeforeASecondTry()
    {
        World world;
        world.add(tyre, "5");
        world.stand.server.disturbNext("/api/v3/order", PracticeServer::Trouble::HangUp);
        const ScriptedDialogs dialogs(
            {{"Вы уверены, что хотите создать заказ в СУЗ?", QMessageBox::Yes},
             {"Заказ мог быть создан", QMessageBox::Ok},
             {"Вы проверили журнал и хотите создать заказ снова?", QMessageBox::No}});
        world.create();
        world.create();
        QCOMPARE(world.stand.station.orders().size(), 1);
        QCOMPARE(world.orders.rows(), 1);

        // Whoever ends the program instead of waiting is asked as well.
        OrderTable typedAnew;
        OrderEntryPanel restarted({world.exchange, world.journal, typedAnew});
        restarted.shown();
        restarted.findChild<QComboBox *>("cbGtin")->setEditText(tyre);
        restarted.findChild<QLineEdit *>("edQuantity")->setText("5");
        restarted.findChild<QAction *>("actionAddGtinZakaz")->trigger();
        const ScriptedDialogs later({{"хотите создать заказ снова?", QMessageBox::Yes},
                                     {"Примерное время", QMessageBox::No}});
        restarted.findChild<QPushButton *>("btnZakasCreate")->click();
        QCOMPARE(world.stand.station.orders().size(), 2);
        QVERIFY(!world.state->settings.ReadSection(PracticeInn).contains("UnansweredOrder"));
    }

    void ordersNothingWithoutConsent()
    {
        World world;
        world.stand.books.setBalance(PracticeInn, 100);
        world.add(tyre, "10");
        world.choose("cbMetod", ReleaseMethod::Import); // the line keeps the one before
        const ScriptedDialogs dialogs(
            {{"Не забудьте пополнить счет на сумму 5,10 руб.", QMessageBox::Ok},
             {"GTIN: 1, кодов: 10 на сумму 6,10 руб.\r\nСпособ выпуска: " + ReleaseMethod::Import,
              QMessageBox::No}});
        world.create();
        QVERIFY(world.stand.station.orders().isEmpty());
        QCOMPARE(world.orders.rows(), 1);
    }

    void setsBringTheirContents()
    {
        World world;
        world.state->group.select(clothesOfOneLayer);
        world.panel.shown();
        world.stand.books.addCard({.gtin = tyre,
                                   .name = "Набор",
                                   .productGroup = "lp",
                                   .attachments = {{.gtin = "04600000000002", .quantity = 2},
                                                   {.gtin = "04600000000003", .quantity = 3}}});
        world.choose("cbTipKM", CodeType::SetWithContents);
        QVERIFY(!world.find<QLineEdit>("edID")->isEnabled());
        world.add(tyre, "4");
        world.add(tyre, "1");
        QCOMPARE(
            world.lines(),
            (QStringList{tyre + "|4|Набор с вложениями|", "04600000000002|8|Единица товара|",
                         "04600000000003|12|Единица товара|", tyre + "|1|Набор с вложениями|",
                         "04600000000002|2|Единица товара|", "04600000000003|3|Единица товара|"}));
        QCOMPARE(world.orders.line(0).setId, world.orders.line(2).setId);
        QVERIFY(world.orders.line(0).setId != world.orders.line(3).setId);
    }
};

REGISTER_TEST(TestOrderEntryPanel)
#include "test_order_entry_panel.moc"
