/*
 * Checks the workbench group "bio" from the fields of a card to its publication: the JSON that is
 * sent, the names built from fields, the faults told before sending, the editor's handling of
 * single fields, and cards read back from an answer. Two sample cards feed nearly all of it: a
 * plain supplement, and one under veterinary control that is derived from it. The tests change
 * single fields of these and look at what cardFeed, cardFault or CardEditor makes of them. The
 * last one sends twenty cards through the simulated workbench.
 */
#include "bio_fields.h"
#include "card_editor.h"
#include "card_json.h"
#include "card_publication.h"
#include "quoted.h"
#include "row_faults.h"
#include "scripted_dialogs.h"
#include "set_composition.h"
#include "test_registry.h"

#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTest>

using namespace CardFields;

namespace
{
// The plain supplement that other cards here start from. Its values stand again, written out, in
// the JSON expected below, so a change here needs the same change there. The quotation marks in
// the name are there to be escaped in the feed.
CatalogueCard lecithin()
{
    using namespace BioFields;
    CatalogueCard card;
    const std::pair<CardField, QString> values[] = {
        {Heading, "2923"},
        {TariffCode, "2923200000"},
        {Name, "Лецитин \"Сила\""},
        {Brand, "Сила"},
        {AmountUnit, "мл"},
        {Amount, "500"},
        {Form, "ЖИДКОСТЬ"},
        {PackageType, "БУТЫЛКА"},
        {PackageMaterial, "СТЕКЛО"},
        {ProductKind, "ЛЕЦИТИН"},
        {IsSupplement, "ДА"},
        {UseArea, "Питание"},
        {Recommendations, "Взрослым"},
        {Composition, "Лецитин соевый"},
        {ShelfLifeUnit, "мес"},
        {ShelfLife, "24"},
        {Storage, "В сухом месте"},
        {StandardKind, "ТУ"},
        {Standard, "10.89"},
        {Registration, "СГР-1"},
        {IsVeterinary, "НЕТ"},
        {Gtin, "4601234567893"},
        {Kind, "Единица товара"},
        {Category, "Биологически активные добавки (БАД)"},
    };
    for (const auto &[field, value] : values)
        card.set(field, value);
    return card;
}

// Turns the supplement into one under veterinary control: the flag changes from НЕТ to ДА, and the
// fields that go with it are added. The card has to stay without fault, because the test of the
// faults breaks one field of it at a time.
CatalogueCard controlled()
{
    using namespace BioFields;
    CatalogueCard card = lecithin();
    const std::pair<CardField, QString> values[] = {
        {IsVeterinary, "ДА"},     {TotalMass, "300"}, {TotalMassUnit, "мг"},
        {Component, "Желатин"},   {Share, "15%"},     {ProducerId, "guid-1"},
        {EnterpriseId, "guid-2"}, {Count, "60"},      {CountUnit, "шт."},
        {Country, "RU"}};
    for (const auto &[field, value] : values)
        card.set(field, value);
    return card;
}

const WorkbenchGroup &bio()
{
    return *workbenchOf("bio");
}
} // namespace

class TestBioCards : public QObject
{
    Q_OBJECT

private slots:
    // Compares whole bodies as text, so the order of the attributes counts as much as their
    // values. The same card gives another order in the editor than in the table, which is why the
    // expected text is joined from pieces.
    void feedsAreWhatTheCatalogueTakes()
    {
        // The pieces are written with ' for ", and quoted() puts the real marks in; \\' thus
        // becomes the escaped mark inside a value. Most pieces end in a comma because another one
        // follows.
        const QString names = "{'attr_id':2478,'attr_value':'Лецитин \\'Сила\\''},"
                              "{'attr_id':2504,'attr_value':'Сила'},";
        const QString code = "{'attr_id':13933,'attr_value':'2923200000'},";
        const QString amount = "{'attr_id':22311,'attr_value':'500','attr_value_type':'мл'},";
        const QString rest =
            "{'attr_id':15776,'attr_value':'ЖИДКОСТЬ'},{'attr_id':2710,'attr_value':'БУТЫЛКА'},"
            "{'attr_id':2713,'attr_value':'СТЕКЛО'},{'attr_id':15281,'attr_value':'ЛЕЦИТИН'},"
            "{'attr_id':21505,'attr_value':'ДА'},{'attr_id':22305,'attr_value':'Питание'},"
            "{'attr_id':629,'attr_value':'Взрослым'},"
            "{'attr_id':2483,'attr_value':'Лецитин соевый'},"
            "{'attr_id':22287,'attr_value':'24','attr_value_type':'мес'},"
            "{'attr_id':22308,'attr_value':'В сухом месте'},"
            "{'attr_id':4404,'attr_value':'10.89','attr_value_type':'ТУ'},"
            "{'attr_id':23765,'attr_value':'СГР-1'},";
        // Without a comma at its end, like the country: where something follows, the comma is
        // added when the pieces are joined.
        const QString count = "{'attr_id':25,'attr_value':'60','attr_value_type':'шт.'}";
        const QString veterinary =
            "{'attr_id':23501,'attr_value':'ДА'},"
            "{'attr_id':23502,'attr_value':'300','attr_value_type':'мг'},"
            "{'attr_id':23503,'attr_value':'Желатин','attr_value_type':'15%'},"
            "{'attr_id':15964,'attr_value':'guid-1'},{'attr_id':15967,'attr_value':'guid-2'},";
        const QString country = "{'attr_id':2630,'attr_value':'RU'}";
        // Begins after the first member, since that is where the cards differ: a GTIN for an
        // ordinary card, is_tech_gtin for a technical one.
        const QString head = "'moderation':1,'tnved':'2923200000','brand':'Сила','categories':"
                             "[31468],'good_name':'Лецитин \\'Сила\\'','good_attrs':[";

        // Still has the GTIN of the sample, which must not be sent for a technical card.
        CatalogueCard technical = lecithin();
        technical.set(Kind, "Техническая карточка");
        // With an id of the catalogue, good_id takes the place of GTIN, code, brand and
        // categories, and attribute 13933 is left out too. The id is a number in the JSON, without
        // quotation marks.
        CatalogueCard known = controlled();
        known.set(GoodId, "77");
        // Of a set only its components and attribute 23768 are sent, although the card still has
        // all the fields of the supplement. The quantities "2" and "3" are text in the card and
        // numbers in the feed.
        CatalogueCard set = lecithin();
        set.set(Kind, "Набор");
        set.set(Category, {});
        set.components = {{"4600000000015", "2", ""}, {"4600000000022", "3", ""}};
        const struct {
            CatalogueCard card;
            FeedSource source;
            QString json;
        } cases[] = {
            {lecithin(), FeedSource::Table,
             "[{'gtin':'4601234567893'," + head + names + code + amount + rest +
                 "{'attr_id':23501,'attr_value':'НЕТ'}]}]"},
            {technical, FeedSource::Editor,
             "[{'is_tech_gtin':1," + head + names + code + amount + rest +
                 "{'attr_id':23501,'attr_value':'НЕТ'}]}]"},
            {controlled(), FeedSource::Table,
             "[{'gtin':'4601234567893'," + head + names + code + amount + rest + veterinary +
                 count + ',' + country + "]}]"},
            {known, FeedSource::Editor,
             "[{'good_id':77,'moderation':1,'good_name':'Лецитин \\'Сила\\'','good_attrs':[" +
                 names + amount + count + ',' + rest + veterinary + country + "]}]"},
            {set, FeedSource::Editor,
             "[{'is_set':1,'gtin':'4601234567893','moderation':1,'tnved':'2923200000',"
             "'brand':'Сила','good_name':'Лецитин \\'Сила\\'','set_gtins':["
             "{'quantity':2,'gtin':'4600000000015'},{'quantity':3,'gtin':'4600000000022'}],"
             "'good_attrs':[{'attr_id':23768,'attr_value':17}]}]"},
        };
        for (const auto &[card, source, json] : cases) {
            const CardFeed feed = cardFeed({card}, bio(), source, true);
            // Looked at before the body, so that a refused card shows its reason and not just an
            // empty text.
            QCOMPARE(feed.fault, "");
            QCOMPARE(QString::fromUtf8(feed.body), QString::fromUtf8(quoted(json.toUtf8())));
        }
    }

    void namesAreBuiltFromTheFields()
    {
        using namespace BioFields;
        CardEditor editor(bio());
        // The name itself is never set here; the editor has to build it from these fields.
        for (const CardField field :
             {TariffCode, Category, ProductKind, PackageType, Amount, AmountUnit, Form})
            editor.setValue(field, lecithin()[field]);
        QCOMPARE(editor.card()[Name], "Биологически активная добавка, лецитин, 500 мл, жидкость");
        // Only the word is put in small letters: the single L before the hyphen keeps its capital.
        editor.setValue(ProductKind, "L-КАРНИТИН");
        QCOMPARE(editor.card()[Name],
                 "Биологически активная добавка, L-карнитин, 500 мл, жидкость");
        // A kind that equals the words with which the name begins is not said twice.
        editor.setValue(ProductKind, "БИОЛОГИЧЕСКИ АКТИВНАЯ ДОБАВКА");
        QCOMPARE(editor.card()[Name], "Биологически активная добавка, 500 мл, жидкость");
        editor.setValue(ProductKind, "ЛЕЦИТИН");
        editor.setValue(Brand, "Сила");
        // With options given, only the chosen parts remain: kind, brand and packaging, then the
        // ending after a comma. Amount and form disappear, and the name now begins with the kind,
        // which gets the capital letter.
        editor.setNaming({.options = {{"TipTovarNK", true}, {"BrandNK", true}, {"PackNK", true}},
                          .prefix = "",
                          .ending = "РФ"});
        QCOMPARE(editor.card()[Name], "Лецитин Сила, бутылка, РФ");
    }

    /// What the catalogue refuses, or takes though it is nonsense.
    void faultsAreToldBeforeSending()
    {
        using namespace BioFields;
        // The untouched card has to pass first; otherwise a case below could be refused for a
        // fault that it didn't make.
        QVERIFY(!cardFault(controlled(), bio()));
        // Each case spoils one field and expects the fault to name that same field. The numbers
        // lie just beyond the limits: 251 letters where 250 are allowed, 101% where 100% is. A
        // storage text that consists of the title alone counts as empty.
        const struct {
            CardField field;
            QString value;
            // Only a part of the message, as it is searched for with contains().
            QString message;
        } cases[] = {
            {Storage, "", "Необходимо указать условия хранения"},
            {Storage, " Условия хранения:", "Необходимо указать условия хранения"},
            {Composition, " ", "Необходимо заполнить состав продукта"},
            {Share, "0%", "Необходимо указать долю в % подконтрольного продукта"},
            {Share, "101%", "Процентная доля не может быть больше 100%"},
            {ProducerId, "", "GUID (Глобальный идентификатор) хозяйствующего субъекта"},
            {Name, QString(251, u'я'), "Максимальная длина наименования 250 символов"},
            {TariffCode, "4011100003", "Указана не существующая группа ТН ВЭД"},
            {Category, "семена льна", "нет в каталоге"},
        };
        for (const auto &[field, value, message] : cases) {
            CatalogueCard card = controlled();
            card.set(field, value);
            // No fault becomes an empty CardFault, so a case that is wrongly accepted fails in the
            // comparison below instead of reading an empty optional.
            const CardFault fault = cardFault(card, bio()).value_or(CardFault());
            QVERIFY2(fault.field == field && fault.message.contains(message),
                     qPrintable(value + ": " + fault.message));
        }
    }

    void theStorageTitleIsNoValue()
    {
        CardEditor editor(bio());
        QCOMPARE(editor.card()[BioFields::Storage], "");
        // Replaces whatever the field shows, so the typed word has to come back alone.
        editor.findChild<QPlainTextEdit *>("mUslovia")->setPlainText("Сухо");
        QCOMPARE(editor.card()[BioFields::Storage], "Сухо");
    }

    // The field shows the bare number, while the card has the sign: "15%" is shown as "15", and
    // "20" typed there is read as "20%". The feed needs the sign, as it sends the share as text.
    void theShareKeepsItsPercentSign()
    {
        CardEditor editor(bio());
        editor.setCard(controlled());
        auto *share = editor.findChild<QLineEdit *>("edDolya");
        QCOMPARE(share->text(), "15");
        share->setText("20");
        QCOMPARE(editor.card()[BioFields::Share], "20%");
    }

    /// The catalogue may list the attributes in any order, and has kinds that aren't made here.
    void cardsReadBackStayWhatTheyWere()
    {
        // The component stands before the flag 23501 that says it is under control, the other way
        // round than in the feed above. Reading must not depend on having seen the flag first.
        const Json answer = *parseJson(
            quoted("{'good_id':5,'good_name':'Чай','brand_name':'Сила','is_kit':1,'good_attrs':["
                   "{'attr_id':23503,'attr_value':'Желатин','attr_value_type':'15%'},"
                   "{'attr_id':23501,'attr_value':'ДА'}]}"));
        const CatalogueCard kit = readCard(answer, bio());
        QCOMPARE(kit[BioFields::Component] + kit[BioFields::Share], "Желатин15%");
        CardEditor editor(bio());
        editor.setCard(kit);
        QCOMPARE(editor.card()[Kind], "Комплект");
        // Goes into the editor that still shows the kit, so the kind has to change and the
        // components have to appear without anything left over.
        CatalogueCard set = kit;
        set.set(Kind, "Набор");
        set.components = {{"4600000000015", "2", ""}};
        editor.setCard(set);
        QCOMPARE(editor.card()[Kind], "Набор");
        QCOMPARE(editor.card().components, set.components);
    }

    // The first line is faultless and the second is not, so a check that stopped after the first
    // line would let the set through. Each case expects its own message in a dialog and a check
    // that returns false.
    void everyLineOfASetIsChecked()
    {
        const std::pair<SetComponent, QString> cases[] = {
            {{"", "2", ""}, "Необходимо указать ГТИН товаров, входящих в состав набора"},
            {{"460", "2", ""}, "должен состоять из 13 или 14 символов"},
            {{"4600000000022", "", ""}, "Необходимо указать количество товаров"}};
        for (const auto &[second, message] : cases) {
            CatalogueCard set = lecithin();
            set.set(Kind, "Набор");
            CardEditor editor(bio());
            editor.setCard(set);
            auto *lines = editor.findChild<SetComposition *>();
            // Filled in through the control and not through the card, as when the user types the
            // lines.
            lines->setComponents({{"4600000000015", "1", ""}, second});
            const ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
            QVERIFY(!editor.CheckKartNK(CardEditor::Use::Send));
        }
    }

    void publishedCardsAreWhatWasSent()
    {
        // Twenty is enough for the card with index 7 that changedByPublication() has refused on
        // the way.
        QCOMPARE(changedByPublication(QVector<CatalogueCard>(20, controlled()), bio()), "");
    }
};

// The class with Q_OBJECT is defined in a source file, so the moc output has to be included after
// it.
REGISTER_TEST(TestBioCards)
#include "test_bio_cards.moc"
