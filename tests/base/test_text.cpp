#include "escaping.h"
#include "test_registry.h"
#include "text.h"

class TestText : public QObject
{
    Q_OBJECT

private slots:
    void everyByteOfWindows1251Survives()
    {
        QByteArray bytes;
        for (int byte = 0; byte < 256; ++byte)
            bytes += char(byte);
        QCOMPARE(toWindows1251(fromWindows1251(bytes)), bytes);
        QCOMPARE(fromWindows1251("\xC0\xFF \xA8\xB8 \xB9 \x88 \x99"), "Ая Ёё № € ™");
    }

    void charactersThatTheCodePageLacks()
    {
        QCOMPARE(toWindows1251(u"a\u4E16b\U0001F600c\u00E9"), "a?b?c?");
    }

    void onlyWellFormedUtf8IsText()
    {
        QCOMPARE(fromUtf8("\xEF\xBB\xBFшина"), "шина"); // what editors put in front is no text
        QCOMPARE(fromUtf8(""), "");
        QCOMPARE(fromUtf8("\xD0"), std::nullopt);
        QCOMPARE(fromUtf8("\xF8\xE8\xED\xE0"), std::nullopt);
    }

    void trimming()
    {
        QCOMPARE(trimmedText(u"\x1D \r\n01\x1D 02\t\x1D"), "01\x1D 02");
        QCOMPARE(trimmedText(u" \x1D"), "");
        QCOMPARE(trimmedText(u"\u00A0a"), "\u00A0a");
        for (const QString &typed : QStringList{"15", "№ 15", " №15 "}) {
            QCOMPARE(documentNumber(typed), "15");
            QCOMPARE(numberText(typed), "№ 15");
        }
        for (const QString &typed : QStringList{"", "№", "N 15", "15 №2"})
            QCOMPARE(documentNumber(typed), typed);
    }

    void anEmptyTextIsFoundNowhere()
    {
        QVERIFY(!containsText(u"шина", u""));
        QVERIFY(!containsText(u"шина", u"ШИ"));
        QVERIFY(containsText(u"шина", u"ШИ", Qt::CaseInsensitive));
    }

    void cutting_data()
    {
        QTest::addColumn<qsizetype>("from");
        QTest::addColumn<qsizetype>("count");
        QTest::addColumn<QString>("part");
        QTest::newRow("inside") << qsizetype(2) << qsizetype(2) << "bc";
        QTest::newRow("past the end") << qsizetype(3) << qsizetype(9) << "cd";
        QTest::newRow("all of it behind the end") << qsizetype(5) << qsizetype(1) << "";
        QTest::newRow("before the start") << qsizetype(0) << qsizetype(2) << "ab";
        QTest::newRow("up to something not found") << qsizetype(1) << qsizetype(-1) << "";
    }
    void cutting()
    {
        QFETCH(qsizetype, from);
        QFETCH(qsizetype, count);
        QTEST(cutText(u"abcd", from, count), "part");
    }

    void splitting()
    {
        QString text = "CN=Иванов, O=ООО";
        QCOMPARE(SplitOff(text, ", "), "CN=Иванов");
        QCOMPARE(SplitOff(text, ""), "O=ООО"); // a loop over the parts has to end
        QCOMPARE(text, "");
    }

    void integers_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<std::optional<int>>("number");
        QTest::newRow("decimal") << "0012" << std::optional(12);
        QTest::newRow("hexadecimal") << "0x1F" << std::optional(31);
        QTest::newRow("lowest") << "-2147483648" << std::optional(INT_MIN);
        for (const char *text : {"", "-", "0x", "+-1", "1 000", "12a", "1F", "1.5", "2147483648",
                                 "99999999999999999999"})
            QTest::newRow(text) << QString::fromLatin1(text) << std::optional<int>();
    }
    void integers()
    {
        QFETCH(QString, text);
        QTEST(toInteger(text), "number");
    }

    void percentEncoding()
    {
        QCOMPARE(PercentEncode("%!\\\"&'*+-./_,:;=<>?()"),
                 "%25%21%5C%22%26%27%2A%2B%2D%2E%2F%5F%2C%3A%3B%3D%3C%3E%3F%28%29");
        QCOMPARE(PercentEncode("01A z\x1D#@$~Ж"), "01A z\x1D#@$~Ж");
    }

    void quotes()
    {
        const QString longCode(300, '"');
        QCOMPARE(EscapeQuotes("5\"a"), "5\\\"a");
        QCOMPARE(EscapeQuotes(longCode).size(), 600);
    }

    void fileNames()
    {
        QCOMPARE(SafeFileName("a/b:c?"), "a-b_c");
        QCOMPARE(SafeFileName("*\\1*2?3\"4<5>6+7|8%9!0@"), "-1 2 3 4 5 6 7 8 9 0");
    }

    void xmlEntities_data()
    {
        QTest::addColumn<QString>("xml");
        QTest::addColumn<QString>("text");
        QTest::newRow("all") << "&lt;&gt;&amp;&apos;&quot;"
                             << "<>&'\"";
        QTest::newRow("numbers") << "&#60;&#62;&#38;&#39;&#34;"
                                 << "<>&'\"";
        QTest::newRow("upper case") << "&QUOT;&Amp;"
                                    << "\"&";
        QTest::newRow("a quote encoded twice") << "&amp;quot;"
                                               << "\"";
        QTest::newRow("a bracket encoded twice") << "&amp;lt;"
                                                 << "&lt;";
    }
    void xmlEntities()
    {
        QFETCH(QString, xml);
        QTEST(XMLtoString(xml), "text");
    }

    void textInXml()
    {
        QCOMPARE(escapedForXml("ООО \"A&B\" <'1'> &lt;"),
                 "ООО &quot;A&amp;B&quot; &lt;&apos;1&apos;&gt; &amp;lt;");
    }

    void wrapping()
    {
        const QString indent = "\r\n" + QString(40, ' ');
        const auto x = [](int count) { return QString(count, 'x'); };
        QCOMPARE(WrapInfoLine(x(87)), x(87));
        QCOMPARE(WrapInfoLine(x(200)), x(87) + indent + x(47) + indent + x(47) + indent + x(19));
        QCOMPARE(WrapInfoLine(x(87) + "  " + x(46) + " y"),
                 x(87) + indent + ' ' + x(46) + indent + 'y');
    }

    void fieldsBetweenSemicolons()
    {
        QCOMPARE(separatedFields(u"1;\"a;b\";\"Шина \"\"Зима\"\"\";d\"e;"),
                 QStringList({"1", "a;b", "Шина \"Зима\"", "d\"e", ""}));
    }
};

REGISTER_TEST(TestText)
#include "test_text.moc"
