#include "correction_document.h"
#include "eaeu_shipment.h"
#include "product_group.h"
#include "quoted.h"
#include "remark_document.h"
#include "test_registry.h"

#include <QTest>

/// Whole documents, as the operator takes them. Nothing that is typed can change their structure.
class TestDocumentBodies : public QObject
{
    Q_OBJECT

private slots:
    void bytes_data()
    {
        QTest::addColumn<QByteArray>("made");
        QTest::addColumn<QByteArray>("expected");
        const QDate day(2025, 3, 4);
        const QStringList codes = {"0104601234567893215\"0000000001", "046012345678901234"};

        QTest::newRow("correction, everything")
            << turnoverDocument(
                   Correction{
                       .participantInn = "7700000016",
                       .codes = codes,
                       .customsCode = "4011100009",
                       .productionDate = day,
                       .expirationDate = QDate(2027, 12, 31),
                       .vsd = "5a1e",
                       .emissionType = 2,
                       .permits = {{"Сертификат соответствия", "RU \"A\",\"x\":1", "04.03.2025"},
                                   {"Декларация о соответствии", "B", "05.03.2025"},
                                   {"Свидетельство о гос. регистрации", "C", "----------"}},
                       .replacesPermits = true})
                   .bytes
            << quoted("{'participantInn':'7700000016','codes':[{"
                      "'code':['0104601234567893215\\'0000000001','046012345678901234'],"
                      "'tnved':'4011100009','productionDate':'2025-03-04',"
                      "'expirationDate':'2027-12-31','vsd':'5a1e','emissionType':2,"
                      "'permitDocsOperation':1,'permitDocs':["
                      "{'permitDocNumber':'RU "
                      "\\'A\\',\\'x\\':1','permitDocDate':'04.03.2025','permitDocType':1},"
                      "{'permitDocNumber':'B','permitDocDate':'05.03.2025','permitDocType':2},"
                      "{'permitDocNumber':'C','permitDocDate':'----------','permitDocType':4}]}]}");
        QTest::newRow("correction, one fact")
            << turnoverDocument(Correction{.participantInn = "7700000016",
                                           .codes = codes.first(1),
                                           .emissionType = 1})
                   .bytes
            << quoted("{'participantInn':'7700000016','codes':[{"
                      "'code':['0104601234567893215\\'0000000001'],'emissionType':1}]}");

        Remark remark{.participantInn = "7700000016",
                      .date = day,
                      .causeCode = RemarkCauseCode("Испорчен или утерян"),
                      .permit = PermitDocument{"Декларация о соответствии", "ЕАЭС <1> & \"2\"",
                                               QDate(2024, 1, 2)},
                      .products = {{"0104601234567893215000000000001", codes.first(), "4011100009"},
                                   {{}, codes.last(), "4011100003"}}};
        QTest::newRow("remark")
            << turnoverDocument(remark).bytes
            << quoted("{'participant_inn':'7700000016','remarking_date':'2025-03-04',"
                      "'remarking_cause':'KM_SPOILED','products':["
                      "{'last_uin':'0104601234567893215000000000001',"
                      "'new_uin':'0104601234567893215\\'0000000001',"
                      "'remarking_date':'2025-03-04','certificate_document_data':["
                      "{'certificate_type':'CONFORMITY_DECLARATION',"
                      "'certificate_date':'2024-01-02',"
                      "'certificate_number':'ЕАЭС <1> & \\'2\\''}],'tnved_10':'4011100009'},"
                      "{'new_uin':'046012345678901234','remarking_date':'2025-03-04',"
                      "'certificate_document_data':["
                      "{'certificate_type':'CONFORMITY_DECLARATION',"
                      "'certificate_date':'2024-01-02',"
                      "'certificate_number':'ЕАЭС <1> & \\'2\\''}],'tnved_10':'4011100003'}]}");
        remark.products.removeLast();
        QTest::newRow("remark, upload file")
            << uploadFile(remark)
            << QByteArrayList(
                   {"<?xml version=\"1.0\" encoding=\"UTF-8\"?>",
                    "<remark version=\"7\">",
                    "    <trade_participant_inn>7700000016</trade_participant_inn>",
                    "    <remark_date>2025-03-04</remark_date>",
                    "    <remark_cause>KM_SPOILED</remark_cause>",
                    "    <products_list>",
                    "        <product>",
                    "            <last_ki><![CDATA[0104601234567893215000000000001]]></last_ki>",
                    "            <new_ki><![CDATA[0104601234567893215\"0000000001]]></new_ki>",
                    "            <tnved_code_10>4011100009</tnved_code_10>",
                    "            <remark_date>2025-03-04</remark_date>",
                    "      <certificate_document_data>",
                    "      <product>",
                    "      <certificate_type>CONFORMITY_DECLARATION</certificate_type>",
                    "      <certificate_number>ЕАЭС &lt;1&gt; &amp; "
                    "&quot;2&quot;</certificate_number>",
                    "      <certificate_date>2024-01-02</certificate_date>",
                    "      </product>",
                    "      </certificate_document_data>",
                    "        </product>",
                    "    </products_list>",
                    "</remark>",
                    ""})
                   .join("\r\n");

        EaeuShipment shipment{.senderInn = "7700000016",
                              .receiverId = "190000001",
                              .receiverGln = "4810000000001",
                              .number = "7\"/1",
                              .date = day,
                              .transferDate = day.addDays(1),
                              .codes = codes};
        QTest::newRow("shipment to Belarus")
            << turnoverDocument(shipment).bytes
            << quoted("{'sender_inn':'7700000016','receiver_inn':'190000001',"
                      "'receiver_country_code':'112','receiver_gln':'4810000000001',"
                      "'document_num':'7\\'/1','document_date':'2025-03-04',"
                      "'transfer_date':'2025-03-05','products':["
                      "{'cis':'0104601234567893215\\'0000000001'},"
                      "{'cis':'046012345678901234'}]}");
        shipment.country = EaeuShipment::Country::Kazakhstan;
        shipment.codes.removeFirst();
        QTest::newRow("shipment to Kazakhstan")
            << turnoverDocument(shipment).bytes
            << quoted("{'sender_inn':'7700000016','receiver_inn':'190000001',"
                      "'receiver_country_code':'398','document_num':'7\\'/1',"
                      "'document_date':'2025-03-04','transfer_date':'2025-03-05',"
                      "'products':[{'cis':'046012345678901234'}]}");
    }
    void bytes()
    {
        QFETCH(QByteArray, made);
        QFETCH(QByteArray, expected);
        QCOMPARE(QString::fromUtf8(made), QString::fromUtf8(expected));
    }

    void everyCauseHasItsCode()
    {
        for (const ProductGroup &group : productGroups()) {
            for (const QString &cause : group.remarkReasons)
                QVERIFY2(!RemarkCauseCode(cause).isEmpty(), qPrintable(cause));
        }
    }
};

REGISTER_TEST(TestDocumentBodies)
#include "test_document_bodies.moc"
