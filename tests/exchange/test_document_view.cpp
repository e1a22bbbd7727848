/*
 * Checks what viewDocument makes of the service's answers: which columns and rows each document
 * type gets, how head and particulars read, and what can be sent back. viewOf wraps a body into a
 * document, and shown flattens the resulting table into lines that can be compared as text. Types
 * without a usable list of goods fall back to plain text. The last test follows a delivery on to
 * the exact bytes of its acceptance.
 */
#include "document_replies.h"
#include "document_view.h"

#include "dates.h"
#include "practice_certificate.h"
#include "quoted.h"
#include "test_registry.h"

#include <QTest>

namespace
{

// The body is passed as text inside the document, not as nested JSON. Types that begin with
// RECEIPT carry it under "content", the others under "body"; LK_RECEIPT does not begin so and
// belongs to the latter.
DocumentView viewOf(const QString &type, const QByteArray &body,
                    const QString &status = "CHECKED_OK", const QString &group = "tires")
{
    Json document = {{"number", "17"}, {"type", type}, {"status", status}};
    document[type.startsWith("RECEIPT") ? "content" : "body"] = body.toStdString();
    return viewDocument(document, {PracticeInn, group});
}

/// What the register has told stands as text in the receipt's content.
QByteArray receiptOf(const Json &items)
{
    // Packs JSON as text twice over: the items become the string under "receipt", and viewOf makes
    // a string of the whole once more.
    return toBytes(Json{{"receipt", toBytes(Json{{"items", items}}).toStdString()}});
}

/// The titles and cells of the columns that the user sees, a row each.
QStringList shown(const DocumentView &view)
{
    // A view without a table is reduced to the single word "text", so a test row can expect it
    // like any other line.
    if (view.isText)
        return {"text"};
    const auto line = [&](const GridModel::Row &row) {
        QStringList cells;
        // Starts at 1 because column 0 is not part of what is compared. Cells are read with
        // value(), so a row shorter than the titles gives empty cells instead of failing.
        for (int column = 1; column < view.titles.size(); ++column) {
            if (!view.hiddenColumns.contains(column))
                cells << row.value(column);
        }
        return cells.join('|');
    };
    QStringList lines = {line(view.titles)};
    for (const GridModel::Row &row : view.rows)
        lines << line(row);
    return lines;
}
} // namespace

/// What the viewer of documents makes of the service's answers.
class TestDocumentView : public QObject
{
    Q_OBJECT

private slots:
    void goodsAreListed_data()
    {
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<QStringList>("lines");
        // The type doubles as the name of the row, and goodsAreListed reads it back as input.
        // Renaming a row would therefore test another type.
        const auto kind = [](const char *type, const char *body, const QStringList &lines) {
            QTest::newRow(type) << QByteArray(body) << lines;
        };
        const QString code = "КИ (Код идентификации)";
        // The gender is there but empty, so its column is hidden and only GTIN and customs code
        // are seen.
        kind("OST_DESCRIPTION_CSV",
             R"({"products_list":[{"gtin":"046","product_gender":"","tnved_code_2":"64"}]})",
             {"GTIN|Код ТН ВЭД", "046|64"});
        kind("LP_INTRODUCE_OST", R"({"products_list":[{"ki":"01"}]})", {code, "01"});
        kind("LP_INTRODUCE_OST_XML", R"({"products_list":[]})", {"text"});
        // Either key, uitu_code or uit_code, fills the same column. The second item has no date,
        // yet the column stays because the first has one.
        kind(
            "LP_INTRODUCE_GOODS",
            R"({"products":[{"uitu_code":"00","production_date":"2024-03-05"},{"uit_code":"01"}]})",
            {code + "|Дата производства", "00|2024-03-05", "01|"});
        kind("EAS_CROSSBORDER_EXPORT",
             R"({"products":[{"uit_code":"01","product_description":"Шина","gtin":"046"}]})",
             {code + "|Описание|ГТИН", "01|Шина|046"});
        // One entry with two codes becomes two rows, and each repeats all permits of the entry.
        // The entry without permits leaves its cell empty.
        kind("CIS_INFORMATION_CHANGE",
             R"({"codes":[{"code":["01","02"],"permitDocs":[{"permitDocType":1,)"
             R"("permitDocNumber":"С-1","permitDocDate":"2024-01-02"},{"permitDocType":2,)"
             R"("permitDocNumber":"Д-2","permitDocDate":"2024-01-03"}]},{"code":["03"]}]})",
             {code + "|Разрешительные документы",
              "01|Сертификат соответствия № С-1 от 2024-01-02Декларация соответствия №Д-2 от "
              "2024-01-03",
              "02|Сертификат соответствия № С-1 от 2024-01-02Декларация соответствия №Д-2 от "
              "2024-01-03",
              "03|"});
        kind("SETS_AGGREGATION",
             R"({"aggregationUnits":[{"unitSerialNumber":"01","name":"Набор"}]})",
             {"КИН (Код идентификации набора)|Название|Тип эмиссии|Тип|Статус", "01|Набор|||"});
        kind("CROSSBORDER",
             R"({"products_list":[{"kitu":"00","certificate_document_data":)"
             R"([{"certificate_type":"T","certificate_number":"N","certificate_date":"D"}]}]})",
             {code + "|Разрешительный документ|Номер разрешительного документа|Дата", "00|T|N|D"});
        // A late time in UTC would fall on 6 March in Moscow, yet 05.03.2024 is expected: here the
        // date is taken as written, without a shift to local time.
        kind("LK_INDI_COMMISSIONING",
             R"({"products_list":[{"uit":"01","product_receiving_date":"2024-03-05T22:10:00Z"}]})",
             {code + "|Дата приемки", "01|05.03.2024"});
        kind("LP_FTS_INTRODUCE_XML", R"({"products_list":[{"ki":"01"}]})", {code, "01"});
        kind("LP_FTS_INTRODUCE", R"({"products_list":[{"cis":"01","packType":"UNIT"}]})",
             {code + "|", "01|UNIT"});
        // This type shows the price as it was sent, 15000, whereas the LK_RECEIPT row below turns
        // 4567 into 45,67. The emitter's country code 2 is shown as a name.
        kind("EAS_CROSSBORDER",
             R"({"products":[{"uit_code":"01","tnved_code":"40","product_cost":15000,)"
             R"("emission_country_code":2}]})",
             {code + "|ТН ВЭД|Цена|НДС|Эмитент|Наименование", "01|40|15000||Беларусь|"});
        kind("LP_ACCEPT_GOODS", R"({"products":[{"uit_code":"01","accepted":true}]})",
             {code + "|", "01|true"});
        // The item without a code gives no row, though the column for its description is still
        // shown.
        kind("LP_SHIP_GOODS", R"({"products":[{"uitu_code":"00"},{"product_description":"Шина"}]})",
             {code + "|Наименование", "00|"});
        kind("LP_SHIP_RECEIPT_XML", R"({"withdrawal_from_turnover":false,"sale":false})", {"text"});
        // The cost is in hundredths and may come as a number or as text: 5 gives 0,05 and "4567"
        // gives 45,67. A missing cost is shown as 0,00.
        kind("LK_RECEIPT",
             R"({"products":[{"cis":"01","product_cost":5},{"cis":"02","product_cost":"4567"},)"
             R"({"cis":"03"}]})",
             {code + "|Цена", "01|0,05", "02|45,67", "03|0,00"});
        kind("LP_RETURN", R"({"products_list":[{"ki":"01"}]})", {code, "01"});
        kind(
            "LK_REMARK",
            R"({"products":[{"new_uin":"02","last_uin":"01","remarking_date":"2024-03-05T10:00"}]})",
            {"КИ (новый)|КИ (старый)|Дата", "02|01|05.03.2024"});
        kind("LK_GTIN_RECEIPT", R"({"products":[{"gtin":"046","gtin_quantity":3}]})",
             {"ГТИН (GTIN)|Количество", "046|3"});
        // A single empty line stands for a table with no visible column and no rows, which is not
        // the same as the plain text view.
        kind("LK_RECEIPT_CANCEL", R"({"lk_receipt_id":"9"})", {""});
        kind("LK_GTIN_RECEIPT_CANCEL", R"({"lk_gtin_receipt_id":"9"})", {""});
        kind("LK_KM_CANCELLATION", R"({"km_list":[{"uit":"01","cancellation_reason":"KM_LOST"}]})",
             {code + "|", "01|KM_LOST"});
        kind("LK_APPLIED_KM_CANCELLATION_CSV", R"({"km_list":[{"uit":"01"}]})", {code, "01"});
        kind("WRITE_OFF", R"({"products":[{"cis":"01","gtin":"046"}]})",
             {code + "|ГТИН", "01|046"});
        // The rows are the contents of the unit, both the objects in uitus and the plain strings
        // in sntins; the unit's own number is not among them.
        kind("AGGREGATION_DOCUMENT",
             R"({"aggregationUnits":[{"unitSerialNumber":"00","uitus":[{"sntin":"01",)"
             R"("productGroup":"tires"}],"sntins":["02"]}]})",
             {code + "|Группа", "01|Шины и покрышки", "02|"});
        // When cisesList is present its codes are the rows, and the code under products does not
        // appear.
        kind("AGGREGATION_DOCUMENT_XML", R"({"cisesList":["01","02"],"products":[{"cis":"00"}]})",
             {code, "01", "02"});
        kind("ATK_AGGREGATION", R"({"products_list":[{"ki":"01"}]})", {code, "01"});
        kind("ATK_TRANSFORMATION", R"({"products_list":[{"ki":"01","name":"Шина"}]})",
             {code + "|Наименование", "01|Шина"});
        kind("ATK_DISAGGREGATION", R"({"products_list":[{"atk":"01"}]})", {"ATK", "01"});
        kind("ATK_DISAGGREGATION_CSV", R"({"trade_participant_inn":"7700000016"})", {"text"});
        kind("UNIVERSAL_CANCEL_DOCUMENT", R"({"a":1})", {"text"});
        // The separator is written out as an escape inside the value. The code is cut after 31
        // characters, 2+14 for the GTIN and 2+13 for the serial number, and the rest, beginning
        // with the real separator, is the check part. The price 250050 becomes 2500,50.
        const Json tyre = {{"name", "Шина"},
                           {"price", 250050},
                           {"codeString", "0104601234567893215abcdefghijkl\\u001D91EE"}};
        // The second item has no codeString, so its productId stands in the code column.
        // constData() may point into a temporary here because kind copies the bytes before the
        // statement ends.
        kind("RECEIPT", receiptOf({tyre, {{"productId", "7"}}}).constData(),
             {code + "|Код проверки|Наименование товара|Цена",
              "0104601234567893215abcdefghijkl|\x1D"
              "91EE|Шина|2500,50",
              "7|||0,00"});
        kind("RECEIPT_RETURN", "{}", {"text"});
    }

    void goodsAreListed()
    {
        QFETCH(QByteArray, body);
        QTEST(shown(viewOf(QString::fromLatin1(QTest::currentDataTag()), body)), "lines");
    }

    void headTellsWhatBecameOfIt()
    {
        // An empty number makes the view fall back to documentId, hence the 17 in the expected
        // line.
        Json document = {{"number", ""},
                         {"documentId", "17"},
                         {"docDate", "2024-03-05T10:20:30.000Z"},
                         {"type", "LP_CANCEL_SHIPMENT"},
                         {"status", "CHECKED_NOT_OK"},
                         {"downloadDesc", "Нет прав"},
                         {"errors", Json::array({"Первая", "Вторая"})}};
        const DocumentView view = viewDocument(document, {PracticeInn, "tires"});
        // Unlike the dates of goods, this moment is shifted from UTC: 10:20 becomes 13:20, three
        // hours on. The expectation holds only where local time is Moscow's.
        QCOMPARE(view.number, "17  от 05.03.2024 13:20");
        QCOMPARE(view.heading,
                 "Документ: Отмена отгрузки (LP_CANCEL_SHIPMENT)  от 05.03.2024 13:20");
        QCOMPARE(view.statusLine, "СТАТУС: Обработан с ошибками  Нет прав");
        QVERIFY(!view.isAccepted);
        QCOMPARE(view.particulars, QStringList({"СПИСОК ОШИБОК", "Первая", "Вторая"}));
        // Nothing would come into the table, and what stands there would go.
        QCOMPARE(view.transfer, DocumentView::Transfer::Disabled);

        // An empty list, null and an empty string all mean that there are no errors, and then the
        // heading of the list must be gone as well.
        for (const Json &none : {Json::array(), Json(), Json("")}) {
            document["errors"] = none;
            QCOMPARE(viewDocument(document, {PracticeInn, "tires"}).particulars, QStringList());
        }
    }

    void recipientAndPackagesAreNamed()
    {
        QCOMPARE(viewOf("EAS_CROSSBORDER_EXPORT", R"({"receiver_inn":"190000001"})").statusLine,
                 "Получатель ИНН: 190000001");
        // The numbers of all units are joined for the package line, although the table lists only
        // their contents.
        QCOMPARE(viewOf("AGGREGATION_DOCUMENT",
                        R"({"aggregationUnits":[{"unitSerialNumber":"001","sntins":["01"]},)"
                        R"({"unitSerialNumber":"002","sntins":["02"]}]})")
                     .package,
                 "001, 002");
    }

    void withdrawalTellsItsReason()
    {
        const DocumentView view =
            viewOf("LK_RECEIPT",
                   R"({"action":"DONATION","document_type":"UTD",)"
                   R"("document_number":"5","document_date":"2024-03-05T00:00:00Z",)"
                   R"("destination_country_code":"398","importer_id":"77",)"
                   R"("buyer_inn":"78","products":[{"cis":"01"}]})",
                   "CHECKED_NOT_OK");
        // Codes are followed or replaced by their meaning, as 398 by Казахстан, and every group of
        // fields makes one line. The order of the lines is part of what is checked.
        QCOMPARE(view.particulars,
                 QStringList({"Причина вывода из оборота: Безвозмездная передача (DONATION)",
                              "Первичный документ: Универсальный передаточный документ № 5 от "
                              "05.03.2024",
                              "Код страны импортера: Казахстан (398)   ИНН (или аналог) "
                              "импортера: 77",
                              "ИНН Покупателя: 78"}));
        // The withdrawal can be cancelled although its status says it was processed with errors.
        QVERIFY(view.canBeCancelled);
        QCOMPARE(view.transfer, DocumentView::Transfer::Disabled);
    }

    void identifiersOfMilkAreShorter()
    {
        // In this group the serial number has 6 characters, so the code is cut after 2+14+2+6 = 24
        // and "93XY" is left. The tyre receipt above is cut after 31.
        const Json milk = {{"codeString", "010460123456789321abcdef93XY"}};
        const QByteArray receipt = receiptOf(Json::array({milk}));
        QCOMPARE(viewOf("RECEIPT", receipt, "", "milk").rows[0].value(DocumentView::CheckPart),
                 "93XY");
        // For this group no identifier is taken from the same text, and the code cell stays empty.
        QCOMPARE(viewOf("RECEIPT", receipt, "", "otp").rows[0].value(DocumentView::Code), "");
    }

    void deliveryIsAcceptedWordForWord()
    {
        // Fixed to the millisecond, because the acceptance contains the current time and is
        // compared byte by byte.
        setClock([] { return QDateTime({2024, 3, 9}, {10, 20, 30, 400}); });
        // A tilde stands for an escaped quote, which keeps the raw strings readable. The samples
        // can therefore not contain a tilde of their own.
        const auto quoted = [](QByteArray json) { return json.replace("~", "\\\""); };
        const DocumentView view = viewOf(
            "EAS_CROSSBORDER",
            quoted(
                R"({"sender_inn":"1","sender":"ООО ~Шина~","receiver_inn":"2","receiver":" ",)"
                R"("exporter_taxpayer_id":"3","document_num":"7~","document_date":"2024-03-05",)"
                R"("transfer_date":"2024-03-06","products":[{"uit_code":"01~<","tnved_code":"4011",)"
                R"("product_cost":"15000","product_tax":20.5},{"uit_code":"02","product_cost":""}]})"),
            "WAIT_ACCEPTANCE");
        QVERIFY(view.delivery);
        // The order of keys and the types count too. The cost sent as the text "15000" goes back
        // as a number, while accepted is the text "true". A blank receiver name and an empty cost
        // are left out, but a missing customs code is sent as an empty string.
        QCOMPARE(
            acceptance(*view.delivery).bytes,
            quoted(R"({"release_order_number":"17","trade_sender_inn":"1",)"
                   R"("trade_sender_name":"ООО ~Шина~","trade_recipient_inn":"2",)"
                   R"("exporter_taxpayer_id":"3","document_number":"7~",)"
                   R"("document_date":"2024-03-05","transfer_date":"2024-03-06",)"
                   R"("acceptance_date":"2024-03-09T10:20:30.400Z","request_type":"ACCEPTANCE",)"
                   R"("release_method":"CROSSBORDER","products":[{"uit_code":"01~<",)"
                   R"("accepted":"true","tnved_code":"4011","product_cost":15000,)"
                   R"("product_tax":20.5},{"uit_code":"02","accepted":"true","tnved_code":""}]})"));
        setClock({});
        // With the default status CHECKED_OK and no sender there is nothing to accept, so no
        // delivery is offered.
        QVERIFY(!viewOf("EAS_CROSSBORDER", R"({"products":[{"uit_code":"01"}]})").delivery);
        // The quote inside the identifier has to be escaped here as well, or the JSON would end
        // too early.
        QCOMPARE(withdrawalCancellation(PracticeInn, "a\"b").bytes,
                 quoted(R"({"inn":"7700000016","lk_receipt_id":"a~b"})"));
    }
};

REGISTER_TEST(TestDocumentView)
#include "test_document_view.moc"
