/*
 * Checks how a company's name is found by its INN: reading the XML answer, remembering names,
 * escaping the request and storing the token. companyName is tested on its own; the rest goes
 * through Suggestions, which joins a lookup to a practice server that knows one name. Hosts and
 * token have to be in the settings before a lookup can succeed.
 */
#include "test_registry.h"

#include "company_lookup.h"
#include "exchange_log.h"
#include "http_client.h"
#include "practice_server.h"
#include "settings.h"

namespace
{
const QString lookupPath = "/suggestions/api/4_1/rs/findById/party";

// Puts a bare short form and a value beside the name element, so a reader that takes the first
// element with a similar tag would return the wrong text.
QByteArray answer(const QByteArray &names)
{
    return "<SuggestResponse><suggestions><value>x</value><data><opf><short>ООО</short></"
           "opf><name>" +
           names + "</name></data></suggestions></SuggestResponse>";
}

/// A service that knows one company, and a program that asks it.
struct Suggestions {
    PracticeServer server;
    QTemporaryDir folder;
    Settings settings{folder.filePath("Gondavel.ini")};
    ExchangeLog log{folder.filePath("GridLog.txt")};
    HttpClient http{log};
    CompanyLookup lookup{http, settings};

    Suggestions()
    {
        server.handle("POST", lookupPath, [](const PracticeRequest &) {
            return PracticeReply{200, answer("<short_with_opf>ООО Шина</short_with_opf>")};
        });
    }
};
} // namespace

class TestCompanyLookup : public QObject
{
    Q_OBJECT

private slots:
    void nameOfAnswer_data()
    {
        QTest::addColumn<QByteArray>("xml");
        QTest::addColumn<QString>("name");
        QTest::newRow("short") << answer("<full_with_opf>Общество</full_with_opf>"
                                         "<short_with_opf>ООО \"Шина &amp; Ко\"</short_with_opf>")
                               << "ООО \"Шина & Ко\"";
        // An empty short name counts as missing, and the full one steps in.
        QTest::newRow("full only") << answer("<short_with_opf/><full_with_opf>ИП Круг"
                                             "</full_with_opf>")
                                   << "ИП Круг";
        QTest::newRow("nothing found") << QByteArray("<SuggestResponse/>") << "";
        QTest::newRow("broken off") << QByteArray("<SuggestResponse><sugg") << "";
    }
    void nameOfAnswer()
    {
        QFETCH(QByteArray, xml);
        QTEST(companyName(xml), "name");
    }

    void asksOnceAndSafely()
    {
        Suggestions suggestions;
        PracticeServer &server = suggestions.server;
        Settings &settings = suggestions.settings;
        CompanyLookup &lookup = suggestions.lookup;

        QVERIFY(!lookup.missingSetting().isEmpty());
        // Without a token no request goes out, which the count of 1 further down confirms.
        QCOMPARE(lookup.SearchNameFromINN("7700000016"), "");
        server.writeHosts(settings);
        settings.WriteSecret("Suggestions", "Token", "abc");
        QCOMPARE(lookup.missingSetting(), "");

        QCOMPARE(lookup.SearchNameFromINN("7700000016"), "ООО Шина");
        QCOMPARE(lookup.SearchNameFromINN("7700000016"), "ООО Шина");
        // Two lookups of the same INN make one request; the second name comes from memory.
        QCOMPARE(server.requests(lookupPath).size(), 1);
        QCOMPARE(server.requests(lookupPath).first().header("Authorization"), "Token abc");

        // The INN goes into the XML escaped, so markup in it stays text and can't add a second
        // query.
        lookup.SearchNameFromINN("1</query><query>2");
        QCOMPARE(server.requests(lookupPath).last().body,
                 "<req><query>1&lt;/query&gt;&lt;query&gt;2</query></req>");

        // A refusal is not remembered as "no name".
        server.answerNext(lookupPath, {500, ""});
        QCOMPARE(lookup.SearchNameFromINN("7700000023"), "");
        // The prepared 500 is used up, so the same INN is asked again and now finds its name.
        QCOMPARE(lookup.SearchNameFromINN("7700000023"), "ООО Шина");
    }

    void typedTokenIsEncryptedOnceItWorks()
    {
        Suggestions suggestions;
        PracticeServer &server = suggestions.server;
        Settings &settings = suggestions.settings;
        CompanyLookup &lookup = suggestions.lookup;
        server.writeHosts(settings);
        // Written as plain text, the way a user would type it into the file, unlike WriteSecret in
        // the test above.
        settings.WriteString("Suggestions", "Token", "typed token");

        // Whoever mistyped it must be able to read and mend it.
        server.answerNext(lookupPath, {403, ""});
        lookup.SearchNameFromINN("7700000016");
        QCOMPARE(settings.ReadString("Suggestions", "Token"), "typed token");

        // The first INN succeeds with the typed token, after which the file no longer shows it.
        // The second proves that the stored form is read back as the same token.
        for (const QString &inn : QStringList{"7700000016", "7700000023"}) {
            QCOMPARE(lookup.SearchNameFromINN(inn), "ООО Шина");
            QCOMPARE(server.requests(lookupPath).last().header("Authorization"),
                     "Token typed token");
            QFile file(suggestions.folder.filePath("Gondavel.ini"));
            QVERIFY(file.open(QIODevice::ReadOnly));
            QVERIFY(!file.readAll().contains("typed token"));
        }
    }
};

REGISTER_TEST(TestCompanyLookup)
#include "test_company_lookup.moc"
