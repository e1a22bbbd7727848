#include "card_json.h"

#include "check_digits.h"
#include "countries.h"
#include "dates.h"
#include "json_object_text.h"
#include "product_card.h"

using namespace CardFields;

namespace
{
constexpr int SetAttribute = 23768;
constexpr int HeadingAttribute = 3959;
constexpr int CustomsCodeAttribute = 13933;
const QString PermitSeparator = ":::";

/// A text that the catalogue takes as a number; nothing when it is none.
std::optional<Json> number(const QString &text)
{
    bool isNumber = false;
    const qulonglong value = text.trimmed().toULongLong(&isNumber);
    return isNumber && IsDigits(text.trimmed()) ? std::optional<Json>(value) : std::nullopt;
}

/// Writes the attributes of a card behind each other: a table has hundreds of thousands of them.
class AttributeList
{
public:
    explicit AttributeList(QByteArray &bytes)
        : m_bytes(bytes)
    {
    }

    void add(int id, const QString &value, const std::optional<QString> &type = {})
    {
        if (!std::exchange(m_isEmpty, false))
            m_bytes += ',';
        JsonObjectText json(m_bytes);
        json.add("attr_id", id);
        json.add("attr_value", value);
        if (type)
            json.add("attr_value_type", *type);
    }

private:
    QByteArray &m_bytes;
    bool m_isEmpty = true;
};

void addAttribute(AttributeList &list, const CardAttribute &attribute, const CatalogueCard &card)
{
    const QString value = card[attribute.field].trimmed();
    if (value.isEmpty() && !attribute.evenEmpty)
        return;
    switch (attribute.codec) {
    case AttributeCodec::TypedText:
        list.add(attribute.id, value, card[attribute.type].trimmed());
        break;
    case AttributeCodec::GroundsText:
        list.add(attribute.id, value, "ДА");
        break;
    case AttributeCodec::Permit:
        // A permit without its date is worth nothing to the catalogue.
        if (const std::optional<QDate> date = toDate(card[attribute.type]))
            list.add(attribute.id, value + PermitSeparator + date->toString(Qt::ISODate));
        break;
    case AttributeCodec::Text:
    case AttributeCodec::Country:
        list.add(attribute.id, value);
        break;
    }
}

void appendAttributes(QByteArray &bytes, const QVector<CardAttribute> &attributes,
                      const CatalogueCard &card)
{
    AttributeList list(bytes);
    for (const CardAttribute &attribute : attributes) {
        if (!attribute.when || attribute.when(card))
            addAttribute(list, attribute, card);
    }
}

void addCategories(Json &json, const CatalogueCard &card, const WorkbenchGroup &group,
                   FeedSource source)
{
    if (!group.sendsCategories || card[Category].trimmed().isEmpty())
        return;
    const std::optional<Json> id = number(group.categoryId(card[Category].trimmed()));
    // A table's category that has no id goes as an empty list, which clears the old one.
    if (id || source == FeedSource::Table)
        json["categories"] = id ? Json::array({*id}) : Json::array();
}

/// What the card is; null when the catalogue can't take the id for a number.
Json headJson(const CatalogueCard &card, CardKind kind, const WorkbenchGroup &group,
              FeedSource source, int moderation)
{
    const QString name = card[Name].trimmed();
    if (!card[GoodId].trimmed().isEmpty()) {
        const std::optional<Json> id = number(card[GoodId]);
        return id ? Json{{"good_id", *id}, {"moderation", moderation}, {"good_name", name}}
                  : Json();
    }
    Json json = Json::object();
    if (kind == CardKind::Kit)
        json["is_kit"] = 1;
    if (kind == CardKind::Set)
        json["is_set"] = 1;
    if (kind == CardKind::Technical)
        json["is_tech_gtin"] = 1;
    else
        json["gtin"] = card[Gtin].trimmed();
    json["moderation"] = moderation;
    json["tnved"] = group.tnved(card);
    json["brand"] = card[Brand].trimmed();
    addCategories(json, card, group, source);
    json["good_name"] = name;
    return json;
}

/// The components of a set; null when a quantity is no number.
Json componentsJson(const QVector<SetComponent> &components)
{
    Json list = Json::array();
    for (const SetComponent &component : components) {
        const std::optional<Json> quantity = number(component.quantity);
        if (!quantity)
            return {};
        list.push_back({{"quantity", *quantity}, {"gtin", component.gtin.trimmed()}});
    }
    return list;
}

CardFeed refused(const CatalogueCard &card, const QString &why)
{
    return {
        .body = {},
        .fault =
            QString("Карточка \"%1\" не может быть отправлена: %2").arg(card[Name].trimmed(), why)};
}

CardKind kindOf(const Json &answer)
{
    CardKind kind = CardKind::Unit;
    if (textOf(answer, "is_kit") == "true")
        kind = CardKind::Kit;
    if (textOf(answer, "is_set") == "true")
        kind = CardKind::Set;
    if (textOf(answer, "is_tech_gtin") == "true")
        kind = CardKind::Technical;
    return kind;
}

/// The category that the group knows; else the last one that isn't a mere number.
QString categoryOf(const Json &answer, const WorkbenchGroup &group)
{
    QString known;
    QString last;
    for (const Json &category : memberOf(answer, "categories")) {
        const QString name = textOf(category, "cat_name");
        if (name.isEmpty() || IsDigits(name.left(2)))
            continue;
        last = name;
        if (group.categoryId && !group.categoryId(name).isEmpty())
            known = name;
    }
    return known.isEmpty() ? last : known;
}

void readPermit(const QString &value, const CardAttribute &attribute, CatalogueCard &card)
{
    const qsizetype end = value.indexOf(PermitSeparator);
    if (end < 0) {
        card.set(attribute.field, value);
        return;
    }
    card.set(attribute.field, value.left(end));
    const QString day = value.mid(end + PermitSeparator.size()).left(10);
    const QDate date = QDate::fromString(day, Qt::ISODate);
    card.set(attribute.type, date.isValid() ? dateText(date) : QString());
}

void readAttribute(const Json &json, const CardAttribute &attribute, CatalogueCard &card)
{
    const QString value = textOf(json, "attr_value");
    switch (attribute.codec) {
    case AttributeCodec::Permit:
        readPermit(value, attribute, card);
        return;
    case AttributeCodec::Country:
        card.set(attribute.field, countryCode(value));
        return;
    case AttributeCodec::TypedText:
        card.set(attribute.type, textOf(json, "attr_value_type"));
        break;
    case AttributeCodec::Text:
    case AttributeCodec::GroundsText:
        break;
    }
    card.set(attribute.field, value);
}

/// The value of the first attribute with that id.
QString firstAttribute(const Json &attributes, int id)
{
    for (const Json &json : attributes) {
        if (textOf(json, "attr_id") == QString::number(id))
            return textOf(json, "attr_value").trimmed();
    }
    return {};
}
} // namespace

CardFeed cardFeed(const QVector<CatalogueCard> &cards, const WorkbenchGroup &group,
                  FeedSource source, bool moderation)
{
    const bool ownOrder = source == FeedSource::Editor && !group.editorAttributes.isEmpty();
    const QVector<CardAttribute> &attributes =
        ownOrder ? group.editorAttributes : group.tableAttributes;
    // Written card by card: a tree of them all costs several times as much.
    constexpr qsizetype usualCard = 2000;
    QByteArray body;
    body.reserve(cards.size() * usualCard);
    body += '[';
    for (const CatalogueCard &card : cards) {
        if (card.unread)
            return refused(card, "её реквизиты не получены из каталога");
        const std::optional<CardKind> kind = card.kind();
        const bool isOurKind = kind && group.kinds.contains(*kind);
        if (!isOurKind && card[GoodId].trimmed().isEmpty())
            return refused(card, "не указан признак карточки");
        Json json =
            headJson(card, kind.value_or(CardKind::Technical), group, source, moderation ? 1 : 0);
        if (json.is_null())
            return refused(card, "Id в каталоге должен быть числом");
        if (kind == CardKind::Set && source == FeedSource::Editor) {
            Json components = componentsJson(card.components);
            if (components.is_null())
                return refused(card, "количество в наборе должно быть числом");
            json["set_gtins"] = std::move(components);
            json["good_attrs"] = Json::array({Json{{"attr_id", SetAttribute}, {"attr_value", 1}}});
        }
        if (body.size() > 1)
            body += ',';
        appendJson(body, json);
        if (!json.contains("good_attrs")) {
            body.chop(1); // the closing brace
            body += ",\"good_attrs\":[";
            appendAttributes(body, attributes, card);
            body += "]}";
        }
    }
    body += ']';
    return {.body = body, .fault = {}};
}

CatalogueCard readCard(const Json &answer, const WorkbenchGroup &group)
{
    CatalogueCard card;
    const Json &attributes = memberOf(answer, "good_attrs");
    card.set(GoodId, textOf(answer, "good_id"));
    card.set(Status, CardStatusText(textOf(answer, "good_status")));
    card.set(Name, textOf(answer, "good_name"));
    card.set(Brand, textOf(answer, "brand_name"));
    card.set(Kind, cardKindText(kindOf(answer)));
    card.set(Category, categoryOf(answer, group));
    const Json &identifiers = memberOf(answer, "identified_by");
    if (identifiers.is_array() && !identifiers.empty())
        card.set(Gtin, textOf(identifiers.front(), "value"));

    // The heading first: it decides which attributes the card has.
    const QString heading = firstAttribute(attributes, HeadingAttribute);
    card.set(Heading, heading.isEmpty() ? firstAttribute(attributes, CustomsCodeAttribute).left(4)
                                        : heading.left(4));
    for (const Json &json : attributes) {
        const QString id = textOf(json, "attr_id");
        for (const CardAttribute &attribute : group.tableAttributes) {
            if (id == QString::number(attribute.id) && (!attribute.when || attribute.when(card)))
                readAttribute(json, attribute, card);
        }
        for (const CardAttribute &attribute : group.readAttributes) {
            if (id == QString::number(attribute.id) && card[attribute.field].isEmpty())
                readAttribute(json, attribute, card);
        }
    }
    if (card.kind() == CardKind::Set) {
        for (const Json &component : memberOf(answer, "set_gtins"))
            card.components << SetComponent{
                textOf(component, "gtin"), textOf(component, "quantity"), {}};
    }
    return card;
}
