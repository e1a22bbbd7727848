/*
 * Checks that JSON keeps its bytes and the order of its members when read and written again, and
 * that malformed input gives an empty optional. The helpers that look up members and turn them
 * into text must answer with an empty text where there is nothing to find, so that a caller can
 * read a foreign answer without checking its types.
 */
#include "json.h"
#include "test_registry.h"

class TestJson : public QObject
{
    Q_OBJECT

private slots:
    void membersKeepTheirOrder()
    {
        const QByteArray bytes = R"({"z":"шина","a":[1,{"y":null,"b":"\u001d"}]})";
        // "z" before "a" would be swapped by a map sorted by key. Cyrillic stays as UTF-8, control
        // characters stay escaped.
        const std::optional<Json> json = parseJson(bytes);
        QVERIFY(json);
        QCOMPARE(toBytes(*json), bytes);

        const Json built{{"inn", QString("7731376812")}, {"codes", {QString("Ё")}}};
        QCOMPARE(toBytes(built), R"({"inn":"7731376812","codes":["Ё"]})");
    }

    void rubbishIsNoJson_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::newRow("empty") << QByteArray();
        QTest::newRow("page") << QByteArray("<html></html>");
        QTest::newRow("broken off") << QByteArray(R"({"a":[1)");
        QTest::newRow("Windows-1251") << QByteArray("\"\xF8\xE8\xED\xE0\"");
    }
    void rubbishIsNoJson()
    {
        QFETCH(QByteArray, bytes);
        QVERIFY(!parseJson(bytes));
    }

    void bytesThatAreNoTextDoNotThrow() { QCOMPARE(toBytes(Json("a\xFF")), "\"a\uFFFD\""); }

    void nodesAsText()
    {
        const Json json = *parseJson(R"({"text":"ш\u0022","long":4606203090000123,"price":10.5,)"
                                     R"("yes":true,"none":null,"list":[1, {"a": "ё"}]})");
        QCOMPARE(textOf(json, "text"), "ш\"");
        // Sixteen digits must come out in full, without an exponent or rounding.
        QCOMPARE(textOf(json, "long"), "4606203090000123");
        QCOMPARE(textOf(json, "price"), "10.5");
        QCOMPARE(textOf(json, "yes"), "true");
        QCOMPARE(textOf(json, "none"), "");
        QCOMPARE(textOf(json, "list"), R"([1,{"a":"ё"}])");
        QCOMPARE(textOf(json, "other"), "");
        // A lookup by name in a list gives an empty text too.
        QCOMPARE(textOf(json["list"], "a"), "");
        QVERIFY(memberOf(json["text"], "text").is_null());
    }

    /// A file of "[" once brought the program down, at each start anew.
    void listsInListsHaveAnEnd()
    {
        // The text in the middle holds brackets and an escaped quote. Taking that quote for the
        // end of the text would make the brackets after it count.
        const auto nested = [](int depth) {
            return QByteArray("[").repeated(depth) + "\"]\\\"[[\"" +
                   QByteArray("]").repeated(depth);
        };
        QVERIFY(!parseJson(nested(52000)));
        // If the parse is refused, value_or() gives null and the comparison fails instead of the
        // program.
        QCOMPARE(textOf(parseJson(nested(100)).value_or(Json())), QString::fromLatin1(nested(100)));
        // Brackets in texts don't count.
        QVERIFY(parseJson("\"" + QByteArray("[").repeated(1000) + "\""));
    }

    void bareObjectOrArrayOfOne_data()
    {
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QString>("a");
        QTest::newRow("bare") << QByteArray(R"({"a":1})") << "1";
        // Of several objects the first is taken.
        QTest::newRow("array") << QByteArray(R"([{"a":1},{"a":2}])") << "1";
        QTest::newRow("empty array") << QByteArray("[]") << "";
        QTest::newRow("array of text") << QByteArray(R"(["a"])") << "";
        QTest::newRow("text") << QByteArray(R"("a")") << "";
    }
    void bareObjectOrArrayOfOne()
    {
        QFETCH(QByteArray, answer);
        const Json json = *parseJson(answer);
        QTEST(textOf(firstObject(json), "a"), "a");
    }
};

REGISTER_TEST(TestJson)
#include "test_json.moc"
