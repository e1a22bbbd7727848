#pragma once

#include "catalogue_card.h"

#include <QDate>
#include <QMap>
#include <QStringList>

#include <functional>

class OperatorExchange;
class QWidget;
struct ProductGroup;

// What the catalogue workbench has to know of a product group. There is one window, one table, one
// sender and one reader; they ask this description and never for the group's name. Whoever adds a
// group writes a folder with its description and lists, and no line of the workbench.

/// A column of the table of composed cards, in the table's order.
struct TableColumn {
    CardField field = {}; ///< empty: the column stands there for older files only
    QString title = {};
    bool onlyWhenFilled = false; ///< hidden and without title while no card has a value
    bool isDate = false;
    /// In workbooks of older versions. Of columns that shared one, their order tells which is which.
    QString olderTitle = {};
};

/// How a value travels in the catalogue's "good_attrs".
enum class AttributeCodec {
    Text,
    TypedText,   ///< with "attr_value_type" out of `type`
    GroundsText, ///< with the type "ДА"
    Permit,      ///< number ":::" yyyy-mm-dd; the date is in `type`
    Country      ///< two letters here; the catalogue may answer with a name
};

/// Where an attribute goes, and comes from.
enum class AttributeUse {
    Sent,     ///< with a table's cards and with the editor's, and read
    ByTable,  ///< the same, only with a table's cards
    ByEditor, ///< only with the editor's
    OnlyRead  ///< the full name for example, which the head of a card has as well
};

struct CardAttribute {
    int id = 0;
    CardField field = {};
    AttributeCodec codec = AttributeCodec::Text;
    CardField type = {};    ///< what the codec needs besides `field`
    bool evenEmpty = false; ///< new cards send it without a value too
    AttributeUse use = AttributeUse::Sent;
    /// The editor's feed has its own order: there this one stands before the attribute with that
    /// id.
    int editorBefore = 0;
    /// The attribute belongs to some cards only, of linen for example. All, when there is none.
    std::function<bool(const CatalogueCard &)> when = {};
    /// Whether new cards like this one are complete without it, though `evenEmpty`.
    std::function<bool(const CatalogueCard &)> mayLack = {};
};

/// How the editor shows a value.
enum class FieldControl {
    Text,
    Memo,
    Tick,      ///< "ДА" or "НЕТ"
    Date,      ///< may be empty, and keeps what is no date as it was written
    Choice,    ///< only what the list has
    Suggestion ///< anything; the list helps
};
inline const QString Yes = QStringLiteral("ДА");
inline const QString No = QStringLiteral("НЕТ");

/// What can be typed.
enum class Keys {
    Any,
    Digits,
    Decimal,     ///< a number with a comma
    DecimalPoint ///< the same with a point
};

/// What of a chosen entry is the card's value. An entry stands for a value only if it gives exactly
/// that value.
enum class EntryValue {
    Whole,
    UpToColon,   ///< "95" of "95: (690 кг)"
    TenDigits,   ///< a customs code in front of its description
    FirstTwelve, ///< a longer code with its points, "32.50.50.190"
    CountryCode, ///< "RU" of "643: РОССИЯ (RU|RUS)"
};

/// Stands behind a control and helps to fill it.
struct FieldButton {
    QString objectName = {};
    QString text = {}; ///< none: there is no button
    QString hint = {};
    /// Asks a service and the user for the field's value, and tells him why there is none. A
    /// customs code needs no such function: its button opens the group's tree.
    std::function<std::optional<QString>(QWidget &window, OperatorExchange &,
                                         const CatalogueCard &)>
        find = {};
};

struct EditorField {
    CardField field = {};
    QString objectName = {}; ///< of its control, "acbPercent"
    QString caption = {};
    QString hint = {};
    FieldControl control = FieldControl::Text;
    QString preset = {}; ///< of a new card
    /// What is offered; may depend on the card (kinds of a heading, categories of a code). When the
    /// user changes what it depends on, a value that is no longer offered gives way.
    std::function<QStringList(const CatalogueCard &)> list = {};
    /// The entry that it gives way to; the list's first when there is none.
    std::function<QString(const CatalogueCard &)> usual = {};
    QStringList proposed = {};   ///< while the user types, where that isn't `list`
    bool foundByAnyPart = false; ///< proposals needn't begin with what is typed
    EntryValue entryValue = EntryValue::Whole;
    bool besidePrevious = false; ///< in the row of the field before it
    QString unit = {};           ///< stands behind the control
    bool unitInValue = false;    ///< the card has "15%" where the user types 15
    bool capitals = false;       ///< what is typed becomes upper case
    Keys keys = Keys::Any;
    int maxLength = 0;        ///< 0: any
    QString placeholder = {}; ///< shown while the field is empty
    FieldButton button = {};
    /// The field stands on the tab "Дополнительные реквизиты", in the group box with this title.
    QString box = {};
    bool forSets = false; ///< cards of sets have it too
    /// Only helps to fill the others: no table and no catalogue keeps it.
    bool isAid = false;
    /// The catalogue has no attribute for it.
    bool onlyInTable = false;
    /// Whether cards like this one have the field. All, when there is none. Two controls may serve
    /// one value for different cards.
    std::function<bool(const CatalogueCard &)> when = {};
};

/// A check box of the settings that says what the built name contains.
struct NamingOption {
    QString key = {};        ///< in the settings and for the group's `buildName`, "BrandNK"
    QString objectName = {}; ///< "cbBrand"
    QString caption = {};
    bool preset = true;
    std::optional<bool> standard = {}; ///< what "Стандартные настройки" sets, if not the preset
};
struct Naming {
    QMap<QString, bool> options; ///< by key
    QString prefix;
    QString ending;

    bool operator[](const char *key) const { return options.value(QString::fromLatin1(key)); }
};

/// What keeps a card from being added or sent.
struct CardFault {
    CardField field = {}; ///< gets the focus
    QString message = {};
    bool afterGtin = false; ///< told when the card has its GTIN
};

/// A column of the workbook that the catalogue takes cards from.
struct UploadColumn {
    CardField field = {};
    QString title = {};
    QString id = {}; ///< of the attribute
    QString description = QStringLiteral("Текстовое значение");
    bool isType = false; ///< the next column has its value
};

/// A value that may only be one of a list, when a client's order is checked.
struct CheckedValue {
    CardField field = {};
    std::function<QStringList(const CatalogueCard &)> list = {};
    QString message = {};  ///< before the strange values
    QString advice = {};   ///< after them
    QString fileName = {}; ///< beside the program; lists the strange values
};

/// A text in the list of the participant's goods, by the member that the operator's answers have
/// for its column.
struct GoodsText {
    const char *member = "";
    CardField field = {};
    std::function<QString(const CatalogueCard &)> text = {}; ///< where it isn't just the value
};

/// The ten digits.
QString wholeCustomsCode(const CatalogueCard &card);

struct WorkbenchGroup {
    QString key = {}; ///< of the ProductGroup: "tires", "lp", "lp3v"

    // The table
    /// The columns for a table whose first card is this one: linen has others than clothing.
    std::function<QVector<TableColumn>(const CatalogueCard &)> columns = {};

    // The editor
    /// In the order of the list "Товар:".
    QVector<CardKind> kinds = {CardKind::Unit, CardKind::Set, CardKind::Technical};
    QVector<EditorField> fields = {};
    QStringList headings = {}; ///< "4011: Шины и покрышки ..."
    QString setHeading = {};   ///< chosen when a set is begun; "" leaves the one that is chosen
    bool setsInTable = false;  ///< else a set is only sent alone
    /// "Описывать не обязательные реквизиты" stands before the second tab.
    bool optionalSwitch = false;
    bool nameAlwaysEditable = false;
    /// The user can look at the picture and at the packages that a card of the catalogue has.
    bool showsPackaging = false;
    /// A button beside the GTIN fills the fields with the card that has it, whosever it is.
    bool fillsByGtin = false;
    /// Of a card copied from another producer's; none keeps the one that he made.
    std::optional<CardKind> copyKind = CardKind::Technical;
    /// Above the fields of a card copied from another producer's.
    QString copyTitle = QStringLiteral("Техническая карточка");

    // The settings
    bool choosesBatch = false;             ///< how many cards a request for attributes has
    QDate markedSince = QDate(2020, 1, 1); ///< cards are asked for from then on, as a rule
    QDate standardSince = {}; ///< what "Стандартные настройки" sets, if not that date

    // The name
    QVector<NamingOption> naming = {};
    QString prefix = {}; ///< preset of "Текст в начале наименования: "; "" for none
    bool hasEnding = false; ///< "Текст в конце наименования: ", empty at first
    bool namingPerGroup = false; ///< stored for the group, not for the participant
    std::function<QString(const CatalogueCard &, const Naming &)> buildName = {};

    // Rules
    /// Tests a card, in a table as in the editor. The user sees which rows have faults, and they
    /// are not sent. GTINs, permits and the kind are tested for all groups alike.
    std::function<std::optional<CardFault>(const CatalogueCard &)> checkRow = {};
    /// The user gave `changed` another value: what no list can tell of the rest follows. New cards
    /// get a sample's values where `composing`, that is while the table doesn't show the
    /// catalogue's cards. For a card that was loaded `changed` is empty: then only aids may be
    /// filled in.
    std::function<void(CatalogueCard &, CardField changed, bool composing)> react = {};
    /// Whether both may stand in one table; a text for the user when not.
    std::function<QString(const CatalogueCard &inTable, const CatalogueCard &added)> mayJoin = {};
    /// Puts the cards right before they are sent. The questions are put to the user; the cards go
    /// when he says yes to all. What mustn't be sent at all `checkRow` tells.
    std::function<QStringList(QVector<CatalogueCard> &)> prepare = {};

    // The catalogue
    QVector<CardAttribute> attributes = {}; ///< in the order in which they are sent
    /// The customs code as the head of a card has it.
    std::function<QString(const CatalogueCard &)> tnved = wholeCustomsCode;
    std::function<QString(const QString &name)> categoryId = {}; ///< "" for an unknown one
    bool sendsCategories = false;
    int mostCards = 500; ///< that a table may send at once
    /// The producer's own key goes along with the operator token, not in its place.
    bool keyBesideToken = false;
    /// Asked when a card has no GTIN; %1 is "товара", "комплекта" or "набора".
    QString gtinWanted =
        QStringLiteral("Для создания (редактирования) %1 необходимо указать ГТИН.");
    /// What the list of the participant's goods tells of a card, besides what it tells of all.
    QVector<GoodsText> goodsTexts = {};
    /// The list of cards tells all of a card's detailed statuses, not only the first.
    bool listsAllStatuses = false;
    /// The hidden look-up in the register of permits asks for a certificate, not a declaration.
    bool looksUpCertificates = false;
    /// After all waiting cards were signed, their attributes are read.
    bool readsSignedCards = false;

    // Workbooks
    bool keyInFileNames = false; ///< that are offered for them
    /// Puts right what older versions wrote otherwise, when a workbook is opened.
    std::function<void(CatalogueCard &)> readOlderSpelling = {};
    /// Those headings whose cards the catalogue takes as a workbook, and what it has.
    QStringList uploadHeadings = {};
    std::function<QVector<UploadColumn>(const CatalogueCard &)> uploadColumns = {};
    bool refusesUploadTemplates = false; ///< when they are opened; cards can't be made of them
    /// What a client's order of codes lists, column by column.
    QVector<CardField> orderColumns = {};
    QVector<CheckedValue> checkedValues = {};
};

/// A field's list that is the same for all cards.
std::function<QStringList(const CatalogueCard &)> fixedList(const QStringList &entries);

/// Groups with a workbench, tyres first.
const QVector<WorkbenchGroup> &workbenchGroups();
/// Nothing when the group has none yet.
const WorkbenchGroup *workbenchOf(const QString &key);

const ProductGroup &productGroupOf(const WorkbenchGroup &group);

/// The attributes in the order in which a feed has them: `ByTable` or `ByEditor`.
QVector<CardAttribute> sentAttributes(const WorkbenchGroup &group, AttributeUse by);
