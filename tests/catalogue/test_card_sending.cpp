#include "card_samples.h"
#include "feed_sending.h"
#include "test_registry.h"
#include "workbench_world.h"

#include <QComboBox>
#include <QTest>

using namespace CardFields;

/// What ordinary handling of the workbench sends, and above all what it doesn't.
class TestCardSending : public QObject
{
    Q_OBJECT

    static constexpr auto Yes = QMessageBox::Ok;
    static constexpr auto No = QMessageBox::Cancel;
    using Answers = QList<ScriptedDialogs::Answer>;

    struct World : WorkbenchWorld {
        using WorkbenchWorld::WorkbenchWorld;

        /// Cards as the catalogue has them.
        QVector<ListedCard> inCatalogue()
        {
            return listCards(window.client(), {QDate(2020, 1, 1), QDate(2026, 12, 31), {}},
                             *workbenchOf("tires"), [](int, int) { return true; })
                .cards;
        }
        void publishLater(const QVector<CatalogueCard> &cards)
        {
            sendCards(window.client(), cards, *workbenchOf("tires"), FeedSource::Table, true);
            part<QComboBox>("cbStatusNK")->setCurrentIndex(0);
            click("sbGetAll");
        }
        void clickAnswering(const QString &button, const Answers &answers)
        {
            const ScriptedDialogs dialogs(answers);
            click(button);
        }
    };

private slots:
    void theNextCardDoesNotReplaceTheLast()
    {
        World world;
        const Answers made{{"Сгенерировать новый ГТИН?", Yes}, {"успешно", Yes}, {"Статус", Yes}};
        const Answers sent{{"успешно", Yes}, {"Статус", Yes}};
        world.part<QComboBox>("acbArtikul")->setEditText("ALFA");
        world.clickAnswering("sbSaveOneKard", made);
        QCOMPARE(world.editor().card()[Gtin], "");
        // The draft itself goes to moderation, not a copy of it.
        world.clickAnswering("sbModerationOne", sent);
        QCOMPARE(world.inCatalogue().size(), 1);
        world.part<QComboBox>("acbArtikul")->setEditText("BETA");
        world.clickAnswering("sbModerationOne", made);
        QCOMPARE(world.inCatalogue().size(), 2);
    }

    /// The answer says nothing of the card, which may exist.
    void aLostAnswerDoesNotFreeTheGtin()
    {
        World world;
        world.part<QComboBox>("acbArtikul")->setEditText("ALFA");
        world.click("sbGenerateGTIN");
        world.stand.server.disturbNext("/v3/feed", PracticeServer::Trouble::HangUp);
        world.clickAnswering("sbSaveOneKard", {{"", Yes}});
        world.part<QComboBox>("acbArtikul")->setEditText("BETA");
        world.clickAnswering("sbSaveOneKard",
                             {{"Сгенерировать", Yes}, {"успешно", Yes}, {"Статус", Yes}});
        QCOMPARE(world.inCatalogue().size(), 2);
    }

    /// The fields outlive the table that they were filled from.
    void cardsOfASentTableKeepTheirGtins()
    {
        World world;
        world.pane().showComposed({sampleTyre("A", "4600000000015")});
        world.choose(0);
        world.clickAnswering("sbDraftAll", {{"Карточек: 1", Yes}, {"успешно", Yes}, {"", Yes}});
        QCOMPARE(world.editor().card()[Gtin], "4600000000015");
        world.clickAnswering("sbGetAll", {{"запросить карточки", Yes}, {"Статус", Yes}});
        QCOMPARE(world.editor().card()[Gtin], "");

        WorkbenchWorld clothes("lp");
        CatalogueCard coat = clothes.editor().card();
        coat.set(Article, "A1");
        coat.set(Gtin, "4600000000022");
        clothes.pane().showComposed({coat});
        clothes.choose(0);
        const ScriptedDialogs dialogs({{"Карточек: 1", Yes}, {"успешно", Yes}, {"", Yes}});
        clothes.click("sbDraftAll");
        clothes.editor().setKind(CardKind::Set);
        QCOMPARE(clothes.editor().card()[Gtin], "");
    }

    /// Who is to change a card needs its GTIN again.
    void aRefusedCardKeepsItsGtin()
    {
        World world;
        world.stand.cards.refuseNames("ALFA", "Нет такой модели");
        world.part<QComboBox>("acbArtikul")->setEditText("ALFA");
        world.clickAnswering(
            "sbModerationOne",
            {{"Сгенерировать новый ГТИН?", Yes}, {"успешно", Yes}, {"Нет такой модели", Yes}});
        // A feed may be rejected for reasons that name no card.
        world.stand.server.answerNext("/v3/feed-status",
                                      {200, R"({"result":{"status":"Rejected"}})"});
        world.part<QComboBox>("acbArtikul")->setEditText("GAMMA");
        world.clickAnswering("sbModerationOne", {{"успешно", Yes}, {"Запрос отклонен", Yes}});
        world.part<QComboBox>("acbArtikul")->setEditText("BETA");
        world.clickAnswering("sbModerationOne", {{"успешно", Yes}, {"Статус", Yes}});
        QCOMPARE(world.inCatalogue().size(), 1);
    }

    void nothingIsSignedByADoubleClick()
    {
        World world;
        const auto *signing = world.part<QAbstractButton>("sbSignAll");
        QVERIFY(signing->isVisible() && !signing->isEnabled());
        const QPoint place = signing->pos();
        world.publishLater({sampleTyre("A", "4600000000015"), sampleTyre("B", "4600000000022")});
        QVERIFY(signing->isEnabled());
        QCOMPARE(signing->pos(), place);
        world.clickAnswering("sbSignAll", {{"Карточек: 2", No}});
        QVERIFY(world.stand.server.requests("/v3/feed-product-document").isEmpty());
    }

    void theTableSaysWhichCardsWereNotSigned()
    {
        World world;
        world.publishLater({sampleTyre("A", "4600000000015"), sampleTyre("B", "4600000000022")});
        world.stand.server.answerNext(
            "/v3/feed-product-document",
            {200, R"({"result":{"xmls":[],"errors":[{"message":"4600000000022 без описания"}]}})"});
        world.clickAnswering("sbSignAll", {{"Карточек: 2", Yes}, {"Подписано карточек: 0", Yes}});
        QCOMPARE(world.text(1, "Причина"), "4600000000022 без описания");
        QCOMPARE(world.text(1, "Подробный статус"), "Ожидает подписания");
        world.stand.server.answerNext(
            "/v3/feed-product-sign-pkcs",
            {200, R"({"result":{"signed":0,"errors":["Подпись неверна"]}})"});
        world.clickAnswering("sbSignAll", {{"Карточек: 2", Yes}, {"Подписано карточек: 0", Yes}});
        QCOMPARE(world.text(1, "Причина"), "Карточки не подписаны: Подпись неверна");
        world.clickAnswering("sbSignAll", {{"Карточек: 2", Yes}, {"успешно подписаны", Yes}});
        QCOMPARE(world.text(1, "Причина"), "");
        QCOMPARE(world.text(1, "Подробный статус"), "Опубликована");
    }

    void aCardThatIsNotReadLeavesEmptyFields()
    {
        World world;
        world.publishLater({sampleTyre("A", "4600000000015"), sampleTyre("B", "4600000000022")});
        world.choose(0);
        emit world.pane().cardWanted();
        QCOMPARE(world.editor().card()[Article], "A");
        world.stand.server.answerNext("/v3/feed-product", {429, "{}"});
        world.choose(1);
        const ScriptedDialogs dialogs({{"ограничена со стороны GS1", Yes}});
        emit world.pane().cardWanted();
        QCOMPARE(world.editor().card()[Article] + world.editor().card()[GoodId], "");
    }

    void aRowKeepsItsIdWhenItsCardIsNotToBeChanged()
    {
        World world;
        CatalogueCard card = sampleTyre("A", "4600000000015");
        card.set(GoodId, "1001");
        world.pane().showComposed({card});
        world.choose(0);
        world.clickAnswering("sbModerationOne", {{"A 95T", No}});
        QVERIFY(!world.part<QAbstractButton>("sbCorrect")->isEnabled());
        world.click("sbCorrect");
        QCOMPARE(world.text(0, "Id в каталоге"), "1001");
        QCOMPARE(world.text(0, "ГТИН"), "4600000000015");
    }

    /// It is the same card however often it is sent, not a new one with its GTIN.
    void aCardOfTheCatalogueStaysOneWhenSentAgain()
    {
        World world;
        world.publishLater({sampleTyre("A", "4600000000015")});
        world.choose(0);
        emit world.pane().cardWanted();
        const QString id = world.editor().card()[GoodId];
        for (int time = 0; time < 2; ++time)
            world.clickAnswering("sbModerationOne", {{"A 95T", Yes}, {"успешно", Yes}, {"", Yes}});
        QVERIFY(!id.isEmpty());
        QCOMPARE(world.editor().card()[GoodId], id);

        world.click("sbRek");
        world.clickAnswering("sbModerationOne", {{"A 95T", Yes}, {"успешно", Yes}, {"", Yes}});
        QVERIFY(!world.pane().table().hasUnsaved());
    }

    void aRowTakesOverWhatWasSentAlone()
    {
        World world;
        world.pane().showComposed({sampleTyre("A", "4600000000015")});
        world.choose(0);
        world.part<QComboBox>("acbArtikul")->setEditText("B");
        world.clickAnswering("sbModerationOne", {{"успешно", Yes}, {"Статус", Yes}});
        QCOMPARE(world.text(0, "Модель"), "B");
        QVERIFY(!world.part<QAbstractButton>("sbCorrect")->isEnabled());
    }

    /// The catalogue makes technical cards anew each time, whoever sends them from where.
    void technicalCardsAreKnownAgainInAnotherWindow()
    {
        World world;
        CatalogueCard card = sampleTyre("A", "");
        card.set(Kind, cardKindText(CardKind::Technical));
        world.pane().showComposed({card});
        world.clickAnswering("sbAllModeration",
                             {{"Карточек: 1", Yes}, {"успешно", Yes}, {"", Yes}});
        CatalogueWindow later(world.state, world.exchange, *workbenchOf("tires"));
        later.findChild<CardTablePane *>()->showComposed({sampleTyre("B", "4600000000015"), card});
        const ScriptedDialogs dialogs({{"появятся в каталоге еще раз: 1", No}});
        later.findChild<QAbstractButton *>("sbAllModeration")->click();
    }

    /// The last feed's status says nothing of cards that were moderated by their ids.
    void moderationByIdIsFollowedByNoFeed()
    {
        World world;
        sendCards(world.window.client(), {sampleTyre("A", "4600000000015")}, *workbenchOf("tires"),
                  FeedSource::Table, false);
        world.part<QComboBox>("acbArtikul")->setEditText("B");
        world.clickAnswering("sbSaveOneKard",
                             {{"Сгенерировать", Yes}, {"успешно", Yes}, {"", Yes}});
        world.clickAnswering("sbGetAll", {{"Статус фида", Yes}});
        world.clickAnswering("sbAllModeration", {{"Карточек: 2", Yes}, {"успешно", Yes}});
    }
};

REGISTER_TEST(TestCardSending)
#include "test_card_sending.moc"
