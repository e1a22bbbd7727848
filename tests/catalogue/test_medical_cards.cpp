/*
 * Tests medical device cards on their way from the editor to the JSON feed. A helper fills a card
 * with values for all categories, and the tests change a few fields and compare the feed, the
 * reported fault or the result of a publication. The editor test instead enters customs codes and
 * looks at the derived values and the widgets shown. The certificate test clicks through a
 * workbench against a practice server, with scripted answers to message boxes, and its steps build
 * on each other.
 */
#include "card_editor.h"
#include "card_json.h"
#include "card_publication.h"
#include "medical_fields.h"
#include "quoted.h"
#include "row_faults.h"
#include "scripted_dialogs.h"
#include "test_registry.h"
#include "whole_file.h"

#include <QApplication>
#include <QDialog>
#include <QLabel>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

using namespace CardFields;

namespace
{
// The key must name a known group, because the pointer is dereferenced straight away.
const WorkbenchGroup &medical()
{
    return *workbenchOf("wheelchairs");
}

/// A device with every value that any category asks for: hidden ones must not be sent.
CatalogueCard device(const QString &category, const QString &code, const QString &kind)
{
    using namespace MedicalFields;
    CatalogueCard card;
    // The heading is cut from the code so that the two agree: 3926200000 gives 3926. ItemKind says
    // what the device is, while Kind says what sort of card it is, such as a single item or a set.
    const std::pair<CardField, QString> values[] = {
        {Heading, code.left(4)},
        {TariffCode, code},
        {Name, "Изделие \"Три слоя\""},
        {Brand, "Практика"},
        {ItemKind, kind},
        {Count, "50"},
        {CountUnit, "шт."},
        {SingleUse, "ДА"},
        {Composition, "Спанбонд"},
        {Size, "7.5"},
        {ArticleType, "Модель"},
        {Article, "КТ-64"},
        {UseKind, "СРОК ГОДНОСТИ"},
        {UseTerm, "3"},
        {UseTermUnit, "г; лет"},
        {DeviceCertificate, "РЗН 2015/3359:::Маска"},
        {Sterile, "ДА"},
        {Volume, "10"},
        {VolumeUnit, "мл"},
        {PurchaseCode, "172212130.220020104"},
        {Gtin, "4601234567893"},
        {Kind, "Единица товара"},
        {Category, category},
        {Country, "RU"},
    };
    for (const auto &[field, value] : values)
        card.set(field, value);
    return card;
}

CatalogueCard mask()
{
    return device("Маски лицевые для защиты дыхательных путей", "3926200000", "МАСКА ЛИЦЕВАЯ");
}
} // namespace

class TestMedicalCards : public QObject
{
    Q_OBJECT

private slots:
    /// What a category doesn't show isn't sent.
    void feedsAreWhatTheCatalogueTakes()
    {
        // Expected JSON is written with single quotes, which quoted() turns into double ones
        // before the comparison. The escaped quotes around the words in the name stand for the
        // double quotes that the card's name really contains.
        const auto head = [](const QString &code, const QString &category) {
            return "'moderation':1,'tnved':'" + code + "','brand':'Практика','categories':[" +
                   category + "],'good_name':'Изделие \\'Три слоя\\'','good_attrs':[";
        };
        // This opens both the array and the card's object, so each case that uses it has to end
        // with the brackets that close attributes, object and array.
        const QString gtin = "[{'gtin':'4601234567893',";
        const QString count = "{'attr_id':25,'attr_value':'50','attr_value_type':'шт.'},";
        const QString composition = "{'attr_id':2483,'attr_value':'Спанбонд'},";
        const QString service = "{'attr_id':23513,'attr_value':'СРОК ГОДНОСТИ'},"
                                "{'attr_id':23555,'attr_value':'РЗН 2015/3359:::Маска'},"
                                "{'attr_id':23515,'attr_value':'3','attr_value_type':'г; лет'},";
        const auto code = [](const QString &text) {
            return "{'attr_id':13933,'attr_value':'" + text +
                   "'},{'attr_id':2630,'attr_value':'RU'}";
        };
        // Feeds are compared as text, so the order of the attributes is part of the expectation:
        // the size, for example, stands between the composition and the use kind. Article,
        // sterility, volume and purchase code are set on the card but absent here.
        const QString maskAttributes = "{'attr_id':12,'attr_value':'МАСКА ЛИЦЕВАЯ'}," + count +
                                       "{'attr_id':676,'attr_value':'ДА'}," + composition +
                                       "{'attr_id':15435,'attr_value':'7.5'}," + service +
                                       code("3926200000");

        // The card keeps the GTIN from the helper, yet a technical card's feed has is_tech_gtin in
        // place of the number.
        CatalogueCard unlimited = mask();
        unlimited.set(Kind, "Техническая карточка");
        // With a GoodId the feed names the card by that number, sent without quotes, and leaves
        // out the GTIN, customs code, brand and categories.
        CatalogueCard known = mask();
        known.set(GoodId, "77");
        CatalogueCard permitted = mask();
        // A document and its date are two fields on the card but one value in the feed: "ЕАЭС Д-1"
        // and 14.05.2020 become "ЕАЭС Д-1:::2020-05-14". The registration has no date and goes as
        // it is.
        const std::pair<CardField, QString> permits[] = {{Registration, "СГР-1"},
                                                         {Declaration, "ЕАЭС Д-1"},
                                                         {DeclarationDate, "14.05.2020"},
                                                         {ConformityCertificate, "ЕАЭС С-1"},
                                                         {CertificateDate, "15.05.2020"},
                                                         {Producer, "Завод"},
                                                         {Importer, "Порт"},
                                                         {SupplierCode, "М-3"}};
        for (const auto &[field, value] : permits)
            permitted.set(field, value);
        // The letter's text becomes the attribute's value, and "ДА" goes along as its type.
        CatalogueCard exempt = mask();
        exempt.set(Refusal, "Письмо 123");
        // Tubes show neither composition nor size, so the helper's values for both are dropped.
        // Single use is still sent when it is "НЕТ", because a "no" is an answer and not an empty
        // value.
        CatalogueCard tube = device("Пробирки", "3926909709", "ПРОБИРКА");
        tube.set(MedicalFields::SingleUse, "НЕТ");
        // A set is described by its parts: the feed lists component GTINs with quantities as
        // numbers, so "2" becomes 2. It has no categories, and none of the device attributes are
        // sent although the card still holds them.
        CatalogueCard set = mask();
        set.set(Kind, "Набор");
        set.set(Category, {});
        set.components = {{"4600000000015", "2", ""}, {"4600000000022", "1", ""}};

        const struct {
            CatalogueCard card;
            QString json;
        } cases[] = {
            {mask(), gtin + head("3926200000", "31212") + maskAttributes + "]}]"},
            {unlimited,
             "[{'is_tech_gtin':1," + head("3926200000", "31212") + maskAttributes + "]}]"},
            {known,
             "[{'good_id':77,'moderation':1,'good_name':'Изделие \\'Три слоя\\'','good_attrs':[" +
                 maskAttributes + "]}]"},
            {permitted, gtin + head("3926200000", "31212") + maskAttributes +
                            ",{'attr_id':23765,'attr_value':'СГР-1'},"
                            "{'attr_id':23557,'attr_value':'ЕАЭС Д-1:::2020-05-14'},"
                            "{'attr_id':23561,'attr_value':'ЕАЭС С-1:::2020-05-15'},"
                            "{'attr_id':2503,'attr_value':'Завод'},"
                            "{'attr_id':2482,'attr_value':'Порт'},"
                            "{'attr_id':13797,'attr_value':'М-3'}]}]"},
            {exempt, gtin + head("3926200000", "31212") + maskAttributes +
                         ",{'attr_id':23300,'attr_value':'Письмо 123','attr_value_type':'ДА'}]}]"},
            {tube, gtin + head("3926909709", "30186") + "{'attr_id':12,'attr_value':'ПРОБИРКА'}," +
                       count + "{'attr_id':676,'attr_value':'НЕТ'}," + service +
                       code("3926909709") + "]}]"},
            {device("Перчатки смотровые", "4015190000", "ПЕРЧАТКИ СМОТРОВЫЕ"),
             gtin + head("4015190000", "30632") +
                 "{'attr_id':12,'attr_value':'ПЕРЧАТКИ СМОТРОВЫЕ'}," + count + composition +
                 "{'attr_id':422,'attr_value':'7.5'}," + service + code("4015190000") + "]}]"},
            {device("Томографы рентгеновские компьютерные медицинские", "9022120000", "ТОМОГРАФ"),
             gtin + head("9022120000", "238833") +
                 "{'attr_id':12,'attr_value':'ТОМОГРАФ'},"
                 "{'attr_id':13914,'attr_value':'КТ-64','attr_value_type':'Модель'}," +
                 service + code("9022120000") + "]}]"},
            {set, "[{'is_set':1,'gtin':'4601234567893','moderation':1,'tnved':'3926200000',"
                  "'brand':'Практика','good_name':'Изделие \\'Три слоя\\'','set_gtins':["
                  "{'quantity':2,'gtin':'4600000000015'},{'quantity':1,'gtin':'4600000000022'}],"
                  "'good_attrs':[{'attr_id':23768,'attr_value':10}]}]"},
        };
        for (const auto &[card, json] : cases) {
            // Cards from the editor and from the table must give the same feed, so each
            // expectation is used for both sources.
            for (const FeedSource source : {FeedSource::Editor, FeedSource::Table}) {
                if (source == FeedSource::Table && card.kind() == CardKind::Set)
                    continue; // sets go alone
                const CardFeed feed = cardFeed({card}, medical(), source, true);
                // The fault is compared first, so that a refused card fails with its reason and
                // not with a long difference between two bodies.
                QCOMPARE(feed.fault, "");
                QCOMPARE(QString::fromUtf8(feed.body), QString::fromUtf8(quoted(json.toUtf8())));
            }
        }
    }

    void theCodeLeadsToCategoryKindsAndSizes()
    {
        CardEditor editor(medical());
        // The editor itself is never shown in this test, so isVisible() would be false for all its
        // children. isHidden() tells whether the child itself is hidden. The name must belong to
        // an existing widget, since the pointer isn't checked.
        const auto shown = [&](const QString &name) {
            return !editor.findChild<QWidget *>(name)->isHidden();
        };
        // A new editor already has a category, a size and a name equal to the category before any
        // code is entered.
        QCOMPARE(editor.card()[Category], "Перчатки хирургические");
        QCOMPARE(editor.card()[MedicalFields::Size], "5.0");
        QCOMPARE(editor.card()[Name], "Перчатки хирургические");
        const struct {
            QString code;
            QString category;
            QString kind;
            QString size;
        } cases[] = {
            {"4015190000", "Перчатки смотровые", "ПЕРЧАТКИ ДИАГНОСТИЧЕСКИЕ", "5.0"},
            {"3926909709", "Пробирки", "ПРОБИРКА", ""},
            {"3926200000", "Маски лицевые для защиты дыхательных путей", "МАСКА ЛИЦЕВАЯ", ""},
            {"9021101000", "Обувь ортопедическая", "АБАРКАСЫ", ""},
            {"9021400000", "Аппараты слуховые", "", ""},
            {"9021909001", "Сосудистые стенты", "", ""},
        };
        // One editor goes through all the codes, so each step also shows that values of the
        // previous category are gone: the size 5.0 of the gloves is empty once the code of the
        // tubes is set. An empty size doesn't mean that the category has none, as masks do send
        // one.
        for (const auto &[code, category, kind, size] : cases) {
            editor.setCustomsCode(code);
            QCOMPARE(editor.card()[Category], category);
            QCOMPARE(editor.card()[MedicalFields::ItemKind], kind);
            QCOMPARE(editor.card()[MedicalFields::Size], size);
        }
        // The label belongs to the size, not to the ticks in its row.
        editor.setCustomsCode("3926909709");
        QVERIFY(shown("ckSteril") && !shown("acSize"));
        // The label is looked up by its text, and any label with this text has to be hidden
        // together with the size field.
        const QList<QLabel *> labels = editor.findChildren<QLabel *>();
        for (const QLabel *label : labels)
            QVERIFY(label->text() != "Размер: " || label->isHidden());
        editor.setCustomsCode("9021101000");
        QVERIFY(shown("acTru") && shown("edKolUpak") && !shown("ckSteril"));
        // The code stays 9021101000 and only the category changes, yet the count disappears and
        // other fields appear. What is shown depends on the category, not on the code alone.
        editor.setValue(Category, "Изделия и аксессуары ортопедические");
        QVERIFY(shown("acFunk") && shown("acSposob") && !shown("edKolUpak"));
        editor.setCustomsCode("9022120000");
        QVERIFY(shown("edArtikul") && !shown("mmSostav"));
        // The composition field is hidden for this category, and the card taken from the editor
        // has no value for it.
        QCOMPARE(editor.card()[MedicalFields::Composition], "");
    }

    void onlyWhatIsShownCanBeMissing()
    {
        using namespace MedicalFields;
        // The unchanged mask has no fault, so each fault below comes from the one value that the
        // case replaces.
        QVERIFY(!cardFault(mask(), medical()));
        // The texts are fragments of the messages. A certificate of one space counts as missing,
        // and one with a number needs three colons and something after them: "РЗН 2015/3359:::" is
        // refused just like the number alone.
        const std::tuple<CardField, QString, QString> cases[] = {
            {DeviceCertificate, " ", "Необходимо указать номер регистрационного удостоверения"},
            {DeviceCertificate, "РЗН 2015/3359", "разделенных тремя двоеточиями"},
            {DeviceCertificate, "РЗН 2015/3359:::", "разделенных тремя двоеточиями"},
            {UseTerm, "", "Необходимо указать срок службы товара"},
            {Count, "", "Необходимо указать количество единиц употребления"},
            {Size, "", "Необходимо указать размер изделия"},
            {Category, "Маски", "нет в каталоге"},
            {TariffCode, "4011100003", "Указана не существующая группа ТН ВЭД"},
        };
        for (const auto &[field, value, message] : cases) {
            CatalogueCard card = mask();
            card.set(field, value);
            // An empty fault stands in when none is found. Its message doesn't contain the
            // expected text, so the case fails with its own description instead of reading an
            // empty optional.
            const CardFault fault = cardFault(card, medical()).value_or(CardFault());
            QVERIFY2(fault.field == field && fault.message.contains(message),
                     qPrintable(value + ": " + fault.message));
        }
        // These categories ask for neither count nor size, so a card with both cleared must still
        // pass.
        const std::pair<QString, QString> uncounted[] = {
            {"Оборудование для обеззараживания и очистки", "8539490000"},
            {"Изделия и аксессуары ортопедические", "9021101000"},
            {"Томографы рентгеновские компьютерные медицинские", "9022120000"}};
        for (const auto &[category, code] : uncounted) {
            CatalogueCard card = device(category, code, "ВИД");
            card.set(Count, {});
            card.set(Size, {});
            QVERIFY2(!cardFault(card, medical()), qPrintable(category));
        }
    }

    void aCertificateIsLookedUpAndItsModelChosen()
    {
        WorkbenchWorld world("wheelchairs");
        // The log has to be on before the first request, because the end of the test reads what
        // was written to it.
        world.state.exchangeLog.setEnabled(true);
        auto *certificate = world.part<QLineEdit>("edRegMed");
        // Clicks the search button, expects one message with this text and answers it with Ok. A
        // refused search must leave the certificate field exactly as typed.
        const auto refuse = [&](const QString &message) {
            // The script has to live until the click returns, since the message appears during it.
            const ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
            const QString before = certificate->text();
            world.click("SpeedButton2");
            QCOMPARE(certificate->text(), before);
        };
        // The checks are met in their order: an empty number, then a missing key, then the
        // registry's own refusal with 401. Each step removes the cause of the previous message to
        // reach the next one.
        refuse("Введите номер регистрационного удостоверения Росздравнадзора");
        certificate->setText(" РЗН 2015/3359 ");
        refuse("раздел Medical, ключ UserKey");
        world.state.settings.WriteString("Medical", "UserKey", "wrong");
        refuse("Ошибка при запросе к реестру Росздравнадзора (401)\r\nНеверный ключ пользователя");
        const QString key = MedicalRegistryService::UserKey;
        world.state.settings.WriteString("Medical", "UserKey", key);
        certificate->setText("РЗН.1");
        refuse("Регистрационное удостоверение не найдено в реестре Росздравнадзора");
        const QString path = "/port/rest/data";
        // The number is sent as percent-encoded UTF-8, where even the dot of "РЗН.1" becomes %2E.
        // The bars between field name, value and EXACT are encoded as %7C.
        QCOMPARE(world.stand.server.requests(path).last().target,
                 "/port/rest/data?userKey=" + key.toUtf8() +
                     "&identifier=1.2.643.5.1.13.13.99.2.538&filters=Registration_number%7C"
                     "%D0%A0%D0%97%D0%9D%2E1%7CEXACT");
        // The answer claims a total of two but its list is empty, and it is the empty list that
        // decides the message.
        world.stand.server.answerNext(path, {200, R"({"total":2,"list":[]})"});
        refuse("не найдено ни одной модели для удостоверения РЗН.1");
        world.stand.server.disturbNext(path, PracticeServer::Trouble::HangUp);
        refuse("Реестр Росздравнадзора не доступен или отсутствует интернет");

        // A second search replaces the model that was chosen before.
        for (const QString &typed :
             {QString(" РЗН 2015/3359 "), QString("РЗН 2015/3359:::Маска")}) {
            // The first text has spaces around the number and the second already ends with a
            // model. Both must find the same certificate, so spaces and the part from the colons
            // on can't take part in the search.
            certificate->setText(typed);
            // The click returns only when the modal choice dialog has closed, so the row has to be
            // picked from inside the dialog's event loop. The timer fires every 10 ms and does
            // nothing until a dialog is active; it must be started before the click.
            QTimer look;
            connect(&look, &QTimer::timeout, this, [] {
                auto *choice = qobject_cast<QDialog *>(QApplication::activeModalWidget());
                if (!choice)
                    return;
                choice->findChild<StringGrid *>("sgModelZdrav")->setCurrentRow(1);
                choice->accept();
            });
            look.start(10);
            world.click("SpeedButton2");
            QCOMPARE(certificate->text(), "РЗН 2015/3359:::Маска медицинская детская");
        }
        // The key was stored as plain text above. After use a plain read no longer returns it,
        // while ReadSecret still does.
        QVERIFY(world.state.settings.ReadString("Medical", "UserKey") != key);
        QCOMPARE(world.state.settings.ReadSecret("Medical", "UserKey"), key);
        // The registry's answer must be in the log, but the key must not, although it is part of
        // each request's address.
        const QByteArray log = *readWholeFile(world.folder.filePath("GridLog.txt"));
        QVERIFY(log.contains("Registration_date_end") && !log.contains(key.toUtf8()));
    }

    void publishedCardsAreWhatWasSent()
    {
        using namespace MedicalFields;
        CatalogueCard card = mask();
        for (const CardField field :
             {ArticleType, Article, Sterile, Volume, VolumeUnit, PurchaseCode})
            card.set(field, {}); // masks have none
        // The fields that masks don't send were emptied above, so they can't count as lost in the
        // comparison. An empty text means that publishing changed nothing in any of the twenty
        // equal cards.
        QCOMPARE(changedByPublication(QVector<CatalogueCard>(20, card), medical()), "");
    }
};

REGISTER_TEST(TestMedicalCards)
#include "test_medical_cards.moc"
