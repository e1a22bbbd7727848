/*
 * Walks tyre cards through the whole catalogue workflow against a practice server that runs inside
 * the test, and checks the messages a user would read as well as the counts. Each test builds its
 * own World, which signs in and holds the client, so no server state passes from one test to
 * another. Within a test the order matters: GTINs come first, then the feed, the listing and the
 * signature, and later steps use what earlier ones left on the server. Troubles are armed on the
 * stand just before the call that has to meet them.
 */
#include "card_reading.h"
#include "feed_sending.h"
#include "gtin_generation.h"
#include "publication.h"

#include "card_samples.h"
#include "ini_file.h"
#include "practice_company.h"
#include "test_registry.h"
#include "whole_file.h"

#include <QDir>
#include <QTest>

using namespace CardFields;

/// The road of cards: GTINs, feed, moderation, list, attributes, signature, publication.
class TestCardRoad : public QObject
{
    Q_OBJECT

    struct World : PracticeCompany {
        // The base class and both members are ready before this body runs, so the client already
        // exists when its waiting is turned off.
        World()
        {
            signIn();
            client.waitForNothing();
        }
        // An empty status asks for no particular state, and the tests count on getting back all
        // the cards they sent. The callback keeps the listing running to its end.
        CardListing list(const QString &status = {})
        {
            return listCards(client, {QDate(2020, 1, 1), QDate(2026, 12, 31), status}, tyres,
                             [](int, int) { return true; });
        }
        FeedOutcome send(const QVector<CatalogueCard> &cards)
        {
            return sendCards(client, cards, tyres, FeedSource::Table, true);
        }

        // The reference binds to what the lookup points at, so the key must exist. The client
        // below is built from the exchange of the base class, which is constructed before it.
        const WorkbenchGroup &tyres = *workbenchOf("tires");
        CatalogueClient client{exchange};
    };

    // Progress callback for tests that never interrupt: the count is ignored, and true means carry
    // on.
    static bool goesOn(int) { return true; }

private slots:
    void cardsAreModeratedCorrectedSignedAndPublished()
    {
        World world;
        // Must be set before the feed goes out, because the refusal is expected in the status of
        // that very feed. Only the card with index 2 bears this name.
        world.stand.cards.refuseNames("Плохая", "Уточните модель");
        const GivenGtins gtins = generateGtins(world.client, 12, goesOn);
        QCOMPARE(gtins.gtins.size(), 12);
        QVector<CatalogueCard> cards;
        // Twelve cards make the signing at the end need two batches, ten and two.
        for (int i = 0; i < 12; ++i)
            cards << sampleTyre(i == 2 ? QString("Плохая") : "N" + QString::number(i),
                                gtins.gtins.at(i));

        const FeedOutcome feed = world.send(cards);
        QVERIFY2(!feed.feedId.isEmpty(), qPrintable(feed.message));
        // The report names the refused card by its GTIN, so one bad card among twelve can be found
        // by the user.
        const QString status = feedStatus(world.client, feed.feedId).message;
        QCOMPARE(status, "Запрос отклонен по причине: \r\nЕсть ошибки\r\n" + gtins.gtins.at(2) +
                             "  Уточните модель\r\n");
        // The journal is read from disk, which shows that the feed's id and its errors outlive the
        // calls that got them.
        const IniFile journal(world.folder.filePath("feed.ini"));
        QVERIFY(journal.ReadSectionValues("active feed").value(0).endsWith(feed.feedId));
        QVERIFY(journal.ReadSectionValues("errors").value(0).contains("Уточните модель"));

        const CardListing listed = world.list();
        QCOMPARE(listed.cards.size(), 12);
        // Relies on the listing keeping the order of sending: index 2 is the refused card in the
        // list, in the read cards and among the GTINs.
        QCOMPARE(listed.cards.at(2).detailedStatus, "Требует изменений");
        ReadCards read =
            readCards(world.client, listed.cards, world.tyres, 5, [](int, int) { return true; });
        QCOMPARE(read.unread, 0);
        // The correction starts from the card as read back, so it keeps its GTIN. That is what
        // makes the second feed change the card and leaves the count at 12.
        CatalogueCard corrected = read.cards.at(2);
        corrected.set(Name, "АВТОШИНА хорошая");
        QVERIFY(!world.send({corrected}).feedId.isEmpty());
        QCOMPARE(world.list().cards.size(), 12); // changed, not made again

        // All twelve wait for a signature, the corrected one included, since its new name is no
        // longer refused.
        const QVector<ListedCard> waiting = world.list("notsigned").cards;
        QCOMPARE(waiting.size(), 12);
        const Publication run = publishCards(world.client, waiting, goesOn);
        QCOMPARE(publicationOutcome(run.published, 12, run.answers),
                 "Все карточки успешно подписаны");
        QCOMPARE(world.list("published").cards.size(), 12);
        QCOMPARE(world.stand.books.cards(world.inn, "tires").size(), 12); // codes can be ordered
    }

    void failuresAreNoSuccess()
    {
        // Eleven cards are one more than a signature batch of ten, so a failed first batch leaves
        // exactly one card to succeed.
        World world;
        const GivenGtins gtins = generateGtins(world.client, 11, goesOn);
        QVector<CatalogueCard> cards;
        for (const QString &gtin : gtins.gtins)
            cards << sampleTyre("A", gtin);

        // The answer is lost: the user learns it, and nothing goes out a second time.
        world.stand.server.forgetRequests();
        // The practice server takes the cards and then drops the connection. The sender has no
        // feed id and can only say that the cards may exist, while the listing further down does
        // find them.
        world.stand.server.disturbNext("/v3/feed", PracticeServer::Trouble::HangUp);
        const FeedOutcome lost = world.send(cards);
        QVERIFY(lost.feedId.isEmpty());
        QVERIFY(lost.mayExist);
        QVERIFY(lost.message.startsWith("Национальный каталог не доступен или отсутствует интернет."
                                        " Попробуйте позже\r\nКарточки могли попасть в каталог."));
        // Counts this send alone, because the earlier requests were forgotten just before it.
        QCOMPARE(world.stand.server.requests("/v3/feed").size(), 1);

        // A refused card is no sent one, although the code is 200.
        world.stand.cards.refuseNames("АВТОШИНА", "Нет модели");
        const QString id = world.list().cards.first().goodId;
        QCOMPARE(moderateCard(world.client, id), "Нет модели");
        // The single call returns the reason itself, the one for several cards a summary.
        QVERIFY(moderateCards(world.client, {id}, goesOn).startsWith("Ни одна из карточек"));
        world.stand.server.disturbNext("/v3/feed-moderation", PracticeServer::Trouble::HangUp);
        QCOMPARE(moderateCard(world.client, id),
                 "Ошибка (0) отправки карточки на модерацию. Описание: Запрос не отправлен. "
                 "Проверьте доступность интернета");

        // The signatures of the first ten don't arrive.
        const QVector<ListedCard> sent = world.list("notsigned").cards;
        // Only the next request gets the 503. The first ten cards fail and the second batch is
        // answered normally: 11 - 10 = 1 published. Faults are kept by GTIN, so the first card
        // must carry the code.
        world.stand.server.answerNext("/v3/feed-product-sign-pkcs", {503, "", {}});
        const Publication run = publishCards(world.client, sent, goesOn);
        QCOMPARE(run.published, 1);
        QCOMPARE(run.faults.size(), 10);
        QVERIFY(run.faults.value(sent.first().gtin).contains("503"));
        QVERIFY(publicationOutcome(run.published, 11, run.answers)
                    .startsWith("Подписано карточек: 1 из 11\r\n"));
        world.stand.server.answerNext("/v3/feed-product-document", {404, "", {}});
        // Here the documents to sign can't be fetched. The run stops with a question instead of
        // going on by itself, and hands back the cards not yet tried: 11 - 10 = 1.
        const Publication stopped = publishCards(world.client, sent, goesOn);
        QVERIFY(stopped.question.contains("404"));
        QCOMPARE(stopped.left.size(), 1);
        // Nobody is asked whether to go on after the last batch.
        world.stand.server.answerNext("/v3/feed-product-document", {404, "", {}});
        // mid(10) leaves only the eleventh card, so the first batch is also the last.
        const Publication last = publishCards(world.client, sent.mid(10), goesOn);
        QVERIFY(last.isStopped && last.question.isEmpty());
        QCOMPARE(last.answers.last(), "Ошибка при подписании карточек");

        world.stand.cards.stopGtins();
        // With GTINs stopped for the company, the result has to say that only technical ones are
        // possible and must not pass any off as ordinary.
        const GivenGtins none = generateGtin(world.client);
        QVERIFY(none.technicalOnly && none.gtins.isEmpty());
        QVERIFY(none.message.contains("Нет договора с ГС1 РУС"));
    }

    /// What was reached before the trouble counts, and a withdrawn token is none.
    void troubleInTheMiddleLosesNothing()
    {
        World world;
        // The callback arms the 429 once 100 GTINs are in hand, so it hits the request for the
        // remaining 50. The result keeps the 100 and carries the message beside them.
        const GivenGtins gtins = generateGtins(world.client, 150, [&](int done) {
            if (done == 100)
                world.stand.server.answerNext("/v3/generate-gtins", {429, "{}"});
            return true;
        });
        QCOMPARE(gtins.gtins.size(), 100);
        QCOMPARE(gtins.message,
                 "Ошибка (429) при генерации GTIN. Описание: Превышен лимит запросов к API");

        // The feed's id is the user's even if neither log nor journal can be written.
        QVERIFY(QDir().mkpath(world.folder.filePath("GridLog.txt")));
        // A directory now stands at the path of each file, so opening either for writing fails.
        // The log is switched on afterwards, otherwise its failure would not be tried.
        QVERIFY(QDir().mkpath(world.folder.filePath("feed.ini")));
        world.state.exchangeLog.setEnabled(true);
        QVector<CatalogueCard> cards;
        for (const QString &gtin : gtins.gtins.first(12))
            cards << sampleTyre("A", gtin);
        // The 401 is given once. A feed id in spite of it means the request was repeated, and the
        // listing of 12 shows that no card was doubled.
        world.stand.server.answerNext("/v3/feed", {401, "{}"});
        QVERIFY(!world.send(cards).feedId.isEmpty());
        QCOMPARE(world.list().cards.size(), 12);

        // The same for signing: the refused batch of ten must be signed again, or only 2 of the 12
        // would count as published.
        world.stand.server.answerNext("/v3/feed-product-sign-pkcs", {401, "{}"});
        const Publication run = publishCards(world.client, world.list("notsigned").cards, goesOn);
        QCOMPARE(run.published, 12);

        // Without a signature nothing is sent.
        world.send({sampleTyre("B", gtins.gtins.at(20))});
        // The new card, whose GTIN is not among the first twelve, is sent while the session still
        // works. Only then is the access replaced, so the signing is what fails.
        world.state.session.setAccess("00", {});
        world.stand.server.forgetRequests();
        const Publication refused = publishCard(world.client, gtins.gtins.at(20));
        QVERIFY(!refused.message.isEmpty());
        QVERIFY(world.stand.server.requests("/v3/feed-product-sign-pkcs").isEmpty());
    }

    /// The key takes the token's place only where the catalogue has it so, and never reaches a log.
    void theProducersKeyGoesWhereItMay()
    {
        World world;
        world.state.exchangeLog.setEnabled(true);
        world.stand.cards.giveApiKey("k&1", world.inn);
        // The spaces around the key must be dropped and the ampersand escaped to %26, since a bare
        // one would end the parameter in the query.
        world.client.setApiKey(" k&1 ");
        QCOMPARE(generateGtins(world.client, 1, goesOn).gtins.size(), 1);
        const PracticeRequest withKey = world.stand.server.requests("/v3/generate-gtins").last();
        QVERIFY(withKey.target.endsWith("&apikey=k%261"));
        QVERIFY(withKey.header("Authorization").isEmpty());
        world.stand.server.answerNext("/v3/generate-gtins", {401, "{}"});
        // With a token a 401 is overcome by another try; with the key in its place the user is
        // told that the key was not accepted.
        QVERIFY(generateGtins(world.client, 1, goesOn).message.contains("не принял API KEY"));
        feedStatus(world.client, "1");
        const PracticeRequest both = world.stand.server.requests("/v3/feed-status").last();
        // Only the request matters here, not its answer: the feed status carries key and token
        // together.
        QVERIFY(both.target.contains("apikey") && !both.header("Authorization").isEmpty());
        readOneCard(world.client, "4600000000015", world.tyres, Whose::Own);
        QVERIFY(!world.stand.server.requests("/v3/feed-product").last().target.contains("apikey"));
        // The setting changes GTIN generation from key alone to key and token. Fetching documents
        // to sign still goes without the key.
        world.client.setKeyBesideToken(true);
        generateGtins(world.client, 1, goesOn);
        const PracticeRequest beside = world.stand.server.requests("/v3/generate-gtins").last();
        QVERIFY(beside.target.contains("apikey") && !beside.header("Authorization").isEmpty());
        world.client.documentsToSign({"4600000000015"}, CatalogueClient::Cards::Many);
        QVERIFY(!world.stand.server.requests("/v3/feed-product-document")
                     .last()
                     .target.contains("apikey"));
        // Read last, so that it covers the requests above. The key is looked for both escaped and
        // as typed.
        const QByteArray log = *readWholeFile(world.folder.filePath("GridLog.txt"));
        QVERIFY(log.contains("apikey=***") && !log.contains("k%261") && !log.contains("k&1"));
    }

    void aCardThatDoesNotComeIsToldSo()
    {
        World world;
        // The stored card has another GTIN than the one asked for, so the first answer is a
        // genuine miss.
        world.stand.books.addCard({.gtin = "04601234567893", .name = "Шина"});
        const auto read = [&](Whose whose) {
            return readOneCard(world.client, "4600000000015", world.tyres, whose);
        };
        const QString unknown =
            "GTIN 4600000000015 не найден в системе. Попробуйте повторить запрос позже";
        QCOMPARE(read(Whose::Anybodys).message, unknown);
        // A success with an empty result must read the same to the user as a card that isn't
        // found.
        world.stand.server.answerNext("/v3/product", {200, "{\"apiversion\":3,\"result\":[]}"});
        QCOMPARE(read(Whose::Anybodys).message, unknown);
        // The waiting time in the message comes from the Retry-After header: 30 gives "через 30
        // сек."
        world.stand.server.answerNext("/v3/product", {429, "{}", {"Retry-After: 30"}});
        QVERIFY(read(Whose::Anybodys).message.endsWith("через 30 сек."));
        // Valid JSON, but the result holds a number where a card object belongs.
        world.stand.server.answerNext("/v3/product", {200, "{\"result\":[1]}"});
        QCOMPARE(read(Whose::Anybodys).message, "Ошибка в структуре принятых данных");

        // Listed, but without attributes: known as unread, not as a card of rubbish.
        world.send({sampleTyre("A", "4600000000015")});
        world.stand.server.answerNext("/v3/feed-product", {500, ""});
        const ReadCards cards = readCards(world.client, world.list().cards, world.tyres, 25,
                                          [](int, int) { return true; });
        QCOMPARE(cards.unread, 1);
        QVERIFY(cards.cards.first().unread);
        // The GTIN is known from the listing, so the card can still be told apart though its
        // attributes failed to arrive.
        QCOMPARE(cards.cards.first()[Gtin], "4600000000015");
        // Sending such a card must be refused, or its blanks would go out as if they were the
        // card's real values.
        QVERIFY(world.send(cards.cards).feedId.isEmpty());
    }
};

// The class is defined in a .cpp with Q_OBJECT, so moc's output has to be included below it, or
// the meta-object would be undefined at link time.
REGISTER_TEST(TestCardRoad)
#include "test_card_road.moc"
