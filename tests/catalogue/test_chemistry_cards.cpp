/*
 * Checks the chemistry group of the catalogue workbench from filled fields to the feed sent out,
 * and back from the catalogue's answer or a workbook. The builders at the top make valid cards of
 * a shampoo, a razor and a set, and the tests vary them through with() to reach one case at a
 * time. Expected feeds are compared as whole text, so the order of attributes counts as much as
 * their values. Tests that need the window build their own WorkbenchWorld, and the others work on
 * bare cards or a lone editor, so no state passes between them.
 */
#include "card_editor.h"
#include "card_json.h"
#include "card_publication.h"
#include "card_samples.h"
#include "card_workbooks.h"
#include "chemistry_fields.h"
#include "order_check.h"
#include "quoted.h"
#include "row_faults.h"
#include "test_registry.h"
#include "workbench_settings.h"
#include "workbench_world.h"
#include "xlsx.h"

#include <QComboBox>
#include <QLineEdit>
#include <QTableWidget>
#include <QTemporaryDir>
#include <QTest>

using namespace CardFields;
using namespace ChemistryFields;

namespace
{
// Name and composition hold double quotes on purpose: they have to arrive escaped in the JSON,
// which the feed test checks. Country, permits and parties are left out, so a test that needs them
// adds them itself.
CatalogueCard shampoo()
{
    return with({}, {{Heading, "3305"},
                     {TariffCode, "3305100000"},
                     {Category, "Шампуни"},
                     {Name, "Шампунь \"Лён\""},
                     {Brand, "Лён"},
                     {ItemKind, "ШАМПУНЬ"},
                     {ForChildren, "НЕТ"},
                     {Amount, "250"},
                     {AmountUnit, "мл"},
                     {Composition, "Вода, \"Лён\""},
                     {CompositionType, "3"},
                     {Gtin, "4601234567893"},
                     {Kind, "Единица товара"}});
}

// The unit "г; лет" contains a semicolon and has to reach the feed whole, as one attr_value_type.
CatalogueCard razor()
{
    return with({}, {{Heading, "8212"},
                     {TariffCode, "8212109000"},
                     {Category, "Бритвы со сменными лезвиями / кассетами"},
                     {Name, "Бритва"},
                     {Brand, "Лён"},
                     {ItemKind, "БРИТВА"},
                     {UseKind, "СРОК СЛУЖБЫ"},
                     {UseTerm, "2"},
                     {UseTermUnit, "г; лет"},
                     {Count, "1"},
                     {CountUnit, "шт."},
                     {Blades, "5"},
                     {Completeness, "Станок, кассета"},
                     {Gtin, "4601234567893"},
                     {Kind, "Единица товара"}});
}

// Tells its contents twice, in words and as components, because the feed picks between them by
// source. The numbers agree: 2 soaps and 3 gels make the SetQuantity of 5. No Category is given,
// so the expected feeds of the set have no 'categories'.
CatalogueCard bathSet()
{
    CatalogueCard set = with({}, {{Heading, "3401"},
                                  {TariffCode, "3401300000"},
                                  {Name, "Для бани"},
                                  {Brand, "Лён"},
                                  {Gtin, "4601234567893"},
                                  {Kind, "Набор"},
                                  {SetContents, "Мыло (2 шт.); Гель (3 шт.)"},
                                  {SetQuantity, "5"}});
    // Components are no text field that with() could set, so they are assigned directly: the GTIN
    // comes first, then the quantity.
    set.components = {{"4600000000015", "2", ""}, {"4600000000022", "3", ""}};
    return set;
}

// The key has to name a known group, because the result is dereferenced at once.
const WorkbenchGroup &chemistry()
{
    return *workbenchOf("chemistry");
}
} // namespace

class TestChemistryCards : public QObject
{
    Q_OBJECT

private slots:
    // The expected JSON is put together from fragments, and their commas and brackets have to fit:
    // some begin with a comma, some end with one, and parties closes the whole feed. It is written
    // with single quotes for legibility and passes through quoted() before the comparison.
    void feedsAreWhatTheCatalogueTakes()
    {
        // Starts after the identifier, so that the same head can follow either 'gtin' or
        // 'is_tech_gtin', and leaves the good_attrs array open.
        const QString shampooHead =
            "'moderation':1,'tnved':'3305100000','brand':'Лён','categories':[30592],"
            "'good_name':'Шампунь \\'Лён\\'','good_attrs':[";
        // Has no comma at its end, since a case either closes the array right after it or goes on
        // with a fragment that brings its own comma.
        const QString ofShampoo =
            "{'attr_id':12,'attr_value':'ШАМПУНЬ'},"
            "{'attr_id':23820,'attr_value':'250','attr_value_type':'мл'},"
            "{'attr_id':15823,'attr_value':'НЕТ'},"
            "{'attr_id':23847,'attr_value':'Вода, \\'Лён\\'','attr_value_type':'3'},"
            "{'attr_id':13933,'attr_value':'3305100000'}";
        // Closes the attributes, the card and the feed, so it can only stand last.
        const QString parties = ",{'attr_id':2503,'attr_value':'ООО Лён'},"
                                "{'attr_id':2482,'attr_value':'ООО Ввоз'},"
                                "{'attr_id':13797,'attr_value':'A-1'}]}]";
        // Includes AttachPermits "ДА" but no permit. The case with a refusal shows that the answer
        // is then left out of the feed, while country and parties stay.
        const CardValues optional{{Country, "RU"},
                                  {AttachPermits, "ДА"},
                                  {Producer, "ООО Лён"},
                                  {Importer, "ООО Ввоз"},
                                  {SupplierCode, "A-1"}};
        // Dates are typed day first and sent as ISO dates behind the number: "ДС-2" with
        // 17.05.2023 becomes "ДС-2:::2023-05-17".
        const CardValues permits{{Registration, "СГР-1"},
                                 {Declaration, "ДС-2"},
                                 {DeclarationDate, "17.05.2023"},
                                 {ConformityCertificate, "СС-3"},
                                 {CertificateDate, "01.02.2024"}};
        // Ends with a comma because both razor cases add further attributes: the blades and
        // completeness for the whole razor, and just the customs code for the handle.
        const QString ofRazor = "{'attr_id':23515,'attr_value':'2','attr_value_type':'г; лет'},"
                                "{'attr_id':23513,'attr_value':'СРОК СЛУЖБЫ'},"
                                "{'attr_id':25,'attr_value':'1','attr_value_type':'шт.'},";
        const QString setHead = "[{'is_set':1,'gtin':'4601234567893','moderation':1,"
                                "'tnved':'3401300000','brand':'Лён','good_name':'Для бани',";
        // Quantities are text in the card but bare numbers in the feed: "2" becomes 'quantity':2.
        const QString pieces = "'set_gtins':[{'quantity':2,'gtin':'4600000000015'},"
                               "{'quantity':3,'gtin':'4600000000022'}],";
        // Without components the words are the sole account of what the set holds, so here even
        // the editor sends them.
        CatalogueCard setInWords = bathSet();
        setInWords.components.clear();

        // A change of kind, source or good_id alters the shape of the feed. A technical card has
        // is_tech_gtin in place of its GTIN, and its "НЕТ" for permits is dropped as there are
        // none. A card with good_id 77 goes without tnved, brand and categories at the top, but
        // keeps the code as attribute 13933. The lotion's category gives no 'categories' entry.
        // For a set with components the editor sends the pieces alone, while the table adds the
        // words and the total.
        const struct {
            CatalogueCard card;
            FeedSource source;
            QString json;
        } cases[] = {
            {shampoo(), FeedSource::Editor,
             "[{'gtin':'4601234567893'," + shampooHead + ofShampoo + "]}]"},
            {with(shampoo(), {{Kind, "Техническая карточка"}, {AttachPermits, "НЕТ"}}),
             FeedSource::Table, "[{'is_tech_gtin':1," + shampooHead + ofShampoo + "]}]"},
            {with(with(shampoo(), optional), permits), FeedSource::Editor,
             "[{'gtin':'4601234567893'," + shampooHead + ofShampoo +
                 ",{'attr_id':2630,'attr_value':'RU'},{'attr_id':23765,'attr_value':'СГР-1'},"
                 "{'attr_id':23557,'attr_value':'ДС-2:::2023-05-17'},"
                 "{'attr_id':23561,'attr_value':'СС-3:::2024-02-01'},"
                 "{'attr_id':23811,'attr_value':'ДА'}" +
                 parties},
            {with(with(shampoo(), optional), {{Refusal, "Письмо 4"}, {GoodId, "77"}}),
             FeedSource::Editor,
             "[{'good_id':77,'moderation':1,'good_name':'Шампунь \\'Лён\\'','good_attrs':[" +
                 ofShampoo +
                 ",{'attr_id':2630,'attr_value':'RU'},"
                 "{'attr_id':23300,'attr_value':'Письмо 4','attr_value_type':'ДА'}" +
                 parties},
            {with(shampoo(), {{TariffCode, "3305900001"},
                              {Category, "Лосьоны для волос"},
                              {Name, "Лосьон"},
                              {ItemKind, "ЛОСЬОН ДЛЯ ВОЛОС"},
                              {ForChildren, "ДА"}}),
             FeedSource::Editor,
             "[{'gtin':'4601234567893','moderation':1,'tnved':'3305900001','brand':'Лён',"
             "'good_name':'Лосьон','good_attrs':[{'attr_id':12,'attr_value':'ЛОСЬОН ДЛЯ ВОЛОС'},"
             "{'attr_id':23820,'attr_value':'250','attr_value_type':'мл'},"
             "{'attr_id':15823,'attr_value':'ДА'},"
             "{'attr_id':23847,'attr_value':'Вода, \\'Лён\\'','attr_value_type':'3'},"
             "{'attr_id':13933,'attr_value':'3305900001'}]}]"},
            {razor(), FeedSource::Table,
             "[{'gtin':'4601234567893','moderation':1,'tnved':'8212109000','brand':'Лён',"
             "'categories':[30957],'good_name':'Бритва','good_attrs':["
             "{'attr_id':12,'attr_value':'БРИТВА'}," +
                 ofRazor +
                 "{'attr_id':2644,'attr_value':'5'},"
                 "{'attr_id':28,'attr_value':'Станок, кассета'},"
                 "{'attr_id':13933,'attr_value':'8212109000'}]}]"},
            {with(razor(), {{TariffCode, "8212900000"},
                            {Category, "Заменяемые части бритв"},
                            {Name, "Ручка"},
                            {ItemKind, "РУЧКА"}}),
             FeedSource::Editor,
             "[{'gtin':'4601234567893','moderation':1,'tnved':'8212900000','brand':'Лён',"
             "'categories':[234115],'good_name':'Ручка','good_attrs':["
             "{'attr_id':12,'attr_value':'РУЧКА'}," +
                 ofRazor + "{'attr_id':13933,'attr_value':'8212900000'}]}]"},
            {bathSet(), FeedSource::Editor,
             setHead + pieces + "'good_attrs':[{'attr_id':23768,'attr_value':35}]}]"},
            {setInWords, FeedSource::Editor,
             setHead + "'good_attrs':[{'attr_id':23768,'attr_value':35},"
                       "{'attr_id':16271,'attr_value':'Мыло (2 шт.); Гель (3 шт.)'},"
                       "{'attr_id':23821,'attr_value':'5'}]}]"},
            {bathSet(), FeedSource::Table,
             setHead + pieces +
                 "'good_attrs':[{'attr_id':16271,'attr_value':'Мыло (2 шт.); Гель (3 шт.)'},"
                 "{'attr_id':23768,'attr_value':35},{'attr_id':23821,'attr_value':'5'}]}]"},
        };
        for (const auto &[card, source, json] : cases) {
            const CardFeed feed = cardFeed({card}, chemistry(), source, true);
            // The fault is compared first, so that a refused card fails with its reason and not
            // with a long difference of two bodies.
            QCOMPARE(feed.fault, "");
            QCOMPARE(QString::fromUtf8(feed.body), QString::fromUtf8(quoted(json.toUtf8())));
        }
    }

    void theCodeDecidesWhatACardTells()
    {
        // A new editor already has a customs code and a name built for it, before anything is
        // typed.
        CardEditor editor(chemistry());
        QCOMPARE(editor.card()[TariffCode], "3305100000");
        QCOMPARE(editor.card()[Name], "Шампунь");
        // The list of categories is compared with its order, while kinds is just the number of
        // entries offered, which may be 0. The cases share one editor, so each code also has to
        // undo the one before: after 8212109000, the code 8212900000 must hide edShape and
        // mmKomplekt again.
        const struct {
            QString code;
            QStringList categories;
            int kinds;
            QStringList shown; ///< of the controls that some cards lack
        } cases[] = {
            {"3305900009",
             {"Прочие косметические средства для волос", "Кондиционеры, бальзамы, маски",
              "Средства для окрашивания бровей, ресниц, волос"},
             61,
             {"cbKinder", "edVolume", "mmSostav"}},
            {"3307900008",
             {"Санитарно-гигиенические и косметические изделия медицинского назначения"},
             0,
             {"cbKinder", "edVolume", "mmSostav"}},
            {"8212101000",
             {"Бритвы одноразовые"},
             4,
             {"cbCharakter", "edSrokSlug", "edKolUpak", "edShape"}},
            {"8212109000",
             {"Бритвы со сменными лезвиями / кассетами"},
             4,
             {"cbCharakter", "edSrokSlug", "edKolUpak", "edShape", "mmKomplekt"}},
            {"8212900000",
             {"Заменяемые части бритв"},
             4,
             {"cbCharakter", "edSrokSlug", "edKolUpak"}},
        };
        for (const auto &[code, categories, kinds, wanted] : cases) {
            editor.setCustomsCode(code);
            const auto *category = editor.findChild<QComboBox *>("cbKategoriya");
            QStringList offered;
            for (int i = 0; i < category->count(); ++i)
                offered << category->itemText(i);
            QCOMPARE(offered, categories);
            QCOMPARE(editor.findChild<QComboBox *>("ACcbVid")->count(), kinds);
            QStringList shown;
            // The order here fixes the order of the names gathered, so the lists in the cases have
            // to follow it. A name that no control has would give a null pointer on the next line.
            for (const QString &name :
                 QStringList{"cbKinder", "edVolume", "mmSostav", "cbCharakter", "edSrokSlug",
                             "edKolUpak", "edShape", "mmKomplekt"}) {
                // The editor is never shown, so isVisible() would be false for all of these
                // controls. isHidden() tells whether the control itself was hidden, whatever its
                // window does.
                if (!editor.findChild<QWidget *>(name)->isHidden())
                    shown << name;
            }
            QCOMPARE(shown, wanted);
        }
    }

    void namesAreBuiltFromTheFields()
    {
        const CatalogueCard card =
            with(shampoo(), {{ItemKind, "ШАМПУНЬ ДЛЯ ДУША"}, {Country, "RU"}});
        // The kind in capitals becomes an ordinary phrase, and the country code RU becomes
        // "Россия". A brand of "НЕТ" means no brand and is skipped even with its option on. An
        // empty composition still leaves its label behind, but a blank kind gives no name at all,
        // although the brand is there.
        const struct {
            CatalogueCard card;
            QMap<QString, bool> options;
            QString name;
        } cases[] = {
            {card, {{"BrandNK", true}, {"CountryNK", true}}, "Шампунь для душа Лён, Россия"},
            {with(card, {{Brand, "НЕТ"}}), {{"BrandNK", true}}, "Шампунь для душа"},
            {with(card, {{Composition, ""}}), {{"MaterialNK", true}}, "Шампунь для душа, состав: "},
            {with(card, {{ItemKind, " "}}), {{"BrandNK", true}}, ""},
        };
        for (const auto &[named, options, name] : cases)
            QCOMPARE(chemistry().buildName(named, {options, {}, {}}), name);
    }

    void faultsAreToldBeforeSending()
    {
        // Good cards come first, so that a check that refuses everything cannot pass. The lotion
        // changes its category and customs code together and is accepted, though its category adds
        // no 'categories' to the feed.
        for (const CatalogueCard &card :
             {shampoo(), razor(), bathSet(),
              with(shampoo(), {{Category, "Лосьоны для волос"}, {TariffCode, "3305900001"}})})
            QCOMPARE(cardFault(card, chemistry()).value_or(CardFault()).message, "");
        // A lone space counts as empty. The code is checked in two ways: "33051" fails by its
        // length, while 4011100003 has ten digits but belongs to a group that these goods do not
        // have. A declaration number calls for its date as well.
        const std::tuple<CardField, QString, QString> cases[] = {
            {Name, "", "Необходимо указать название товара"},
            {Brand, " ", "Необходимо указать товарный знак"},
            {ItemKind, "", "Необходимо указать вид изделия"},
            {Composition, " ", "Необходимо заполнить состав изделия"},
            {TariffCode, "33051", "10 знаков"},
            {TariffCode, "4011100003", "не существующая группа"},
            {Category, "Шали", "нет в каталоге"},
            {Declaration, "ДС-1", "Необходимо указать дату"},
        };
        for (const auto &[field, value, message] : cases) {
            // A card without a fault gives an empty message here, which contains none of the
            // expected texts, so a check that has gone missing fails the test.
            const QString told = cardFault(with(shampoo(), {{field, value}}), chemistry())
                                     .value_or(CardFault())
                                     .message;
            QVERIFY2(told.contains(message), qPrintable(value + ": " + told));
        }
    }

    void publishedCardsAreWhatWasSent()
    {
        // Shampoos stay at even places and razors go to odd ones, ten of each, so neighbours
        // differ in their fields and a value that slips from one card to the next would show.
        QVector<CatalogueCard> cards(20, with(shampoo(), {{Country, "RU"}, {AttachPermits, "ДА"}}));
        for (int i = 1; i < cards.size(); i += 2)
            cards[i] = razor();
        QCOMPARE(changedByPublication(cards, chemistry()), "");
    }

    /// Whoever looks at one card must not see the packages of the one before.
    void theCataloguesCardHasItsOwnPackagesAndPicture()
    {
        // Attribute 4424 comes twice, once for each level of packing, with its own GTIN and
        // multiplier. Both have to be kept as separate rows.
        const Json answer = *parseJson(quoted(
            "{'good_id':5,'good_name':'Мыло','good_img':'http://127.0.0.1/1.png','good_attrs':["
            "{'attr_id':13933,'attr_value':'3401300000'},"
            "{'attr_id':4424,'attr_value':'Мыло','gtin':'1','multiplier':1,'level':'trade-unit'},"
            "{'attr_id':4424,'attr_value':'Короб','gtin':'2','multiplier':10,'level':'box'}]}"));
        const CatalogueCard card = readCard(answer, chemistry(), CardAnswer::Alone);
        WorkbenchWorld world("chemistry");
        auto *packages = world.part<QTableWidget>("sgUpak");
        auto *picture = world.part<QWidget>("sbPicture");
        // The second round finds the table already filled: were rows added and not replaced, it
        // would count 4.
        for (int times = 0; times < 2; ++times) {
            world.editor().setCard(card);
            QCOMPARE(packages->rowCount(), 2);
            // The two cells are joined for one comparison: the box has GTIN "2" and multiplier
            // "10", hence "210".
            QCOMPARE(packages->item(1, 0)->text() + packages->item(1, 1)->text(), "210");
            QVERIFY(packages->editTriggers() == QAbstractItemView::NoEditTriggers);
        }
        QString asked;
        connect(&world.window, &CatalogueWindow::pictureWanted, &world.window,
                [&](const QString &name, const QString &address) { asked = name + ' ' + address; });
        QVERIFY(picture->isVisible());
        world.click("sbPicture");
        QCOMPARE(asked, "Мыло http://127.0.0.1/1.png");

        // A copy of the same card is another product, so neither the packages nor the picture may
        // go along with it.
        world.editor().setCopy(card);
        QCOMPARE(packages->rowCount(), 0);
        QVERIFY(!picture->isVisible());
    }

    /// Earlier versions had the columns of clothing for these goods.
    void olderTablesAreReadByTheirTitles()
    {
        const QTemporaryDir folder;
        const QString file = folder.filePath("old.xlsx");
        // The columns of type, article and colour are there but empty in the row below. The short
        // heading and the ten-digit code stand in two columns with similar titles, and each has to
        // reach its own field.
        const QStringList titles{"Код ТНВЭД",     "Наименование товара",
                                 "Товарный знак", "Арт.Тип",
                                 "Артикул",       "Вид изделия",
                                 "Цвет",          "Состав",
                                 "ТН ВЭД 10",     "ГТИН",
                                 "Признак",       "Категория"};
        Xlsx::write(file,
                    {{.name = "1",
                      .rows = {titles,
                               {"3305", "Шампунь", "Лён", "", "", "ШАМПУНЬ", "", "Вода",
                                "3305100000", "4601234567893", "Единица товара", "Шампуни"}}}});
        const CardWorkbook read = readCardWorkbook(file, chemistry());
        QCOMPARE(read.failure, "");
        // value(0) gives an empty card when nothing was read, so the comparison below fails in the
        // ordinary way instead of reading past the end.
        const CatalogueCard card = read.cards.value(0);
        QCOMPARE(card[ItemKind] + card[Composition] + card[Category], "ШАМПУНЬВодаШампуни");
        // The old table has no column for the amount or for children's goods, and the card must
        // still pass.
        QCOMPARE(cardFault(card, chemistry()).value_or(CardFault()).message, "");
    }

    /// The tools for support staff know these goods, not clothing.
    void clientsOrdersAreCheckedByTheGroupsOwnLists()
    {
        // The two cards differ in quantity and in the case of the kind, which must not keep them
        // apart.
        QVector<CatalogueCard> cards{with(shampoo(), {{Quantity, "3"}, {ItemKind, "шампунь"}}),
                                     with(shampoo(), {{Quantity, "5"}})};
        const Naming naming = presetSettings(chemistry()).naming;
        // Takes the cards by reference, because the check itself changes them: it joins equal ones
        // and names them anew. The second call therefore starts from the result of the first.
        const auto check = [&] {
            return checkOrder(cards, chemistry(), productGroupOf(chemistry()), naming);
        };
        QVERIFY(check().isReady);
        QCOMPARE(cards.size(), 1);
        // One card is left with the quantities added up, 3 + 5 = 8, and a name built by the
        // group's preset, "Шампунь Лён", in place of the typed one.
        QCOMPARE(cards.first()[Name] + cards.first()[Quantity], "Шампунь Лён8");
        // A dress is a kind of clothing, so a check against the wrong group's list would let it
        // pass.
        cards.first().set(ItemKind, "ПЛАТЬЕ");
        QVERIFY(check().findings.first().message.contains("Вид изделия отсутствуют"));
    }
};

// The class with Q_OBJECT is declared in a source file, so its meta-object code has to be included
// here, after the class and under the name of this file.
REGISTER_TEST(TestChemistryCards)
#include "test_chemistry_cards.moc"
