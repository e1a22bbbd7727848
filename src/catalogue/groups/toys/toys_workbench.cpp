/*
 * Describes the toys group: its table, editor, product names, row checks and the attributes
 * exchanged with the catalogue. Three dependent lists, for kinds, OKPD2 codes and drives, answer
 * according to the card they are given, and they decide which choices are offered and whether the
 * drive applies at all. prepare(), react() and shortenOkpd2() change cards, whereas buildName()
 * and checkRow() only read them. toysWorkbench() ties the pieces together and evaluates the fields
 * and attributes while building its result.
 */
#include "toy_fields.h"
#include "workbench_groups.h"

#include "catalogue_lists.h"
#include "common_card_parts.h"
#include "entry_value.h"

#include <QRegularExpression>

#include <algorithm>

// Named, so that the file can be compiled together with those of other groups.
namespace Toys
{
using namespace CardFields;
using namespace ToyFields;

const CodeBook &codes()
{
    // Built on the first call and shared by the headings, the customs code and category fields and
    // the code check, so they all work from one book.
    static const CodeBook book("toys");
    return book;
}

const DependentList &kinds()
{
    // The same list offers the kinds in the editor, checks the category of new goods and gives the
    // category id for a name.
    static const DependentList list("toys/kinds");
    return list;
}

const DependentList &okpd2Codes()
{
    static const DependentList list("toys/okpd2");
    return list;
}

/// Nobody but the user knows which of several describes his goods.
QString onlyOkpd2(const CatalogueCard &card)
{
    // One fitting code is returned as it is. With none, or with two or more, the result is an
    // empty string, so nothing is proposed.
    const QStringList fitting = okpd2Codes()(card);
    return fitting.size() == 1 ? fitting.first() : QString();
}

const DependentList &drives()
{
    static const DependentList list("toys/drives");
    return list;
}

/// Only toys of some customs codes are described by what moves them.
bool hasDrive(const CatalogueCard &card)
{
    // The condition is shared by the editor field and the attribute, so the drive is offered and
    // sent under the same rule. An empty list for the card means that the drive doesn't apply.
    return !drives()(card).isEmpty();
}

/// Goods that need no permits have none to attach.
bool attachesPermits(const CatalogueCard &card)
{
    // Both conditions must hold: the answer is Yes in whatever case it was typed, and the refusal
    // letter is blank. A card that says Yes but names a refusal letter therefore attaches nothing.
    return card[AttachPermits].trimmed().toUpper() == Yes && card[Refusal].trimmed().isEmpty();
}

QVector<TableColumn> columns(const CatalogueCard &)
{
    // Only this copy gets the other title; first() relies on permitColumns() not being empty.
    QVector<TableColumn> permits = permitColumns();
    permits.first().title = "Свидетельство о гос. регистрации";
    return QVector<TableColumn>{
               {Heading, "Код ТНВЭД"},
               {Name, "Наименование товара"},
               {Brand, "Товарный знак"},
               {ProductKind, "Вид изделия"},
               {ArticleType, "Арт.Тип"},
               {Article, "Артикул"},
               {Material, "Материал изделия"},
               {Age, "Возраст"},
               {UseKind, "Использование"},
               {UseTermUnit, "Срок службы тип"},
               {UseTerm, "Срок службы"},
               {TariffCode, "ТН ВЭД 10"},
               {Okpd2, "ОКПД2"},
               {Drive, "Привод в движение", true},
               {Gtin, "ГТИН"},
               {Kind, "Признак карточки"},
               {Country, "Страна", true},
               {Category, "Категория", true},
               {Refusal, "Отказное письмо", true},
           }
           << permits << TableColumn{AttachPermits, "Прикреплять РД к кодам", true}
           << partyColumns()
           << QVector<TableColumn>{
                  {{}, "", true},
                  {GoodId, "Id в каталоге", true},
                  {Status, "", true},
              };
}

QVector<EditorField> fields()
{
    // The shared field is altered before it is added, so that new cards of this group start with
    // Yes. It is appended after the permit fields it refers to.
    EditorField attachPermits = attachPermitsField();
    attachPermits.preset = Yes;
    QVector<EditorField> fields = {brandField("&Брэнд: "), articleTypeField(), articleField()};
    // The OKPD2 field takes its usual value from onlyOkpd2() and keeps only the code of a chosen
    // entry, which is the form that okpd2Fault() demands.
    fields << useTermFields({"СРОК ГОДНОСТИ", "СРОК СЛУЖБЫ"}, "СРОК СЛУЖБЫ")
           << QVector<EditorField>{
                  headingField(codes().headings(), "9503"),
                  customsCodeField(codes()),
                  categoryField("cbKategoriya", codes()),
                  {.field = ProductKind,
                   .objectName = "ACcbVid",
                   .caption = "Вид изделия: ",
                   .control = FieldControl::Suggestion,
                   .list = kinds(),
                   .capitals = true},
                  {.field = Age,
                   .objectName = "cbAge",
                   .caption = "Возраст ребенка: ",
                   .hint = "Минимальный возраст ребенка",
                   .control = FieldControl::Choice,
                   .preset = "ОТ 1 ГОДА",
                   .list = fixedList(catalogueList("toys/ages"))},
                  {.field = Drive,
                   .objectName = "acPrivod",
                   .caption = "Тип привода:",
                   .hint = "Тип привода в движение",
                   .control = FieldControl::Choice,
                   .list = drives(),
                   .when = hasDrive},
                  {.field = Okpd2,
                   .objectName = "acOKPD",
                   .caption = "ОКПД: ",
                   .control = FieldControl::Suggestion,
                   .list = okpd2Codes(),
                   .usual = onlyOkpd2,
                   .foundByAnyPart = true,
                   .entryValue = EntryValue::FirstTwelve},
                  {.field = Material,
                   .objectName = "acbMaterial",
                   .caption = "Материал:",
                   .hint = "Материал изделия",
                   .control = FieldControl::Suggestion,
                   .preset = "ПЛАСТМАССА",
                   .list = fixedList({"ДЕРЕВО", "МЕТАЛЛ", "ПЛАСТМАССА", "ПОЛИМЕРНЫЕ МАТЕРИАЛЫ"}),
                   .capitals = true},
                  countryField(),
              };
    return fields << setInWordsFields() << refusalFields() << permitFields() << attachPermits
                  << partyFields();
}

/// Tables may have the code with its name, as lists show it.
void shortenOkpd2(CatalogueCard &card)
{
    card.set(Okpd2, valueOfEntry(EntryValue::FirstTwelve, card[Okpd2]));
}

void react(CatalogueCard &card, CardField changed, bool)
{
    // Once the card no longer says that it needs no permits, attaching them is switched on again,
    // even if the user had turned it off before. Setting NoPermits to Yes leaves AttachPermits
    // alone, and changes of other fields do nothing here.
    if (changed == NoPermits && card[NoPermits] != Yes)
        card.set(AttachPermits, Yes);
}

QVector<CardAttribute> attributes()
{
    constexpr int attachment = 23811;
    // The editorBefore numbers repeat ids from this same list: 2477 is that of Material and 13933
    // that of TariffCode. If one of those ids changes, the references to it must change too.
    QVector<CardAttribute> attributes = {
        textAttribute(12, ProductKind),
        articleAttribute(),
        textAttribute(2477, Material),
        {.id = 23823, .field = Age, .evenEmpty = true, .editorBefore = 2477},
        textAttribute(23513, UseKind),
        typedAttribute(23515, UseTerm, UseTermUnit),
        {.id = 13933, .field = TariffCode},
        {.id = 3961, .field = Okpd2, .evenEmpty = true, .editorBefore = 13933},
        {.id = 15453, .field = Drive, .editorBefore = 13933, .when = hasDrive},
        {.id = 2630, .field = Country, .codec = AttributeCodec::Country},
    };
    // The attachment id appears twice on purpose: the first entry is bound to attachesPermits(),
    // the second is only read and has no condition, so an answer can be taken in for a card that
    // wouldn't send it. Brand and Name are likewise only read through this list.
    return attributes << permitAttributes()
                      << QVector<CardAttribute>{{.id = attachment,
                                                 .field = AttachPermits,
                                                 .when = attachesPermits},
                                                {.id = attachment,
                                                 .field = AttachPermits,
                                                 .use = AttributeUse::OnlyRead}}
                      << partyAttributes()
                      << QVector<CardAttribute>{
                             {.id = 2504, .field = Brand, .use = AttributeUse::OnlyRead},
                             {.id = 2478, .field = Name, .use = AttributeUse::OnlyRead},
                         };
}

/// "Коляска для кукол, пластмасса, возраст от 1 года, артикул A-15, Россия"
QString buildName(const CatalogueCard &card, const Naming &naming)
{
    QString name = firstUpper(card[ProductKind].trimmed());
    // The kind is what the name is built around, so without it the result is empty, whatever else
    // the card has.
    if (name.isEmpty())
        return {};
    // The brand follows the kind after a space, without a comma, so it must be added before the
    // parts below.
    if (naming["BrandNK"] && isBrandName(card[Brand]))
        name += ' ' + card[Brand].trimmed();
    // The order of this array is the order in the name. Each entry keeps its field beside the text
    // because the text alone can't show that a value is absent: for a blank age it would still be
    // "возраст ".
    const struct {
        const char *option;
        CardField field;
        QString text;
    } parts[] = {
        {"MaterialNK", Material, card[Material].toLower()},
        {"AgeNK", Age, "возраст " + card[Age].toLower()},
        {"ArtikulNK", Article, card[ArticleType].toLower() + ' ' + card[Article].trimmed()},
        {"CountryNK", Country, countryInNames(card[Country])},
    };
    for (const auto &[option, field, text] : parts) {
        // A part needs both its option and a value. With the kind, "ПЛАСТМАССА" as material, all
        // options on and the other fields blank, the name ends after ", пластмасса".
        if (naming[option] && !card[field].trimmed().isEmpty())
            name += ", " + text;
    }
    return name;
}

std::optional<CardFault> okpd2Fault(const CatalogueCard &card)
{
    static const QRegularExpression written("^\\d\\d\\.\\d\\d\\.\\d\\d\\.\\d{3}$");
    if (written.match(card[Okpd2].trimmed()).hasMatch())
        return {};
    return CardFault{Okpd2, "ОКПД должен быть в формате XX.XX.XX.XXX", true};
}

std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    const bool isSet = card.kind() == CardKind::Set;
    const bool isNew = card[GoodId].trimmed().isEmpty();
    // The checks run from the general to the particular, and each later one is reached only while
    // no fault has been found, so the user gets one fault at a time.
    std::optional<CardFault> fault =
        missingValue(card, {{Name, "Необходимо указать название товара"},
                            {Brand, "Необходимо указать товарный знак"}});
    // Of the four cases only a set that already has a GoodId skips the code check; new sets and
    // single goods, new or not, go through it.
    if (!fault && (isNew || !isSet)) // the catalogue tells no code of its sets
        fault = customsCodeFault(card, codes());
    // A set ends here even when nothing is wrong: the result is then empty, and its article, term
    // and OKPD2 aren't asked for.
    if (fault || isSet)
        return fault;
    if (isNew)
        fault = categoryFault(card, kinds());
    if (!fault) {
        // Only a fault from this group of values is marked afterGtin; one from the name, the
        // customs code or the category is returned unmarked.
        fault = missingValue(card, {{Article, "Необходимо заполнить артикул"},
                                    {UseTerm, "Необходимо заполнить срок службы товара"},
                                    {Okpd2, "Необходимо выбрать/заполнить ОКПД"}});
        if (fault)
            fault->afterGtin = true;
    }
    // The format is tested last, when Okpd2 is known to be filled, so a blank code gets the
    // message about choosing one and not the one about its form.
    return fault ? fault : okpd2Fault(card);
}

/// The catalogue's lists are in capitals.
QStringList prepare(QVector<CatalogueCard> &cards)
{
    // The returned list is empty in every case. AttachPermits is put in capitals too, although
    // attachesPermits() doesn't depend on it.
    writeInCapitals(cards, {ProductKind, Material, Drive, AttachPermits});
    return {};
}
} // namespace Toys

WorkbenchGroup toysWorkbench()
{
    using namespace Toys;
    // In orderColumns the empty entries hold places: Brand is the fourth column, Material the
    // ninth and Country the eleventh. Removing one would shift every field after it.
    return {
        .key = "toys",
        .columns = columns,
        .fields = fields(),
        .headings = codes().headings(),
        .setsInTable = true,
        .optionalSwitch = true,
        .copyTitle = "Техническая карточка (новая)",
        .standardSince = QDate(2024, 9, 1),
        .naming = {{"BrandNK", "cbBrand", "Брэнд"},
                   {"MaterialNK", "cbMaterial", "Материал", true, false},
                   {"AgeNK", "cbZAge", "Возраст", true, false},
                   {"ArtikulNK", "cbArt", "Артикул"},
                   {"CountryNK", "cbCountry", "Страна", false}},
        .buildName = buildName,
        .checkRow = checkRow,
        .react = react,
        .prepare = prepare,
        .attributes = attributes(),
        .categoryId = [](const QString &name) { return kinds().idOf(name); },
        .sendsCategories = true,
        .goodsTexts = {{"productKind", ProductKind},
                       {"minAgeChild", Age},
                       {"gearType", Drive},
                       goodsTextOf("serviceLife", UseTerm, UseTermUnit),
                       {"productMaterial", Material},
                       {"okpd2Group", Okpd2}},
        .listsAllStatuses = true,
        .looksUpCertificates = true,
        .readsSignedCards = true,
        .readOlderSpelling = shortenOkpd2,
        .refusesUploadTemplates = true,
        .orderColumns =
            {Quantity, ProductKind, {}, Brand, Article, {}, {}, {}, Material, TariffCode, Country},
    };
}
