#include "card_editor.h"
#include "card_json.h"
#include "card_publication.h"
#include "card_samples.h"
#include "goods_line.h"
#include "quoted.h"
#include "row_faults.h"
#include "scripted_dialogs.h"
#include "test_registry.h"
#include "toy_fields.h"
#include "xlsx.h"

#include <QLineEdit>
#include <QTemporaryDir>
#include <QTest>

using namespace CardFields;

namespace
{
constexpr auto Ok = QMessageBox::Ok;
const WorkbenchGroup &toys()
{
    return *workbenchOf("toys");
}

CatalogueCard doll()
{
    return with({}, {{Heading, "9503"},
                     {TariffCode, "9503002100"},
                     {Name, "Кукла \"Аня\""},
                     {Brand, "Мир"},
                     {ToyFields::ProductKind, "КУКЛА"},
                     {ArticleType, "Артикул"},
                     {Article, "A-15"},
                     {ToyFields::Material, "ПЛАСТМАССА"},
                     {ToyFields::Age, "ОТ 3 ЛЕТ"},
                     {UseKind, "СРОК СЛУЖБЫ"},
                     {UseTerm, "1.5"},
                     {UseTermUnit, "г; лет"},
                     {ToyFields::Okpd2, "32.40.11.111"},
                     {ToyFields::Drive, "ЗАВОДНОЙ"},
                     {Gtin, "4601234567893"},
                     {Kind, "Единица товара"},
                     {Category, "Куклы, изображающие людей"}});
}

const CardValues ToyPermits{{Country, "RU"},
                            {Registration, "СГР-1"},
                            {Declaration, "ДС-1"},
                            {DeclarationDate, "07.10.2024"},
                            {ConformityCertificate, "СС-1"},
                            {CertificateDate, "08.10.2024"},
                            {AttachPermits, "ДА"},
                            {Producer, "Завод"},
                            {Importer, "ООО Ввоз"},
                            {SupplierCode, "77"}};
} // namespace

class TestToyCards : public QObject
{
    Q_OBJECT

    const QTemporaryDir m_folder;

private slots:
    void feedsAreWhatTheCatalogueTakes()
    {
        const QString unit = "[{'gtin':'4601234567893','moderation':1,";
        const QString head = "'tnved':'9503002100','brand':'Мир','categories':[237027],"
                             "'good_name':'Кукла \\'Аня\\'','good_attrs':[";
        const QString kind = "{'attr_id':12,'attr_value':'КУКЛА'},"
                             "{'attr_id':13914,'attr_value':'A-15','attr_value_type':'Артикул'},";
        const QString material = "{'attr_id':2477,'attr_value':'ПЛАСТМАССА'},";
        const QString age = "{'attr_id':23823,'attr_value':'ОТ 3 ЛЕТ'},";
        const QString use = "{'attr_id':23513,'attr_value':'СРОК СЛУЖБЫ'},"
                            "{'attr_id':23515,'attr_value':'1.5','attr_value_type':'г; лет'},";
        const QString code = "{'attr_id':13933,'attr_value':'9503002100'}";
        const QString okpd2 = "{'attr_id':3961,'attr_value':'32.40.11.111'}";
        const QString drive = "{'attr_id':15453,'attr_value':'ЗАВОДНОЙ'}";
        const QString country = ",{'attr_id':2630,'attr_value':'RU'}";
        const QString permits = ",{'attr_id':23765,'attr_value':'СГР-1'},"
                                "{'attr_id':23557,'attr_value':'ДС-1:::2024-10-07'},"
                                "{'attr_id':23561,'attr_value':'СС-1:::2024-10-08'}";
        const QString attached = ",{'attr_id':23811,'attr_value':'ДА'}";
        const QString parties = ",{'attr_id':2503,'attr_value':'Завод'},"
                                "{'attr_id':2482,'attr_value':'ООО Ввоз'},"
                                "{'attr_id':13797,'attr_value':'77'}";
        const QString byTable = kind + material + age + use + code + ',' + okpd2 + ',' + drive;
        const QString byEditor = kind + age + material + use + okpd2 + ',' + drive + ',' + code;

        const CatalogueCard full = with(doll(), ToyPermits);
        const CardValues tent{{TariffCode, "9503009901"}, {Category, "Палатки для игр"}};
        const CardValues set{
            {Kind, "Набор"}, {Category, ""}, {Name, "Набор"}, {SetContents, "Кукла (2 шт.)"}};
        CatalogueCard listed = with(doll(), set);
        listed.components = {{"4600000000015", "2", ""}, {"4600000000022", "3", ""}};
        const QString setHead = "'moderation':1,'tnved':'9503002100','brand':'Мир','good_name':"
                                "'Набор',";
        const QString pieces = "'set_gtins':[{'quantity':2,'gtin':'4600000000015'},"
                               "{'quantity':3,'gtin':'4600000000022'}],";
        const QString group = "{'attr_id':23768,'attr_value':27}";
        const QString words = "{'attr_id':16271,'attr_value':'Кукла (2 шт.)'}";
        const struct {
            CatalogueCard card;
            FeedSource source;
            QString json;
        } cases[] = {
            {doll(), FeedSource::Table, unit + head + byTable + "]}]"},
            {full, FeedSource::Table,
             unit + head + byTable + country + permits + attached + parties + "]}]"},
            {full, FeedSource::Editor,
             unit + head + byEditor + country + permits + attached + parties + "]}]"},
            {with(full, {{AttachPermits, "НЕТ"}, {Kind, "Техническая карточка"}}),
             FeedSource::Editor,
             "[{'is_tech_gtin':1,'moderation':1," + head + byEditor + country + permits + parties +
                 "]}]"},
            {with(full, {{GoodId, "77"}}), FeedSource::Table,
             "[{'good_id':77,'moderation':1,'good_name':'Кукла \\'Аня\\'','good_attrs':[" +
                 byTable + country + permits + attached + parties + "]}]"},
            // No conformity is wanted: there is nothing to attach.
            {with(doll(), {{Refusal, "Письмо 1"}, {AttachPermits, "ДА"}}), FeedSource::Editor,
             unit + head + byEditor +
                 ",{'attr_id':23300,'attr_value':'Письмо 1','attr_value_type':'ДА'}]}]"},
            // Tents have no drive, whatever an older table says.
            {with(doll(), tent), FeedSource::Table,
             unit +
                 "'tnved':'9503009901','brand':'Мир','categories':[551758],"
                 "'good_name':'Кукла \\'Аня\\'','good_attrs':[" +
                 kind + material + age + use + "{'attr_id':13933,'attr_value':'9503009901'}," +
                 okpd2 + "]}]"},
            {listed, FeedSource::Table,
             "[{'is_set':1,'gtin':'4601234567893'," + setHead + pieces + "'good_attrs':[" + words +
                 ',' + group + ",{'attr_id':23821,'attr_value':'5'}]}]"},
            {listed, FeedSource::Editor,
             "[{'is_set':1,'gtin':'4601234567893'," + setHead + pieces + "'good_attrs':[" + group +
                 "]}]"},
            {with(doll(), set + CardValues{{SetQuantity, "2"}}), FeedSource::Editor,
             "[{'is_set':1,'gtin':'4601234567893'," + setHead + "'good_attrs':[" + group + ',' +
                 words + ",{'attr_id':23821,'attr_value':'2'}]}]"},
        };
        for (const auto &[card, source, json] : cases) {
            const CardFeed feed = cardFeed({card}, toys(), source, true);
            QCOMPARE(feed.fault, "");
            QCOMPARE(QString::fromUtf8(feed.body), QString::fromUtf8(quoted(json.toUtf8())));
        }
    }

    void aNewCardIsADollsPram()
    {
        CardEditor editor(toys());
        const CatalogueCard card = editor.card();
        QCOMPARE(card[TariffCode], "9503001001");
        QCOMPARE(card[ToyFields::ProductKind], "КОЛЯСКА ДЛЯ КУКОЛ");
        QCOMPARE(card[ToyFields::Okpd2], "32.40.31.110");
        QCOMPARE(card[ToyFields::Drive], "");
        editor.setValue(Article, "A-15");
        QCOMPARE(editor.card()[Name],
                 "Коляска для кукол, пластмасса, возраст от 1 года, артикул A-15");
        editor.setNaming(
            {.options = {{"BrandNK", true}, {"CountryNK", true}}, .prefix = "", .ending = ""});
        editor.setValue(Brand, "Мир");
        QCOMPARE(editor.card()[Name], "Коляска для кукол Мир, Россия");
    }

    void theCodeDecidesTheOtherLists()
    {
        const struct {
            QString code;
            QString category;
            QString kind;
            QString drive;
            QString okpd2;
        } cases[] = {
            {"9503004100", "Игрушки, изображающие животных или других существ", "ИГРУШКА",
             "БЕЗ МЕХАНИЗМА", ""},
            {"9503003500", "Наборы конструкторские, игрушки для конструирования", "ИГРА ЛОГИЧЕСКАЯ",
             "", ""},
            {"9504400000", "Карточные игры", "ИГРА КАРТОЧНАЯ", "", "32.40.41.000"},
            {"9504908009", "Настольные и комнатные игры, инвентарь",
             "АВТОМАТИЧЕСКОЕ ОБОРУДОВАНИЕ ДЛЯ БОУЛИНГА", "", ""},
            {"9503009909", "Игрушки развивающие", "АВТОБУС", "", ""},
            {"9504200001", "", "", "", ""}, // only the tree has it
        };
        CardEditor editor(toys());
        for (const auto &[code, category, kind, drive, okpd2] : cases) {
            editor.setCustomsCode(code);
            QCOMPARE(editor.card()[Category], category);
            QCOMPARE(editor.card()[ToyFields::ProductKind], kind);
            QCOMPARE(editor.card()[ToyFields::Drive], drive);
            QCOMPARE(editor.card()[ToyFields::Okpd2], okpd2);
        }
    }

    /// Of several none is proposed: toys went out as dolls.
    void aChosenOkpd2StaysAsLongAsItFits()
    {
        const auto okpd2Of = [](CardEditor &editor, const QString &code) {
            editor.setCustomsCode(code);
            return editor.card()[ToyFields::Okpd2];
        };
        CardEditor editor(toys());
        QCOMPARE(okpd2Of(editor, "9503001001"), "32.40.31.110");
        QCOMPARE(okpd2Of(editor, "9503003000"), "");
        editor.setValue(ToyFields::Okpd2, "32.40.20.132");
        QCOMPARE(okpd2Of(editor, "9503003900"), "32.40.20.132");
        QCOMPARE(okpd2Of(editor, "9503006100"), "32.40.32.110");
        QCOMPARE(okpd2Of(editor, "9503009909"), "");
    }

    void permitsAreAttachedUnlessNoneAreWanted()
    {
        CardEditor editor(toys());
        editor.findChild<QAbstractButton *>("cbNotMandat")->click();
        QCOMPARE(editor.card()[AttachPermits], "ДА");
        auto *noPermits = editor.findChild<QAbstractButton *>("cbNoSert");
        noPermits->click();
        QCOMPARE(editor.card()[AttachPermits], "");
        editor.setCard(with(doll(), {{Refusal, "Письмо 1"}}));
        noPermits->click();
        QCOMPARE(editor.card()[AttachPermits], "ДА");
    }

    void faultsAreToldBeforeSending()
    {
        QVERIFY(!cardFault(with(doll(), ToyPermits), toys()));
        const struct {
            CardField field;
            QString value;
            QString message;
        } cases[] = {
            {Article, "", "Необходимо заполнить артикул"},
            {UseTerm, " ", "Необходимо заполнить срок службы товара"},
            {ToyFields::Okpd2, "", "Необходимо выбрать/заполнить ОКПД"},
            {ToyFields::Okpd2, "324011111", "ОКПД должен быть в формате XX.XX.XX.XXX"},
            {TariffCode, "950300210", "10 знаков"},
            {Category, "куклы, изображающие людей", "нет в каталоге"},
        };
        for (const auto &[field, value, message] : cases) {
            const CardFault fault =
                cardFault(with(doll(), {{field, value}}), toys()).value_or(CardFault());
            QVERIFY2(fault.field == field && fault.message.contains(message),
                     qPrintable(value + ": " + fault.message));
        }
    }

    void theListOfGoodsTellsOfToys()
    {
        const CatalogueCard card = with(doll(), {{Country, "RU"}, {Status, "Черновик"}});
        QCOMPARE(goodsLine(toys(), card, "7707083893").join('|'),
                 "04601234567893|Кукла \"Аня\"|Мир|КУКЛА|A-15|ОТ 3 ЛЕТ|ЗАВОДНОЙ|1.5 г; лет|"
                 "ПЛАСТМАССА|9503002100|32.40.11.111|643: РОССИЯ (RU|RUS)|RU|7707083893|Черновик|"
                 "Единица товара");
    }

    void supportStaffMayAskForACertificate()
    {
        WorkbenchWorld world("toys");
        QVERIFY(!world.part<QWidget>("SpeedButton1")->isVisible());
        world.click("SpeedButton1");
        QCOMPARE(world.stand.server.requests("/v4/rd-info").value(0).body,
                 quoted("[{'attr_id':23561,'number':'ЕАЭС RU С-RU.АБ01.В.00001/24',"
                        "'from_date':'2024-01-15'}]"));
    }

    void publishedCardsAreWhatWasSent()
    {
        QCOMPARE(changedByPublication(QVector<CatalogueCard>(20, with(doll(), ToyPermits)), toys()),
                 "");
    }

    void namesOfOkpd2StayBehind()
    {
        CatalogueCard card =
            with(doll(), {{ToyFields::Okpd2, "32.40.11.111: Куклы пластмассовые без механизмов"}});
        toys().readOlderSpelling(card);
        QCOMPARE(card[ToyFields::Okpd2], "32.40.11.111");
    }

    void ordersOfClientsBecomeTechnicalCards()
    {
        const QString file = m_folder.filePath("order.xlsx");
        const QStringList titles{"Количество", "Вид изделия", "Целевой пол", "Бренд",
                                 "Артикул",    "Цвет",        "Тип размера", "Размер",
                                 "Состав",     "ТН ВЭД",      "Страна"};
        const QStringList row{"10", "кукла", "",           "нет",        "A-15", "",
                              "",   "",      "пластмасса", "9503002100", "Китай"};
        QVERIFY(Xlsx::write(file, {{.name = "1", .rows = {titles, row, row}}}));
        WorkbenchWorld world("toys");
        const ScriptedDialogs dialogs({{"Файл", QStringList(file)},
                                       {"признак карточки", Ok},
                                       {"Количество кодов в заказе: 20", Ok},
                                       {"после  обработки: 20", Ok},
                                       {"Сохраните таблицу", Ok}});
        world.click("sbOpenXLSX");
        world.click("sbCheck");
        QCOMPARE(world.pane().table().count(), 1);
        QCOMPARE(world.text(0, "Наименование товара"),
                 "Кукла, пластмасса, возраст от 1 года, артикул A-15");
        QCOMPARE(world.text(0, "Страна"), "CN");
    }
};

REGISTER_TEST(TestToyCards)
#include "test_toy_cards.moc"
