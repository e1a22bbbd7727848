/*
 * Checks the autofluids group of the workbench: what the editor and the table send for oils,
 * antifreezes and sets, and what is read back from workbooks and the catalogue. The cards derive
 * from engineOil(), and compareFeed() turns one into a feed and compares it as text, so the order
 * of attributes matters. The editor and the table order the same values differently, which is why
 * their tests keep separate expected strings. Editor tests take several steps on one editor, and
 * there each step builds on the state that the last one left.
 */
#include "card_editor.h"
#include "card_json.h"
#include "card_publication.h"
#include "card_reading.h"
#include "card_samples.h"
#include "fluid_fields.h"
#include "quoted.h"
#include "row_faults.h"
#include "test_registry.h"
#include "xlsx.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QTest>

using namespace CardFields;

namespace
{
// The subscript digits of the brand and the point in "4.5" are the exact forms that the workbook
// test expects back from older spellings. Optional matters such as country and permits are absent,
// so feeds of this card end after the goods' own attributes.
CatalogueCard engineOil()
{
    using namespace FluidFields;
    CatalogueCard card;
    const std::pair<CardField, QString> values[] = {
        {Heading, "2710"},
        {Name, "Масло \"Север\""},
        {Brand, "Север"},
        {ProductKind, "МАСЛО МОТОРНОЕ"},
        {ProductBrand, "М-4з/8-В₂Г₁"},
        {Amount, "4.5"},
        {AmountUnit, "л"},
        {PackageType, "КАНИСТРА"},
        {PackageMaterial, "ЖЕСТЬ"},
        {Purpose, "УНИВЕРСАЛЬНОЕ"},
        {Composition, "Масло \"база\""},
        {TariffCode, "2710198200"},
        {Classification, "19.20.29.119"},
        {Excise, "640"},
        {Gtin, "4601234567893"},
        {Kind, "Единица товара"},
        {Category, "Масла моторные"},
    };
    for (const auto &[field, value] : values)
        card.set(field, value);
    return card;
}

/// With all that may be told of it.
CatalogueCard describedOil()
{
    // Gives every permit its date, since a declaration without one would be a fault in itself. The
    // single faults tried further down need a card that is otherwise complete.
    return with(engineOil(), {{Country, "RU"},
                              {Registration, "СГР-1"},
                              {Declaration, "ДС-1"},
                              {DeclarationDate, "05.03.2024"},
                              {ConformityCertificate, "СС-1"},
                              {CertificateDate, "06.03.2024"},
                              {AttachPermits, "ДА"},
                              {Producer, "Завод"},
                              {Importer, "ООО"},
                              {SupplierCode, "К-1"}});
}

// Replaces what depends on the kind of goods and keeps the rest, so the name, brand, composition
// and packing are still the oil's, and the expected feed shows them.
CatalogueCard antifreeze()
{
    using namespace FluidFields;
    return with(engineOil(), {{Heading, "3820"},
                              {ProductKind, "АНТИФРИЗ"},
                              {ProductBrand, "G12"},
                              {Purpose, "ДЛЯ ВЫСОКОФОРСИРОВАННЫХ ДВИГАТЕЛЕЙ"},
                              {TariffCode, "3820000000"},
                              {Classification, "20.59.43.120"},
                              {Excise, "НЕ ЯВЛЯЕТСЯ ПОДАКЦИЗНЫМ ТОВАРОМ"},
                              {Category, "Антифризы и жидкости антиобледенительные"}});
}

// The category is emptied, and so the feeds of sets have no 'categories'. The oil's other fields
// stay filled, although a set's feed tells nothing of its packing, purpose or excise.
CatalogueCard fluidSet()
{
    CatalogueCard set = with(engineOil(), {{Kind, "Набор"}, {Category, ""}});
    set.components = {{"4600000000015", "2", ""}, {"4600000000022", "3", ""}};
    return set;
}

const WorkbenchGroup &fluids()
{
    return *workbenchOf("autofluids");
}

// A failed QCOMPARE leaves this function but not the test that called it, so the steps after it
// still run and one run may report several differences. The line reported is the one in here, and
// the compared text has to show which step it was.
void compareFeed(const CatalogueCard &card, FeedSource source, const QString &json)
{
    const CardFeed feed = cardFeed({card}, fluids(), source, true);
    QCOMPARE(feed.fault, "");
    QCOMPARE(QString::fromUtf8(feed.body), QString::fromUtf8(quoted(json.toUtf8())));
}

// Starts after the identifier, so it can follow 'gtin' or 'is_tech_gtin', and leaves good_attrs
// open. The three fragments below begin with a comma, because they are put behind attributes
// already written.
const QString Head = "'moderation':1,'tnved':'2710198200','brand':'Север','categories':[234539],"
                     "'good_name':'Масло \\'Север\\'','good_attrs':[";
const QString Parties = ",{'attr_id':2503,'attr_value':'Завод'},{'attr_id':2482,'attr_value':"
                        "'ООО'},{'attr_id':13797,'attr_value':'К-1'}";
// Day and month are both below 13, so mixing them up would still give a valid date, and the text
// alone would show it: 05.03.2024 has to become 2024-03-05, not 2024-05-03.
const QString Permits = ",{'attr_id':23765,'attr_value':'СГР-1'},"
                        "{'attr_id':23557,'attr_value':'ДС-1:::2024-03-05'},"
                        "{'attr_id':23561,'attr_value':'СС-1:::2024-03-06'}";
// Kept apart from the permits, since the country stays when a refusal takes their place.
const QString Russia = ",{'attr_id':2630,'attr_value':'RU'}";
} // namespace

class TestFluidCards : public QObject
{
    Q_OBJECT

private slots:
    /// The switches say what a card consists of, whatever the fields behind them hold.
    void theEditorSendsWhatItsSwitchesSay()
    {
        // The editor repeats name and brand as attributes, besides their place at the top of the
        // card. The table does not.
        const QString names = "{'attr_id':2478,'attr_value':'Масло \\'Север\\''},"
                              "{'attr_id':2504,'attr_value':'Север'},"
                              "{'attr_id':12,'attr_value':'МАСЛО МОТОРНОЕ'},";
        // Stands apart because a card that already has a good_id goes out without its customs
        // code.
        const QString code = "{'attr_id':13933,'attr_value':'2710198200'},";
        const QString rest = "{'attr_id':15837,'attr_value':'М-4з/8-В₂Г₁'},"
                             "{'attr_id':2673,'attr_value':'УНИВЕРСАЛЬНОЕ'},"
                             "{'attr_id':2710,'attr_value':'КАНИСТРА'},"
                             "{'attr_id':2713,'attr_value':'ЖЕСТЬ'},"
                             "{'attr_id':2483,'attr_value':'Масло \\'база\\''},"
                             "{'attr_id':15448,'attr_value':'4.5','attr_value_type':'л'},"
                             "{'attr_id':13796,'attr_value':'640'},"
                             "{'attr_id':3961,'attr_value':'19.20.29.119'}";
        const QString unit = "[{'gtin':'4601234567893'," + Head + names + code + rest;
        const QString attached = ",{'attr_id':23811,'attr_value':'ДА'}";

        // The same editor serves to the end of the test. The switches are turned without clearing
        // the fields, so permits still filled in must stay out of the feed by the switch alone.
        CardEditor editor(fluids());
        const auto press = [&](const QString &name, bool on) {
            editor.findChild<QCheckBox *>(name)->setChecked(on);
        };
        editor.setCard(describedOil());
        compareFeed(editor.card(), FeedSource::Editor,
                    unit + Russia + Permits + attached + Parties + "]}]");
        // Takes away attribute 23811, the request to attach permits, and leaves the permits
        // themselves.
        press("cbAutoRD", false);
        compareFeed(editor.card(), FeedSource::Editor, unit + Russia + Permits + Parties + "]}]");
        // Now the refusal letter replaces all three permits, while country and parties stay. Its
        // quotes have to be escaped like those of the name.
        press("cbNoSert", true);
        editor.setValue(Refusal, "Письмо \"7\"");
        compareFeed(editor.card(), FeedSource::Editor,
                    unit + Russia +
                        ",{'attr_id':23300,'attr_value':'Письмо \\'7\\'','attr_value_type':'ДА'}" +
                        Parties + "]}]");
        // Drops everything optional at once: country, refusal and parties, even though their
        // fields were filled a step earlier.
        press("cbNotMandat", false);
        compareFeed(editor.card(), FeedSource::Editor, unit + "]}]");

        // For a card known by good_id 77 the top level shrinks to the id, moderation and name. Its
        // brand is then told by attribute 2504 alone.
        editor.setCard(with(engineOil(), {{GoodId, "77"}}));
        compareFeed(editor.card(), FeedSource::Editor,
                    "[{'good_id':77,'moderation':1,'good_name':'Масло \\'Север\\'','good_attrs':[" +
                        names + rest + "]}]");
        // The card still has its GTIN, but a technical one is sent with is_tech_gtin instead.
        editor.setCard(with(engineOil(), {{Kind, "Техническая карточка"}}));
        compareFeed(editor.card(), FeedSource::Editor,
                    "[{'is_tech_gtin':1," + Head + names + code + rest + "]}]");
    }

    void rowsOfTheTableAreSentInTheirOwnOrder()
    {
        // Here the amount and packing come before purpose and composition, and the codes follow
        // them. In the editor's feed the customs code comes ahead of these.
        const QString goods = "{'attr_id':12,'attr_value':'МАСЛО МОТОРНОЕ'},"
                              "{'attr_id':15837,'attr_value':'М-4з/8-В₂Г₁'},"
                              "{'attr_id':15448,'attr_value':'4.5','attr_value_type':'л'},"
                              "{'attr_id':2710,'attr_value':'КАНИСТРА'},"
                              "{'attr_id':2713,'attr_value':'ЖЕСТЬ'},"
                              "{'attr_id':2673,'attr_value':'УНИВЕРСАЛЬНОЕ'},"
                              "{'attr_id':2483,'attr_value':'Масло \\'база\\''},"
                              "{'attr_id':13933,'attr_value':'2710198200'},"
                              "{'attr_id':3961,'attr_value':'19.20.29.119'},"
                              "{'attr_id':13796,'attr_value':'640'}";
        const QString unit = "[{'gtin':'4601234567893'," + Head + goods;
        // "НЕТ" goes along with permits only.
        compareFeed(with(describedOil(), {{AttachPermits, "НЕТ"}}), FeedSource::Table,
                    unit + Russia + Permits + ",{'attr_id':23811,'attr_value':'НЕТ'}" + Parties +
                        "]}]");
        compareFeed(with(engineOil(), {{AttachPermits, "НЕТ"}}), FeedSource::Table, unit + "]}]");
        // The card also has permits and the answer "ДА", and the refusal takes the place of both.
        compareFeed(with(describedOil(), {{Refusal, "Письмо"}}), FeedSource::Table,
                    unit + Russia +
                        ",{'attr_id':23300,'attr_value':'Письмо','attr_value_type':'ДА'}" +
                        Parties + "]}]");
        // Written out in full, because Head has the oil's customs code and category.
        compareFeed(
            antifreeze(), FeedSource::Table,
            "[{'gtin':'4601234567893','moderation':1,'tnved':'3820000000','brand':'Север',"
            "'categories':[31392],'good_name':'Масло \\'Север\\'','good_attrs':["
            "{'attr_id':12,'attr_value':'АНТИФРИЗ'},{'attr_id':15837,'attr_value':'G12'},"
            "{'attr_id':15448,'attr_value':'4.5','attr_value_type':'л'},"
            "{'attr_id':2710,'attr_value':'КАНИСТРА'},{'attr_id':2713,'attr_value':'ЖЕСТЬ'},"
            "{'attr_id':2673,'attr_value':'ДЛЯ ВЫСОКОФОРСИРОВАННЫХ ДВИГАТЕЛЕЙ'},"
            "{'attr_id':2483,'attr_value':'Масло \\'база\\''},"
            "{'attr_id':13933,'attr_value':'3820000000'},"
            "{'attr_id':3961,'attr_value':'20.59.43.120'},"
            "{'attr_id':13796,'attr_value':'НЕ ЯВЛЯЕТСЯ ПОДАКЦИЗНЫМ ТОВАРОМ'}]}]");
    }

    void setsHaveTheirPiecesOrWords()
    {
        const QString head = "[{'is_set':1,'gtin':'4601234567893','moderation':1,"
                             "'tnved':'2710198200','brand':'Север','good_name':"
                             "'Масло \\'Север\\'',";
        const QString pieces = "'set_gtins':[{'quantity':2,'gtin':'4600000000015'},"
                               "{'quantity':3,'gtin':'4600000000022'}],";
        CardEditor editor(fluids());
        editor.setCard(fluidSet());
        compareFeed(editor.card(), FeedSource::Editor,
                    head + pieces + "'good_attrs':[{'attr_id':23768,'attr_value':43}]}]");
        // The table sends pieces and words together. SetQuantity is not filled in, yet the total
        // expected is 5, the 2 and 3 pieces added up.
        compareFeed(with(fluidSet(), {{SetContents, "Масло (5 шт)"}}), FeedSource::Table,
                    head + pieces +
                        "'good_attrs':[{'attr_id':16271,'attr_value':'Масло (5 шт)'},"
                        "{'attr_id':23768,'attr_value':43},{'attr_id':23821,'attr_value':'5'}]}]");
        // The number in the words is litres, not pieces: with "4 л" and a SetQuantity of 1, the
        // total sent has to be 1.
        CatalogueCard inWords =
            with(fluidSet(), {{SetContents, "Масло (4 л)"}, {SetQuantity, "1"}});
        inWords.components.clear();
        editor.setCard(inWords);
        compareFeed(editor.card(), FeedSource::Editor,
                    head + "'good_attrs':[{'attr_id':23768,'attr_value':43},"
                           "{'attr_id':16271,'attr_value':'Масло (4 л)'},"
                           "{'attr_id':23821,'attr_value':'1'}]}]");
        // The same set as in the step above, with the words ahead of attribute 23768, where the
        // editor puts them after it.
        compareFeed(inWords, FeedSource::Table,
                    head + "'good_attrs':[{'attr_id':16271,'attr_value':'Масло (4 л)'},"
                           "{'attr_id':23768,'attr_value':43},"
                           "{'attr_id':23821,'attr_value':'1'}]}]");
    }

    /// An antifreeze must not go out as an oil's brand, or as excisable.
    void anotherKindOfGoodsBringsItsOwnValues()
    {
        using namespace FluidFields;
        CardEditor editor(fluids());
        // These are the values of a new editor, which starts with an oil.
        QCOMPARE(editor.card()[ProductBrand], "М-8-В1₁");
        QCOMPARE(editor.card()[Purpose], "УНИВЕРСАЛЬНОЕ");
        editor.setCustomsCode("3820000000");
        QCOMPARE(editor.card()[ProductBrand], "G11");
        QCOMPARE(editor.card()[Excise], "НЕ ЯВЛЯЕТСЯ ПОДАКЦИЗНЫМ ТОВАРОМ");
        QCOMPARE(editor.card()[Category], "Антифризы и жидкости антиобледенительные");
        // Going back to an oil has to undo what the antifreeze brought, the excise included.
        editor.setCustomsCode("2710198800");
        QCOMPARE(editor.card()[ProductBrand], "М-8-В1₁");
        QCOMPARE(editor.card()[Excise], "640");
        // Oils of both headings are the same goods: what the user chose stays.
        editor.setValue(ProductBrand, "Свой");
        // Differs from the 640 that an oil gets by itself, so a reset by the next change of code
        // would be noticed.
        editor.setValue(Excise, "НЕ ЯВЛЯЕТСЯ ПОДАКЦИЗНЫМ ТОВАРОМ");
        editor.setCustomsCode("3403990000");
        QCOMPARE(editor.card()[ProductBrand], "Свой");
        QCOMPARE(editor.card()[Excise], "НЕ ЯВЛЯЕТСЯ ПОДАКЦИЗНЫМ ТОВАРОМ");
    }

    void namesTellAmountsByTheirUnit()
    {
        CardEditor editor(fluids());
        // Typed key by key, so that the field's own handling of input takes part: the first comma
        // becomes a point and the second is dropped, which turns "0,5,1" into 0.51.
        QTest::keyClicks(editor.findChild<QLineEdit *>("edVolume"), "0,5,1");
        editor.setValue(FluidFields::AmountUnit, "кг");
        // The unit decides the word: kilograms make it a weight, and litres below make it a
        // volume. The name follows each change by itself, and the brand, once given, goes between
        // the kind and the amount.
        QCOMPARE(editor.card()[Name], "Масло моторное, вес 0.51 кг");
        editor.setValue(Brand, "Север");
        editor.setValue(FluidFields::AmountUnit, "л");
        QCOMPARE(editor.card()[Name], "Масло моторное, Север, объем 0.51 л");
    }

    void faultsAreToldBeforeSending()
    {
        using namespace FluidFields;
        QVERIFY(!cardFault(describedOil(), fluids()));
        // The base card has no fault, so the one changed field is the sole cause of what is told.
        // 4011100003 has the right length and is refused for its heading.
        const struct {
            CardField field;
            QString value;
            QString message;
        } cases[] = {
            {Amount, " ", "Необходимо указать объем/вес единицы"},
            {Composition, "", "Необходимо заполнить состав продукта"},
            {Excise, "", "Необходимо указать подакцизность"},
            {TariffCode, "4011100003", "Указана не существующая группа ТН ВЭД"},
            {Category, "Шины", "нет в каталоге"},
        };
        for (const auto &[field, value, message] : cases) {
            const CardFault fault =
                cardFault(with(describedOil(), {{field, value}}), fluids()).value_or(CardFault());
            // The field is compared as well as the message, so a right text attached to a wrong
            // field fails too.
            QVERIFY2(fault.field == field && fault.message.contains(message),
                     qPrintable(value + ": " + fault.message));
        }
    }

    void olderWorkbooksAreRead()
    {
        using namespace FluidFields;
        const QTemporaryDir folder;
        const QString file = folder.filePath("cards.xlsx");
        // Holds the older spellings: question marks where the subscripts were, a comma in the
        // amount and a package type not in capitals.
        const CatalogueCard older =
            with(engineOil(),
                 {{ProductBrand, "М-4з/8-В?Г?"}, {Amount, "4,5"}, {PackageType, "Канистра"}});
        // The second card already has the present forms and has to come through unchanged, while
        // the first must end up equal to it: "4,5" as "4.5", "Канистра" as "КАНИСТРА", and "В?Г?"
        // as "В₂Г₁".
        QVERIFY(writeCardWorkbook(file, {older, engineOil()}, fluids()));
        const CardWorkbook workbook = readCardWorkbook(file, fluids());
        QCOMPARE(workbook.failure, "");
        for (const CatalogueCard &card : workbook.cards) {
            for (const CardField field : {ProductBrand, Amount, PackageType})
                QCOMPARE(card[field], engineOil()[field]);
        }
    }

    /// It calls the heading and the whole code alike.
    void theOperatorsTemplateBecomesTechnicalCards()
    {
        const QTemporaryDir folder;
        const QString file = folder.filePath("template.xlsx");
        // An ordinary workbook is saved first and then reshaped into the template, so its columns
        // are those that the program itself writes. The GTIN is empty, as for goods that have none
        // yet.
        QVERIFY(writeCardWorkbook(file, {with(engineOil(), {{Gtin, ""}})}, fluids()));
        QList<Xlsx::Sheet> sheets = Xlsx::read(file).value();
        // A reference into sheets, so that the changes below are part of what is written back.
        QList<QStringList> &rows = sheets.first().rows;
        rows[0].replace(rows.at(0).indexOf("ТН ВЭД 10"), "Код ТНВЭД");
        // Three service rows go between the titles and the card, which moves from row 1 to row 4.
        // None of them may be read as a card, hence the single card expected below.
        rows.insert(1, {"Tnved", "2478"});
        rows.insert(2, {"value", "value"});
        rows.insert(3, {"", "Текстовое значение"});
        QVERIFY(Xlsx::write(file, sheets));
        const CardWorkbook read = readCardWorkbook(file, fluids());
        QVERIFY(read.isUploadTemplate);
        QCOMPARE(read.cards.size(), 1);
        // With the title changed, the ten digits must still land here and not be taken for the
        // heading 2710.
        QCOMPARE(read.cards.first()[TariffCode], "2710198200");
        // The row itself says "Единица товара", and being read from a template overrides that.
        QCOMPARE(read.cards.first().kind(), CardKind::Technical);
        // One empty string for the one card means that it has no fault, even without a GTIN.
        QCOMPARE(rowFaults(read.cards, fluids()), QStringList(""));
    }

    /// The catalogue tells several at once, and each of them counts.
    void cardsOfSeveralStatusesMayBeModeratedAgain()
    {
        ListedCard card;
        card.status = listedStatus("moderation", fluids().listsAllStatuses);
        // Two statuses in one text are translated separately and joined by a comma, in an order
        // that need not be that of the input: "errors" comes first there and last in the result.
        card.detailedStatus = listedStatus("errors moderation", fluids().listsAllStatuses);
        QCOMPARE(card.detailedStatus, "На модерации, Требует изменений");
        // One of the two statuses is moderation itself, and the call for changes beside it is
        // enough to allow another round.
        QVERIFY(mayBeModerated(card));
    }

    void publishedCardsAreWhatWasSent()
    {
        QVector<CatalogueCard> cards(20, describedOil());
        // Fully described oils alternate with antifreezes that have no permits or parties, so a
        // value carried over from a neighbour would count as a change.
        for (int i = 1; i < cards.size(); i += 2)
            cards[i] = antifreeze();
        QCOMPARE(changedByPublication(cards, fluids()), "");
    }
};

// The include below has to follow the class and bear the name of this source file, as Q_OBJECT is
// used here and not in a header.
REGISTER_TEST(TestFluidCards)
#include "test_fluid_cards.moc"
