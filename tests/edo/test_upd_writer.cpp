#include "upd_writer.h"

#include "test_registry.h"
#include "text.h"
#include "upd_check.h"
#include "upd_lines.h"
#include "upd_reader.h"
#include "upd_samples.h"

#include <QDateTime>
#include <QTest>

/// Documents as the tax service defines them: written, and read back.
class TestUpdWriter : public QObject
{
    Q_OBJECT

    static inline const QString item = "0104601234567893215a'b<&\"c4567";
    static inline const QString groupPackage = "0104601234567893217654321";
    static inline const QString package = "146012345678900007";

    static UpdFile write(const UpdDocument &document)
    {
        return writeUpd(document, "0f8c", QDateTime({2026, 3, 6}, {9, 5, 7}));
    }

private slots:
    void documents_data()
    {
        QTest::addColumn<bool>("is503");
        QTest::addColumn<QVector<UpdCode>>("listed");
        QTest::addColumn<QString>("goods");

        const QVector<UpdCode> pieces = {{UpdCode::Item, item},
                                         {UpdCode::GroupPackage, groupPackage}};
        const QVector<UpdCode> boxes = {{UpdCode::TransportPackage, package}};
        const QString codes = "     <НомСредИдентТов>\n"
                              "      <КИЗ>0104601234567893215a'b&lt;&amp;&quot;c4567</КИЗ>\n"
                              "     </НомСредИдентТов>\n"
                              "     <НомСредИдентТов>\n"
                              "      <НомУпак>0104601234567893217654321</НомУпак>\n"
                              "     </НомСредИдентТов>\n"
                              "    </ДопСведТов>";
        const QString packages = " КодТов=\"04601234567893\">\n"
                                 "     <НомСредИдентТов ИдентТрансУпак=\"146012345678900007\"/>\n"
                                 "    </ДопСведТов>";
        const QString goods503 = "    <ДопСведТов ПрТовРаб=\"1\"";
        const QString goods501 = "    <ДопСведТов ПрТовРаб=\"1\" НаимЕдИзм=\"шт\"";
        QTest::newRow("5.03, codes") << true << pieces << goods503 + ">\n" + codes;
        QTest::newRow("5.03, a package a line") << true << boxes << goods503 + packages;
        QTest::newRow("5.01, codes") << false << pieces << goods501 + ">\n" + codes;
        QTest::newRow("5.01, a package a line") << false << boxes << goods501 + packages;
    }

    void documents()
    {
        QFETCH(const bool, is503);
        QFETCH(const QVector<UpdCode>, listed);
        QFETCH(const QString, goods);

        UpdDocument document = is503 ? document503() : document501();
        document.lines.first().codes = listed;

        const UpdFile file = write(document);
        QString expected = QString::fromUtf8(is503 ? sample503 : sample501);
        expected.replace("@goods", goods);
        QCOMPARE(fromWindows1251(file.xml), expected);
        QCOMPARE(file.name, expected.section('"', 5, 5) + ".xml");

        const std::optional<UpdDocument> read = readUpd(file.xml);
        QVERIFY(read);
        QCOMPARE(read->lines.first().codes.size(), document.lines.first().codes.size());
        if (is503) // the older format doesn't tell everything
            QCOMPARE(fromWindows1251(write(*read).xml), expected);
    }

    /// The format allows no empty value: what is missing is left out, or keeps the document from
    /// being made.
    void nothingIsWrittenEmpty()
    {
        UpdDocument whole = document503();
        whole.seller.ogrn = "1027700132195";
        for (UpdLine &line : whole.lines) {
            line.codes = {{UpdCode::TransportPackage, package}};
            setPrice(line, 100, PriceKind::WithoutVat);
        }
        const auto partyTexts = [](UpdParty &party) {
            UpdAddress &address = party.address;
            return QList{&party.inn,          &party.kpp,
                         &party.name,         &party.ogrn,
                         &party.edoId,        &party.person.surname,
                         &party.person.name,  &party.person.patronymic,
                         &address.text,       &address.index,
                         &address.regionCode, &address.region,
                         &address.city,       &address.street,
                         &address.house,      &address.block};
        };
        const auto texts = [&](UpdDocument &document) {
            UpdLine &line = document.lines.first();
            return partyTexts(document.seller) + partyTexts(document.buyer) +
                   QList{&document.number, &document.basis.name, &document.basis.number,
                         &line.gtin,       &line.name,           &line.unit,
                         &line.vatRate,    &line.productCode,    &line.article};
        };
        for (const UpdFormat format : {UpdFormat::V501, UpdFormat::V503}) {
            for (const UpdFunction function : {UpdFunction::Invoice, UpdFunction::Deed}) {
                whole.format = format;
                whole.function = function;
                QVERIFY(!updFault(whole, false));
                for (qsizetype i = 0; i < texts(whole).size(); ++i) {
                    UpdDocument document = whole;
                    texts(document).at(i)->clear();
                    const QString xml = fromWindows1251(write(document).xml);
                    QVERIFY2(updFault(document, false) || !xml.contains("=\"\""), qPrintable(xml));
                }
            }
        }
    }

    void noticesOfBuyoutListNoCodes()
    {
        UpdDocument document = document503();
        document.buyout = true;
        document.lines.first().codes = {{UpdCode::Item, item}};
        const UpdFile file = write(document);
        QVERIFY(file.name.endsWith("_0f8c_0_0_0_0_0_00.xml"));
        QVERIFY(!file.xml.contains(toWindows1251(u"КИЗ")));
    }

    /// Each product has the marketplace's own number, in documents for it alone.
    void ozonIds()
    {
        UpdDocument document = document503();
        document.buyer.inn = "7704217370";
        const QByteArray id =
            toWindows1251(u"<ИнфПолФХЖ2 Значен=\"лишний\" Идентиф=\"ID товара\"/>");
        const UpdFile file = write(document);
        QCOMPARE(file.xml.count(id), 1);
        QCOMPARE(readUpd(file.xml)->lines.last().ozonId, "лишний");
    }

    /// A character that windows-1251 lacks, and one that no XML file can hold.
    void foreignCharacters()
    {
        UpdDocument document = document503();
        document.lines.first().name = "Ø 16\u001D, №😀?";
        const UpdFile file = write(document);
        QVERIFY(file.xml.contains(toWindows1251(u"НаимТов=\"&#216; 16, №&#128512;?\"")));
        QCOMPARE(readUpd(file.xml)->lines.first().name, "Ø 16, №😀?");
    }
};

REGISTER_TEST(TestUpdWriter)
#include "test_upd_writer.moc"
