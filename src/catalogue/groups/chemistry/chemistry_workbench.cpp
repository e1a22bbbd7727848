/*
 * Sets up one workbench for two families of goods: soaps, shampoos and the like, and razors with
 * their parts. The heading on a card picks the family, and for razors the customs code narrows the
 * choice further. Four small predicates carry that choice into the editor's fields, the attributes
 * and the check of the composition. chemistryWorkbench() puts the lists and functions together
 * into a WorkbenchGroup; customs codes and item kinds come from two shared lists, built on first
 * use.
 */
#include "chemistry_fields.h"
#include "workbench_groups.h"

#include "common_card_parts.h"

// Named, so that the file can be compiled together with those of other groups.
namespace Chemistry
{
using namespace CardFields;
using namespace ChemistryFields;

// Compared with the whole Heading field, while the two constants below are compared with the full
// ten-digit TariffCode. The comparisons are exact, with no trimming.
const QString Razors = "8212";
const QString OtherRazors = "8212109000"; // with exchangeable blades
const QString RazorParts = "8212900000";

// One text in two roles: a choice in the editor's list of use kinds, and the value by which
// attributes() lets the term itself be absent.
const QString NoUseTerm = "СРОК ИСПОЛЬЗОВАНИЯ НЕ УСТАНАВЛИВАЕТСЯ";

const CodeBook &codes()
{
    static const CodeBook book("chemistry");
    return book;
}

// The kinds it gives depend on the card's Category; allKinds() relies on this.
const DependentList &itemKinds()
{
    static const DependentList list("chemistry/kinds");
    return list;
}

bool isRazor(const CatalogueCard &card)
{
    return card[Heading] == Razors;
}

// Whatever isn't a razor belongs here, including a card whose heading is still empty, so each card
// falls into exactly one of the two families.
bool isChemical(const CatalogueCard &card)
{
    return !isRazor(card);
}

// Only the code of parts is excluded, so a razor whose code is still empty counts as having
// blades.
bool hasBlades(const CatalogueCard &card)
{
    return isRazor(card) && card[TariffCode] != RazorParts;
}

// Looks at the code alone, so an empty code gives no. attributes() has to allow for that while a
// card is being read.
bool hasCompleteness(const CatalogueCard &card)
{
    return card[TariffCode] == OtherRazors;
}

QVector<TableColumn> columns(const CatalogueCard &)
{
    // The first permit column gets this group's own title. This needs a list that isn't empty and
    // relies on that column staying first in permitColumns().
    QVector<TableColumn> permits = permitColumns();
    permits.first().title = "Свидетельство о гос. регистрации";
    return QVector<TableColumn>{
               {Heading, "Код ТНВЭД"},
               {Name, "Наименование товара"},
               {Brand, "Товарный знак"},
               {ItemKind, "Вид изделия"},
               {ForChildren, "Для детей", true},
               {Amount, "Номинальное количество", true},
               {AmountUnit, "ЕИ", true},
               {CompositionType, "Тип состава", true},
               {Composition, "Состав", true},
               {UseKind, "Использование", true},
               {UseTerm, "Срок службы", true},
               {UseTermUnit, "ЕИ срока", true},
               {Count, "В упаковке", true},
               {CountUnit, "ЕИ в упаковке", true},
               {Blades, "Количество лезвий", true},
               {Completeness, "Комплектация", true},
               {TariffCode, "ТН ВЭД 10"},
               {Gtin, "ГТИН"},
               {Kind, "Признак"},
               {Country, "Страна", true},
               {Category, "Категория", true},
               {Refusal, "Отказное письмо", true},
           }
           << permits << TableColumn{AttachPermits, "Прикреплять РД к кодам", true}
           << partyColumns()
           << QVector<TableColumn>{{GoodId, "Id в каталоге", true}, {Status, "", true}};
}

// Each field here carries isChemical, so the block gives way as a whole when the heading becomes
// 8212. The composition and its type are two fields here but one typed attribute in attributes().
QVector<EditorField> chemicalFields()
{
    return {
        {.field = ForChildren,
         .objectName = "cbKinder",
         .caption = "Предназначено для детей",
         .control = FieldControl::Tick,
         .preset = No,
         .when = isChemical},
        {.field = Amount,
         .objectName = "edVolume",
         .caption = "Количество:  ",
         .hint = "Номинальное количество",
         .maxLength = 50,
         .when = isChemical},
        {.field = AmountUnit,
         .objectName = "cbEi",
         .control = FieldControl::Choice,
         .preset = "мл",
         .list = fixedList({"мл", "л", "г", "кг", "шт"}),
         .besidePrevious = true,
         .when = isChemical},
        {.field = CompositionType,
         .objectName = "cbSostavType",
         .caption = "Состав товара: ",
         .control = FieldControl::Choice,
         .preset = "1",
         .list = fixedList({"1", "2", "3", "4", "5", "6", "7", "8", "9", "10"}),
         .when = isChemical},
        {.field = Composition,
         .objectName = "mmSostav",
         .control = FieldControl::Memo,
         .besidePrevious = true,
         .when = isChemical},
    };
}

QVector<EditorField> razorFields()
{
    QVector<EditorField> fields =
        useTermFields({"СРОК ГОДНОСТИ", "СРОК СЛУЖБЫ", NoUseTerm}, "СРОК ГОДНОСТИ");
    fields << countFields("В упаковке:  ");
    // The loop has to run before the razor's own fields are added. After that it would replace
    // hasBlades and hasCompleteness with the wider isRazor, and razor parts would be asked for a
    // number of blades.
    for (EditorField &field : fields)
        field.when = isRazor;
    return fields << QVector<EditorField>{
               {.field = Blades,
                .objectName = "edShape",
                .caption = "Количество лезвий:",
                .hint = "Количество лезвий в рабочей части",
                .when = hasBlades},
               {.field = Completeness,
                .objectName = "mmKomplekt",
                .caption = "Комплектация: ",
                .control = FieldControl::Memo,
                .when = hasCompleteness},
           };
}

QVector<EditorField> fields()
{
    // The fields of both families are in one list, and their conditions decide which of them apply
    // to the card at hand.
    return QVector<EditorField>{
               brandField("&Брэнд: "),
               headingField(codes().headings(), "3305"),
               customsCodeField(codes()),
               categoryField("cbKategoriya", codes()),
               {.field = ItemKind,
                .objectName = "ACcbVid",
                .caption = "Вид изделия: ",
                .control = FieldControl::Suggestion,
                .list = itemKinds(),
                .capitals = true,
                .placeholder = "Добавьте вид товара самостоятельно"},
           }
           << chemicalFields() << razorFields() << countryField()
           << setInWordsFields("Мыло (2 шт.); Шампунь (1 шт.); Гель для душа (1 шт.)")
           << refusalFields() << permitFields() << attachPermitsField() << partyFields();
}

QVector<CardAttribute> attributes()
{
    QVector<CardAttribute> ofChemicals = {
        typedAttribute(23820, Amount, AmountUnit),
        {.id = 15823, .field = ForChildren},
        typedAttribute(23847, Composition, CompositionType),
    };
    for (CardAttribute &attribute : ofChemicals)
        attribute.when = isChemical;
    // The lines below reach into this list by position: 0 is the use term, 3 the blades, 4 the
    // completeness. An entry added before them or moved would shift those conditions to another
    // attribute.
    QVector<CardAttribute> ofRazors = {
        typedAttribute(23515, UseTerm, UseTermUnit),
        textAttribute(23513, UseKind),
        typedAttribute(25, Count, CountUnit),
        textAttribute(2644, Blades),
        textAttribute(28, Completeness),
    };
    for (CardAttribute &attribute : ofRazors)
        attribute.when = isRazor;
    // Has to follow the loop, which gave all five entries the wider isRazor. hasBlades holds for
    // an empty code too, so the order of reading doesn't matter to it.
    ofRazors[3].when = hasBlades;
    // The term may be absent only when the card says that none is set.
    ofRazors[0].mayLack = [](const CatalogueCard &card) { return card[UseKind] == NoUseTerm; };
    // The code is read after this one.
    ofRazors[4].when = [](const CatalogueCard &card) {
        // While the code is empty, the completeness of any razor is let in; once the code is
        // known, only 8212109000 keeps it.
        return hasCompleteness(card) || (isRazor(card) && card[TariffCode].isEmpty());
    };
    return QVector<CardAttribute>{{.id = 2504, .field = Brand, .use = AttributeUse::OnlyRead},
                                  textAttribute(12, ItemKind)}
           << ofChemicals << ofRazors << customsCodeAttribute()
           << CardAttribute{.id = 2630, .field = Country, .codec = AttributeCodec::Country}
           << permitAttributes()
           << CardAttribute{.id = 23811,
                            .field = AttachPermits,
                            .when =
                                [](const CatalogueCard &card) {
                                    // An empty value counts as consent, as only No turns it off. A
                                    // refusal letter on the card rules the attribute out either
                                    // way.
                                    return card[AttachPermits] != No && card[Refusal].isEmpty();
                                }}
           << partyAttributes();
}

/// "Шампунь для душа Чистота, состав: вода, Россия"
QString buildName(const CatalogueCard &card, const Naming &naming)
{
    // The kind opens the name, so without one the result is empty, whatever the brand and country
    // are.
    const QString kind = card[ItemKind].trimmed();
    if (kind.isEmpty())
        return {};
    QString name = firstUpper(kind);
    if (naming["BrandNK"] && isBrandName(card[Brand]))
        name += ' ' + card[Brand].trimmed();
    if (naming["MaterialNK"])
        name += ", состав: " + card[Composition].toLower();
    if (naming["CountryNK"] && !card[Country].isEmpty())
        name += ", " + countryInNames(card[Country]);
    return name;
}

// Returns the first fault found. The composition is demanded of goods other than razors, and sets
// need only a name and a brand before their code is looked at.
std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    const bool isGoods = card.kind() != CardKind::Set;
    const bool isNew = card[GoodId].trimmed().isEmpty();
    const std::optional<CardFault> missing = missingValue(
        card, {{Name, "Необходимо указать название товара"},
               {Brand, "Необходимо указать товарный знак"},
               {ItemKind, "Необходимо указать вид изделия", isGoods},
               {Composition, "Необходимо заполнить состав изделия", isGoods && isChemical(card)}});
    if (missing)
        return missing;
    if (!isGoods && !isNew)
        return {}; // the catalogue tells no code of sets
    if (const std::optional<CardFault> fault = customsCodeFault(card, codes()))
        return fault;
    // Two categories go without an id, which isn't known.
    const bool isOffered = codes().categories(card[TariffCode]).contains(card[Category].trimmed());
    // The category counts for new goods alone. One that the code's own list contains passes
    // without a question to categoryFault(); for sets and for cards with an id the result is no
    // fault.
    return isGoods && isNew && !isOffered ? categoryFault(card, itemKinds()) : std::nullopt;
}

/// The catalogue's list is in capitals.
QStringList prepare(QVector<CatalogueCard> &cards)
{
    for (CatalogueCard &card : cards) {
        if (!card.unread)
            card.set(ItemKind, card[ItemKind].trimmed().toUpper());
    }
    return {};
}

// The list is gathered on the first call and is the same for whatever card is passed. A scratch
// card with only the Category filled in is enough to ask for that category's kinds. Nothing
// removes repeats, so a category found under two codes adds its kinds twice.
QStringList allKinds(const CatalogueCard &)
{
    static const QStringList kinds = [] {
        QStringList all;
        for (const QString &code : codes().codes({})) {
            CatalogueCard card;
            for (const QString &category : codes().categories(code)) {
                card.set(Category, category);
                all << itemKinds()(card);
            }
        }
        return all;
    }();
    return kinds;
}
} // namespace Chemistry

// Here ItemKind is compared with the kinds from allKinds(), which span the categories of many
// codes and not just the card's own. The keys in naming are the ones buildName() looks up. The
// constants at the top have to be initialised before this is called.
WorkbenchGroup chemistryWorkbench()
{
    using namespace Chemistry;
    return {
        .key = "chemistry",
        .columns = columns,
        .fields = fields(),
        .headings = codes().headings(),
        .setsInTable = true,
        .optionalSwitch = true,
        .showsPackaging = true,
        .copyKind = CardKind::Unit,
        .copyTitle = "Карточка товара",
        .standardSince = QDate(2024, 9, 1),
        .naming = {{"BrandNK", "cbBrand", "Брэнд"},
                   {"MaterialNK", "cbMaterial", "Состав", false},
                   {"CountryNK", "cbCountry", "Страна", false}},
        .buildName = buildName,
        .checkRow = checkRow,
        .prepare = prepare,
        .attributes = attributes(),
        .categoryId = [](const QString &name) { return itemKinds().idOf(name); },
        .sendsCategories = true,
        .goodsTexts = {{"productKind", ItemKind},
                       goodsTextOf("volumeWeight", Amount, AmountUnit),
                       {"structure", Composition}},
        .readsSignedCards = true,
        .refusesUploadTemplates = true,
        .checkedValues = {{ItemKind, allKinds, "Вид изделия отсутствуют в списке допустимых ",
                           " исправьте его и попробуйте снова", "Вид изделия кривой.txt"}},
    };
}
