/*
 * Fills a card for every product group and heading from the group's own field descriptions, then
 * takes it through the editor, a workbook and a simulated catalogue answer, comparing it with the
 * original after each stage. The helpers return the name of the first offending field or an empty
 * string, so a failed comparison says what was lost. Because the cases come from the descriptions,
 * a new group or field is tried without a new test. Two further tests cover spellings that the
 * editor itself would not produce.
 */
#include "card_editor.h"
#include "card_json.h"
#include "card_samples.h"
#include "card_workbooks.h"
#include "chemistry_fields.h"
#include "entry_value.h"
#include "fluid_fields.h"
#include "medical_fields.h"
#include "row_faults.h"
#include "test_registry.h"

#include <QTemporaryDir>
#include <QTest>

using namespace CardFields;

/// What a user fills in must be what the catalogue gets, whichever way it goes. Every group and
/// heading is tried by its own description.
class TestCardRoundTrip : public QObject
{
    Q_OBJECT

    static bool isShown(const EditorField &field, const CatalogueCard &card)
    {
        // A field without a condition is shown for every card.
        return !field.when || field.when(card);
    }

    // The order of the cases matters: ticks, dates and typed numbers are settled before the list
    // of entries is asked for, and free text is what remains.
    static QString valueFor(const EditorField &field, const CatalogueCard &card)
    {
        if (field.control == FieldControl::Tick)
            return field.field == NoPermits ? card[NoPermits] : Yes;
        if (field.control == FieldControl::Date)
            return "05.03.2024";
        // Fields with restricted keys get digits. Where the unit belongs to the value it is
        // appended, so a unit of "x" would give "12x".
        if (field.keys != Keys::Any)
            return "12" + (field.unitInValue ? field.unit : QString());
        QStringList entries = field.list ? field.list(card) : QStringList();
        // The list may hold codes of other headings. For heading 4011 only codes beginning with
        // 4011 stay, as another one would contradict the card.
        if (field.field == TariffCode)
            entries.removeIf([&](const QString &code) { return !code.startsWith(card[Heading]); });
        // An entry can show more than is stored, so the stored value is taken out of it.
        if (!entries.isEmpty())
            return valueOfEntry(field.entryValue, entries.last());
        // The field's name makes each text differ, so swapped columns are noticed. The quotes try
        // the escaping in the workbook and in the JSON.
        return "ЗНАЧЕНИЕ \"" + field.field + '"';
    }

    /// Every field that the editor shows for the heading has a value.
    static CatalogueCard filledCard(const WorkbenchGroup &group, const QString &heading,
                                    const QString &noPermits)
    {
        // Heading and permits go first, since they decide which other fields are shown. The card
        // is asked again for each field, so a condition sees the values set before it.
        CardEditor editor(group);
        editor.setValue(Heading, heading);
        editor.setValue(NoPermits, noPermits);
        for (const EditorField &field : group.fields) {
            // The heading is skipped because a value from its list would replace the one under
            // test.
            if (field.field != Heading && isShown(field, editor.card()))
                editor.setValue(field.field, valueFor(field, editor.card()));
        }
        editor.offerGtins({"4600000000015"});
        return editor.card();
    }

    /// The catalogue's answer for a card that it was sent.
    static Json answerFor(const CatalogueCard &card, const WorkbenchGroup &group, FeedSource source)
    {
        // The feed for one card is turned into an answer by adding the names under which the
        // catalogue returns the same data: brand, GTIN and category. If the body can't be parsed,
        // an empty object stands in, and the comparison then reports the missing values.
        const CardFeed feed = cardFeed({card}, group, source, false);
        Json answer = parseJson(feed.body).value_or(Json::array({Json::object()})).front();
        answer["brand_name"] = answer["brand"];
        answer["identified_by"] = Json::array({{{"value", answer["gtin"]}}});
        answer["categories"] = Json::array({{{"cat_name", card[Category].toStdString()}}});
        return answer;
    }

    /// A value or unit that new cards could be sent without though the catalogue is told that it is
    /// empty; "" for none.
    static QString emptyAttribute(const CatalogueCard &filled, const WorkbenchGroup &group)
    {
        for (const CardAttribute &attribute : group.attributes) {
            // An attribute that is only read, or whose condition fails for the filled card, never
            // goes out and can't be sent empty.
            const bool isSent = attribute.use != AttributeUse::OnlyRead &&
                                (!attribute.when || attribute.when(filled));
            for (const CardField field : {attribute.field, attribute.type}) {
                if (!isSent || !attribute.evenEmpty || field.isEmpty())
                    continue;
                // Blanks one field in a copy and asks whether a new card would still pass. It is
                // no gap if the blank makes the attribute drop out, if the attribute may be
                // lacking, or if the check reports a fault.
                const CatalogueCard card = with(filled, {{field, {}}});
                const bool isGone = attribute.when && !attribute.when(card);
                const bool mayLack = attribute.mayLack && attribute.mayLack(card);
                if (!isGone && !mayLack && !newCardFault(card, group))
                    return field;
            }
        }
        return {};
    }

    /// The first value that isn't the same; "" when all are.
    static QString difference(const CatalogueCard &sent, const CatalogueCard &read,
                              const WorkbenchGroup &group, bool fromCatalogue = false)
    {
        // Aids of the editor are not compared, and fields that exist only in the table are left
        // out once the card has come back from the catalogue. Visibility is judged by the sent
        // card, so a field that vanished on the way still counts as a difference.
        for (const EditorField &field : group.fields) {
            const bool isKept = !field.isAid && !(fromCatalogue && field.onlyInTable);
            if (isKept && isShown(field, sent) && read[field.field] != sent[field.field])
                return field.field + ": " + sent[field.field] + " -> " + read[field.field];
        }
        // These are compared whether or not the group describes them as shown fields.
        for (const CardField field : {Name, Gtin, Kind, Heading}) {
            if (read[field] != sent[field])
                return field + ": " + sent[field] + " -> " + read[field];
        }
        return {};
    }

private slots:
    // Qt Test runs this before the slot of the same name without _data and calls that slot once
    // for each row.
    void whatTheEditorOffersReachesTheCatalogue_data()
    {
        QTest::addColumn<QString>("key");
        QTest::addColumn<QString>("heading");
        QTest::addColumn<QString>("noPermits");
        for (const WorkbenchGroup &group : workbenchGroups()) {
            // Headings begin with their four-digit code, and only that part is stored in a card.
            // Each gives two rows, with and without permits.
            for (const QString &heading : group.headings) {
                for (const QString &noPermits : {Yes, No})
                    QTest::addRow("%s %s %s", qPrintable(group.key), qPrintable(heading.left(4)),
                                  noPermits == Yes ? "without permits" : "")
                        << group.key << heading.left(4) << noPermits;
            }
        }
    }
    void whatTheEditorOffersReachesTheCatalogue()
    {
        QFETCH(const QString, key);
        QFETCH(const QString, heading);
        QFETCH(const QString, noPermits);
        const WorkbenchGroup &group = *workbenchOf(key);
        const CatalogueCard filled = filledCard(group, heading, noPermits);
        // Guards the filling itself: if another field had changed the heading, the row would be
        // testing the wrong one.
        QCOMPARE(filled[Heading], heading);

        CardEditor editor(group);
        // A fresh editor must take over a finished card without altering it.
        editor.setCard(filled);
        QCOMPARE(difference(filled, editor.card(), group), "");

        QCOMPARE(emptyAttribute(filled, group), "");

        const QTemporaryDir folder;
        const QString file = folder.filePath("cards.xlsx");
        QVERIFY(writeCardWorkbook(file, {editor.card()}, group));
        const CardWorkbook workbook = readCardWorkbook(file, group);
        QCOMPARE(workbook.failure, "");
        // value(0) yields an empty card when no row was read, so the comparison fails with a field
        // name instead of an index error.
        const CatalogueCard row = workbook.cards.value(0);
        QCOMPARE(difference(filled, row, group), "");

        // The card from the workbook is what gets sent, so losses of both stages would show
        // against the original. Both sources are tried, as the feed is built with the source as a
        // parameter.
        for (const FeedSource source : {FeedSource::Table, FeedSource::Editor}) {
            const CatalogueCard read = readCard(answerFor(row, group, source), group);
            QCOMPARE(difference(filled, read, group, true), "");
        }
    }

    /// Users and spreadsheets write what the editor offers otherwise.
    void writtenValuesAreThoseOfTheEditor()
    {
        // Each case gives the group, the values written to the sheet, the field to look at and
        // what reading must make of it. A known country becomes its code, an unknown one stays as
        // written; "640: Масла" shrinks to "640" and "7" becomes the listed "7.0". The season is
        // put in capitals, while an article number keeps its case.
        const struct {
            QString group;
            CardValues written;
            CardField field;
            QString read;
        } cases[] = {
            {"chemistry", {{Heading, "3305"}, {Country, "Россия"}}, Country, "RU"},
            {"chemistry", {{Heading, "3305"}, {Country, "Лапутия"}}, Country, "Лапутия"},
            {"chemistry", {{Heading, "3305"}}, ChemistryFields::ForChildren, "НЕТ"},
            {"chemistry",
             {{Heading, "3305"}, {ChemistryFields::ForChildren, "да"}},
             ChemistryFields::ForChildren,
             "ДА"},
            {"autofluids",
             {{Heading, "2710"}, {FluidFields::Excise, "640: Масла"}},
             FluidFields::Excise,
             "640"},
            {"wheelchairs",
             {{Heading, "4015"},
              {TariffCode, "4015120009"},
              {Category, "Перчатки смотровые"},
              {MedicalFields::Size, "7"}},
             MedicalFields::Size,
             "7.0"},
            {"tires", {{TyreFields::Season, "Летние шины"}}, TyreFields::Season, "ЛЕТНИЕ ШИНЫ"},
            {"tires", {{Article, "nordman"}}, Article, "nordman"},
        };
        const QTemporaryDir folder;
        const QString file = folder.filePath("cards.xlsx");
        // The same file is written anew for each case, so row 0 belongs to the current one.
        for (const auto &[key, written, field, read] : cases) {
            const WorkbenchGroup &group = *workbenchOf(key);
            CatalogueCard card = key == "tires" ? sampleTyre("A", "") : CardEditor(group).card();
            card.set(Name, "Товар");
            // Removed before the case's own values are added, so that the case without it tests a
            // truly missing value and gets "НЕТ" from the reading.
            card.values.remove(ChemistryFields::ForChildren);
            QVERIFY(writeCardWorkbook(file, {with(card, written)}, group));
            QCOMPARE(readCardWorkbook(file, group).cards.value(0)[field], read);
        }
    }

    void theHeadingIsTheBeginningOfTheCode()
    {
        const QTemporaryDir folder;
        const QString file = folder.filePath("cards.xlsx");
        CatalogueCard foreign = sampleTyre("A", "4600000000015");
        foreign.set(Heading, "40.11"); // other programs write what they like
        QVERIFY(writeCardWorkbook(file, {foreign}, *workbenchOf("tires")));
        // The dotted heading is not taken over as written; reading gives the plain four digits,
        // the form by which the rest of the code compares headings.
        QCOMPARE(readCardWorkbook(file, *workbenchOf("tires")).cards.value(0)[Heading], "4011");
    }
};

// As with any Q_OBJECT class defined in a .cpp, the moc output must be included after the class.
REGISTER_TEST(TestCardRoundTrip)
#include "test_card_round_trip.moc"
