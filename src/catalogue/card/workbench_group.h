#pragma once

#include "catalogue_card.h"

#include <QMap>
#include <QStringList>

#include <functional>

// What the catalogue workbench has to know of a product group. There is one window, one table, one
// sender and one reader; they ask this description and never for the group's name. Whoever adds a
// group writes a folder with its description and lists, and no line of the workbench.

/// A column of the table of composed cards, in the table's order.
struct TableColumn {
    CardField field = {}; ///< empty: the column stands there for older files only
    QString title = {};
    bool onlyWhenFilled = false; ///< hidden and without title while no card has a value
    bool isDate = false;
};

/// How a value travels in the catalogue's "good_attrs".
enum class AttributeCodec {
    Text,
    TypedText,   ///< with "attr_value_type" out of `type`
    GroundsText, ///< with the type "ДА"
    Permit,      ///< number ":::" yyyy-mm-dd; the date is in `type`
    Country      ///< two letters here; the catalogue may answer with a name
};

struct CardAttribute {
    int id = 0;
    CardField field = {};
    AttributeCodec codec = AttributeCodec::Text;
    CardField type = {};    ///< what the codec needs besides `field`
    bool evenEmpty = false; ///< sent without a value too
    /// The attribute belongs to some cards only, of linen for example. All, when there is none.
    std::function<bool(const CatalogueCard &)> when = {};
};

/// How the editor shows a value.
enum class FieldControl {
    Text,
    Choice,    ///< only what the list has
    Suggestion ///< anything; the list helps
};

/// What of a chosen entry is the card's value. The entry is found again as the first that begins
/// with the value.
enum class EntryValue {
    Whole,
    UpToColon,   ///< "95" of "95: (690 кг)"
    TenDigits,   ///< the code in front of its description
    CountryCode, ///< "RU" of "643: РОССИЯ (RU|RUS)"
};

struct EditorField {
    CardField field = {};
    QString objectName = {}; ///< of its control, "acbPercent"
    QString caption = {};
    QString hint = {};
    FieldControl control = FieldControl::Text;
    QString preset = {};
    /// What is offered; may depend on the card (kinds of a heading, categories of a code).
    std::function<QStringList(const CatalogueCard &)> list = {};
    QStringList proposed = {}; ///< while the user types, where that isn't `list`
    EntryValue entryValue = EntryValue::Whole;
    /// What the field shows for a card that says nothing of it; for a choice that no card stores.
    std::function<QString(const CatalogueCard &)> derived = {};
    bool changesOthers = false;  ///< `react` is to be told of it
    bool besidePrevious = false; ///< in the row of the field before it
    QString unit = {};           ///< stands behind the control
    bool capitals = false;       ///< what is typed becomes upper case
    int maxLength = 0;           ///< 0: any
    bool optional = false;       ///< on the tab "Дополнительные реквизиты"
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
};
struct Naming {
    QMap<QString, bool> options; ///< by key
    QString prefix;

    bool operator[](const char *key) const { return options.value(QString::fromLatin1(key)); }
};

/// What keeps a card from being added or sent.
struct CardFault {
    CardField field = {}; ///< gets the focus
    QString message = {};
    bool afterGtin = false; ///< told when the card has its GTIN
};

/// What has to be said before a table is sent.
struct TableFinding {
    QString message = {};
    bool mayGoOn = false; ///< a question, else a refusal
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

/// Texts and pauses of a group that differ from the usual ones.
struct FeedWording {
    QString moderationFailure = QStringLiteral(" при отправке на модерацию. ");
    QString draftFailure = QStringLiteral(" при сохранении черновиков. ");
    QString emptyAnswer =
        QStringLiteral("Пришел пустой ответ при создании карточек. Попробуйте позже");
    /// Said when the catalogue doesn't answer; the failure's own text when this is empty.
    QString noAnswer = QStringLiteral(
        "Национальный каталог не доступен или отсутствует интернет. Попробуйте позже");
};

struct WorkbenchGroup {
    QString key = {}; ///< of the ProductGroup: "tires", "lp", "lp3v"

    // The table
    /// The columns for a table whose first card is this one: linen has others than clothing.
    std::function<QVector<TableColumn>(const CatalogueCard &)> columns = {};

    // The editor
    QVector<CardKind> kinds = {}; ///< in the order of the list "Товар:"
    QVector<EditorField> fields = {};
    QStringList brands = {};   ///< proposed while one is typed
    QStringList headings = {}; ///< "4011: Шины и покрышки ..."
    int firstHeading = 0;      ///< chosen at first
    int setHeading = 0;        ///< chosen when a set is begun
    /// "Описывать не обязательные реквизиты" stands before the second tab.
    bool optionalSwitch = false;
    bool nameAlwaysEditable = false;
    QString brandCaption = QStringLiteral("Товарный &знак: ");
    /// Above the fields of a card copied from another producer's.
    QString copyTitle = QStringLiteral("Техническая карточка");
    bool hasCountry = true;

    // The settings
    bool choosesBatch = false; ///< how many cards a request for attributes has

    // The name
    QVector<NamingOption> naming = {};
    QString prefix = {}; ///< preset of "Текст в начале наименования: "; "" for none
    bool namingPerGroup = false; ///< stored for the group, not for the participant
    std::function<QString(const CatalogueCard &, const Naming &)> buildName = {};

    // Rules
    /// Tests what is the group's own; name, brand and GTIN are tested by the workbench.
    std::function<std::optional<CardFault>(const CatalogueCard &)> check = {};
    /// Tests a card of a table. The user sees which rows have faults, and they are not sent. Where
    /// there is none, `prepare` tests the table as a whole.
    std::function<std::optional<CardFault>(const CatalogueCard &)> checkRow = {};
    /// The user gave `changed` another value: the rest of the card follows. New cards get a
    /// sample's values where `composing`, that is while the table doesn't show the catalogue's
    /// cards. Not called while a card is loaded.
    std::function<void(CatalogueCard &, CardField changed, bool composing)> react = {};
    /// Whether both may stand in one table; a text for the user when not.
    std::function<QString(const CatalogueCard &inTable, const CatalogueCard &added)> mayJoin = {};
    /// Puts the cards right before they are sent, and tells what is wrong with them.
    std::function<QVector<TableFinding>(QVector<CatalogueCard> &)> prepare = {};

    // The catalogue
    /// What is sent, in this order, of a table's cards and of the one in the editor.
    QVector<CardAttribute> tableAttributes = {};
    QVector<CardAttribute> editorAttributes = {}; ///< the table's, when there are none
    /// What is read besides `tableAttributes`, the full name for example.
    QVector<CardAttribute> readAttributes = {};
    std::function<QString(const CatalogueCard &)> tnved = {};    ///< as the head of a card has it
    std::function<QString(const QString &name)> categoryId = {}; ///< "" for an unknown one
    bool sendsCategories = false;
    FeedWording wording = {};
    /// Asked when a card has no GTIN; %1 is "товара", "комплекта" or "набора".
    QString gtinWanted =
        QStringLiteral("Для создания (редактирования) %1 необходимо указать ГТИН.");
    /// The card's line in the list of the participant's goods, after number and GTIN: a text for
    /// each column that the group's cards have there.
    std::function<QStringList(const CatalogueCard &, const QString &inn)> listLine = {};
    /// Cards of the participant are the group's when their customs code begins so.
    QStringList customsPrefixes = {};
    /// After all waiting cards were signed, their attributes are read.
    bool readsSignedCards = false;

    // Workbooks
    /// Those headings whose cards the catalogue takes as a workbook, and what it has.
    QStringList uploadHeadings = {};
    std::function<QVector<UploadColumn>(const CatalogueCard &)> uploadColumns = {};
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
