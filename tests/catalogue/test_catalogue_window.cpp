/*
 * Drives the catalogue window through its widgets, found by object name, and checks what arrives
 * in the editor, the card table, the stored settings and the requests to the practice server.
 * Tests that need the window build a world of their own. The usual path is to fill the fields,
 * click a button that puts the card into the table, then send it or ask for its status. A
 * ScriptedDialogs must be alive before the click whose dialogs it answers, hence the small scopes.
 * The workbook tests at the end call the reading and writing functions without a window.
 */
#include "card_samples.h"
#include "card_workbooks.h"
#include "clothing_fields.h"
#include "settings_page.h"
#include "test_registry.h"
#include "workbench_settings.h"
#include "workbench_world.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTest>

using namespace CardFields;

class TestCatalogueWindow : public QObject
{
    Q_OBJECT

    struct World : WorkbenchWorld {
        using WorkbenchWorld::WorkbenchWorld;
        QString name() { return part<QPlainTextEdit>("mmNK")->toPlainText(); }
    };
    // Stands for the OK button, not for QMessageBox::Yes; boxes that offer a real Yes are answered
    // with the full name further down.
    static constexpr auto Yes = QMessageBox::Ok;

private slots:
    void tyresGoFromTheFirstFieldToPublication()
    {
        World world;
        // The doubled blank is the place of the model, which is still empty; with one it reads
        // "195/65R15 ТИХАЯ 95T".
        QCOMPARE(world.name(), "АВТОШИНА 195/65R15  95T");
        // In capitals, because the built name spells the model so, whereas the field keeps
        // "Быстрая" as typed.
        world.stand.cards.refuseNames("БЫСТРАЯ", "Нет такой модели");
        for (const QString &model : {QString("Быстрая"), QString("Тихая")}) {
            // A new script for each pass: every save of a card without a GTIN asks once whether to
            // generate one.
            const ScriptedDialogs dialogs({{"Сгенерировать новый ГТИН?", Yes}});
            world.part<QComboBox>("acbArtikul")->setEditText(model);
            world.click("sbSaveGtin");
        }
        QCOMPARE(world.text(1, "Наименование товара"), "АВТОШИНА 195/65R15 ТИХАЯ 95T");
        QCOMPARE(world.text(0, "ТН ВЭД 10"), "4011100003");
        {
            // One click leads through three dialogs: the question, the report that the cards were
            // sent, and the reason why one of them was refused.
            const ScriptedDialogs dialogs({{"отправить все карточки на модерацию?", Yes},
                                           {"успешно отправлены на модерацию", Yes},
                                           {"Нет такой модели", Yes}});
            world.click("sbAllModeration");
        }
        world.part<QComboBox>("cbStatusNK")->setCurrentIndex(0);
        {
            // Asking the catalogue for its cards meets the refusal once more, and row 0 must then
            // show it as its status.
            const ScriptedDialogs dialogs(
                {{"запросить карточки из НК?", Yes}, {"Нет такой модели", Yes}});
            world.click("sbGetAll");
        }
        QCOMPARE(world.text(0, "Подробный статус"), "Требует изменений");
        world.click("sbRek");
        QCOMPARE(world.text(0, "Модель"), "Быстрая");
    }

    // Whatever the first card had and the second lacks must become empty; a value left in a field
    // would slip into the next card that is saved.
    void aRowReplacesAllFieldsAndKeepsItsCode()
    {
        World world;
        auto *editor = world.window.findChild<CardEditor *>();
        CatalogueCard first = sampleTyre("A", "4600000000015");
        first.set(TariffCode, "4011300000"); // of the tree, not of the field's list
        first.set(Producer, "Завод");
        first.set(Category, "Шины прочие");
        editor->setCard(first);
        QCOMPARE(editor->card()[TariffCode], "4011300000");
        editor->setCard(sampleTyre("B", "4600000000022"));
        QCOMPARE(editor->card()[Producer], "");
        QCOMPARE(editor->card()[Category], "");
        // The name doesn't depend on the GTIN, so the sample to compare with goes without one.
        QCOMPARE(editor->card()[Name], sampleTyre("B", "")[Name]);
    }

    void garmentsNameThemselvesAndLinenStaysApart()
    {
        using namespace ClothingFields;
        World world("lp");
        auto *editor = world.window.findChild<CardEditor *>();
        editor->setCustomsCode("6104420000");
        world.part<QComboBox>("ACcbVid")->setEditText("ПЛАТЬЕ");
        world.part<QComboBox>("ACcbColor")->setEditText("КРАСНЫЙ");
        world.part<QLineEdit>("edArtikul")->setText("5011");
        // Only the kind, the colour and the article were entered, in capitals for the first two;
        // the gender and size 44 are already there, and the name turns the capitals into ordinary
        // writing.
        QCOMPARE(world.name(), "Платье женское, цвет красный, размер 44, артикул 5011");
        // Filling the other fields must not put the code back to a default.
        QCOMPARE(editor->card()[TariffCode], "6104420000");
        // Shared by both saves; the second adds the answer to the refusal that follows the
        // question.
        const QList<ScriptedDialogs::Answer> gtin{{"Сгенерировать новый ГТИН?", Yes}};
        {
            const ScriptedDialogs dialogs(gtin);
            world.click("sbSaveGtin");
        }
        // A position in the box, not a code: if the headings are reordered, this number must
        // follow. Moving to linen brings presets of its own, the kind and the textile checked
        // below.
        world.part<QComboBox>("cbTnved_G")->setCurrentIndex(21);
        QCOMPARE(editor->card()[ItemKind], "ПРОСТЫНЯ");
        QCOMPARE(editor->card()[Textile], "ХЛОПКОВАЯ ТКАНЬ");
        {
            world.part<QLineEdit>("edArtikul")->setText("7");
            world.part<QLineEdit>("mmSostav")->setText("Хлопок");
            // The linen card gets past the question about the GTIN and is turned away only
            // afterwards, because the table already holds a dress. The row count of 1 proves that
            // it wasn't added.
            const ScriptedDialogs dialogs(
                gtin + QList<ScriptedDialogs::Answer>{{"не могут одновременно", Yes}});
            world.click("sbSaveGtin");
        }
        QCOMPARE(world.table().model()->rowCount(), 1);
    }

    /// A name that the program built follows the fields again after a click; the user's own stays.
    void clickedGarmentsKeepOnlyTheirOwnNames()
    {
        using namespace ClothingFields;
        World world("lp");
        auto *editor = world.window.findChild<CardEditor *>();
        auto *own = world.part<QCheckBox>("ckbMy");
        // Technical cards are saved without a question about a GTIN, so neither save in this test
        // needs a script.
        editor->setKind(CardKind::Technical);
        world.part<QLineEdit>("edArtikul")->setText("5011");
        world.click("sbSaveGtin");
        // Ticked before the text is set: the box marks the name as the user's own, which the
        // fields must no longer rebuild.
        own->setChecked(true);
        world.part<QPlainTextEdit>("mmNK")->setPlainText("Пальто зимнее");
        world.click("sbSaveGtin");
        // Row 0 was saved with a built name, so choosing it must take away the tick that the
        // second card left behind.
        world.choose(0);
        QVERIFY(!own->isChecked());
        world.part<QLineEdit>("edArtikul")->setText("5012");
        QVERIFY(world.name().endsWith("артикул 5012"));
        // Stores article 5012 in row 0 before row 1 replaces the fields.
        world.click("sbCorrect");
        world.choose(1);
        QVERIFY(own->isChecked());
        QCOMPARE(world.name(), "Пальто зимнее");
    }

    /// Who makes a new card out of a published one mustn't send its old name.
    void cardsOfTheCatalogueNameThemselvesAgainWhenTheyBecomeNew()
    {
        using namespace ClothingFields;
        World world("lp");
        auto *editor = world.window.findChild<CardEditor *>();
        world.part<QLineEdit>("edArtikul")->setText("5011");
        CatalogueCard published = editor->card();
        // The id alone makes this a card of the catalogue, whose name stays as it is there while
        // the fields change.
        published.set(GoodId, "1001");
        // The second one was corrected after it had got its name.
        for (const QString &article : QStringList{"5011", "5013"}) {
            // In the first pass the article agrees with the name; in the second it is 5013 while
            // the name still ends in 5011. Both must behave alike, so the name can't be recognised
            // as a built one by comparing it with the fields.
            published.set(Article, article);
            editor->setCard(published);
            world.part<QLineEdit>("edArtikul")->setText("5012");
            QCOMPARE(world.name(), published[Name]);
            // Here the card becomes new: it loses its id, and the name is built again from the
            // fields, now with 5012.
            world.click("sbGenerateGTIN");
            QVERIFY(world.name().endsWith("артикул 5012"));
            QCOMPARE(editor->card()[GoodId], "");
        }
    }

    void onlyTechnicalCardsOfTheCatalogueHaveGtins()
    {
        World world;
        auto *editor = world.window.findChild<CardEditor *>();
        CatalogueCard card = sampleTyre("A", "4600000000015");
        card.set(Kind, "Техническая карточка");
        editor->setCard(card);
        // A technical card without an id can't have a GTIN, so the editor drops the one that came
        // with the card.
        QCOMPARE(editor->card()[Gtin], "");
        card.set(GoodId, "1001");
        editor->setCard(card);
        QCOMPARE(editor->card()[Gtin], "4600000000015");
        // isHidden() asks about the box itself; isVisible() would also depend on its parents being
        // shown.
        QVERIFY(!world.part<QComboBox>("acGtinBox")->isHidden());
    }

    void setsTakeClickedCardsAndLinenShowsItsType()
    {
        using namespace ClothingFields;
        World world("lp");
        auto *editor = world.window.findChild<CardEditor *>();
        // Has no linen type of its own: the editor must derive it from the code, 6302600000 giving
        // "Туалетное и кухонное" and 6302510001 "Столовое".
        CatalogueCard towel;
        towel.set(Heading, "6302");
        towel.set(TariffCode, "6302600000");
        editor->setCard(towel);
        QCOMPARE(editor->card()[LinenType], "Туалетное и кухонное");
        QCOMPARE(editor->card()[TariffCode], "6302600000");
        editor->setCustomsCode("6302510001"); // out of the tree
        QCOMPARE(editor->card()[LinenType], "Столовое");
        QCOMPARE(editor->card()[TariffCode], "6302510001");
        // Position 5 is heading 6104, as the last check shows. Turning the card into a set moves
        // it to 6302, and going back to a unit must restore the heading chosen before.
        world.part<QComboBox>("cbTnved_G")->setCurrentIndex(5);
        editor->setKind(CardKind::Set);
        QCOMPARE(editor->card()[Heading], "6302");
        // The quantity, second of the three members, is left empty; the set then counts the card
        // once.
        editor->addToSet({"4600000000015", {}, "Полотенце"});
        QCOMPARE(editor->card().components.size(), 1);
        QCOMPARE(editor->card().components.first().quantity, "1");
        editor->setKind(CardKind::Unit);
        QCOMPARE(editor->card()[Heading], "6104");
    }

    /// The editor has no field for some of a row's values, and must not wipe them out.
    void updatedRowsKeepWhatTheEditorDoesNotKnow()
    {
        World world;
        const QTemporaryDir folder;
        const QString file = folder.filePath("cards.xlsx");
        CatalogueCard card = sampleTyre("A", "4600000000015");
        card.set(Country, "CN");
        card.set(Importer, "Склад");
        writeCardWorkbook(file, {card}, *workbenchOf("tires"));
        {
            // A file dialog is answered with the list of chosen files instead of a button.
            const ScriptedDialogs dialogs({{"Файл выгрузки", QStringList(file)}});
            world.click("sbOpenXLSX");
        }
        world.choose(0);
        world.part<QLineEdit>("edProfil")->setText("205");
        // An emptied field is a decision of the user and must reach the row, unlike the country,
        // which was never touched and stays "CN".
        world.part<QLineEdit>("edImporter")->clear();
        world.click("sbCorrect");
        QCOMPARE(world.text(0, "Ширина профиля"), "205");
        QCOMPARE(world.text(0, "Страна"), "CN");
        QCOMPARE(world.text(0, "Импортер"), "");
    }

    /// The copy is this participant's new card: the other's ids must not come along.
    void anotherProducersCardBecomesATechnicalOne()
    {
        World world;
        // The copy is made while the window is hidden, and showing it afterwards must not reset
        // the fields.
        world.window.hide();
        world.stand.books.addCard({.gtin = "04601234567893", .name = "Чужая шина"});
        QVERIFY(world.window.NewTechKart("04601234567893"));
        world.window.show();
        const CatalogueCard copy = world.window.findChild<CardEditor *>()->card();
        QCOMPARE(copy[Name], "Чужая шина");
        // Joined, the two are empty only if both are, so one comparison covers the id and the
        // GTIN.
        QCOMPARE(copy[GoodId] + copy[Gtin], "");
        QVERIFY(copy.kind() == CardKind::Technical);
        const ScriptedDialogs dialogs({{"не найден в системе", Yes}});
        // An unknown GTIN is reported to the user and makes the call return false, so that a
        // caller can tell that no card was made.
        QVERIFY(!world.window.NewTechKart("04600000000022"));
    }

    /// The kind stays, and the next card has a GTIN of its own.
    void anybodysCardFillsTheFieldsOfANewOne()
    {
        // A copy, so that the flag set here doesn't change the group that other tests get from
        // workbenchOf().
        WorkbenchGroup group = *workbenchOf("tires");
        group.fillsByGtin = true;
        WorkbenchWorld world(group);
        world.stand.books.addCard({.gtin = "04601234567893", .name = "Чужая шина"});
        world.editor().offerGtins({"4600000000015"});
        // Five digits are too few for a search: the click must ask for a proper number and leave
        // the fields alone.
        world.editor().setValue(Gtin, "46012");
        {
            const ScriptedDialogs dialogs({{"Введите ГТИН или EAN-13", Yes}});
            world.click("SpeedButton4");
        }
        auto *gtin = world.part<QComboBox>("acGtinBox");
        gtin->lineEdit()->clear();
        // The \r presses Enter, on which an editable combo box by default adds the text to its
        // list; the next line checks that the offered GTINs stay as they were. The 13 digits must
        // also find the card that is kept under 14, with a leading zero.
        QTest::keyClicks(gtin, "4601234567893\r");
        QCOMPARE(world.editor().offeredGtins(), QStringList("4600000000015"));
        world.click("SpeedButton4");
        const CatalogueCard copy = world.editor().card();
        QCOMPARE(copy[Name], "Чужая шина");
        // Equal to the GTIN alone only if no id came along. It is the offered one, not the one
        // typed for the search.
        QCOMPARE(copy[GoodId] + copy[Gtin], "4600000000015");
        QVERIFY(copy.kind() == CardKind::Unit);
    }

    /// Whoever leaves the workbench and comes back, or fills the other rows, changes the same card.
    void aRowOfTheCatalogueKeepsItsId()
    {
        World world;
        auto *editor = world.window.findChild<CardEditor *>();
        CatalogueCard card = sampleTyre("A", "4600000000015");
        card.set(GoodId, "1001");
        world.window.findChild<CardTablePane *>()->showComposed({card});
        world.choose(0);
        world.state.settings.WriteBool(world.inn, "techgtin", true); // the kind of new cards
        // Hiding and showing stands for leaving the workbench and coming back. The setting for new
        // cards, just switched on, must not turn the shown card into a technical one without its
        // id.
        world.window.hide();
        world.window.show();
        QCOMPARE(editor->card()[GoodId], "1001");
        // Must be in place before the clicks, as it serves the next request for GTINs. Whatever
        // number is handed out, the row with an id has to keep 4600000000015.
        world.stand.server.answerNext(
            "/v3/generate-gtins",
            {200, "{\"result\":{\"drafts\":[{\"gtin\":\"4600000000022\"}]}}"});
        world.click("sbMyGtin");
        world.click("sbCorrect");
        QCOMPARE(world.text(0, "Id в каталоге"), "1001");
        QCOMPARE(world.text(0, "ГТИН"), "4600000000015");
    }

    void aSetThatIsBeingMadeOutlivesItsWindow()
    {
        World world("lp");
        auto *editor = world.window.findChild<CardEditor *>();
        editor->setKind(CardKind::Set);
        editor->addToSet({.gtin = "04600000000015", .quantity = "2", .name = "Простыня"});
        // No row holds this set yet, so its kind and its component would be lost if showing the
        // window emptied the editor.
        world.window.hide();
        world.window.show();
        QCOMPARE(editor->kind(), CardKind::Set);
        QCOMPARE(editor->card().components.size(), 1);
    }

    void aFaultyGtinIsNotTakenWhenNoneIsGiven()
    {
        World world;
        world.part<QComboBox>("acbArtikul")->setEditText("Тихая");
        // Five digits are no GTIN, so saving treats the card as one without and offers to generate
        // a number.
        world.part<QComboBox>("acGtinBox")->setEditText("46000");
        world.stand.server.answerNext("/v3/generate-gtins", {500, ""});
        const ScriptedDialogs dialogs(
            {{"Сгенерировать новый ГТИН?", Yes}, {"Ошибка (500) при генерации GTIN", Yes}});
        world.click("sbSaveGtin");
        // With the generation failed, the card must not enter the table, neither with the mistyped
        // number nor with an empty one.
        QVERIFY(world.window.findChild<CardTablePane *>()->table().cards().isEmpty());
    }

    /// The fields still are the card before, whose GTIN it must not get, nor a generated one.
    void eachCardKeepsTheGtinThatWasTyped()
    {
        World world;
        // Types with real key strokes over the selected text, as a user would; setText() emits no
        // textEdited(), so it can't stand in for typing.
        const auto type = [&](const QString &gtin) {
            auto *field = world.part<QComboBox>("acGtinBox")->lineEdit();
            field->selectAll();
            QTest::keyClicks(field, gtin);
        };
        const QStringList gtins = {"4609990000036", "4609990000043", "4609990000050"};
        world.part<QComboBox>("acbArtikul")->setEditText("Тихая");
        // Nothing but the GTIN changes between the saves, so the second card can be told from the
        // first by its number alone.
        for (const QString &gtin : gtins.first(2)) {
            type(gtin);
            world.click("sbSaveGtin");
        }
        world.editor().offerGtins({"4600000000015"}); // those of the company
        // Typed after the company's numbers were offered: the typed one must win over
        // 4600000000015.
        type(gtins.last());
        {
            const ScriptedDialogs dialogs({{"отправить все", QMessageBox::Cancel}});
            world.click("sbAllModeration"); // before that card is in the table
        }
        // The cancelled sending must have left the typed number in the field, for this save still
        // needs it.
        world.click("sbSaveGtin");
        for (int row = 0; row < 3; ++row)
            QCOMPARE(world.text(row, "ГТИН"), gtins.at(row));

        // One that is mistyped is named, and no other takes its place unasked.
        type("460999000006");
        // The number has only 12 digits, so it doesn't count and the question appears. Cancelling
        // it must leave both the text and the three rows as they are.
        const ScriptedDialogs dialogs({{"Сгенерировать новый ГТИН?", QMessageBox::Cancel}});
        world.click("sbSaveGtin");
        QCOMPARE(world.part<QComboBox>("acGtinBox")->currentText(), "460999000006");
        QCOMPARE(world.pane().table().count(), 3);
    }

    /// A row of a client's order may lack its quantity: the others keep theirs, wherever it stands.
    void ordersKeepTheirQuantitiesWhateverRowComesFirst()
    {
        World world("lp");
        const QTemporaryDir folder;
        const QString file = folder.filePath("order.xlsx");
        QVector<CatalogueCard> cards(3);
        for (CatalogueCard &card : cards) {
            card.set(Heading, "6302");
            card.set(Name, "Простыня");
            card.set(ClothingFields::Textile, "БЯЗЬ");
        }
        // Only the middle card has a quantity. Whether the workbook gets that column must
        // therefore not hang on the first card.
        cards[1].set(Quantity, "7");
        QVERIFY(writeCardWorkbook(file, cards, *workbenchOf("lp")));
        const CatalogueCard read = readCardWorkbook(file, *workbenchOf("lp")).cards.at(1);
        QCOMPARE(read[Quantity], "7");
        QCOMPARE(read[ClothingFields::Textile], "БЯЗЬ");

        // Now the card with the quantity stands first, and deleting it leaves none that has one.
        // The name must still be found under its own title.
        cards.swapItemsAt(0, 1);
        world.window.findChild<CardTablePane *>()->showComposed(cards);
        world.choose(0);
        world.click("sbDelOne");
        QCOMPARE(world.text(0, "Наименование товара"), "Простыня");
    }

    void tablesWithoutGtinsStayHereAndNothingIsMadeTwice()
    {
        World world;
        const QTemporaryDir folder;
        const QString file = folder.filePath("cards.xlsx");
        // Writes and opens a workbook of two rows: the given card, and after it a card that does
        // have a GTIN.
        const auto open = [&](const CatalogueCard &card) {
            writeCardWorkbook(file, {card, sampleTyre("B", "4600000000015")},
                              *workbenchOf("tires"));
            const ScriptedDialogs dialogs({{"Файл выгрузки", QStringList(file)}});
            world.click("sbOpenXLSX");
        };
        open(sampleTyre("Без кода", ""));
        // The request itself succeeds with 200 and the failure stands only in the body, so the
        // status code alone can't tell whether GTINs were given.
        world.stand.server.answerNext("/v3/generate-gtins",
                                      {200, "{\"result\":{\"drafts\":[],\"error\":\"Лимит\"}}"});
        {
            const ScriptedDialogs dialogs(
                {{"для отсутствующих 1?", Yes}, {"195/65R15 Без кода", Yes}});
            world.click("sbAllModeration");
            // The last message has to give the reason of the service first, and then the card that
            // got no number.
            QVERIFY(dialogs.messages().last().text.startsWith("Лимит"));
        }
        // One missing GTIN stops the whole sending here: the second card, complete as it is, isn't
        // sent either.
        QVERIFY(world.stand.server.requests("/v3/feed").isEmpty());

        CatalogueCard technical = sampleTyre("A", "");
        technical.set(Kind, cardKindText(CardKind::Technical));
        open(technical);
        // The connection breaks during the sending, so nobody can know whether the cards arrived.
        // The user is told so, and the rows must remember it.
        world.stand.server.disturbNext("/v3/feed", PracticeServer::Trouble::HangUp);
        {
            const ScriptedDialogs dialogs({{"Вы действительно хотите отправить все", Yes},
                                           {"Карточки могли попасть в каталог", Yes}});
            world.click("sbAllModeration");
        }
        world.choose(0);
        // Of the two rows only the technical one is counted: it has no GTIN by which a second
        // sending could be recognised as the same card. Both ways of sending, all cards or just
        // the chosen one, must ask first.
        const ScriptedDialogs dialogs({{"появятся в каталоге ещё раз: 1", QMessageBox::Cancel},
                                       {"Эта техническая карточка уже", QMessageBox::Cancel}});
        world.click("sbAllModeration");
        world.click("sbSaveOneKard");
        // The one request is the one that was cut off; after the two cancelled questions nothing
        // more was sent.
        QCOMPARE(world.stand.server.requests("/v3/feed").size(), 1);
    }

    /// One bad row must not hold up 299 good ones, and a refused card must be found again.
    void faultyRowsAreNamedAndStayBehind()
    {
        World world;
        const QTemporaryDir folder;
        const QString file = folder.filePath("cards.xlsx");
        CatalogueCard nameless = sampleTyre("B", "");
        // For all the variable's name, it is the article that this card lacks.
        nameless.set(Article, {});
        // The same number as that of the first card, with the leading zero that makes it 14
        // digits; the duplicate must be noticed in spite of the different writing.
        CatalogueCard twin = sampleTyre("C", "04600000000015"); // written whole
        CatalogueCard refused = sampleTyre("D", "");
        refused.set(Name, "ПРОБА");
        const QVector<CatalogueCard> cards{sampleTyre("A", "4600000000015"), nameless, twin,
                                           refused};
        QVERIFY(writeCardWorkbook(file, cards, *workbenchOf("tires")));
        {
            // The message counts rows from 1, whereas choose() and text() count from 0: "Строка 2"
            // is row 1. Faulty rows are named but still loaded.
            const ScriptedDialogs dialogs({{"Файл выгрузки", QStringList(file)},
                                           {"Строка 2: Необходимо заполнить артикул\r\nСтрока 3: "
                                            "ГТИН 04600000000015 уже есть",
                                            Yes}});
            world.click("sbOpenXLSX");
        }
        world.stand.cards.refuseNames("ПРОБА", "Нет такой модели");
        // Puts the last card into the editor while it has no GTIN yet, which the update further
        // down depends on.
        world.choose(3);
        {
            // Of the four rows two are faulty, which leaves 2 to send, and one of these lacks a
            // GTIN. The refusal comes last, after the sending has been reported as successful.
            const ScriptedDialogs dialogs({{"Остальных карточек: 2", Yes},
                                           {"для отсутствующих 1?", Yes},
                                           {"отправить все карточки на модерацию?", Yes},
                                           {"успешно отправлены", Yes},
                                           {"Нет такой модели", Yes}});
            world.click("sbAllModeration");
        }
        const QString given = world.text(3, "ГТИН");
        QCOMPARE(given.size(), 13);
        // The reason is kept in the row, so that the refused card can be found after the dialog is
        // closed; the accepted row 0 stays without a remark.
        QCOMPARE(world.text(3, "Состояние"), "Требует изменений: Нет такой модели");
        QCOMPARE(world.text(0, "Состояние"), "");
        // Rows held back get no GTIN, so none is used up for a card that can't be sent.
        QCOMPARE(world.text(1, "ГТИН"), "");

        // The row was in the editor before it got its GTIN.
        world.part<QPlainTextEdit>("mmNK")->setPlainText("ШИНА");
        world.click("sbCorrect");
        QCOMPARE(world.text(3, "ГТИН"), given);
        {
            const ScriptedDialogs dialogs(
                {{"ПРОБА", QMessageBox::Yes}, {"отправлена на модерацию", Yes}, {"Статус", Yes}});
            world.click("sbModerationOne");
        }
        // Once the card is accepted, the old refusal must disappear from its row.
        QCOMPARE(world.text(3, "Состояние"), "");
    }

    void whatIsUpdatedIsTheCardInTheFields()
    {
        World world;
        world.pane().showComposed({sampleTyre("Быстрая", ""), sampleTyre("Тихая", "")});
        const auto *update = world.part<QPushButton>("sbCorrect");
        // Without a chosen row there is nothing that an update could write to.
        QVERIFY(!update->isEnabled()); // nobody chose a row yet
        world.part<QLineEdit>("edSearch")->setText("Тихая");
        // Finding a card by search counts as choosing it: its fields are shown and the update is
        // allowed.
        world.click("sbSearch");
        QVERIFY(update->isEnabled());
        world.part<QLineEdit>("edProfil")->setText("205");
        emit world.table().titleClicked(2); // the row goes elsewhere
        // Moving the current row isn't choosing a card. The change still belongs to "Тихая", whose
        // fields are shown, so "Быстрая" must keep its width of 195.
        world.table().setCurrentRow(1);
        world.click("sbCorrect");
        QCOMPARE(world.pane().table().cards().at(0)[TyreFields::Width], "195");
        QCOMPARE(world.pane().table().cards().at(1)[TyreFields::Width], "205");
    }

    void theInnAsKeyAllowsClosingAllOrders()
    {
        World world;
        int allowed = 0;
        // Counts the signals, as the order matters as much as the fact: an ordinary key must not
        // emit it, and the INN must do so exactly once.
        connect(&world.window, &CatalogueWindow::closingAllOrdersAllowed, this, [&] { ++allowed; });
        world.click("sbSettingsGS");
        world.part<QLineEdit>("edApiKey")->setText("key");
        world.click("sbSaveGS");
        world.part<QLineEdit>("edApiKey")->setText(world.inn);
        world.click("sbSaveGS");
        QCOMPARE(allowed, 1);
        // The INN only gives the permission; it must not replace the key that was saved before.
        QCOMPARE(world.state.settings.ReadSecret(world.inn, "apikeyGS"), "key");
    }

    void onlyRealDatesAreStored()
    {
        World world;
        world.click("sbSettingsGS");
        const auto stored = [&] {
            return world.state.settings.ReadSectionValues(world.state.participant.inn());
        };
        // Taken after the page was opened, so that a difference at the end can only come from the
        // attempts to save.
        const QStringList before = stored();
        for (const QString &name : {u"dtpStartGS"_qs, u"dtpStopGS"_qs}) {
            auto *date = world.part<QLineEdit>(name);
            const QString shown = date->text();
            // Well formed, but November has 30 days. A check of the pattern alone would let it
            // pass.
            date->setText("31.11.2026");
            const ScriptedDialogs dialogs({{"Нет такой даты: 31.11.2026", QMessageBox::Ok}});
            world.click("sbSaveGS");
            // Even with a wrong text in the field, values() has to return a date that can be used.
            QVERIFY(world.part<SettingsPage>("SettingsPage")->values().from.isValid());
            QVERIFY(world.part<SettingsPage>("SettingsPage")->values().to.isValid());
            // Puts the good date back, so that in the next pass only the other field is wrong.
            date->setText(shown);
        }
        // A refused save must not store even the settings that were right.
        QCOMPARE(stored(), before);
    }

    void anEmptiedBeginningOfNamesStaysEmpty()
    {
        World world;
        world.click("sbSettingsGS");
        // Empty is a value here, not a missing one: reading the settings again must not bring back
        // the preset "АВТОШИНА".
        world.part<QLineEdit>("edPrefiks")->clear();
        world.click("sbSaveGS");
        world.window.hide();
        world.window.show(); // the settings are read again
        QCOMPARE(world.name(), "195/65R15  95T");
    }

    /// All groups ask for cards since the same stored date.
    void aLateGroupHidesNoCardsOfTheOthers()
    {
        World world;
        const WorkbenchGroup &late = *workbenchOf("antiseptic");
        const QString inn = world.state.participant.inn();
        // Saves the presets of a group whose marking began later. The tyres, read from the same
        // storage afterwards, must still begin at their own date, or their older cards would never
        // be asked for.
        QVERIFY(writeSettings(world.state.settings, inn, late, presetSettings(late)));
        QCOMPARE(readSettings(world.state.settings, inn, late).from, late.markedSince);
        const WorkbenchGroup &tyres = *workbenchOf("tires");
        QCOMPARE(readSettings(world.state.settings, inn, tyres).from, tyres.markedSince);
    }

    void standardSettingsAreTheGroupsOwn()
    {
        World world("toys");
        world.click("sbSettingsGS");
        {
            const ScriptedDialogs dialogs({{"стандартные настройки", QMessageBox::Yes}});
            world.click("sbDefaultGS");
        }
        // Read from the storage rather than from the page, which proves that the presets were
        // saved and not merely shown.
        const WorkbenchSettings stored =
            readSettings(world.state.settings, world.inn, *workbenchOf("toys"));
        QCOMPARE(stored.from, QDate(2024, 9, 1));
        QVERIFY(stored.naming["ArtikulNK"] && !stored.naming["MaterialNK"]);
    }

    /// A list of own cards has both, and each has values that the other's columns don't name.
    void linenBetweenClothingLosesNothingInAWorkbook()
    {
        using namespace ClothingFields;
        const auto cardOf = [](std::initializer_list<std::pair<CardField, QString>> values) {
            CatalogueCard card;
            for (const auto &[field, value] : values)
                card.set(field, value);
            return card;
        };
        const CatalogueCard dress = cardOf({{Heading, "6104"},
                                            {Name, "Платье"},
                                            {Gender, "ЖЕНСКИЙ"},
                                            {SizeType, "РОССИЯ"},
                                            {Size, "44"},
                                            {Composition, "Шерсть"},
                                            {ConsumerAge, "ВЗРОСЛЫЙ"}});
        const CatalogueCard sheet = cardOf({{Heading, "6302"},
                                            {Name, "Простыня"},
                                            {ConsumerAge, "ДЕТСКИЙ"},
                                            {Textile, "БЯЗЬ"},
                                            {Size, "150"},
                                            {Composition, "Хлопок"}});
        const QTemporaryDir folder;
        const QString file = folder.filePath("Описание.xlsx");
        // Both orders are tried, because a workbook whose columns followed its first card would
        // lose values of the second, such as the size type of the dress or the textile of the
        // sheet.
        for (const QVector<CatalogueCard> &cards : {QVector{dress, sheet}, QVector{sheet, dress}}) {
            QVERIFY(writeCardWorkbook(file, cards, *workbenchOf("lp")));
            const CardWorkbook read = readCardWorkbook(file, *workbenchOf("lp"));
            QCOMPARE(read.cards.size(), 2);
            for (int i = 0; i < 2; ++i) {
                // Goes through the values that were set, so anything that reading may add by
                // itself doesn't matter.
                const QHash<CardField, QString> &values = cards.at(i).values;
                for (auto value = values.begin(); value != values.end(); ++value)
                    QCOMPARE(read.cards.at(i)[value.key()], *value);
            }
        }
    }

    void workbooksComeBackWhole()
    {
        const QTemporaryDir folder;
        const QString file = folder.filePath("Описание.xlsx");
        CatalogueCard card = sampleTyre("A", "4600000000015");
        // Texts that a spreadsheet might turn into something else, above all those that look like
        // dates: each must come back letter by letter.
        const std::pair<CardField, QString> last[] = {{Declaration, "ЕАЭС N RU Д-RU.001"},
                                                      {DeclarationDate, "05.03.2024"},
                                                      // no date, however it looks
                                                      {SupplierCode, "2024-03-05 10:20:30"},
                                                      {Refusal, "Письмо"},
                                                      {GoodId, "1001"},
                                                      {Status, "Черновик"}};
        for (const auto &[field, value] : last)
            card.set(field, value);
        QVERIFY(writeCardWorkbook(file, {card}, *workbenchOf("tires")));
        const CardWorkbook read = readCardWorkbook(file, *workbenchOf("tires"));
        // Checked before the cards, so that a workbook that couldn't be read shows its reason
        // instead of a wrong count.
        QCOMPARE(read.failure, "");
        QCOMPARE(read.cards.size(), 1);
        for (auto value = card.values.begin(); value != card.values.end(); ++value)
            QCOMPARE(read.cards.first()[value.key()], *value);
    }

    /// The registry that medical devices are looked up in, for example.
    void fieldsMayBeFoundByAService()
    {
        WorkbenchGroup group = *workbenchOf("tires");
        // The result is used without a check, so the group taken here must have a field for the
        // article.
        const auto model = std::find_if(group.fields.begin(), group.fields.end(),
                                        [](const auto &field) { return field.field == Article; });
        // The function gets the card as it is in the editor and returns the new value of the
        // field, or nothing if the field is to stay as it is.
        model->button = {.objectName = "find",
                         .text = "...",
                         .find = [](QWidget &, OperatorExchange &, const CatalogueCard &card) {
                             return card[Article].isEmpty()
                                        ? std::nullopt
                                        : std::optional(card[Article] + ":::Зима");
                         }};
        WorkbenchWorld world(group);
        // With an empty article the function returns nothing, and the field must remain empty.
        world.click("find");
        QCOMPARE(world.editor().card()[Article], "");
        world.editor().setValue(Article, "7");
        world.click("find");
        QCOMPARE(world.editor().card()[Article], "7:::Зима");
        // The found value counts like a typed one: the name is built again and shows it in
        // capitals.
        QVERIFY(world.editor().card()[Name].contains("7:::ЗИМА"));
    }
};

REGISTER_TEST(TestCatalogueWindow)
#include "test_catalogue_window.moc"
