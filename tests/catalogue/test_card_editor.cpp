/*
 * Checks how the card editor keeps its fields consistent: what loading a card may change, how
 * names are built and when they follow the fields, which card the fields belong to, and how lists
 * depend on each other. Most tests make an editor for a group of the workbench, change it through
 * setValue(), setCard() or the controls themselves, and read the result with card(). One builds a
 * small group of its own to show the dependencies without the real lists. A few check the helper
 * functions for permits, sets and names directly.
 */
#include "card_editor.h"

#include "auto_complete_box.h"
#include "card_samples.h"
#include "clothing_fields.h"
#include "clothing_name.h"
#include "common_card_parts.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QCheckBox>
#include <QDialog>
#include <QGroupBox>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTest>
#include <QVBoxLayout>

using namespace CardFields;

class TestCardEditor : public QObject
{
    Q_OBJECT

    static void type(const CardEditor &editor, const QString &field, const QString &text)
    {
        // Changes a control as the user would, found by its object name. Only combo boxes and line
        // edits may be named; fields with several lines are set by the tests themselves. The combo
        // box is tried first, and anything else is taken for a line edit.
        QWidget *control = editor.findChild<QWidget *>(field);
        if (auto *box = qobject_cast<QComboBox *>(control))
            box->setCurrentText(text);
        else
            qobject_cast<QLineEdit *>(control)->setText(text);
    }

private slots:
    /// An entry that begins like the value is another one, and a list may lack what a card has.
    void lookingAtACardChangesNothing()
    {
        using namespace TyreFields;
        // Values that a control could be tempted to replace: a season without the word ШИНЫ, a
        // speed with more text behind it, a date with a two-digit year. Tidying them up would
        // change a card that the user only looked at.
        const std::pair<CardField, QString> odd[] = {
            {Article, "NordMaster"},      {Kind, "Комплект"},
            {Season, "ЗИМНИЕ"},           {Construction, "Радиальная"},
            {Speed, "T (190)"},           {TariffCode, "4011300000"},
            {Category, "Прочее"},         {Declaration, "Д-1"},
            {DeclarationDate, ""},        {ConformityCertificate, "С-1"},
            {CertificateDate, "17.05.24"}};
        CardEditor editor(*workbenchOf("tires"));
        for (const auto &[field, value] : odd) {
            // A new sample for each value, so that only one field at a time is unusual.
            CatalogueCard card = sampleTyre("A", "4600000000015");
            card.set(field, value);
            editor.setCard(card);
            QCOMPARE(editor.card()[field], value);
            type(editor, "edProfil", "205"); // another field's change leaves it alone too
            QCOMPARE(editor.card()[field], value);
        }
    }

    // Goes from no permit at all, which is no fault, to a number without a date, where the fault
    // names the date field and not the number. A date needs four digits for the year: 17.05.24 is
    // refused and quoted in the message, 17.05.2024 passes.
    void permitsNeedTheirDates()
    {
        CatalogueCard card = sampleTyre("A", "4600000000015");
        QVERIFY(!permitFault(card));
        card.set(Declaration, "Д-1");
        QCOMPARE(permitFault(card)->field, DeclarationDate);
        card.set(DeclarationDate, "17.05.24");
        QVERIFY(permitFault(card)->message.contains("17.05.24"));
        card.set(DeclarationDate, "17.05.2024");
        QVERIFY(!permitFault(card));
    }

    // A set may be described in words or by components, and either is enough. But one component
    // without a quantity is a fault, even next to a complete one.
    void setsNeedContents()
    {
        CatalogueCard card;
        card.set(Kind, cardKindText(CardKind::Set));
        QVERIFY(piecesFault(card));
        card.set(SetContents, "Носки (2 шт.)");
        QVERIFY(!piecesFault(card));
        // The words are taken away again, so that the components alone have to satisfy the check.
        card.set(SetContents, {});
        card.components = {{"4600000000015", "2", ""}};
        QVERIFY(!piecesFault(card));
        card.components << SetComponent{"4600000000022", "", ""};
        QVERIFY(piecesFault(card));
    }

    void namesFollowTheFieldsUnlessTheUserWroteThem()
    {
        CardEditor editor(*workbenchOf("tires"));
        type(editor, "acbArtikul", "Зима");
        const CatalogueCard built = editor.card();
        // Another card in between makes the editor forget what it has built. It then has to
        // recognise from the loaded card itself that the name is one of its own making.
        editor.setCard(sampleTyre("A", ""));
        editor.setCard(built);
        type(editor, "edProfil", "225");
        // The slash limits the replacement to the width at the beginning of the size.
        QCOMPARE(editor.card()[Name], QString(built[Name]).replace("195/", "225/"));

        // The same card and the same change with a name of the user's: now it must stay.
        CatalogueCard own = built;
        own.set(Name, "Шина моя");
        editor.setCard(own);
        type(editor, "edProfil", "225");
        QCOMPARE(editor.card()[Name], "Шина моя");
    }

    // The ending depends on the gender of the noun, and a hyphen doesn't settle which part
    // decides: ПЛАТЬЕ-РУБАШКА follows its first word and becomes "женское", ЭКО-ШУБА follows its
    // second and becomes "женская". Words in the plural such as БРЮКИ get "женские".
    void adjectivesAgreeWithTheKind()
    {
        const struct {
            QString kind;
            QString women;
            QString men;
        } cases[] = {
            {"ХАЛАТ", "Халат женский", "Халат мужской"},
            {"БРЮКИ СПОРТИВНЫЕ", "Брюки спортивные женские", "Брюки спортивные мужские"},
            {"ПЛАТЬЕ-РУБАШКА", "Платье-рубашка женское", "Платье-рубашка мужское"},
            {"ЭКО-ШУБА", "Эко-шуба женская", "Эко-шуба мужская"},
            {"РЕМЕНЬ", "Ремень женский", "Ремень мужской"},
            {"ХУДИ", "Худи женское", "Худи мужское"},
            {"ДЕТСКИЕ НОСКИ", "Детские носки женские", "Детские носки мужские"}, // the user's own
        };
        // Only the gender is switched on, so the name consists of the kind and the adjective.
        const Naming naming{.options = {{"PolNK", true}}, .prefix = "", .ending = ""};
        for (const auto &[kind, women, men] : cases) {
            CatalogueCard card;
            card.set(ClothingFields::ItemKind, kind);
            card.set(ClothingFields::Gender, "ЖЕНСКИЙ");
            QCOMPARE(Clothing::clothingName(card, naming), women);
            card.set(ClothingFields::Gender, "МУЖСКОЙ");
            QCOMPARE(Clothing::clothingName(card, naming), men);
        }
    }

    // Entries are listed in capitals, and lowering all but the first letter would spoil some: the
    // initials in BB-КРЕМ and the letter in Т-ОБРАЗНАЯ stay large. For countries it is the other
    // way round: each word gets a capital, but not the "и" of Босния и Герцеговина, and США stays
    // as it is.
    void namesKeepTheCapitalsThatTheyNeed()
    {
        const std::pair<QString, QString> kinds[] = {{"BB-КРЕМ", "BB-крем"},
                                                     {"БРИТВА Т-ОБРАЗНАЯ", "Бритва Т-образная"},
                                                     {"КРЕМ-ГЕЛЬ", "Крем-гель"}};
        for (const auto &[listed, name] : kinds)
            QCOMPARE(firstUpper(listed), name);
        const std::pair<QString, QString> countries[] = {{"ZA", "Южная Африка"},
                                                         {"LK", "Шри-Ланка"},
                                                         {"BA", "Босния и Герцеговина"},
                                                         {"CI", "Кот д'Ивуар"},
                                                         {"VI", "Виргинские Острова, США"}};
        for (const auto &[code, name] : countries)
            QCOMPARE(countryInNames(code), name);
    }

    /// A GTIN that is sent with another card replaces the first one.
    void theFieldsAreOneCardUntilTheUserWantsAnother()
    {
        CardEditor editor(*workbenchOf("tires"));
        const auto *box = editor.findChild<QGroupBox *>("gbGtin");
        // Reads the card anew at each call, as the GTIN changes with nearly every step below.
        const auto gtin = [&] { return editor.card()[Gtin]; };
        editor.offerGtins({"4600000000015", "4600000000022"});
        QCOMPARE(gtin(), "4600000000015");
        QCOMPARE(box->title(), "Карточка товара: новая");
        editor.stay(0); // it was sent
        QCOMPARE(gtin(), "4600000000015");
        QVERIFY(box->title().startsWith("Карточка товара: 4600000000015, АВТОШИНА"));
        editor.setKind(CardKind::Technical); // the catalogue's card can't become one
        QCOMPARE(box->title(), "Техническая карточка: новая");
        // The fields are still a new card after the detour, and the first GTIN belongs to the card
        // that was sent, so the next one offered is taken.
        editor.setKind(CardKind::Unit);
        QCOMPARE(gtin(), "4600000000022");

        CatalogueCard known = sampleTyre("A", "4600000000039");
        known.set(GoodId, "7");
        // A card that has an id keeps its own GTIN; the offered one waits until the user wants a
        // new card.
        editor.setCard(known);
        editor.offerGtins({"4600000000046"});
        QCOMPARE(gtin(), "4600000000039");
        type(editor, "edProfil", "225");
        {
            // The change of a catalogue card makes the check ask twice, once for each call below.
            // Cancel stops the sending and leaves the card as it is; No lets it go on, but as a
            // new card.
            const ScriptedDialogs dialogs({{"ГТИН 4600000000039\r\nАВТОШИНА", QMessageBox::Cancel},
                                           {"ГТИН 4600000000039\r\nАВТОШИНА", QMessageBox::No}});
            QVERIFY(!editor.CheckKartNK(CardEditor::Use::Send));
            QCOMPARE(editor.card()[GoodId], "7");
            QVERIFY(editor.CheckKartNK(CardEditor::Use::Send));
        }
        // Joined so that one comparison shows both: the id is gone, and the offered GTIN has taken
        // the place of the old one.
        QCOMPARE(editor.card()[GoodId] + gtin(), "4600000000046");

        editor.setCard(sampleTyre("B", "4600000000053"), 1);
        editor.stay(0);
        // Another GTIN typed over that of the card is enough to make the fields a new card; no
        // dialog is scripted here.
        type(editor, "acGtinBox", "4600000000060");
        QCOMPARE(editor.owner().kind, FieldsOwner::NewCard);
        QCOMPARE(gtin(), "4600000000060");
    }

    void clearedFieldsBeginANewCard()
    {
        CardEditor editor(*workbenchOf("lp"));
        // What the editor gives when it is opened is the measure, including what is preset in it.
        const CatalogueCard fresh = editor.card();
        CatalogueCard card = fresh;
        card.set(GoodId, "7");
        card.set(Gtin, "4600000000015");
        card.set(Importer, "Склад");
        // One field gains a value and this one is emptied, so clear() has to restore presets as
        // well as remove entries.
        card.set(Country, {});
        editor.setCard(card);
        editor.clear();
        QCOMPARE(editor.card().values, fresh.values);
        QVERIFY(!editor.hasTyped());
    }

    /// Headings decide codes, codes the type of linen, and that again the codes.
    void listsFollowEachOther()
    {
        using namespace ClothingFields;
        CardEditor editor(*workbenchOf("lp"));
        QCOMPARE(editor.card()[ConsumerAge], "");
        editor.setValue(Heading, "6302");
        QVERIFY(editor.card()[TariffCode].startsWith("63021"));
        QCOMPARE(editor.card()[ConsumerAge], "ЛЮБОЙ ВОЗРАСТ");
        // The step back from the type to the code: the code chosen for the heading gives way to
        // one that suits the type.
        editor.setValue(LinenType, "Столовое");
        QVERIFY(editor.card()[TariffCode].startsWith("63024"));
        editor.setCustomsCode("6104420000");
        QCOMPARE(editor.card()[Heading], "6104");
        QCOMPARE(editor.card()[ConsumerAge], ""); // of garments only the user knows it
        // Now the code is given and the type follows from it. The type must not choose a code in
        // its turn, which is why the code is compared once more at the end.
        editor.setCustomsCode("6302600000");
        QCOMPARE(editor.card()[Heading], "6302");
        QCOMPARE(editor.card()[LinenType], "Туалетное и кухонное");
        QCOMPARE(editor.card()[TariffCode], "6302600000");
    }

    /// Three lists in a row, with what else only later groups have.
    void whatFollowsFromTheCodeFollowsToTheEnd()
    {
        // Fields made up for this test, so that it doesn't depend on the lists of a real group.
        constexpr CardField use{"use"};
        constexpr CardField kindOf{"kindOf"};
        constexpr CardField notes{"notes"};
        constexpr CardField okpd{"okpd"};
        // Makes a list whose two entries are the value of another field with .1 and .2 behind it.
        // The inner function takes the field by value because it is called long after this one has
        // returned.
        const auto under = [](CardField field) {
            return [field](const CatalogueCard &card) {
                return QStringList{card[field] + ".1", card[field] + ".2"};
            };
        };
        const WorkbenchGroup group = {
            .kinds = {CardKind::Unit},
            .fields = {{.field = Article,
                        .objectName = "first",
                        .control = FieldControl::Choice,
                        .preset = "A",
                        .list = fixedList({"A", "B"})},
                       // Before the list that it depends on.
                       {.field = kindOf,
                        .control = FieldControl::Choice,
                        .list = under(use),
                        .usual = [](const CatalogueCard &card) { return card[use] + ".2"; }},
                       {.field = use, .control = FieldControl::Choice, .list = under(Article)},
                       {.field = notes, .objectName = "notes", .control = FieldControl::Memo},
                       {.field = okpd,
                        .control = FieldControl::Suggestion,
                        .list = fixedList({"32.50.50.190 Изделия прочие"}),
                        .entryValue = EntryValue::FirstTwelve}},
            .buildName = [](const CatalogueCard &card, const Naming &) { return card[kindOf]; },
        };
        CardEditor editor(group);
        // The preset A gives the list A.1, A.2, of which the first is taken; from that follows the
        // usual entry A.1.2. The last field stands before the one it depends on, so a single pass
        // in the order of the fields would not get there.
        QCOMPARE(editor.card()[kindOf], "A.1.2");
        type(editor, "first", "B");
        QCOMPARE(editor.card()[use], "B.1");
        QCOMPARE(editor.card()[kindOf], "B.1.2");
        QCOMPARE(editor.card()[Name], "B.1.2");

        // Second entries and an unusual choice, none of which the editor would pick by itself.
        // Loading has to keep them and not fill in the usual ones again. The last value is just
        // the first twelve characters of its list entry, as that field is defined.
        CatalogueCard loaded = editor.card();
        const std::pair<CardField, QString> values[] = {
            {Article, "A"}, {use, "A.2"}, {kindOf, "A.2.1"}, {okpd, "32.50.50.190"}};
        for (const auto &[field, value] : values)
            loaded.set(field, value);
        editor.setCard(loaded);
        // A change in a field that nothing depends on must leave the loaded values alone.
        editor.findChild<QPlainTextEdit *>("notes")->setPlainText("Две\nстроки");
        for (const auto &[field, value] : values)
            QCOMPARE(editor.card()[field], value);
        QCOMPARE(editor.card()[notes], "Две\nстроки");
    }

    void setsCountTheirComponents()
    {
        CardEditor editor(*workbenchOf("lp"));
        editor.setKind(CardKind::Set);
        // The third GTIN is the first one with a zero in front, in the form with 14 digits. It
        // counts as the same article, so there are two lines, and the first has the quantity 2.
        for (const QString &gtin : QStringList{"4600000000015", "4600000000022", "04600000000015"})
            editor.addToSet({gtin, {}, "Простыня"});
        QCOMPARE(editor.card().components,
                 QVector<SetComponent>(
                     {{"4600000000015", "2", "Простыня"}, {"4600000000022", "1", "Простыня"}}));
    }

    // Escape closes a QDialog when the key reaches it, so each kind of field has to keep the key
    // to itself: a line, a completing box, a plain list and a text of several lines.
    void escapeInAFieldLeavesTheWindowOpen()
    {
        QDialog window;
        // Belongs to the window once the layout has taken it in, and is deleted with it.
        auto *editor = new CardEditor(*workbenchOf("tires"));
        (new QVBoxLayout(&window))->addWidget(editor);
        window.show();
        for (const QString &field : QStringList{"edProfil", "acbArtikul", "cbSezon", "mmNK"}) {
            QTest::keyClick(editor->findChild<QWidget *>(field), Qt::Key_Escape);
            QVERIFY2(window.isVisible(), qPrintable(field));
        }
        QCOMPARE(editor->findChild<AutoCompleteBox *>("acbArtikul")->match(),
                 AutoCompleteBox::Match::Anywhere); // "Master" finds "NordMaster"
    }
};

REGISTER_TEST(TestCardEditor)
#include "test_card_editor.moc"
