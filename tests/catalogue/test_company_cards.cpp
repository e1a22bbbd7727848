#include "card_samples.h"
#include "test_registry.h"
#include "workbench_world.h"

#include <QComboBox>
#include <QSignalSpy>
#include <QTest>

using namespace CardFields;

/// Companies that go on with the same cards.
class TestCompanyCards : public QObject
{
    Q_OBJECT

    const QString m_other = "7707083893";

    /// Another company works, and its user opens the workbench.
    static void workFor(WorkbenchWorld &world, const QString &inn)
    {
        world.window.hide();
        world.state.participant.setInn(inn);
        world.state.session.accept(world.stand.signIn.giveBearerToken(inn));
        world.window.show();
    }
    /// GTIN and id of each card in the table.
    static QStringList numbers(WorkbenchWorld &world)
    {
        QStringList found;
        for (const CatalogueCard &card : world.pane().table().cards())
            found << card[Gtin] + "/" + card[GoodId];
        return found;
    }
    static CatalogueCard published()
    {
        return with(sampleTyre("A", "4600000000015"), {{GoodId, "1001"}, {Status, "Опубликована"}});
    }

private slots:
    void numbersWaitForTheirCompany()
    {
        WorkbenchWorld world;
        CardTable &table = world.pane().table();
        world.pane().showComposed(
            {published(), sampleTyre("B", "4600000000022"), sampleTyre("C", "4600000000039")});
        world.choose(0);
        world.editor().offerGtins({"4600000000046"});
        const QSignalSpy edited(&world.window, &CatalogueWindow::edited);

        workFor(world, m_other);
        QCOMPARE(numbers(world), QStringList({"/", "/", "/"}));
        QCOMPARE(world.editor().card()[Gtin] + world.editor().card()[GoodId], "");
        QCOMPARE(world.editor().offeredGtins(), QStringList());
        QVERIFY(!world.editor().hasTyped());
        QVERIFY(!table.hasUnsaved());
        QCOMPARE(edited.size(), 0); // to look at them is no work for this company

        table.setCard(0, with(table.cards().at(0), {{Gtin, "4610000000014"}}));
        table.setCard(1, with(table.cards().at(1), {{Name, "Другой товар"}}));
        table.deleteCard(2);
        table.addCard(sampleTyre("D", "4610000000021"));
        workFor(world, world.inn);
        QCOMPARE(numbers(world), QStringList({"4600000000015/1001", "/", "/"}));
        QCOMPARE(world.editor().card()[GoodId], "1001");
        QCOMPARE(world.editor().offeredGtins(), QStringList("4600000000046"));

        workFor(world, m_other);
        QCOMPARE(numbers(world), QStringList({"4610000000014/", "/", "4610000000021/"}));
    }

    /// Only one company's catalogue has the card in the fields, or those that it lists.
    void whatTheCatalogueHasIsOneCompanys()
    {
        WorkbenchWorld world;
        world.editor().setCard(published());
        world.pane().showListed({{.gtin = "4600000000022", .goodId = "1002"}});
        workFor(world, m_other);
        QVERIFY(world.editor().owner().kind == FieldsOwner::NewCard);
        QCOMPARE(world.editor().card()[Gtin] + world.editor().card()[GoodId], "");
        QCOMPARE(world.pane().table().count(), 0);
        workFor(world, world.inn);
        QVERIFY(world.editor().owner().kind == FieldsOwner::SentCard);
        QCOMPARE(world.editor().card()[GoodId], "1001");
        QCOMPARE(world.pane().table().listed().value(0).goodId, "1002");
    }

    /// Names are built of the goods' properties, and companies may trade in the same ones.
    void anothersCardOfTheSameGoodsStaysIts()
    {
        WorkbenchWorld world;
        world.editor().setCard(published());
        workFor(world, m_other);
        world.editor().setCard(
            with(published(), {{Gtin, "4610000000014"}, {GoodId, "2001"}, {TariffCode, {}}}));
        workFor(world, world.inn);
        QVERIFY(world.editor().owner().kind == FieldsOwner::NewCard);
        QCOMPARE(world.editor().card()[Gtin] + world.editor().card()[GoodId], "");
    }

    /// What is done for a company makes the cards its own, and the next one is asked about them.
    void onlyWorkMakesCardsOnesOwn()
    {
        WorkbenchWorld world;
        world.pane().showComposed({published(), sampleTyre("B", "4600000000022")});
        workFor(world, m_other);
        const QSignalSpy edited(&world.window, &CatalogueWindow::edited);
        world.choose(1);
        world.choose(0);
        QCOMPARE(edited.size(), 0);
        const ScriptedDialogs dialogs({{"Сгенерировать новые", QMessageBox::Ok},
                                       {"Карточек: 2", QMessageBox::Ok},
                                       {"успешно", QMessageBox::Ok},
                                       {"Статус фида", QMessageBox::Ok}});
        world.click("sbDraftAll");
        QVERIFY(!edited.isEmpty());
    }

    /// Nobody is asked to save another table than the one that he has given up.
    void clearedCardsAreNotUnsaved()
    {
        WorkbenchWorld world;
        CardTable &table = world.pane().table();
        table.addCard(published());
        world.state.participant.setInn(m_other);
        world.window.startAnew();
        world.pane().showComposed({sampleTyre("B", "4610000000014")});
        workFor(world, world.inn);
        QVERIFY(!table.hasUnsaved());

        table.addCard(published());
        workFor(world, m_other);
        table.setUnsaved(false); // saved without the first one's numbers
        workFor(world, world.inn);
        QVERIFY(table.hasUnsaved());
    }

    /// The program is closed while another company works that has only looked at them.
    void cardsAreSavedWithTheirNumbers()
    {
        WorkbenchWorld world;
        const QString file = world.state.folder.file("cards.xlsx");
        world.pane().table().addCard(published());
        world.pane().refresh();
        workFor(world, m_other);
        world.window.hide();
        {
            const ScriptedDialogs dialogs(
                {{"несохранённые карточки", QMessageBox::Yes}, {"Сохранить", QStringList(file)}});
            QVERIFY(world.window.mayLoseCards());
            QVERIFY(dialogs.fileQuestions().value(0).fileName.contains(world.inn));
        }
        world.window.show(); // the user stays after all
        QCOMPARE(numbers(world), QStringList("/"));
        const ScriptedDialogs dialogs({{"", QStringList(file)}});
        world.click("sbOpenXLSX");
        QCOMPARE(numbers(world), QStringList("4600000000015/1001"));
    }

    /// As from a program that has never known the company before.
    void theNextCompanySendsNewCards()
    {
        QList<QByteArray> sent;
        for (const bool isAlone : {false, true}) {
            WorkbenchWorld world;
            if (isAlone)
                workFor(world, m_other);
            CatalogueCard card = published();
            if (isAlone)
                card.takeNumbers({});
            world.pane().showComposed({card});
            workFor(world, m_other);
            const ScriptedDialogs dialogs({{"Сгенерировать новые", QMessageBox::Ok},
                                           {"Карточек: 1", QMessageBox::Ok},
                                           {"успешно", QMessageBox::Ok},
                                           {"Статус фида", QMessageBox::Ok}});
            world.click("sbDraftAll");
            sent << world.stand.server.requests("/v3/feed").value(0).body;
        }
        QVERIFY(!sent.first().isEmpty());
        QCOMPARE(sent.first(), sent.last());
    }
};

REGISTER_TEST(TestCompanyCards)
#include "test_company_cards.moc"
