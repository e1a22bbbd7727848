#include "utilisation_reports.h"

#include "operator_exchange.h"
#include "places_of_activity.h"
#include "practice_server.h"
#include "quoted.h"
#include "report_texts.h"
#include "test_registry.h"
#include "test_state.h"

namespace
{
/// JSON written with ' for ".
const ProductGroup &groupOf(const QString &code)
{
    const QList<ProductGroup> &groups = productGroups();
    return *std::find_if(groups.begin(), groups.end(),
                         [&](const ProductGroup &group) { return group.code == code; });
}
} // namespace

class TestUtilisationReports : public QObject
{
    Q_OBJECT

    struct World : TestState {
        World()
        {
            server.writeHosts(state->settings);
            exchange.station().setOmsId("oms");
            exchange.station().setClientToken("token");
        }
        PracticeServer server;
        std::unique_ptr<ProgramState> state = start();
        OperatorExchange exchange{*state};
    };

private slots:
    void bodies_data()
    {
        QTest::addColumn<QString>("group");
        QTest::addColumn<QByteArray>("attributes");

        QTest::newRow("tires") << "tires" << quoted("{'productionDate':'2025-01-31'}");
        QTest::newRow("bicycle") << "bicycle" << quoted("{'productionDate':'2025-01-31'}");
        QTest::newRow("antiseptic") << "antiseptic" << quoted("{'productionDate':'2025-01-31'}");
        QTest::newRow("toys")
            << "toys" << quoted("{'productionDate':'2025-01-31','expirationDate':'2026-02-01'}");
        QTest::newRow("autofluids")
            << "autofluids"
            << quoted("{'productionDate':'2025-01-31','expirationDate':'2026-02-01'}");
        QTest::newRow("bio") << "bio"
                             << quoted(
                                    "{'productionDate':'2025-01-31','expirationDate':'2026-02-01',"
                                    "'vetisGuid':'a-place'}");
        QTest::newRow("wheelchairs")
            << "wheelchairs"
            << quoted("{'productionDate':'2025-01-31','expirationDate':'2026-02-01',"
                      "'batchNumber':'№ 5\\'A\\'',"
                      "'seriesNumber':'C\\\\1'}");
    }
    void bodies()
    {
        QFETCH(QString, group);
        QFETCH(QByteArray, attributes);
        const QStringList codes = {"0104601234567893215a\"b\x1D"
                                   "91FFD0",
                                   "second"};
        const QByteArray sntins =
            quoted("'sntins':['0104601234567893215a\\'b\\u001d91FFD0','second']");
        QCOMPARE(utilisationBody(groupOf(group), {.codes = codes,
                                                  .productionDate = QDate(2025, 1, 31),
                                                  .expirationDate = QDate(2026, 2, 1),
                                                  .vetisGuid = "a-place",
                                                  .batchNumber = "№ 5\"A\"",
                                                  .seriesNumber = "C\\1"}),
                 quoted("{'productGroup':'") + group.toUtf8() + quoted("',") + sntins +
                     quoted(",'attributes':") + attributes + "}");
        QCOMPARE(dropoutBody(groupOf(group), DropoutReason(11), codes),
                 quoted("{'productGroup':'") + group.toUtf8() +
                     quoted("','dropoutReason':'CONFISCATION',") + sntins + "}");
    }

    void fieldsLeftEmptyAreLeftOut()
    {
        QCOMPARE(utilisationBody(groupOf("wheelchairs"), {.codes = {"code"},
                                                          .productionDate = QDate(2025, 1, 31),
                                                          .expirationDate = QDate(2026, 2, 1),
                                                          .seriesNumber = "7"}),
                 quoted("{'productGroup':'wheelchairs','sntins':['code'],"
                        "'attributes':"
                        "{'productionDate':'2025-01-31','expirationDate':'2026-02-01',"
                        "'seriesNumber':'7'}}"));
    }

    void stationCodesHaveTexts()
    {
        QCOMPARE(ReportStatus("PARTIALLY"), "Отчет обработан частично");
        QCOMPARE(ReportStatus(""), "Ошибка в запросе");
        QCOMPARE(ReportStatus("NEW"), "Неизвестный статус (NEW)");
        QCOMPARE(DropoutReason(0), "DEFECT");
        QCOMPARE(DropoutReason(12), "OWN_USE_EXCISE");
        QCOMPARE(DropoutReason(-1) + DropoutReason(13), "");
        QCOMPARE(KvitStatus(0, "whatever"), "Обработка кода завершена успешно");
        QCOMPARE(KvitStatus(1, "Code has already been utilised"), "Код был нанесен ранее");
        QCOMPARE(KvitStatus(1, "whatever") + KvitStatus(5, "Duplicate"), "");
        QCOMPARE(KvitStatus(41, "Tariff 3 is not supported by product group tires"),
                 "В отчете о нанесении указан тип тарифа, не поддерживаемый для данной ТГ");
    }

    void receiptIsReadAsText()
    {
        const Receipt receipt = readReceipt(
            *parseJson(quoted("{'results':[{'code':'0','description':'OK','operations':["
                              "{'operationType':'RNMS_GIS_PROCESSED','docId':'first'}]},"
                              "{'code':'9','description':'Not yours','operations':["
                              "{'operationType':'RNMS_GIS_PROCESSED','docId':'last'},"
                              "{'operationType':'SUZ_ACCEPTED','docId':'other'}]}]}")));
        QCOMPARE(receipt.text, "(0) OK\r\nОбработка кода завершена успешно"
                               "(9) Not yours\r\nУОТ не является владельцем КМ");
        QCOMPARE(receipt.documentId, "last");

        const Receipt broken = readReceipt(
            *parseJson(quoted("{'results':[{'code':'0','description':'OK','operations':["
                              "{'operationType':'RNMS_GIS_PROCESSED','docId':'first'}]},"
                              "{'code':'abc','description':'?'}]}")));
        QCOMPARE(broken.text, "Ошибка обработки ответа");
        QCOMPARE(broken.documentId, "first");
        QCOMPARE(readReceipt(Json()).text, "Ошибка обработки ответа");
    }

    void refusalsAreExplained()
    {
        World world;
        const PracticeReply refusal{
            400, quoted("{'globalErrors':[{'error':'one'},"
                        "{'error':'two'}],"
                        "'fieldErrors':[{'fieldError':'three','fieldName':'f'}]}")};
        world.server.answerNext("/api", refusal, 6);
        const QString all = "one\r\ntwo\r\nthree\r\n";
        OperatorExchange &exchange = world.exchange;
        QCOMPARE(NewReportApplication(exchange, "{}").message,
                 "Ошибка создания отчета о нанесении (400):\r\n" + all);
        QCOMPARE(KillReportApplication(exchange, "{}").message,
                 "Ошибка создания отчета о отбраковке (400):\r\n" + all);
        QCOMPARE(ReportInfo(exchange, "id").message,
                 "Ошибка получения статуса отчета о нанесении (400) \r\n" + all);
        QCOMPARE(GetReceipts(exchange, "id").message,
                 "Ошибка получения квитанции отчета о нанесении (400):\r\n" + all);
        QCOMPARE(GetDocument(exchange, "id", "doc").message,
                 "Ошибка получения квитанции отчета о нанесении (400):\r\n" + all);
        QCOMPARE(GetModSUZ(exchange).message, "Ошибка (400) при выполнении запроса: \r\n" + all);

        // Sent, perhaps, but nobody can follow it.
        world.server.answerNext("/api", {200, "<html>"});
        const ReportAnswer lost = NewReportApplication(exchange, "{}");
        QCOMPARE(lost.text, "");
        QVERIFY(lost.message.contains("мог быть принят"));
        world.server.disturbNext("/api", PracticeServer::Trouble::HangUp);
        QVERIFY(KillReportApplication(exchange, "{}").message.contains("мог быть принят"));
        world.server.answerNext("/api", {200, "<html>"});
        QVERIFY(!GetDocument(exchange, "id", "doc").message.isEmpty());
        world.server.answerNext("/api", {200, "<html>"});
        QVERIFY(!ReportInfo(exchange, "id").message.isEmpty());
    }

    void idsCannotChangeTheAddress()
    {
        World world;
        GetDocument(world.exchange, "a&b", "c d");
        QCOMPARE(world.server.requests().constLast().target,
                 "/api/v3/receipts/document?resultDocId=a%26b&docId=c%20d&omsId=oms");
    }

    void onlyPlacesForFoodSupplementsAreOffered()
    {
        World world;
        world.server.answerNext("/api/v3/mod", {200, quoted("{'manufactureInfo':[{'groupId':17,"
                                                            "'vetisGuid':'a'},"
                                                            "{'groupId':5,"
                                                            "'vetisGuid':'b'},"
                                                            "{'groupId':17,"
                                                            "'vetisGuid':'c'}]}")});
        QCOMPARE(GetModSUZ(world.exchange).vetisGuids, QStringList({"a", "c"}));
        QCOMPARE(world.server.requests().constLast().target,
                 "/api/v3/mod?omsId=oms&productGroup=tires");

        world.server.answerNext("/api/v3/mod", {200, quoted("{'manufactureInfo':[]}")});
        QVERIFY(GetModSUZ(world.exchange).isMissing);
    }
};

REGISTER_TEST(TestUtilisationReports)

#include "test_utilisation_reports.moc"
