#include "upd_check.h"

#include "test_registry.h"
#include "upd_samples.h"

#include <QTest>

class TestUpdCheck : public QObject
{
    Q_OBJECT

private slots:
    void firstFaultIsNamed_data()
    {
        using Spoil = void (*)(UpdDocument &);
        QTest::addColumn<Spoil>("spoil");
        QTest::addColumn<QString>("message");
        QTest::addColumn<int>("line");
        const auto row = [](const char *name, Spoil spoil, const QString &message, int line = -1) {
            QTest::newRow(name) << spoil << message << line;
        };
        row("nothing", [](UpdDocument &) {}, {});
        row(
            "no lines", [](UpdDocument &d) { d.lines.clear(); }, "ни одной позиции");
        row(
            "no number", [](UpdDocument &d) { d.number = " "; }, "номер первичного документа");
        row(
            "seller elsewhere",
            [](UpdDocument &d) { d.seller.edoId = "УОТ использует другого оператора ЭДО"; },
            "идентификатор ЭДО продавца");
        row(
            "buyer unknown",
            [](UpdDocument &d) { d.buyer.edoId = "Организация не зарегистрирована"; },
            "идентификатор ЭДО покупателя");
        row(
            "no name", [](UpdDocument &d) { d.lines.last().name.clear(); },
            "указано наименование (первая  2)", 1);
        row(
            "no id for Ozon",
            [](UpdDocument &d) {
                d.buyer.inn = "7704217370";
                d.lines.first().ozonId = "7";
                d.lines.last().ozonId.clear();
            },
            "необходимо указать ID", 1);
    }
    void firstFaultIsNamed()
    {
        using Spoil = void (*)(UpdDocument &);
        QFETCH(Spoil, spoil);
        QFETCH(QString, message);
        UpdDocument document = document503();
        spoil(document);
        const std::optional<UpdFault> fault = updFault(document, false);
        QCOMPARE(fault.has_value(), !message.isEmpty());
        if (!fault)
            return;
        QVERIFY2(fault->text.contains(message), qPrintable(fault->text));
        QTEST(fault->line, "line");
    }
};

REGISTER_TEST(TestUpdCheck)
#include "test_upd_check.moc"
