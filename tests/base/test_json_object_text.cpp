/*
 * Holds the JSON written by appendJson and JsonObjectText against that of toBytes, byte for byte,
 * with texts full of characters that need escaping.
 */
#include "json_object_text.h"

#include "test_registry.h"

#include <QTest>

class TestJsonObjectText : public QObject
{
    Q_OBJECT

private slots:
    /// Signatures cover these bytes: they are the library's, whatever the texts hold.
    void bytesAreTheLibrarys()
    {
        const Json json = {{"plain", "Шина"},
                           {"quoted", "a\"b\\c\"\""},
                           {"backslash", "a\\b"},
                           {"control", QString("\x1d\t\r\n") + "x"},
                           {"empty", ""},
                           {"list", {1, "two", nullptr, true, Json::object(), Json::array()}},
                           {"inner", {{"a\"b", 1.5}}}};
        QByteArray bytes;
        appendJson(bytes, json);
        QCOMPARE(bytes, toBytes(json));

        QByteArray written;
        {
            // No call closes the object, so its scope has to end before the text is compared.
            JsonObjectText object(written);
            object.add("a", QString("\"\x1f"));
            object.add("b", 7);
            // Goes in as ready JSON, a list; add() would make a quoted text of it.
            object.addJson("c", "[]");
        }
        QCOMPARE(written, toBytes({{"a", "\"\x1f"}, {"b", 7}, {"c", Json::array()}}));
    }
};

REGISTER_TEST(TestJsonObjectText)
#include "test_json_object_text.moc"
