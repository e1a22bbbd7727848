/*
 * Checks the JSON in both directions: what cardFeed() makes of a card, and what readCard() gets
 * from an answer. Sample cards for several groups are varied field by field into a list of cases,
 * each with the complete body that is expected for it. The first test compares these bodies as
 * text. The others turn a feed into an answer and read it back, compare an answer for one card
 * with one for many, and look at what stops a feed or is left out of it.
 */
#include "card_json.h"

#include "antiseptic_fields.h"
#include "card_rows.h"
#include "card_samples.h"
#include "clothing_fields.h"
#include "quoted.h"
#include "test_registry.h"
#include "third_wave_fields.h"
#include "tyre_fields.h"

#include <QTest>

using namespace CardFields;
using ClothingFields::ConsumerAge;

namespace
{
// One card, and the feed that is expected for it when it comes from the given source.
struct Case {
    // Only shown when the case fails, to tell which one it was.
    QString name;
    // The key for workbenchOf(), whose result is used without a test, so it has to be an existing
    // one.
    QString group;
    // Changes the order of the attributes for some groups: for clothing, a table sends the article
    // before the kind and the editor sends it after.
    FeedSource source = FeedSource::Table;
    CatalogueCard card;
    QString json; ///< written with ' for "
};

// Fields that aren't named stay unset. Naming one with "" is used below to empty what a copied
// card already has.
CatalogueCard cardOf(std::initializer_list<std::pair<CardField, QString>> values)
{
    CatalogueCard card;
    for (const auto &[field, value] : values)
        card.set(field, value);
    return card;
}

// The base of the five tyre cases and of the tests further down. The quotation marks in its name
// have to arrive escaped, and its category is one for which the feed has a number, 31360.
CatalogueCard tyre()
{
    using namespace TyreFields;
    return cardOf({{Heading, "4011"},
                   {Name, "АВТОШИНА \"Nokian\" 195/65R15 7 95T"},
                   {Brand, "Nordman"},
                   {ArticleType, "Модель"},
                   {Article, "7"},
                   {WidthUnit, "мм"},
                   {Width, "195"},
                   {Ratio, "65"},
                   {Construction, "РАДИАЛЬНЫЙ (R)"},
                   {Rim, "15"},
                   {LoadIndex, "95"},
                   {Speed, "T"},
                   {Season, "ЗИМНИЕ"},
                   {Sealing, "БЕСКАМЕРНЫЕ"},
                   {TariffCode, "4011100003"},
                   {Gtin, "4601234567893"},
                   {Kind, "Единица товара"},
                   {Category, "Шины и покрышки"}});
}

// Shared by the tyre cases, since table and editor send these in the same order. It has no comma
// at the end, so that the permits of a known card can be put behind it. Two fields can make one
// attribute: the article 7 is the value and its type Модель goes along as attr_value_type, and
// likewise the width with its unit.
const QString TyreAttributes =
    "{'attr_id':13914,'attr_value':'7','attr_value_type':'Модель'},"
    "{'attr_id':14210,'attr_value':'195','attr_value_type':'мм'},"
    "{'attr_id':14198,'attr_value':'65'},{'attr_id':14207,'attr_value':'РАДИАЛЬНЫЙ (R)'},"
    "{'attr_id':14195,'attr_value':'15'},{'attr_id':14216,'attr_value':'95'},"
    "{'attr_id':14204,'attr_value':'T'},{'attr_id':2493,'attr_value':'ЗИМНИЕ'},"
    "{'attr_id':14201,'attr_value':'БЕСКАМЕРНЫЕ'},{'attr_id':13933,'attr_value':'4011100003'}";

// A kit, which adds is_kit to the feed without taking the GTIN away. It has no category, and so
// its feed has no categories. Its size 44 goes with the size type РОССИЯ in one attribute.
CatalogueCard dress()
{
    using namespace ClothingFields;
    return cardOf({{Heading, "6104"},
                   {Name, "Платье женское"},
                   {Brand, "нет"},
                   {ArticleType, "Артикул"},
                   {Article, "5011"},
                   {ItemKind, "ПЛАТЬЕ"},
                   {Colour, "КРАСНЫЙ"},
                   {Gender, "ЖЕНСКИЙ"},
                   {SizeType, "РОССИЯ"},
                   {Size, "44"},
                   {Composition, "Хлопок 100%"},
                   {TariffCode, "6104420000"},
                   {Standard, "ТР ТС 017/2011"},
                   {Country, "RU"},
                   {Gtin, "4601234567893"},
                   {Kind, "Комплект"},
                   {ConsumerAge, "ВЗРОСЛЫЙ"}});
}

// Linen differs from garments in its attributes: the size is sent as 15435 and without a type, and
// the textile is added. It is also a technical card and therefore has no GTIN.
CatalogueCard sheet()
{
    using namespace ClothingFields;
    return cardOf({{Heading, "6302"},
                   {Name, "Простыня"},
                   {Brand, "Сон"},
                   {ArticleType, "Артикул"},
                   {Article, "12"},
                   {ItemKind, "ПРОСТЫНЯ"},
                   {Colour, "БЕЛЫЙ"},
                   {ConsumerAge, "ЛЮБОЙ ВОЗРАСТ"},
                   {Textile, "БЯЗЬ"},
                   {Composition, "Хлопок"},
                   {Size, "200"},
                   {TariffCode, "6302310009"},
                   {Standard, "ТР ТС 017/2011"},
                   {Kind, "Техническая карточка"}});
}

CatalogueCard gel()
{
    using namespace AntisepticFields;
    return cardOf({{Heading, "3808"},
                   {Name, "Антисептик"},
                   {Brand, "Чистота"},
                   {Amount, "100"},
                   {AmountUnit, "мл"},
                   {ProductKind, "АНТИСЕПТИК"},
                   {Purpose, "АНТИСЕПТИК ДЛЯ КОЖИ"},
                   {Form, "ГЕЛЬ"},
                   {HasAlcohol, "ДА"},
                   {Expression, "ПО ОБЪЕМУ"},
                   {Alcohol, "ЭТИЛОВЫЙ СПИРТ (ЭТАНОЛ)"},
                   {Concentration, "70"},
                   {TariffCode, "3808948000"},
                   {Category, "Антибактериальные и дезинфицирующие средства"},
                   {Country, "RU"},
                   {Registration, "СГР-1"},
                   {Declaration, "Д-1"},
                   {DeclarationDate, "05.03.2024"},
                   {Gtin, "4601234567893"},
                   {Kind, "Единица товара"}});
}

// The kind says that it isn't in the list, so the user's own words are sent as well, as attribute
// 23828. The declaration, the growth and the age take different places in the two orders that are
// expected for this card.
CatalogueCard pyjamas()
{
    using namespace ClothingFields;
    return cardOf({{Heading, "6107"},
                   {Name, "Пижама детская"},
                   {Brand, "Сон"},
                   {ArticleType, "Артикул"},
                   {Article, "12"},
                   {ItemKind, "НЕТ В СПРАВОЧНИКЕ"},
                   {ThirdWaveFields::OwnKind, "ПИЖАМА ДЕТСКАЯ"},
                   {Colour, "БЕЛЫЙ"},
                   {Gender, "МУЖСКОЙ"},
                   {SizeType, "РОСТ"},
                   {Size, "98"},
                   {Composition, "Хлопок 100%"},
                   {TariffCode, "6107210000"},
                   {Standard, "ТР ТС 007/2011"},
                   {Gtin, "4601234567893"},
                   {Kind, "Единица товара"},
                   {Country, "RU"},
                   {Category, "Майки, трусы, комбинации, пижамы, халаты и аналогичные товары"},
                   {Declaration, "Д-1"},
                   {DeclarationDate, "05.03.2024"},
                   {Growth, "93-98"},
                   {ConsumerAge, "РЕБЁНОК"}});
}

// The quantities 2, 1 and 3 add up to the 6 that is expected as attribute 23821. The card has no
// quantity of its own, so the feed has to count the components.
CatalogueCard setOfSocks()
{
    CatalogueCard card = cardOf({{Heading, "6115"},
                                 {Name, "Набор \"Неделька\""},
                                 {Brand, "Сон"},
                                 {TariffCode, "6115950000"},
                                 {SetContents, "Носки (6 шт.)"},
                                 {Gtin, "4601234567893"},
                                 {Kind, "Набор"}});
    card.components = {
        {"4600000000015", "2", ""}, {"4600000000022", "1", ""}, {"4600000000039", "3", ""}};
    return card;
}

// Makes the variants first and then lists them with their JSON. A variant is a copy of a sample
// with a few fields changed, so what the copy still has from the sample matters: several cases
// show that left-over values aren't sent.
QVector<Case> cases()
{
    // Without alcohol, the expression, the alcohol and the concentration are still in the card but
    // must not be sent; the substance goes in their place. The form ГЕЛЬ is left out as well. The
    // declaration is emptied while its date stays, and a date alone must give no attribute.
    CatalogueCard cream = gel();
    const std::pair<CardField, QString> ofCream[] = {{TariffCode, "3304990000"},
                                                     {Heading, "3304"},
                                                     {AntisepticFields::HasAlcohol, "НЕТ"},
                                                     {AntisepticFields::Substance, "Хлоргексидин"},
                                                     {GoodId, "77"},
                                                     {Country, ""},
                                                     {Registration, ""},
                                                     {Declaration, ""}};
    for (const auto &[field, value] : ofCream)
        cream.set(field, value);

    // A card that the catalogue knows is sent with its id, without GTIN, code, brand and
    // categories at the top. The attributes follow in full.
    CatalogueCard known = tyre();
    known.set(GoodId, "77");
    known.set(Declaration, "Д-1");
    known.set(DeclarationDate, "05.03.2024");
    known.set(ConformityCertificate, "С-1");
    // No date that could be turned round, so the certificate is missing from the expected feed; it
    // doesn't stop the card.
    known.set(CertificateDate, "нет даты");
    known.set(Refusal, "Письмо №1");
    // Letters beyond Cyrillic have to arrive as they are, not as escapes or question marks.
    known.set(Producer, "轮胎厂");

    // The feed has no number for this category. It then leaves out the member categories and sends
    // the rest, without a fault.
    CatalogueCard strangeCategory = tyre();
    strangeCategory.set(Category, "Игрушки");

    // Keeps the GTIN of the sample, which must give way to is_tech_gtin.
    CatalogueCard technical = tyre();
    technical.set(Kind, "Техническая карточка");
    technical.set(Category, "");

    // For this heading the code at the top is filled up to ten digits, 4304000000, where the dress
    // has just 6104. The attribute 13933 still has the tariff code of the dress, as only the
    // heading was changed. The emptied age is left out altogether.
    CatalogueCard fur = dress();
    fur.set(Heading, "4304");
    fur.set(Kind, "Единица товара");
    fur.set(ConsumerAge, "");

    // For this heading the whole tariff code stands at the top. As a set, the card sends its
    // components and attribute 23768, and none of the fields that it has from the dress.
    CatalogueCard leather = dress();
    leather.set(Heading, "4203");
    leather.set(TariffCode, "4203100001");
    leather.set(Kind, "Набор");
    leather.components = {{"4600000000015", "2", ""}, {"4600000000022", "3", ""}};

    CatalogueCard listed = pyjamas(); // the own kind is what an earlier choice left behind
    // Once the kind is one of the list, attribute 23828 has to disappear.
    listed.set(ClothingFields::ItemKind, "ПИЖАМА");
    listed.set(Kind, "Техническая карточка");

    // Without components there is no set_gtins, not even an empty one. The quantity can't be
    // counted then and comes from the field.
    CatalogueCard setInWords = setOfSocks();
    setInWords.components.clear();
    setInWords.set(SetQuantity, "6");

    // The bodies are exact, including the order of members and attributes. Where a card stands
    // here twice, for table and editor, the two differ in that order only: the dress of a table
    // begins with 13914 and then 12, that of the editor with 12 and then 13914. A new attribute
    // has to be put into both at its proper place.
    return {
        {"tyre", "tires", FeedSource::Table, tyre(),
         "[{'gtin':'4601234567893','moderation':1,'tnved':'4011','brand':'Nordman','categories':"
         "[31360],'good_name':'АВТОШИНА \\'Nokian\\' 195/65R15 7 95T','good_attrs':[" +
             TyreAttributes + "]}]"},
        {"tyre of the catalogue, permits", "tires", FeedSource::Editor, known,
         "[{'good_id':77,'moderation':1,'good_name':'АВТОШИНА \\'Nokian\\' 195/65R15 7 95T',"
         "'good_attrs':[" +
             TyreAttributes +
             ",{'attr_id':23300,'attr_value':'Письмо №1','attr_value_type':'ДА'},"
             "{'attr_id':23557,'attr_value':'Д-1:::2024-03-05'},"
             "{'attr_id':2503,'attr_value':'轮胎厂'}]}]"},
        {"category without id", "tires", FeedSource::Table, strangeCategory,
         "[{'gtin':'4601234567893','moderation':1,'tnved':'4011','brand':'Nordman',"
         "'good_name':'АВТОШИНА \\'Nokian\\' 195/65R15 7 95T','good_attrs':[" +
             TyreAttributes + "]}]"},
        {"technical tyre", "tires", FeedSource::Editor, technical,
         "[{'is_tech_gtin':1,'moderation':1,'tnved':'4011','brand':'Nordman',"
         "'good_name':'АВТОШИНА \\'Nokian\\' 195/65R15 7 95T','good_attrs':[" +
             TyreAttributes + "]}]"},
        {"fur", "lp", FeedSource::Table, fur,
         "[{'gtin':'4601234567893','moderation':1,'tnved':'4304000000','brand':'нет',"
         "'good_name':'Платье женское','good_attrs':["
         "{'attr_id':13914,'attr_value':'5011','attr_value_type':'Артикул'},"
         "{'attr_id':12,'attr_value':'ПЛАТЬЕ'},{'attr_id':36,'attr_value':'КРАСНЫЙ'},"
         "{'attr_id':14013,'attr_value':'ЖЕНСКИЙ'},"
         "{'attr_id':35,'attr_value':'44','attr_value_type':'РОССИЯ'},"
         "{'attr_id':2483,'attr_value':'Хлопок 100%'},{'attr_id':2630,'attr_value':'RU'},"
         "{'attr_id':13933,'attr_value':'6104420000'},"
         "{'attr_id':13836,'attr_value':'ТР ТС 017/2011'}]}]"},
        {"dress", "lp", FeedSource::Table, dress(),
         "[{'is_kit':1,'gtin':'4601234567893','moderation':1,'tnved':'6104','brand':'нет',"
         "'good_name':'Платье женское','good_attrs':["
         "{'attr_id':13914,'attr_value':'5011','attr_value_type':'Артикул'},"
         "{'attr_id':12,'attr_value':'ПЛАТЬЕ'},{'attr_id':36,'attr_value':'КРАСНЫЙ'},"
         "{'attr_id':14013,'attr_value':'ЖЕНСКИЙ'},"
         "{'attr_id':35,'attr_value':'44','attr_value_type':'РОССИЯ'},"
         "{'attr_id':2483,'attr_value':'Хлопок 100%'},{'attr_id':2630,'attr_value':'RU'},"
         "{'attr_id':13933,'attr_value':'6104420000'},{'attr_id':557,'attr_value':'ВЗРОСЛЫЙ'},"
         "{'attr_id':13836,'attr_value':'ТР ТС 017/2011'}]}]"},
        {"dress in the editor", "lp", FeedSource::Editor, dress(),
         "[{'is_kit':1,'gtin':'4601234567893','moderation':1,'tnved':'6104','brand':'нет',"
         "'good_name':'Платье женское','good_attrs':[{'attr_id':12,'attr_value':'ПЛАТЬЕ'},"
         "{'attr_id':13914,'attr_value':'5011','attr_value_type':'Артикул'},"
         "{'attr_id':36,'attr_value':'КРАСНЫЙ'},{'attr_id':14013,'attr_value':'ЖЕНСКИЙ'},"
         "{'attr_id':2483,'attr_value':'Хлопок 100%'},"
         "{'attr_id':35,'attr_value':'44','attr_value_type':'РОССИЯ'},"
         "{'attr_id':13933,'attr_value':'6104420000'},{'attr_id':2630,'attr_value':'RU'},"
         "{'attr_id':557,'attr_value':'ВЗРОСЛЫЙ'},"
         "{'attr_id':13836,'attr_value':'ТР ТС 017/2011'}]}]"},
        {"linen", "lp", FeedSource::Table, sheet(),
         "[{'is_tech_gtin':1,'moderation':1,'tnved':'6302','brand':'Сон','good_name':'Простыня',"
         "'good_attrs':[{'attr_id':13914,'attr_value':'12','attr_value_type':'Артикул'},"
         "{'attr_id':12,'attr_value':'ПРОСТЫНЯ'},{'attr_id':36,'attr_value':'БЕЛЫЙ'},"
         "{'attr_id':557,'attr_value':'ЛЮБОЙ ВОЗРАСТ'},{'attr_id':13967,'attr_value':'БЯЗЬ'},"
         "{'attr_id':2483,'attr_value':'Хлопок'},{'attr_id':15435,'attr_value':'200'},"
         "{'attr_id':13933,'attr_value':'6302310009'},"
         "{'attr_id':13836,'attr_value':'ТР ТС 017/2011'}]}]"},
        {"linen in the editor", "lp", FeedSource::Editor, sheet(),
         "[{'is_tech_gtin':1,'moderation':1,'tnved':'6302','brand':'Сон','good_name':'Простыня',"
         "'good_attrs':[{'attr_id':12,'attr_value':'ПРОСТЫНЯ'},"
         "{'attr_id':13914,'attr_value':'12','attr_value_type':'Артикул'},"
         "{'attr_id':36,'attr_value':'БЕЛЫЙ'},{'attr_id':557,'attr_value':'ЛЮБОЙ ВОЗРАСТ'},"
         "{'attr_id':13967,'attr_value':'БЯЗЬ'},{'attr_id':2483,'attr_value':'Хлопок'},"
         "{'attr_id':15435,'attr_value':'200'},{'attr_id':13933,'attr_value':'6302310009'},"
         "{'attr_id':13836,'attr_value':'ТР ТС 017/2011'}]}]"},
        {"antiseptic with alcohol", "antiseptic", FeedSource::Editor, gel(),
         "[{'gtin':'4601234567893','moderation':1,'tnved':'3808948000','brand':'Чистота',"
         "'categories':[234602],'good_name':'Антисептик','good_attrs':["
         "{'attr_id':15448,'attr_value':'100','attr_value_type':'мл'},"
         "{'attr_id':12,'attr_value':'АНТИСЕПТИК'},"
         "{'attr_id':4783,'attr_value':'АНТИСЕПТИК ДЛЯ КОЖИ'},{'attr_id':416,'attr_value':'ГЕЛЬ'},"
         "{'attr_id':22530,'attr_value':'ДА'},{'attr_id':22533,'attr_value':'ПО ОБЪЕМУ'},"
         "{'attr_id':22536,'attr_value':'70','attr_value_type':'ЭТИЛОВЫЙ СПИРТ (ЭТАНОЛ)'},"
         "{'attr_id':2630,'attr_value':'RU'},{'attr_id':6001,'attr_value':'СГР-1'},"
         "{'attr_id':23557,'attr_value':'Д-1:::2024-03-05'},"
         "{'attr_id':13933,'attr_value':'3808948000'}]}]"},
        {"antiseptic cream of the catalogue", "antiseptic", FeedSource::Editor, cream,
         "[{'good_id':77,'moderation':1,'good_name':'Антисептик','good_attrs':["
         "{'attr_id':15448,'attr_value':'100','attr_value_type':'мл'},"
         "{'attr_id':12,'attr_value':'АНТИСЕПТИК'},"
         "{'attr_id':4783,'attr_value':'АНТИСЕПТИК ДЛЯ КОЖИ'},{'attr_id':22530,'attr_value':'НЕТ'},"
         "{'attr_id':22539,'attr_value':'Хлоргексидин'},"
         "{'attr_id':13933,'attr_value':'3304990000'}]}]"},
        {"set", "lp", FeedSource::Editor, leather,
         "[{'is_set':1,'gtin':'4601234567893','moderation':1,'tnved':'4203100001','brand':'нет',"
         "'good_name':'Платье женское','set_gtins':[{'quantity':2,'gtin':'4600000000015'},"
         "{'quantity':3,'gtin':'4600000000022'}],'good_attrs':[{'attr_id':23768,'attr_value':1}]}"
         "]"},
        {"children's pyjamas", "lp3v", FeedSource::Table, pyjamas(),
         "[{'gtin':'4601234567893','moderation':1,'tnved':'6107210000','brand':'Сон',"
         "'categories':[214943],'good_name':'Пижама детская','good_attrs':["
         "{'attr_id':13914,'attr_value':'12','attr_value_type':'Артикул'},"
         "{'attr_id':12,'attr_value':'НЕТ В СПРАВОЧНИКЕ'},"
         "{'attr_id':23828,'attr_value':'ПИЖАМА ДЕТСКАЯ'},"
         "{'attr_id':36,'attr_value':'БЕЛЫЙ'},{'attr_id':14013,'attr_value':'МУЖСКОЙ'},"
         "{'attr_id':35,'attr_value':'98','attr_value_type':'РОСТ'},"
         "{'attr_id':2483,'attr_value':'Хлопок 100%'},{'attr_id':2630,'attr_value':'RU'},"
         "{'attr_id':23557,'attr_value':'Д-1:::2024-03-05'},"
         "{'attr_id':13933,'attr_value':'6107210000'},{'attr_id':14024,'attr_value':'93-98'},"
         "{'attr_id':557,'attr_value':'РЕБЁНОК'},"
         "{'attr_id':13836,'attr_value':'ТР ТС 007/2011'}]}]"},
        {"children's pyjamas in the editor", "lp3v", FeedSource::Editor, pyjamas(),
         "[{'gtin':'4601234567893','moderation':1,'tnved':'6107210000','brand':'Сон',"
         "'categories':[214943],'good_name':'Пижама детская','good_attrs':["
         "{'attr_id':12,'attr_value':'НЕТ В СПРАВОЧНИКЕ'},"
         "{'attr_id':23828,'attr_value':'ПИЖАМА ДЕТСКАЯ'},"
         "{'attr_id':13914,'attr_value':'12','attr_value_type':'Артикул'},"
         "{'attr_id':36,'attr_value':'БЕЛЫЙ'},{'attr_id':14013,'attr_value':'МУЖСКОЙ'},"
         "{'attr_id':2483,'attr_value':'Хлопок 100%'},"
         "{'attr_id':35,'attr_value':'98','attr_value_type':'РОСТ'},"
         "{'attr_id':13933,'attr_value':'6107210000'},{'attr_id':2630,'attr_value':'RU'},"
         "{'attr_id':23557,'attr_value':'Д-1:::2024-03-05'},"
         "{'attr_id':14024,'attr_value':'93-98'},{'attr_id':557,'attr_value':'РЕБЁНОК'},"
         "{'attr_id':13836,'attr_value':'ТР ТС 007/2011'}]}]"},
        {"technical pyjamas of a listed kind", "lp3v", FeedSource::Table, listed,
         "[{'is_tech_gtin':1,'moderation':1,'tnved':'6107210000','brand':'Сон',"
         "'categories':[214943],'good_name':'Пижама детская','good_attrs':["
         "{'attr_id':13914,'attr_value':'12','attr_value_type':'Артикул'},"
         "{'attr_id':12,'attr_value':'ПИЖАМА'},"
         "{'attr_id':36,'attr_value':'БЕЛЫЙ'},{'attr_id':14013,'attr_value':'МУЖСКОЙ'},"
         "{'attr_id':35,'attr_value':'98','attr_value_type':'РОСТ'},"
         "{'attr_id':2483,'attr_value':'Хлопок 100%'},{'attr_id':2630,'attr_value':'RU'},"
         "{'attr_id':23557,'attr_value':'Д-1:::2024-03-05'},"
         "{'attr_id':13933,'attr_value':'6107210000'},{'attr_id':14024,'attr_value':'93-98'},"
         "{'attr_id':557,'attr_value':'РЕБЁНОК'},"
         "{'attr_id':13836,'attr_value':'ТР ТС 007/2011'}]}]"},
        {"set of a table", "lp3v", FeedSource::Table, setOfSocks(),
         "[{'is_set':1,'gtin':'4601234567893','moderation':1,'tnved':'6115950000','brand':'Сон',"
         "'good_name':'Набор \\'Неделька\\'','set_gtins':["
         "{'quantity':2,'gtin':'4600000000015'},{'quantity':1,'gtin':'4600000000022'},"
         "{'quantity':3,'gtin':'4600000000039'}],'good_attrs':["
         "{'attr_id':16271,'attr_value':'Носки (6 шт.)'},{'attr_id':23768,'attr_value':1},"
         "{'attr_id':23821,'attr_value':'6'}]}]"},
        {"set in words", "lp3v", FeedSource::Editor, setInWords,
         "[{'is_set':1,'gtin':'4601234567893','moderation':1,'tnved':'6115950000','brand':'Сон',"
         "'good_name':'Набор \\'Неделька\\'','good_attrs':[{'attr_id':23768,'attr_value':1},"
         "{'attr_id':16271,'attr_value':'Носки (6 шт.)'},"
         "{'attr_id':23821,'attr_value':'6'}]}]"},
    };
}
} // namespace

class TestCardJson : public QObject
{
    Q_OBJECT

private slots:
    void feedsAreWhatTheCatalogueTakes()
    {
        for (const Case &item : cases()) {
            // One card for each feed, so that a difference can be traced to its case.
            const CardFeed feed =
                cardFeed({item.card}, *workbenchOf(item.group), item.source, true);
            // A feed with a fault may have no body, so the reason is shown before any comparison.
            QVERIFY2(feed.fault.isEmpty(), qPrintable(feed.fault));
            const QString expected = QString::fromUtf8(quoted(item.json.toUtf8()));
            // Gives its own message, so that a failure shows the name of the case and both bodies
            // one below the other.
            QVERIFY2(QString::fromUtf8(feed.body) == expected,
                     qPrintable(item.name + '\n' + QString::fromUtf8(feed.body) + '\n' + expected));
        }
    }

    /// What was sent is read back with the same values, and a row keeps them.
    void cardsSurviveCatalogueAndTable()
    {
        // An ordinary card, a kit and a technical card, so that both flags are seen set and unset
        // when they are read back.
        const std::pair<QString, CatalogueCard> cards[] = {
            {"tires", tyre()}, {"lp", dress()}, {"lp", sheet()}};
        for (const auto &[key, card] : cards) {
            const WorkbenchGroup &group = *workbenchOf(key);
            TableLayout layout(group, card, {});
            QVector<CatalogueCard> back;
            // Only the first row is read back. The comparison of all rows then shows whether it
            // has carried everything that the table displays.
            addCardOfRow(back, layout.rows(card).first(), layout.columns());
            QCOMPARE(layout.rows(back.first()), layout.rows(card));

            // Sent without the last argument set, unlike the cases above. What follows needs only
            // the values of the card.
            const CardFeed feed = cardFeed({card}, group, FeedSource::Table, false);
            // A feed is an array, here with a single card. That card is made into an answer by
            // adding what an answer has and a feed lacks: the brand under its other name, an id
            // and a status.
            Json answer = parseJson(feed.body)->front();
            answer["brand_name"] = answer["brand"];
            answer["good_id"] = 5;
            answer["good_status"] = "draft";
            // A feed has these members only when they apply, while the answer made here gives both
            // as true or false. The right side of an assignment is evaluated first, so contains()
            // looks before the brackets on the left create the member.
            for (const char *flag : {"is_kit", "is_tech_gtin"})
                answer[flag] = answer.contains(flag);
            const CatalogueCard read = readCard(answer, group);
            // Goes through the values of the card that was sent, so additions such as the id and
            // the status don't disturb.
            for (auto value = card.values.begin(); value != card.values.end(); ++value) {
                // GTIN and category are left out of the comparison: a technical card, for one, is
                // sent without its GTIN.
                if (value.key() != Gtin && value.key() != Category)
                    QVERIFY2(read[value.key()] == value.value(), value.key().data());
            }
            // The word of the answer, draft, is turned into the one that the user sees.
            QCOMPARE(read[Status], "Черновик");
        }
    }

    // The same answer is read in two ways. Alone, the name comes from attribute 2478 and the
    // declaration is read. As one of many, which is the default, the name is good_name and the
    // declaration stays empty. An empty brand_name is in that case replaced by the brand among the
    // attributes.
    void cardsReadAloneSayMore()
    {
        const Json answer = *parseJson(quoted("{'good_name':'Платье','brand_name':'','good_attrs':["
                                              "{'attr_id':2478,'attr_value':'Платье женское'},"
                                              "{'attr_id':2504,'attr_value':'Сон'},"
                                              "{'attr_id':23557,'attr_value':'Д-1'}]}"));
        const WorkbenchGroup &group = *workbenchOf("lp");
        const CatalogueCard alone = readCard(answer, group, CardAnswer::Alone);
        QCOMPARE(alone[Name], "Платье женское");
        QCOMPARE(alone[Declaration], "Д-1");
        const CatalogueCard ofMany = readCard(answer, group);
        QCOMPARE(ofMany[Name], "Платье");
        QCOMPARE(ofMany[Brand], "Сон");
        QCOMPARE(ofMany[Declaration], "");
    }

    void numbersThatAreNoneStopTheFeed()
    {
        CatalogueCard injected = tyre();
        // The id is written into the JSON without quotation marks, so this text would become a
        // further member if it were taken for a number.
        injected.set(GoodId, "1,\"x\":2");
        CatalogueCard unread = tyre();
        // The flag alone has to stop the feed; the values of the card are those of a good one.
        unread.unread = true;
        CatalogueCard kindless = tyre();
        kindless.set(Kind, "Шина");
        for (const CatalogueCard &card : {injected, unread, kindless}) {
            // The good card in front shows that one bad card holds back the whole feed: nothing is
            // sent in part. The message has to contain the card's name, here recognised by the
            // size in it.
            const CardFeed feed =
                cardFeed({tyre(), card}, *workbenchOf("tires"), FeedSource::Table, true);
            QVERIFY(feed.body.isEmpty());
            QVERIFY(feed.fault.contains("195/65R15"));
        }
    }

    /// A table may lack what a published card has: that must outlive the change.
    void emptyValuesOfPublishedCardsAreNotSent()
    {
        const WorkbenchGroup &tyres = *workbenchOf("tires");
        // Gives the body for a tyre with two emptied fields, as a new card when the id is empty
        // and otherwise as one that the catalogue has.
        const auto sent = [&](const QString &goodId) {
            const CatalogueCard card =
                with(sampleTyre("A", "4600000000015"),
                     {{GoodId, goodId}, {TyreFields::Season, {}}, {TyreFields::WidthUnit, {}}});
            return cardFeed({card}, tyres, FeedSource::Table, true).body;
        };
        // For a new card, an empty value is sent as such.
        QVERIFY(sent("").contains(R"({"attr_id":2493,"attr_value":""})"));
        // For a known card the whole attribute is missing, since an empty one would overwrite what
        // the catalogue has.
        QVERIFY(!sent("7").contains("2493"));
        // The width still has a value and is sent, but without attr_value_type, because its unit
        // is the part that was emptied.
        QVERIFY(sent("7").contains(R"({"attr_id":14210,"attr_value":"195"})"));
    }
};

REGISTER_TEST(TestCardJson)
#include "test_card_json.moc"
