/*
 * Checks how answers of a suggestion service, given here as XML, fill a KnownParty, and how a
 * party is kept in an ini file. takeCompany and takeAddress change the party passed to them and
 * report whether the answer held anything to take, while writeParty and readParty store and
 * restore it by its INN. The PartyRole matters in reading and in writing: the head and the OGRN
 * are taken or stored for a seller but not for a buyer.
 */
#include "known_party.h"

#include "ini_file.h"
#include "test_registry.h"

#include <QTemporaryDir>
#include <QTest>

namespace
{
// Builds an answer with two suggestions, of which only the first should be used. The given parts
// land inside the first one's data as raw XML, so they must be well formed. The name carries an
// escaped ampersand to show that entities are decoded.
QByteArray company(const QString &parts)
{
    return ("<SuggestResponse><suggestions><data><name><full_with_opf>ООО \"Шины &amp; диски\"</"
            "full_with_opf></name><state><status>LIQUIDATED</status></state>" +
            parts +
            "</data></suggestions><suggestions><data><kpp>other</kpp></data></suggestions>"
            "</SuggestResponse>")
        .toUtf8();
}
} // namespace

class TestKnownParty : public QObject
{
    Q_OBJECT

private slots:
    void headOfACompany_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("name");
        QTest::newRow("three") << "Нил Анна Павловна"
                               << "Нил|Анна|Павловна";
        QTest::newRow("two") << "Нил Анна"
                             << "Нил||Анна";
        QTest::newRow("one") << "Нил"
                             << "||Нил";
        // What follows the second word goes into the patronymic as a whole, so a patronymic of two
        // words isn't cut.
        QTest::newRow("four") << "Нил Анна Мария кызы"
                              << "Нил|Анна|Мария кызы";
    }
    void headOfACompany()
    {
        QFETCH(QString, text);
        KnownParty seller;
        seller.party.inn = "7700000016";
        const QByteArray answer =
            company("<management><name>" + text + "</name></management><ogrn>1</ogrn>");
        // A liquidated company is still accepted. The status is only passed on for the caller to
        // judge.
        QVERIFY(takeCompany(seller, answer, PartyRole::Seller));
        const PersonName &head = seller.party.person;
        QTEST(head.surname + "|" + head.name + "|" + head.patronymic, "name");
        QCOMPARE(seller.party.name, "ООО \"Шины & диски\"");
        QCOMPARE(seller.status, "LIQUIDATED");
        QCOMPARE(seller.party.kpp, ""); // not that of the second one

        KnownParty buyer;
        buyer.party.inn = "7700000016";
        // The same answer is good for a buyer too, but the head and the OGRN in it are left out.
        QVERIFY(takeCompany(buyer, answer, PartyRole::Buyer));
        QCOMPARE(buyer.party.person.surname + buyer.party.ogrn, "");
    }

    void addressReplacesTheOneBefore()
    {
        KnownParty party;
        party.geo = "1,2";
        // A flat from the former address, which the new answer doesn't mention. If it stayed, the
        // new house would get a flat of another building.
        party.party.address.flat = "7";
        QVERIFY(takeAddress(party,
                            "<SuggestResponse><suggestions><data><region_kladr_id>7700000000000</"
                            "region_kladr_id><house>5</house><geo_lat>55.1</geo_lat><geo_lon>37.2</"
                            "geo_lon></data></suggestions></SuggestResponse>",
                            PartyRole::Buyer));
        // The region code is the first two digits of the long KLADR identifier: 7700000000000
        // gives 77.
        QCOMPARE(party.party.address.regionCode, "77");
        QCOMPARE(party.party.address.house, "5");
        QCOMPARE(party.party.address.flat, "");
        // Latitude goes first, then longitude, joined by a comma without a space.
        QCOMPARE(party.geo, "55.1,37.2");
        // An answer without suggestions is reported as a failure, and the address taken before
        // must survive it.
        QVERIFY(!takeAddress(party, "<SuggestResponse/>", PartyRole::Buyer));
        QCOMPARE(party.party.address.house, "5");
    }

    void settingsKeepEverything()
    {
        const QTemporaryDir folder;
        IniFile settings(folder.filePath("Gondavel.ini"));
        // Nothing is stored under this INN yet, so the party comes back with the default country
        // instead of an empty one.
        QCOMPARE(readParty(settings, "500100732259").party.address.country, "РОССИЯ");

        KnownParty party;
        party.party.inn = "500100732259";
        party.party.ogrn = "304500116000157";
        party.party.person = {"Нил", "Анна", "Павловна"};
        party.party.address.asOneLine = true;
        party.party.address.text = "Химки, дом \"5\"";
        party.status = "ACTIVE";
        QVERIFY(writeParty(settings, party, PartyRole::Buyer));
        // This has to be read before the seller is written below, because both roles share the
        // section named after the INN.
        QCOMPARE(readParty(settings, party.party.inn).party.ogrn, "");
        QVERIFY(writeParty(settings, party, PartyRole::Seller));
        const KnownParty kept = readParty(settings, party.party.inn);
        QCOMPARE(kept.party.ogrn, party.party.ogrn);
        QCOMPARE(kept.party.person.patronymic, "Павловна");
        QCOMPARE(kept.party.address.text, "Химки, дом \"5\"");
        QVERIFY(kept.party.address.asOneLine);
        QCOMPARE(kept.status, "ACTIVE");
        // Support knows the keys.
        QCOMPARE(settings.ReadString(party.party.inn, "full_adress"), "Химки, дом \"5\"");
        QCOMPARE(settings.ReadString(party.party.inn, "my_adress"), "1");
    }
};

REGISTER_TEST(TestKnownParty)
#include "test_known_party.moc"
