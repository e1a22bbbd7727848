#include "known_codes.h"
#include "set_card.h"

#include "test_registry.h"

#include <QTest>

class TestKnownCodes : public QObject
{
    Q_OBJECT

private slots:
    void answerIsAboutTheCodeAskedFor_data()
    {
        QTest::addColumn<QByteArray>("element");
        QTest::addColumn<int>("place");
        const auto row = [](const char *name, const char *element, int place) {
            QTest::newRow(name) << QByteArray(element) << place;
        };
        row("whole", R"({"cisInfo":{"cis":"ABC-2"}})", 2);
        row("shortened", R"({"cisInfo":{"cis":"LONG"}})", 3);
        row("shortened to another that was asked for",
            R"({"cisInfo":{"cis":"ABC","requestedCis":"ABC-2"}})", 2);
        row("that other one", R"({"cisInfo":{"cis":"ABC"}})", 0);
        row("only as asked for", R"({"cisInfo":{"cis":"","requestedCis":"ABC-2"}})", 2);
        row("asked for in another form", R"({"cisInfo":{"cis":"ABC-2","requestedCis":"00"}})", 2);
        row("description as a text", R"({"cisInfo":"{\u0022cis\u0022:\u0022ABC-2\u0022}"})", 2);
        row("code as a number", R"({"cisInfo":{"cis":12345}})", 4);
        row("not asked for", R"({"cisInfo":{"cis":"ABC-3"}})", -1);
        row("without a code", R"({"cisInfo":{"status":"INTRODUCED"}})", -1);
        row("error without a description", R"({"errorMessage":"Сбой","cisInfo":null})", -1);
        row("no object", "7", -1);
    }
    void answerIsAboutTheCodeAskedFor()
    {
        QFETCH(QByteArray, element);
        const AskedCodes asked({"ABC", "", "ABC-2", "LONG-CODE", "12345", "ABC"});
        const QList<KnownCode> codes = readKnownCodes(parseJson('[' + element + ']').value());
        QCOMPARE(codes.size(), 1);
        QTEST(asked.find(codes.first()).value_or(-1), "place");
        QFETCH(int, place);
        QCOMPARE(asked.places(codes.first()),
                 place < 0 ? QList<int>() : place == 0 ? QList<int>({0, 5}) : QList<int>({place}));
    }

    void numbersKeepTheirZeros()
    {
        const QList<KnownCode> codes = readKnownCodes(
            parseJson(R"([{"errorCode":7,"errorMessage":"Чужой","cisInfo":{"gtin":4601234567893,
                "ownerInn":277000016,"producerInn":"0277000016","agentInn":7700000016,
                "markWithdraw":1,"child":"?","certDoc":{}}}])")
                .value());
        const KnownCode &code = codes.first();
        QCOMPARE(code.gtin, "04601234567893");
        QCOMPARE(code.ownerInn, "0277000016");
        QCOMPARE(code.producerInn, "0277000016");
        QCOMPARE(code.agentInn, "7700000016");
        QCOMPARE(code.error + code.errorCode, "Чужой7");
        QVERIFY(code.isSoldByOther);
        QVERIFY(code.contents.isEmpty() && code.permits.isEmpty());
        for (const char *answer : {"[]", "{}", R"({"cisInfo":{"cis":"A"}})", "null"})
            QVERIFY(readKnownCodes(parseJson(answer).value()).isEmpty());
    }

    void setIsToldByItsFlag_data()
    {
        QTest::addColumn<QByteArray>("flag");
        QTest::addColumn<QString>("parts");
        for (const char *flag : {"true", "1", "\"true\"", "\"1\""})
            QTest::newRow(flag) << QByteArray(flag) << "04600000000015*2 4600000000022*3 ";
        for (const char *flag : {"false", "0", "\"0\"", "\"\"", "null"})
            QTest::newRow(flag) << QByteArray(flag) << "";
    }
    void setIsToldByItsFlag()
    {
        QFETCH(QByteArray, flag);
        const std::optional<QList<SetCard>> cards =
            readSetCards(parseJson(R"({"result":[{"good_name":"Н","is_set":)" + flag +
                                   R"(,"set_gtins":[{"gtin":" 04600000000015","quantity":2},
                                   {"gtin":4600000000022,"quantity":"3"},{"quantity":1}]}]})")
                             .value());
        QVERIFY(cards && cards->size() == 1);
        QCOMPARE(cards->first().name, "Н");
        QString parts;
        for (const SetCard::Part &part : cards->first().parts)
            parts += part.gtin + '*' + part.quantity + ' ';
        QTEST(parts, "parts");
        QCOMPARE(cards->first().isSet, !parts.isEmpty());
        QVERIFY(!readSetCards(Json::object()));
    }
};

REGISTER_TEST(TestKnownCodes)
#include "test_known_codes.moc"
