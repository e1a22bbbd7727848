/*
 * Describes antiseptics for the workbench: table columns, editor fields, catalogue attributes, the
 * built name and the checks of a card. antisepticWorkbench() gathers these parts into one
 * WorkbenchGroup, some as finished lists and others as functions that are called later with a
 * card. The tests hasAlcohol(), hasOther() and hasForm() are shared by fields, attributes and
 * checks or name, so a change to one of them shifts what is shown, sent and demanded together.
 */
#include "antiseptic_fields.h"
#include "workbench_groups.h"

#include "common_card_parts.h"

// Named, so that the file can be compiled together with those of other groups.
namespace Antiseptics
{
using namespace CardFields;
using namespace AntisepticFields;

const CodeBook &codes()
{
    // Built on the first call and kept from then on, as in kinds() and forms(), so the references
    // handed out stay valid.
    static const CodeBook book("antiseptic");
    return book;
}

const DependentList &kinds()
{
    static const DependentList list("antiseptic/kinds");
    return list;
}

const DependentList &forms()
{
    static const DependentList list("antiseptic/forms");
    return list;
}

bool hasAlcohol(const CatalogueCard &card)
{
    // Only exactly "ДА" counts. An empty value is the same as "НЕТ" here, and hasOther() then
    // holds.
    return card[HasAlcohol] == Yes;
}

bool hasOther(const CatalogueCard &card)
{
    return !hasAlcohol(card);
}

bool hasForm(const CatalogueCard &card)
{
    // The card's own Form value plays no part: what counts is whether the list offers this card
    // anything.
    return !forms()(card).isEmpty();
}

QVector<TableColumn> columns(const CatalogueCard &)
{
    QVector<TableColumn> permits = permitColumns();
    permits.append(permits.takeFirst()); // here the registration is the last one
    // The third value is onlyWhenFilled. While no card in the table has alcohol, for example, the
    // columns for its type, concentration and expression stay hidden. The card passed in is
    // ignored, so the columns are the same for every table of this group.
    return QVector<TableColumn>{
               {Heading, "Группа ТНВЭД"},
               {Name, "Наименование"},
               {Brand, "Товарный знак"},
               {Amount, "Объем/Вес"},
               {AmountUnit, "ЕИ"},
               {ProductKind, "Вид товара"},
               {Purpose, "Назначение товара"},
               {HasAlcohol, "Действующее вещество спирт"},
               {Expression, "Выражение концентрации", true},
               {Alcohol, "Тип спирта", true},
               {Concentration, "Концентрация спирта", true},
               {Substance, "Действующее вещество кроме спирта", true},
               {TariffCode, "ТН ВЭД 10"},
               {Form, "Форма", true},
               {Gtin, "ГТИН", true},
               {Kind, "Признак"},
               {Category, "Категория", true},
               {GoodId, "ID товара", true},
               {Country, "Страна", true},
           }
           << permits << TableColumn{Status, "", true};
}

QVector<EditorField> fields()
{
    EditorField code = customsCodeField(fixedList(codes().codes({})), "3304990000");
    // Only codes from the list can be chosen, and that list is fixed when the fields are built; it
    // doesn't follow the card.
    code.control = FieldControl::Choice;
    // Fields without a caption, the unit and the expression, stand in the row of the field before
    // them, so they have to stay directly behind it. Alcohol, Concentration and Expression share
    // one condition and Substance has the opposite one: a card shows either the three or the one,
    // and ticking "Спирт" switches between them.
    QVector<EditorField> fields = {
        brandField("Товарный &знак: "),
        code,
        categoryField("cbKategoriya", codes()),
        {.field = ProductKind,
         .objectName = "ACcbVid",
         .caption = "Вид товара: ",
         .control = FieldControl::Suggestion,
         .list = kinds()},
        {.field = Purpose,
         .objectName = "cbPurpose",
         .caption = "Назначение: ",
         .control = FieldControl::Choice,
         .preset = "АНТИСЕПТИК ДЛЯ КОЖИ",
         .list = fixedList({"АНТИСЕПТИК ДЛЯ КОЖИ"})},
        {.field = Amount,
         .objectName = "edVolume",
         .caption = "Объем/Вес: ",
         .keys = Keys::Decimal,
         .maxLength = 50},
        {.field = AmountUnit,
         .objectName = "cbArtikul",
         .control = FieldControl::Choice,
         .preset = "мл",
         .list = fixedList({"мл", "л", "г", "кг"}),
         .besidePrevious = true},
        {.field = Form,
         .objectName = "cbFormat",
         .caption = "Наполнение: ",
         .control = FieldControl::Choice,
         .list = forms(),
         .when = hasForm},
        {.field = HasAlcohol,
         .objectName = "cbSpirt",
         .caption = "Спирт",
         .hint = "Действующим веществом является спирт",
         .control = FieldControl::Tick,
         .preset = No},
        {.field = Alcohol,
         .objectName = "cmbSpirt",
         .caption = "Тип: ",
         .control = FieldControl::Choice,
         .list = fixedList({"ЭТИЛОВЫЙ СПИРТ (ЭТАНОЛ)", "ИЗОПРОПИЛОВЫЙ СПИРТ (ПРОПАНОЛ-2)",
                            "ПРОПИЛОВЫЙ СПИРТ (ПРОПАНОЛ-1)"}),
         .when = hasAlcohol},
        {.field = Concentration,
         .objectName = "edPercent",
         .caption = "Концентрация: ",
         .keys = Keys::Decimal,
         .maxLength = 5,
         .when = hasAlcohol},
        {.field = Expression,
         .objectName = "cbSpirtDolya",
         .control = FieldControl::Choice,
         .list = fixedList({"ПО МАССЕ", "ПО ОБЪЕМУ"}),
         .besidePrevious = true,
         .when = hasAlcohol},
        {.field = Substance,
         .objectName = "edDV",
         .caption = "Название: ",
         .hint = "Действующее вещество",
         .maxLength = 50,
         .placeholder = "Действующее вещество",
         .when = hasOther},
        countryField(),
    };
    return fields << permitFields();
}

QVector<CardAttribute> attributes()
{
    using Codec = AttributeCodec;
    // Alcohol has no attribute of its own: it travels as the type of Concentration, so a
    // concentration of 70 goes out with "ЭТИЛОВЫЙ СПИРТ (ЭТАНОЛ)" as its value type. Entries with
    // both `evenEmpty` and `when` are sent without a value by new cards, but only by those that
    // the condition fits.
    return {
        typedAttribute(15448, Amount, AmountUnit),
        textAttribute(12, ProductKind),
        textAttribute(4783, Purpose),
        {.id = 416, .field = Form, .evenEmpty = true, .when = hasForm},
        {.id = 22530, .field = HasAlcohol},
        {.id = 22533, .field = Expression, .evenEmpty = true, .when = hasAlcohol},
        {.id = 22536,
         .field = Concentration,
         .codec = Codec::TypedText,
         .type = Alcohol,
         .evenEmpty = true,
         .when = hasAlcohol},
        {.id = 22539, .field = Substance, .evenEmpty = true, .when = hasOther},
        {.id = 2630, .field = Country, .codec = Codec::Country},
        {.id = 6001, .field = Registration},
        {.id = 23557, .field = Declaration, .codec = Codec::Permit, .type = DeclarationDate},
        {.id = 23561,
         .field = ConformityCertificate,
         .codec = Codec::Permit,
         .type = CertificateDate},
        customsCodeAttribute(),
    };
}

/// "Антисептик, Чистота, гель, 100 мл"
QString buildName(const CatalogueCard &card, const Naming &naming)
{
    QStringList parts;
    // A part is dropped when its option is off or its text is blank, so the name gets no doubled
    // commas.
    const auto add = [&](const char *option, const QString &text) {
        if (naming[option] && !text.trimmed().isEmpty())
            parts << text.trimmed();
    };
    const QString kind = card[ProductKind].trimmed();
    // "АНТИСЕПТИК" becomes "Антисептик"; an empty kind stays empty and is dropped by `add`.
    add("VidTovarNK", kind.left(1).toUpper() + kind.mid(1).toLower());
    add("NaznachNK", card[Purpose].toLower());
    add("BrandNK", isBrandName(card[Brand]) ? card[Brand] : QString());
    // A form that the card has although the list offers it none stays out of the name.
    add("NapolnNK", hasForm(card) ? card[Form].toLower() : QString());
    // The unit goes in only together with an amount: "100" and "мл" give "100 мл", while "мл"
    // alone gives nothing.
    add("VolumeNK", card[Amount].isEmpty() ? QString() : card[Amount] + ' ' + card[AmountUnit]);
    return parts.join(", ");
}

std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    // Technical cards count as goods too; only sets are excused from the values that describe one
    // product.
    const bool isGoods = card.kind() != CardKind::Set;
    // A row with a condition is demanded only where it holds. Substance needs isGoods besides
    // hasOther(), because a set with an empty HasAlcohol would otherwise be asked for an active
    // substance.
    std::optional<CardFault> fault = missingValue(
        card, {{Name, "Необходимо указать название товара"},
               {Brand, "Необходимо указать товарный знак"},
               {Amount, "Необходимо указать объем или вес", isGoods},
               {ProductKind, "Необходимо указать вид товара", isGoods},
               {Alcohol, "Необходимо указать тип спирта", hasAlcohol(card)},
               {Concentration, "Необходимо указать концентрацию спирта", hasAlcohol(card)},
               {Substance, "Необходимо указать действующее вещество", hasOther(card) && isGoods}});
    // Goods are always tested, a set only while it has no GoodId.
    if (!fault && (isGoods || card[GoodId].trimmed().isEmpty())) // the catalogue tells none of sets
        fault = customsCodeFault(card, codes());
    // The category is tested last, so a card with several faults reports the earlier one first.
    return fault ? fault : categoryFault(card, kinds());
}
} // namespace Antiseptics

WorkbenchGroup antisepticWorkbench()
{
    using namespace Antiseptics;
    // Designated initializers have to follow the order of the members in WorkbenchGroup; members
    // left out keep their defaults. setsInTable therefore stays false, and a set is only sent
    // alone. Lists such as fields() are built here once, while columns, buildName and checkRow are
    // stored as functions.
    return {
        .key = "antiseptic",
        .columns = columns,
        .fields = fields(),
        .headings = codes().headings(),
        .markedSince = QDate(2024, 9, 1),
        .naming = {{"VidTovarNK", "cbVidTovar", "Вид товара"},
                   {"NaznachNK", "cbNaznach", "Назначение ", false},
                   {"BrandNK", "cbBrand", "Товарный знак"},
                   {"VolumeNK", "cbVolume", "Объем"},
                   {"NapolnNK", "cbNapol", "Наполнение"}},
        .namingPerGroup = true,
        .buildName = buildName,
        .checkRow = checkRow,
        .attributes = attributes(),
        .categoryId = [](const QString &name) { return kinds().idOf(name); },
        .sendsCategories = true,
        .mostCards = 5000,
        .goodsTexts = {goodsTextOf("volumeWeight", Amount, AmountUnit),
                       {"productKind", ProductKind},
                       {"purpose", Purpose},
                       {"isAlcohol", HasAlcohol},
                       {"activeSubstance", Substance},
                       goodsTextOf("concentration", Concentration, Alcohol),
                       {"concentrationType", Expression},
                       {"form", Form},
                       {"country"}}, // only the code is told
    };
}
