#include "catalogue_client.h"
#include "code_download.h"
#include "edo_lite.h"
#include "feed_sending.h"
#include "order_group.h"
#include "order_list.h"
#include "order_sending.h"
#include "order_table.h"
#include "station_orders.h"
#include "utilisation_reports.h"

#include "card_samples.h"
#include "document_submission.h"
#include "practice_company.h"
#include "test_registry.h"

#include <QTest>

namespace
{
const QString orderedTyre = "04601234567893";
const PracticeInvoice::Party otherParty{"7811000000", "ООО \"Покупатель\""};

struct SendingWorld : PracticeCompany {
    SendingWorld()
    {
        signIn();
        connectStation();
        stand.books.addCard({.gtin = orderedTyre, .name = "Шина"});
        client.waitForNothing();
    }
    QString code() { return stand.books.emitCode(orderedTyre, inn).wholeCode(); }
    /// Of an invoice that has not been sent yet.
    QString upload()
    {
        draft = makePracticeInvoice(QString::number(++invoices), {inn, "ООО \"Практика\""},
                                    otherParty, {{"Шина", 1000, {}}});
        return UploadUPD(exchange, draft, readPracticeInvoice(draft).fileId + ".xml").id;
    }

    QByteArray draft;
    QString draftId; ///< of the invoice to sign
    int invoices = 0;
    CatalogueClient client{exchange};
};

/// Something that a service is asked to do once: a second try costs money or a fine.
struct OneWayRequest {
    const char *name;
    QString path;
    std::function<bool(SendingWorld &world)> isDone; ///< sends it
    bool isNamed = true;                             ///< the answer has to name what was made
};

bool orderIsCreated(SendingWorld &world)
{
    OrderTable orders;
    orders.append({.gtin = orderedTyre,
                   .releaseMethod = ReleaseMethod::Production,
                   .quantity = "1",
                   .codeType = CodeType::Unit});
    return SendZakazSUZ(
               world.exchange, orders,
               {.group = world.state.group.group(), .releaseMethod = ReleaseMethod::Production},
               [](const SentOrders &) {})
               .created == 1;
}

bool orderIsClosed(SendingWorld &world)
{
    const QString id =
        world.stand.station.addOrder({.inn = world.inn, .buffers = {{.gtin = orderedTyre}}});
    return isDone(CloseZakazSUZ(world.exchange, id, orderedTyre).reply);
}

QString orderOfOne(SendingWorld &world)
{
    return world.stand.station.addOrder(
        {.inn = world.inn, .buffers = {{.gtin = orderedTyre, .total = 1}}});
}

CodeDownload takeCodes(SendingWorld &world, const QString &order)
{
    return DownloadKodeSUZ(world.exchange, {order, orderedTyre, 1},
                           world.state.folder.subfolder("KIZ"),
                           [](int) { return QString("codes.csv"); });
}

bool codesAreTaken(SendingWorld &world)
{
    return takeCodes(world, orderOfOne(world)).codes == 1;
}

bool codesAreTakenAgain(SendingWorld &world)
{
    GridModel::Row row(OrderColumn::Count);
    row[OrderColumn::OrderId] = orderOfOne(world);
    row[OrderColumn::Gtin] = orderedTyre;
    takeCodes(world, row[OrderColumn::OrderId]);
    return !downloadAgain(world.exchange, row, world.state.folder.subfolder("KIZ")).files.isEmpty();
}

bool codesAreReported(SendingWorld &world)
{
    return !NewReportApplication(
                world.exchange,
                utilisationBody(world.state.group.group(),
                                {.codes = {world.code()}, .productionDate = QDate(2026, 12, 1)}))
                .text.isEmpty();
}

bool codesAreDropped(SendingWorld &world)
{
    return !KillReportApplication(world.exchange,
                                  dropoutBody(world.state.group.group(), "DEFECT", {world.code()}))
                .text.isEmpty();
}

bool cardsAreSent(SendingWorld &world)
{
    return !sendCards(world.client, {sampleTyre("A", "4600000000015")}, *workbenchOf("tires"),
                      FeedSource::Table, true)
                .feedId.isEmpty();
}

bool documentIsCreated(SendingWorld &world)
{
    return NewDocTrueApi(world.exchange, {TurnoverDocument::LK_REMARK, "{}"}).isCreated();
}

bool invoiceIsUploaded(SendingWorld &world)
{
    return !world.upload().isEmpty();
}

bool invoiceIsSigned(SendingWorld &world)
{
    return SendSignUPD(world.exchange, world.draftId, world.draft).failure.isEmpty();
}

bool invoiceIsAccepted(SendingWorld &world)
{
    const QString id = world.stand.edo.addSent(makePracticeInvoice(
        "7", otherParty, {world.inn, "ООО \"Практика\""}, {{"Шина", 1000, {}}}));
    return !GetEventID_EDO(world.exchange, id, "524", {"Кассин", "Лев", "Ильич", "Директор"})
                .id.isEmpty();
}

const QList<OneWayRequest> oneWayRequests = {
    {"order", "/api/v3/order", orderIsCreated},
    {"closing of an order", "/api/v3/order/close", orderIsClosed, false},
    {"codes", "/api/v3/codes", codesAreTaken},
    {"blocks of codes", "/api/v3/order/codes/blocks", codesAreTakenAgain},
    {"codes of a block", "/api/v3/order/codes/retry", codesAreTakenAgain},
    {"utilisation report", "/api/v3/utilisation", codesAreReported},
    {"dropout report", "/api/v3/dropout", codesAreDropped},
    {"cards", "/v3/feed", cardsAreSent},
    {"document", "/api/v3/true-api/lk/documents/create", documentIsCreated},
    {"invoice", "/api/v1/outgoing-documents", invoiceIsUploaded},
    {"signature of an invoice", "/api/v1/outgoing-documents", invoiceIsSigned, false},
    {"acceptance of an invoice", "/api/v1/incoming-documents", invoiceIsAccepted},
};
} // namespace

/// A service may answer what it has done with any code of success. Who is told of a failure tries
/// again, and pays twice.
class TestSuccessCodes : public QObject
{
    Q_OBJECT

private slots:
    void anyCodeOfSuccessIsOne_data()
    {
        QTest::addColumn<int>("request");
        for (int i = 0; i < oneWayRequests.size(); ++i)
            QTest::newRow(oneWayRequests.at(i).name) << i;
    }

    void anyCodeOfSuccessIsOne()
    {
        QFETCH(int, request);
        const OneWayRequest &sent = oneWayRequests.at(request);
        SendingWorld world;
        const auto isDone = [&](int code, const QByteArray &body) {
            world.draftId = world.upload();
            world.stand.server.rewordNext(sent.path, code, body);
            return sent.isDone(world);
        };
        for (const int code : {200, 201, 202})
            QVERIFY2(isDone(code, "%1"), QByteArray::number(code).constData());
        QCOMPARE(isDone(204, ""), !sent.isNamed);
        QCOMPARE(isDone(201, "{}"), !sent.isNamed);
        QVERIFY(!isDone(201, "<html>Sign in</html>"));
    }
};

REGISTER_TEST(TestSuccessCodes)
#include "test_success_codes.moc"
