/*
 * Builds the description of one clothing group, keyed "lp3v", from the shared Clothing parts and
 * changes them where this group differs. Its own rule turns on the item kind: when a card holds
 * the NotListed text, the kind in words takes over in the name, the row check and the attributes.
 * thirdWaveWorkbench() calls fields(), attributes() and checkedValues() at once and stores what
 * they return, while buildName, checkRow and prepare are stored as functions that work on the
 * cards they are given. The code book and the kinds list are shared by all of these and are
 * created on first use.
 */
#include "clothing_name.h"
#include "clothing_parts.h"
#include "customs_codes.h"
#include "third_wave_fields.h"
#include "workbench_groups.h"

#include "catalogue_lists.h"
#include "common_card_parts.h"

#include <algorithm>

// Named, so that the file can be compiled together with those of other groups.
namespace ThirdWave
{
using namespace CardFields;
using namespace ClothingFields;
using namespace ThirdWaveFields;

// hasOwnKind compares with this text exactly, capitals included, so the spelling has to stay that
// of the entry which users pick from the kinds list.
const QString NotListed = "НЕТ В СПРАВОЧНИКЕ";

const CodeBook &codes()
{
    // A local static is built on the first call and kept until the program ends, so callers may
    // hold the reference. It also avoids depending on the order in which globals of different
    // files are initialised.
    static const CodeBook book("lp3v");
    return book;
}

const DependentList &itemKinds()
{
    static const DependentList list("lp3v/kinds");
    return list;
}

// Serves both as the list of the customs code field and as the fallback in categories(), so the
// two agree on which codes a heading has.
QStringList customsCodes(const CatalogueCard &card)
{
    return codes().codes(card[Heading]);
}

/// A code that isn't known yet has those of its heading.
QStringList categories(const CatalogueCard &card)
{
    // The first code of the heading stands in for an unknown one. value(0) gives an empty string
    // when the heading has no codes, where first() would need a filled list, and left() drops
    // whatever text follows the code in its entry.
    const QStringList ofCode = codes().categories(card[TariffCode]);
    return ofCode.isEmpty()
               ? codes().categories(customsCodes(card).value(0).left(CustomsCodeLength))
               : ofCode;
}

bool hasOwnKind(const CatalogueCard &card)
{
    // Spaces around the text don't matter but case does; prepare() puts ItemKind in capitals, so
    // "нет в справочнике" in a table row is recognised after it has run.
    return card[ItemKind].trimmed() == NotListed;
}

QVector<TableColumn> columns(const CatalogueCard &)
{
    // The title is changed in a local list, so other groups keep theirs. first() requires
    // permitColumns() to return at least one column.
    QVector<TableColumn> permits = permitColumns();
    permits.first().title = "Свидетельство о гос. регистрации";
    return QVector<TableColumn>{
               {Heading, "Код ТНВЭД"},
               {Name, "Наименование товара"},
               {Brand, "Товарный знак"},
               {ArticleType, "Арт.Тип"},
               {Article, "Артикул"},
               {ItemKind, "Вид изделия"},
               {Colour, "Цвет"},
               {Gender, "Целевой пол"},
               {SizeType, "Тип размера"},
               {Size, "Размер"},
               {Composition, "Состав"},
               {TariffCode, "ТН ВЭД 10"},
               {Standard, "Регламент/Стандарт"},
               {OwnKind, "Вид товара (при отсутствии)", true},
               {Gtin, "ГТИН"},
               {Kind, "Признак"},
               {Country, "Страна", true},
               {Category, "Категория", true},
               {Refusal, "Отказное письмо", true},
           }
           << permits << partyColumns()
           << QVector<TableColumn>{
                  {Growth, "Рост", true},
                  {ConsumerAge, "Возраст", true},
                  {GoodId, "Id в каталоге", true},
                  {Status, "", true},
              };
}

EditorField standardWithFireSafety()
{
    EditorField field = Clothing::standardField();
    QStringList standards = field.list({});
    // Inserting at size() - 1 keeps the last entry last: of three standards the new one becomes
    // the third and the old third the fourth. The shared list must therefore not be empty.
    standards.insert(standards.size() - 1,
                     "ТР ЕАЭС 043/2017 \"О требованиях к средствам обеспечения пожарной "
                     "безопасности и пожаротушения\"");
    field.list = fixedList(standards);
    return field;
}

EditorField whiteAtFirst()
{
    EditorField field = Clothing::colourField();
    field.preset = "БЕЛЫЙ";
    return field;
}

EditorField womensAtFirst()
{
    EditorField field = Clothing::genderField();
    field.preset = "ЖЕНСКИЙ";
    return field;
}

QVector<EditorField> fields()
{
    // The first size type is also the preset of its field, so this list must have at least one
    // entry.
    const QStringList sizeTypes = catalogueList("lp3v/size_types");
    // Order matters here: a field with besidePrevious belongs next to the one listed before it, so
    // Size has to stay directly after SizeType.
    QVector<EditorField> fields = {
        brandField("&Брэнд: "),
        headingField(codes().headings(), "6107"),
        customsCodeField(customsCodes),
        categoryField("cbKategoriya", categories),
        {.field = ItemKind,
         .objectName = "ACcbVid",
         .caption = "Вид изделия: ",
         .control = FieldControl::Suggestion,
         .list = itemKinds(),
         .capitals = true},
        {.field = OwnKind,
         .objectName = "ACcbVidMy",
         .caption = "Свой вид:",
         .hint = "Самостоятельное указание вида изделия если его нет в справочнике",
         .when = hasOwnKind},
        womensAtFirst(),
        whiteAtFirst(),
        standardWithFireSafety(),
        articleTypeField(),
        articleField(),
        {.field = SizeType,
         .objectName = "acCbSizeType",
         .caption = "Размер        тип: ",
         .control = FieldControl::Choice,
         .preset = sizeTypes.first(),
         .list = fixedList(sizeTypes)},
        {.field = Size, .objectName = "ACcbSize", .besidePrevious = true},
        Clothing::compositionField(),
        countryField(),
    };
    return fields << setInWordsFields() << refusalFields() << permitFields()
                  << Clothing::consumerFields() << partyFields();
}

QString buildName(const CatalogueCard &card, const Naming &naming)
{
    // For a card marked NotListed the user's own words are passed as the kind, so the marker text
    // itself doesn't get into the name.
    return Clothing::clothingNameOf(card, naming,
                                    card[hasOwnKind(card) ? OwnKind : ItemKind].trimmed());
}

std::optional<CardFault> checkRow(const CatalogueCard &card)
{
    const bool isSet = card.kind() == CardKind::Set;
    // This comes before the category check, so a NotListed card with a blank own kind is told
    // about that first. Sets skip both checks, as neither their kind nor their category is looked
    // at here.
    if (!isSet && hasOwnKind(card) && card[OwnKind].trimmed().isEmpty())
        return CardFault{OwnKind, "Необходимо заполнить собственный вид изделия", true};
    if (!isSet) {
        if (const std::optional<CardFault> fault = categoryFault(card, itemKinds()))
            return fault;
    }
    // For sets only the length is tested at this point: ten characters pass, nine are refused. The
    // shared clothing checks then run for sets and single goods alike.
    if (isSet && card[TariffCode].trimmed().size() != CustomsCodeLength)
        return CardFault{TariffCode, "Длина ТН ВЭД должна быть 10 символов"};
    return Clothing::clothingFault(card, codes());
}

QStringList prepare(QVector<CatalogueCard> &cards)
{
    // Capitals come first, so that the shared preparation already sees the kind, colour and gender
    // in their final spelling.
    writeInCapitals(cards, {ItemKind, Colour, Gender});
    return Clothing::prepareClothing(cards);
}

/// The own kind is read whatever the order of the answer, but only sent where no list has the kind.
QVector<CardAttribute> attributes()
{
    constexpr int ownKind = 23828;
    QVector<CardAttribute> attributes = Clothing::clothingAttributes();
    const auto kind = std::find_if(attributes.begin(), attributes.end(), [](const auto &attribute) {
        return attribute.field == ItemKind;
    });
    // kind + 1 is a valid place only if the shared attributes contain one for ItemKind. The
    // insertion invalidates the iterator, so it can't be used afterwards.
    attributes.insert(kind + 1, {.id = ownKind,
                                 .field = OwnKind,
                                 .evenEmpty = true,
                                 .editorBefore = 13914,
                                 .when = hasOwnKind});
    return attributes << CardAttribute{
               .id = ownKind, .field = OwnKind, .use = AttributeUse::OnlyRead};
}

/// What a client's order may have: the kinds of the categories with lists of their own, but for a
/// few that the catalogue took into them later.
QStringList orderedKinds(const CatalogueCard &)
{
    // The lambda runs once, on the first call, and its result serves every later card, which is
    // why the parameter has no name.
    static const QStringList kinds = [] {
        // A category without its own list is recognised by getting the same kinds as an empty
        // card, and it adds nothing to the result.
        const QStringList general = itemKinds()({});
        QStringList all;
        for (const QString &heading : codes().headings()) {
            for (const QString &code : codes().codes(heading.left(4))) {
                for (const QString &category : codes().categories(code.left(CustomsCodeLength))) {
                    CatalogueCard card;
                    card.set(Category, category);
                    if (itemKinds()(card) != general)
                        all << itemKinds()(card);
                }
            }
        }
        // Duplicates must go first, because removeOne() takes out a single match: a kind found
        // under two categories would otherwise survive once.
        all.removeDuplicates();
        for (const char *later : {"ВОДОЛАЗКА", "КАМИСОЛЬ", "НАКИДКА-ПОНЧО", "ТОП", "ТОП-БАНДО",
                                  "ТОП-БРА", "ФУТБОЛКА-ПОЛО"})
            all.removeOne(QString::fromUtf8(later));
        return all;
    }();
    return kinds;
}

/// Kinds are told before colours here.
QVector<CheckedValue> checkedValues()
{
    QVector<CheckedValue> values = Clothing::checkedClothing(orderedKinds);
    // The whole shared list is turned round, so a value added to it in the Clothing part changes
    // place here too.
    std::reverse(values.begin(), values.end());
    return values;
}
} // namespace ThirdWave

WorkbenchGroup thirdWaveWorkbench()
{
    using namespace ThirdWave;
    // Designated initialisers must follow the order in which WorkbenchGroup declares its members,
    // so a new entry can't simply go at the end.
    return {
        .key = "lp3v",
        .columns = columns,
        .fields = fields(),
        .headings = codes().headings(),
        .setsInTable = true,
        .optionalSwitch = true,
        .copyTitle = "Техническая карточка (новая)",
        .choosesBatch = true,
        .markedSince = QDate(2024, 9, 1),
        .naming = Clothing::clothingNaming(),
        .buildName = buildName,
        .checkRow = checkRow,
        .prepare = prepare,
        .attributes = attributes(),
        .categoryId = [](const QString &name) { return itemKinds().idOf(name); },
        .sendsCategories = true,
        .goodsTexts = {{"productKind", ItemKind},
                       {"color", Colour},
                       goodsTextOf("size", Size, SizeType),
                       {"gender", Gender},
                       {"structure", Composition}},
        .readsSignedCards = true,
        .uploadHeadings = {"4203"},
        .uploadColumns = Clothing::clothingUploadColumns,
        .refusesUploadTemplates = true,
        .orderColumns = Clothing::clothingOrderColumns(),
        .checkedValues = checkedValues(),
    };
}
