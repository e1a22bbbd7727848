/*
 * Runs the practice operator as a console program, filled with goods, invoices and a history, and
 * prints what a developer needs to connect to it. main() makes sure of the port first, then prints
 * the settings, furnishes the stand and adds the path by which answers can be changed while it
 * runs. Within furnish() the product cards come first, because the invoices look them up. The
 * event loop then prints the requests as they are answered.
 */
#include "practice_operator.h"

#include "http_client.h"
#include "ini_file.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QFile>
#include <QTemporaryDir>
#include <QTextStream>

#include <algorithm>

namespace
{
// Qt::endl flushes, so a line shows at once even when the output goes into a pipe. It also ends
// the line: a text that ends in a line break itself is followed by an empty one.
void print(const QString &text)
{
    QTextStream(stdout) << text << Qt::endl;
}

/// Two invoices to the company that tools/make-certificate makes certificates for, and one from it.
void sendInvoices(PracticeOperator &stand)
{
    const PracticeInvoice::Party partner{"7811000004", "ООО \"Шинный двор\""};
    const PracticeInvoice::Party company{"7700000016", "ООО \"Практика\""};
    // Emits count codes that belong to owner, puts them into circulation and returns them as one
    // line of an invoice. The card has to exist already, as its name is read through the pointer.
    const auto tyres = [&](const QString &gtin, int count, const QString &owner) {
        QStringList codes;
        for (int i = 0; i < count; ++i) {
            codes << stand.books.emitCode(gtin, owner).cis;
            stand.books.setStatus(codes.constLast(), "INTRODUCED");
        }
        return PracticeGoods{stand.books.card(gtin)->name, 4500, codes};
    };
    // The codes belong to whoever sends the invoice: here 8 and 4, so 12 of the partner's. The
    // invoice from the company below lists 3 of its own.
    stand.edo.addSent(makePracticeInvoice(
        "415", partner, company,
        {tyres("04670000000018", 8, partner.inn), tyres("04670000000025", 4, partner.inn)}));
    stand.edo.addSent(
        makePracticeInvoice("416/1", partner, company, {tyres("04670000000032", 2, partner.inn)}));
    stand.edo.addSent(
        makePracticeInvoice("1", company, partner, {tyres("04670000000025", 3, company.inn)}));
}

/// What a company has done before: there is something to search for, and to take back.
void remember(PracticeOperator &stand)
{
    const QString inn = "7700000016"; // the one of tools/make-certificate
    // Gives the company 2500 units in circulation under one GTIN, beside the 3 of another that its
    // invoice lists.
    for (int i = 0; i < 2500; ++i) {
        const MarkedUnit unit = stand.books.emitCode("04670000000018", inn);
        stand.books.setStatus(unit.cis, "INTRODUCED");
    }
    // The two raw strings join into one JSON text: a loss of 3 pieces, given by GTIN and quantity
    // and not by single codes.
    stand.monitoring.addDocument({.type = "LK_GTIN_RECEIPT",
                                  .inn = inn,
                                  .content =
                                      R"({"action":"LOSS","products":[{"gtin":"04670000000018",)"
                                      R"("gtin_quantity":3}]})"});

    // Tyres that come from abroad and wait for being accepted.
    Json products = Json::array();
    for (int i = 0; i < 4; ++i) {
        const MarkedUnit unit = stand.books.emitCode("04670000000032", inn);
        // The delivery below lists these same 4 codes, so units and document agree that they still
        // wait for being accepted.
        stand.books.setStatus(unit.cis, "WAIT_SHIPMENT");
        products.push_back({{"uit_code", unit.cis.toStdString()}, {"tnved_code", "4011200000"}});
    }
    const Json delivery{{"sender", "Shina Export"},      {"receiver_inn", inn.toStdString()},
                        {"document_num", "17"},          {"document_date", "2026-12-20"},
                        {"transfer_date", "2026-12-21"}, {"products", products}};
    stand.monitoring.addDocument({.type = "EAS_CROSSBORDER",
                                  .inn = inn,
                                  .status = "WAIT_ACCEPTANCE",
                                  .content = QByteArray::fromStdString(delivery.dump())});
}

/// Tyres that can be ordered, and what takes time with the real services.
void furnish(PracticeOperator &stand)
{
    // The width, rim and season go into the card twice, under Russian names and under English
    // ones. The height is just among the details: for 205/55 R16 the attributes have 205 and R16,
    // the details 205, 55 and R16.
    const auto tyre = [](const QString &gtin, const QString &name, const QString &width,
                         const QString &height, const QString &rim, const QString &season) {
        return ProductCard{.gtin = gtin,
                           .name = name,
                           .attributes = {{"Ширина профиля", width},
                                          {"Диаметр обода", rim},
                                          {"Сезонность", season}},
                           .details = {{"tireSectionWidth", width},
                                       {"heightWidthRatio", height},
                                       {"rimDiameter", rim},
                                       {"seasonality", season},
                                       {"tnVedCode10", "4011100009"}}};
    };
    const QList<ProductCard> cards = {
        tyre("04670000000018", "Шина летняя Практика Лето 205/55 R16 91V", "205", "55", "R16",
             "ЛЕТО"),
        tyre("04670000000025", "Шина зимняя Практика Зима 215/65 R17 103T", "215", "65", "R17",
             "ЗИМА"),
        tyre("04670000000032", "Шина грузовая Практика Карго 315/80 R22.5", "315", "80", "R22.5",
             "ВСЕСЕЗОННАЯ"),
    };
    // Has to come before sendInvoices(), which reads the names from these cards.
    for (const ProductCard &card : cards)
        stand.books.addCard(card);
    sendInvoices(stand);
    remember(stand);
    stand.station.setPreparation(10'000);
    stand.monitoring.setProcessing(5'000);
    // The inner Json makes an object of the two pairs, so the list holds one place with two
    // fields.
    stand.station.setPlaces(Json::array(
        {Json{{"groupId", 17}, {"vetisGuid", "0a1b2c3d-0000-4000-8000-000000000017"}}}));
    stand.reports.setStatesBeforeLast({"PENDING", "IN_PROGRESS"});
    // Used for the rule and for the line printed at the end, so that the two agree.
    const QString unwanted = "ПРОБА";
    stand.cards.refuseNames(unwanted, "Наименование не соответствует товару");

    print("These tyres have cards:\n");
    for (const ProductCard &card : cards)
        print(card.gtin + "  " + card.name);
    print(QString("\nThe registry of medical devices has the certificate ") +
          MedicalRegistryService::Certificate + '.');
    print("\nThe moderator refuses product cards named " + unwanted + ".");
}

/// Lets a developer see what the program makes of a refusal, and of a success in unusual words.
void takeOrders(PracticeServer &server)
{
    // The orders come in the query, so a plain curl call is enough. The handler keeps a reference
    // to the server and is kept by that server.
    server.handle("GET", "/stand/next", [&server](const PracticeRequest &request) {
        const int code = request.parameter("code").toInt();
        const QByteArray body = request.parameter("body").toUtf8();
        const QString path = request.parameter("path");
        // A missing or unreadable number comes out as 0 and counts as once.
        const int times = std::max(1, request.parameter("times").toInt());
        // A success, or a body that quotes the service's own answer, needs the real handler to do
        // its work, so the answer is just reworded. Anything else replaces the answer and the
        // handler isn't called. With code=429, retry=10 and times=2 the next two requests for the
        // path get a 429 with "Retry-After: 10".
        if (isSuccess(code) || body.contains("%1")) {
            // Without a body the service's own words stay and the code alone changes.
            server.rewordNext(path, code, body.isEmpty() ? QByteArray("%1") : body, times);
            return PracticeReply{200, "{}"};
        }
        PracticeReply reply{code, body};
        // Added to the content type that a reply has by default.
        if (const QString pause = request.parameter("retry"); !pause.isEmpty())
            reply.headers << "Retry-After: " + pause.toUtf8();
        server.answerNext(path, reply, times);
        return PracticeReply{200, "{}"};
    });
    const QString next = server.url("/stand/next");
    // Put together with + and not with arg(), as the %1 has to reach the reader as it stands.
    print("\nThe next answers to a path can be refusals:\n"
          "curl '" +
          next +
          "?path=/v3/feed-product&code=429&retry=10&times=2'\n"
          "or what the service says, with another code and in other words, %1 being its own:\n"
          "curl -G " +
          next +
          " -d path=/api/v3/true-api/lk/documents/create -d code=202 --data-urlencode "
          "'body=\"{%1}\"'");
}

// Lets IniFile write the lines into a temporary file and reads them back, so they have the very
// form that the program's own settings have.
QString settingsLines(const PracticeServer &server)
{
    const QTemporaryDir folder;
    IniFile settings(folder.filePath("hosts.ini"));
    server.writeHosts(settings);
    settings.WriteString("Medical", "UserKey", MedicalRegistryService::UserKey);
    // Read while settings still exists, so this relies on the values being in the file as soon as
    // they are written.
    QFile lines(settings.fileName());
    lines.open(QIODevice::ReadOnly | QIODevice::Text);
    return QString::fromLatin1(lines.readAll());
}
} // namespace

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    QCommandLineParser parser;
    parser.setApplicationDescription("Plays the operator's services for a developer's Gondavel.");
    parser.addHelpOption();
    parser.addOption({"port", "Port to listen on (any free one when missing).", "N", "0"});
    parser.process(application);

    // Text that isn't a number up to 65535 gives 0, and with that any free port.
    PracticeOperator stand(parser.value("port").toUShort());
    if (stand.server.port() == 0) {
        print("Port " + parser.value("port") + " is taken.");
        return 1;
    }

    print("Put these lines into Gondavel.ini:\n\n" + settingsLines(stand.server));
    furnish(stand);
    takeOrders(stand.server);
    // Any will do; this one has the length that the program expects.
    print("\nThe connection id to type in: 11111111-2222-3333-4444-555555555555\n");

    // The signal comes from the server's thread. With the application as context, print() runs in
    // the main thread, once exec() handles events, and so doesn't mix with other output.
    QObject::connect(&stand.server, &PracticeServer::answered, &application, print);
    return application.exec();
}
