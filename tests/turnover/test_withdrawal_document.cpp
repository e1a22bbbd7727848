#include "withdrawal_document.h"

#include "quoted.h"
#include "test_registry.h"
#include "withdrawal_reasons.h"

#include <QTest>

/// Both documents of each reason, written out by hand.
class TestWithdrawalDocument : public QObject
{
    Q_OBJECT

    /// Everything is filled in, so that a document that tells too much is noticed.
    static Withdrawal sample(const QString &reason, const QString &kind)
    {
        return {.inn = "7700000016",
                .reason = reason,
                .date = {2026, 3, 5},
                .document = {.kind = kind,
                             .number = "12/\"А\"",
                             .date = {2026, 2, 1},
                             .name = "Акт <1> & 2"},
                .buyerInn = "7707083893",
                .countryCode = "051",
                .importerId = "12345678",
                .explanation = "Кража \"2\" шин",
                .products = {{"0104601234567893215a\"b<&", 125050}, {"B", 0}}};
    }

private slots:
    void documents_data()
    {
        QTest::addColumn<QString>("kind");
        QTest::addColumn<QByteArray>("action");
        QTest::addColumn<QByteArray>("members"); // behind the date, with a comma each
        QTest::addColumn<bool>("sendsPrice");
        QTest::addColumn<QByteArray>("head"); // of the file, behind the date
        QTest::addColumn<bool>("filesPrice");
        QTest::addColumn<QByteArray>("lines"); // of a product, behind code and price

        const QByteArray dateAndNumber =
            "'document_date':'2026-02-01','document_number':'12/\\'А\\'',";
        const auto paper = [&](const char *type) {
            return dateAndNumber + "'document_type':'" + type + "\",";
        };
        const QByteArray other = paper("OTHER") + "'primary_document_custom_name':'Акт <1> & 2',";
        const QByteArray buyer = "'buyer_inn':'7707083893',";
        const auto paperLines = [](const char *type) {
            return QByteArray("<primary_document_number>12/&quot;А&quot;"
                              "</primary_document_number>\r\n"
                              "<primary_document_date>2026-02-01</primary_document_date>\r\n"
                              "<primary_document_type>") +
                   type + "</primary_document_type>\r\n";
        };
        const QByteArray otherLines = paperLines("OTHER") +
                                      "<primary_document_custom_name>Акт &lt;1&gt; &amp; 2"
                                      "</primary_document_custom_name>\r\n";
        const QByteArray buyerLine = "<buyer_inn>7707083893</buyer_inn>\r\n";
        const QByteArray contract = "'state_contract_id':'Кража \\'2\\' шин',";
        const QByteArray contractLine = "<state_contract_id>Кража &quot;2&quot; шин"
                                        "</state_contract_id>\r\n";
        const QByteArray none;
        const QString named = "Прочее";

        const auto add = [](const char *reason) -> QTestData & { return QTest::newRow(reason); };
        add("Розничная реализация") << "Кассовый чек" << QByteArray("RETAIL") << paper("RECEIPT")
                                    << true << none << true << paperLines("RECEIPT");
        add("Розничная реализация/2")
            << "Товарный чек" << QByteArray("RETAIL") << paper("SALES_RECEIPT") << true << none
            << true << paperLines("SALES_RECEIPT");
        add("Розничная реализация/3")
            << named << QByteArray("RETAIL") << other << true << none << true << otherLines;
        add("Демонстрационные образцы")
            << "" << QByteArray("BY_SAMPLES") << none << true << none << true << none;
        add("Дистанционная продажа")
            << "" << QByteArray("DISTANCE") << none << true << none << true << none;
        add("Реализация через вендинговый аппарат")
            << "" << QByteArray("VENDING") << none << false << none << true << none;
        add("Использование для собственных нужд") << named << QByteArray("OWN_USE") << buyer + other
                                                  << true << buyerLine << false << otherLines;
        add("Безвозмездная передача")
            << "Товарная накладная" << QByteArray("DONATION") << buyer + paper("CONSIGNMENT_NOTE")
            << false << buyerLine << false << paperLines("CONSIGNMENT_NOTE");
        add("Безвозмездная передача/2") << named << QByteArray("DONATION") << buyer + other << false
                                        << buyerLine << false << otherLines;
        add("Продажа по сделке с государственной тайной")
            << "Не указывается" << QByteArray("STATE_SECRET") << contract << false << contractLine
            << false << none;
        add("Продажа по государственному контракту")
            << "Не указывается" << QByteArray("STATE_CONTRACT") << contract << false << contractLine
            << false << none;
        add("Экспорт за пределы стран ЕАЭС")
            << "Таможенная декларация" << QByteArray("BEYOND_EEC_EXPORT")
            << paper("CUSTOMS_DECLARATION") << false << none << false
            << paperLines("CUSTOMS_DECLARATION");
        add("Трансграничная продажа в страны ЕАЭС")
            << "Не указывается" << QByteArray("EAS_TRADE")
            << QByteArray("'destination_country_code':'051','importer_id':'12345678',") << false
            << none << false << none;
        add("Утрата") << named << QByteArray("LOSS") << other << false << none << false
                      << otherLines;
        add("Уничтожение") << "Акт уничтожения" << QByteArray("DESTRUCTION")
                           << paper("DESTRUCTION_ACT") << false << none << false
                           << paperLines("DESTRUCTION_ACT");
        add("Конфискация") << "Товарная накладная" << QByteArray("CONFISCATION")
                           << paper("CONSIGNMENT_NOTE") << false << none << false
                           << paperLines("CONSIGNMENT_NOTE");
        add("Конфискация/2") << "Универсальный передаточный документ" << QByteArray("CONFISCATION")
                             << paper("UTD") << false << none << false << paperLines("UTD");
        add("Другое") << named << QByteArray("OTHER")
                      << "'withdrawal_type_other':'Кража \\'2\\' шин'," + other << false
                      << QByteArray("<withdrawal_type_other>Кража &quot;2&quot; шин"
                                    "</withdrawal_type_other>\r\n")
                      << false << otherLines;
        add("Утилизация") << named << QByteArray("UTILIZATION") << other << false << none << false
                          << otherLines;
        add("Возврат физическому лицу")
            << named << QByteArray("RETURN") << other << false << none << false << otherLines;
        add("Истечение срока годности")
            << named << QByteArray("EXPIRY") << other << false << none << false << none;
        add("Использование для медицинского применения")
            << named << QByteArray("MEDICAL_USE") << other << false << none << false << none;
        add("Использование для производственных целей")
            << "Электронный сертификат" << QByteArray("PRODUCTION_USE")
            << buyer + paper("DIGITAL_CERTIFICATE") << false << none << false << none;
        add("Использование для производственных целей/2")
            << "Акт протезно-ортопедического изделия" << QByteArray("PRODUCTION_USE")
            << buyer + paper("ORTHOPEDIC_PRODUCT_ACT") << false << none << false << none;
    }
    void documents()
    {
        QFETCH(QString, kind);
        QFETCH(QByteArray, action);
        QFETCH(QByteArray, members);
        QFETCH(bool, sendsPrice);
        QFETCH(QByteArray, head);
        QFETCH(bool, filesPrice);
        QFETCH(QByteArray, lines);
        const QString reason = QString::fromUtf8(QTest::currentDataTag()).section('/', 0, 0);
        const Withdrawal withdrawal = sample(reason, kind);

        const auto cost = [&](const char *kopecks) {
            return sendsPrice ? QByteArray(",'product_cost':'") + kopecks + "'" : QByteArray();
        };
        QCOMPARE(turnoverDocument(withdrawal).bytes,
                 quoted("{'inn':'7700000016','action':'" + action +
                        "','action_date':'2026-03-05'," + members +
                        "'products':[{'cis':'0104601234567893215a\\'b<&'" + cost("125050") +
                        "},{'cis':'B'" + cost("0") + "}]}"));

        const auto costLine = [&](const char *kopecks) {
            return filesPrice ? QByteArray("<cost>") + kopecks + "</cost>\r\n" : QByteArray();
        };
        QCOMPARE(uploadFile(withdrawal),
                 "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\r\n"
                 "<withdrawal version=\"8\">\r\n"
                 "<trade_participant_inn>7700000016</trade_participant_inn>\r\n"
                 "<withdrawal_type>" +
                     action +
                     "</withdrawal_type>\r\n"
                     "<withdrawal_date>2026-03-05</withdrawal_date>\r\n" +
                     head +
                     "<products_list>\r\n"
                     "<product>\r\n"
                     "<cis><![CDATA[0104601234567893215a\"b<&]]></cis>\r\n" +
                     costLine("125050") + lines +
                     "</product>\r\n"
                     "<product>\r\n"
                     "<cis><![CDATA[B]]></cis>\r\n" +
                     costLine("0") + lines +
                     "</product>\r\n"
                     "</products_list>\r\n"
                     "</withdrawal>\r\n");
    }

    void buyerIsLeftOutWhenNobodyNamesHim()
    {
        Withdrawal ownUse = sample("Использование для собственных нужд", "Прочее");
        ownUse.buyerInn.clear();
        QVERIFY(!turnoverDocument(ownUse).bytes.contains("buyer_inn"));
        QVERIFY(!uploadFile(ownUse).contains("buyer_inn"));
    }

    void everyReasonHasItsCode()
    {
        QSet<QString> codes;
        for (const WithdrawalReason &reason : withdrawalReasons()) {
            codes << reason.code;
            for (const QString &kind : reason.documentKinds) {
                const PrimaryDocument document = {.kind = kind};
                QCOMPARE(document.typeCode().isEmpty(), !reason.documentNumber);
            }
        }
        QCOMPARE(codes.size(), 23);
        QVERIFY(!codes.contains(QString()));
    }

    void cancellation()
    {
        QCOMPARE(gtinWithdrawalCancellation("7700000016", "a-1").bytes,
                 quoted("{'inn':'7700000016','lk_gtin_receipt_id':'a-1','version':1}"));
    }
};

REGISTER_TEST(TestWithdrawalDocument)
#include "test_withdrawal_document.moc"
