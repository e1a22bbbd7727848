/*
 * Translates cards to the catalogue's JSON and back. cardFeed first refuses a batch with an
 * unsendable card, then writes card after card straight into one byte array: the head, and either
 * the group's attributes or the pieces of a set. readCard goes the other way and fills a new card
 * from an answer. Both follow the group's list of attributes, whose conditions look at the card. A
 * card with an id in the catalogue counts as known, and less is sent of it, so that gaps in a
 * table don't overwrite what is published.
 */
#include "card_json.h"

#include "check_digits.h"
#include "countries.h"
#include "dates.h"
#include "json_flag.h"
#include "json_object_text.h"
#include "operator_dictionaries.h"
#include "product_card.h"
#include "product_group.h"
#include "set_card.h"

#include <algorithm>

using namespace CardFields;

namespace
{
constexpr int HeadingAttribute = 3959;
constexpr int CustomsCodeAttribute = 13933;
constexpr int SetContentsAttribute = 16271;
constexpr int SetQuantityAttribute = 23821;
constexpr int PackageAttribute = 4424;
const QString PermitSeparator = ":::";
constexpr qsizetype UsualCard = 2000; // bytes

/// A text that the catalogue takes as a number, as JSON has it; empty when it is none.
QByteArray number(const QString &text)
{
    // Writing the parsed value instead of the text drops leading zeros, which JSON doesn't allow:
    // " 007 " becomes 7. A text too big for 64 bits counts as no number.
    const QString digits = text.trimmed();
    bool isNumber = false;
    const qulonglong value = digits.toULongLong(&isNumber);
    return isNumber && IsDigits(digits) ? QByteArray::number(value) : QByteArray();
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
        // The first call finds true and writes no comma; the exchange leaves false for those that
        // follow. The comma has to go in before json is made, since both write to the same bytes.
        if (!std::exchange(m_isEmpty, false))
            m_bytes += ',';
        JsonObjectText json(m_bytes);
        json.add("attr_id", id);
        json.add("attr_value", value);
        if (type)
            json.add("attr_value_type", *type);
    }

    // Separate from add, so that the value is written as a number and not as a quoted text.
    void addNumber(int id, int value)
    {
        if (!std::exchange(m_isEmpty, false))
            m_bytes += ',';
        JsonObjectText json(m_bytes);
        json.add("attr_id", id);
        json.add("attr_value", value);
    }

private:
    // Not owned: the array must outlive the list, and nothing else may be appended between two
    // attributes.
    QByteArray &m_bytes;
    bool m_isEmpty = true;
};

void addAttribute(AttributeList &list, const CardAttribute &attribute, const CatalogueCard &card)
{
    const bool isKnown = !card[GoodId].trimmed().isEmpty();
    // Memos have several lines; the catalogue takes one, and no backslash.
    QString value = card[attribute.field].trimmed();
    // The scan spares ordinary values three replacements. A Windows line end becomes two spaces,
    // since both of its characters are replaced.
    if (std::any_of(value.cbegin(), value.cend(), [](QChar c) { return c < u' ' || c == u'\\'; }))
        value.replace(u'\n', u' ').replace(u'\r', u' ').replace(u'\\', u'/');
    // What a table doesn't say of a published card must not wipe out what the catalogue has.
    if (value.isEmpty() && (isKnown || !attribute.evenEmpty))
        return;
    // What attribute.type refers to depends on the codec: the field of the unit for a typed text,
    // the field of the date for a permit.
    switch (attribute.codec) {
    case AttributeCodec::TypedText: {
        const QString type = card[attribute.type].trimmed();
        // A known card without a unit goes out without attr_value_type, which leaves the
        // catalogue's unit alone; a new card sends the unit even when it is empty.
        list.add(attribute.id, value,
                 type.isEmpty() && isKnown ? std::nullopt : std::optional(type));
        break;
    }
    case AttributeCodec::GroundsText:
        list.add(attribute.id, value, "ДА");
        break;
    // A number "А1" with the date 1 May 2024 is sent as "А1:::2024-05-01", the form that
    // readPermit takes apart again.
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

QByteArray attributesJson(const QVector<CardAttribute> &attributes, const CatalogueCard &card)
{
    QByteArray bytes;
    bytes.reserve(UsualCard);
    bytes += '[';
    AttributeList list(bytes);
    for (const CardAttribute &attribute : attributes) {
        // An attribute without a condition applies to any card. The test is needed, as calling an
        // empty function would throw.
        if (!attribute.when || attribute.when(card))
            addAttribute(list, attribute, card);
    }
    bytes += ']';
    return bytes;
}

void addCategories(JsonObjectText &json, const CatalogueCard &card, const WorkbenchGroup &group)
{
    // A group that sends categories must have categoryId, which is called here without a test.
    if (!group.sendsCategories || card[Category].trimmed().isEmpty())
        return;
    const QByteArray id = number(group.categoryId(card[Category].trimmed()));
    // The id is written raw, so a category that yields no number is left out rather than breaking
    // the JSON.
    if (!id.isEmpty())
        json.addJson("categories", '[' + id + ']');
}

/// What the card is.
void addHead(JsonObjectText &json, const CatalogueCard &card, const WorkbenchGroup &group,
             int moderation)
{
    const bool isKnown = !card[GoodId].trimmed().isEmpty();
    // The id alone identifies a known card; kind, GTIN, code, brand and category are sent only
    // when the card is created. The id goes out raw, which obstacle has made possible by refusing
    // ids that aren't numbers.
    if (isKnown) {
        json.addJson("good_id", number(card[GoodId]));
    } else {
        const std::optional<CardKind> kind = card.kind();
        if (kind == CardKind::Kit)
            json.add("is_kit", 1);
        if (kind == CardKind::Set)
            json.add("is_set", 1);
        // A technical card is marked as such in place of a GTIN; kits and sets have their mark and
        // a GTIN, a plain unit just the GTIN.
        if (kind == CardKind::Technical)
            json.add("is_tech_gtin", 1);
        else
            json.add("gtin", card[Gtin].trimmed());
    }
    json.add("moderation", moderation);
    if (!isKnown) {
        json.add("tnved", group.tnved(card));
        json.add("brand", card[Brand].trimmed());
        addCategories(json, card, group);
    }
    json.add("good_name", card[Name].trimmed());
}

/// What a set has besides its pieces, or in place of them.
QByteArray setAttributes(const CatalogueCard &card, const WorkbenchGroup &group, FeedSource source)
{
    constexpr int productGroup = 23768;
    const int groupNumber = productGroupNumber(productGroupOf(group).code);
    const QString words = card[SetContents].trimmed();
    QByteArray bytes = "[";
    AttributeList list(bytes);
    // Leaves empty texts out, so that a missing description or quantity doesn't overwrite the
    // catalogue's.
    const auto addText = [&](int id, const QString &text) {
        if (!text.isEmpty())
            list.add(id, text);
    };
    // A table sends description and quantity even beside the pieces, the editor only when there
    // are no pieces to tell them.
    if (source == FeedSource::Table) {
        qulonglong total = 0;
        // Pieces of 2 and 3 give a total of 5. With no pieces, or only zeros, the total stays 0
        // and the quantity written on the card is used.
        for (const SetComponent &piece : card.components)
            total += number(piece.quantity).toULongLong();
        addText(SetContentsAttribute, words);
        list.addNumber(productGroup, groupNumber);
        addText(SetQuantityAttribute,
                total > 0 ? QString::number(total) : card[SetQuantity].trimmed());
    } else {
        list.addNumber(productGroup, groupNumber);
        if (card.components.isEmpty()) {
            addText(SetContentsAttribute, words);
            addText(SetQuantityAttribute, card[SetQuantity].trimmed());
        }
    }
    return bytes + ']';
}

QByteArray componentsJson(const QVector<SetComponent> &components)
{
    QByteArray bytes = "[";
    for (const SetComponent &component : components) {
        // More than the opening bracket means that a piece stands there already and a comma is
        // due.
        if (bytes.size() > 1)
            bytes += ',';
        JsonObjectText json(bytes);
        // Written raw, without quotes; obstacle has already refused cards with a quantity that
        // isn't a number.
        json.addJson("quantity", number(component.quantity));
        json.add("gtin", component.gtin.trimmed());
    }
    return bytes + ']';
}

/// Why the card can't be sent; "" when it can.
QString obstacle(const CatalogueCard &card, const WorkbenchGroup &group)
{
    if (card.unread)
        return "её реквизиты не получены из каталога";
    const std::optional<CardKind> kind = card.kind();
    const QString id = card[GoodId].trimmed();
    // Only a new card needs a kind, and one that the group offers: the head of a known card
    // doesn't mention it.
    if (id.isEmpty() && !(kind && group.kinds.contains(*kind)))
        return "не указан признак карточки";
    // Without this an id such as "12a" would reach the head as an empty value and spoil the JSON
    // of the whole batch.
    if (!id.isEmpty() && number(id).isEmpty())
        return "Id в каталоге должен быть числом";
    // Holds for a card without pieces too, as none_of is true of an empty list.
    const bool hasQuantities = std::none_of(
        card.components.begin(), card.components.end(),
        [](const SetComponent &component) { return number(component.quantity).isEmpty(); });
    return hasQuantities ? QString() : QString("количество в наборе должно быть числом");
}

CardKind kindOf(const Json &answer)
{
    // Later flags win over earlier ones: an answer marked both as kit and as technical is read as
    // technical. Without a flag it is a unit.
    CardKind kind = CardKind::Unit;
    if (isTrue(answer, "is_kit"))
        kind = CardKind::Kit;
    if (isTrue(answer, "is_set"))
        kind = CardKind::Set;
    if (isTrue(answer, "is_tech_gtin"))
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
        // Two leading digits are enough to skip a category, so a name that begins with a code, as
        // in "4015 Перчатки", is passed over.
        if (name.isEmpty() || IsDigits(name.left(2)))
            continue;
        last = name;
        // The loop goes on after a hit, so of several known categories the last is taken. Not
        // every group has categoryId, hence the test before the call.
        if (group.categoryId && !group.categoryId(name).isEmpty())
            known = name;
    }
    return known.isEmpty() ? last : known;
}

void readPermit(const QString &value, const CardAttribute &attribute, CatalogueCard &card,
                CardAnswer kind)
{
    const qsizetype end = value.indexOf(PermitSeparator);
    // A bare number without a date is taken only from an answer read alone, and the card's date is
    // left as it is; otherwise the permit is ignored.
    if (end < 0) {
        if (kind == CardAnswer::Alone)
            card.set(attribute.field, value);
        return;
    }
    card.set(attribute.field, value.left(end));
    // Ten characters hold an ISO date, so "2024-05-01T00:00:00" is read as "2024-05-01". A text
    // that is no date empties the field instead of keeping an old day beside a new number.
    const QString day = value.mid(end + PermitSeparator.size()).left(10);
    const QDate date = QDate::fromString(day, Qt::ISODate);
    card.set(attribute.type, date.isValid() ? dateText(date) : QString());
}

void readAttribute(const Json &json, const CardAttribute &attribute, CatalogueCard &card,
                   CardAnswer kind)
{
    const QString value = textOf(json, "attr_value");
    // Permits and countries set their fields themselves and return; the others break, to have the
    // value stored as it came below the switch.
    switch (attribute.codec) {
    case AttributeCodec::Permit:
        readPermit(value, attribute, card, kind);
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
        // The id is compared as text because textOf gives text.
        if (textOf(json, "attr_id") == QString::number(id))
            return textOf(json, "attr_value").trimmed();
    }
    return {};
}
void readPackaging(const Json &answer, const Json &attributes, CatalogueCard &card)
{
    card.set(Picture, textOf(answer, "good_img"));
    // Packages are appended, one for each attribute with that id, so a card can have several
    // levels of packing.
    for (const Json &json : attributes) {
        if (textOf(json, "attr_id") == QString::number(PackageAttribute))
            card.packages << CardPackage{textOf(json, "gtin"), textOf(json, "multiplier"),
                                         textOf(json, "level"), textOf(json, "attr_value")};
    }
}
} // namespace

CardFeed cardFeed(const QVector<CatalogueCard> &cards, const WorkbenchGroup &group,
                  FeedSource source, bool moderation)
{
    // Chosen once for the batch, as it depends on the source and not on the card; the conditions
    // of the attributes are tested later, card by card.
    const QVector<CardAttribute> attributes = sentAttributes(
        group, source == FeedSource::Editor ? AttributeUse::ByEditor : AttributeUse::ByTable);
    // Written card by card: a tree of them all costs several times as much.
    QByteArray body;
    body.reserve(cards.size() * UsualCard);
    body += '[';
    for (const CatalogueCard &card : cards) {
        // One bad card stops the whole batch: the result has only the fault and no body, so part
        // of the cards can't be sent by mistake. This also has to come before anything of the card
        // is written, because the writers below rely on its numbers being valid.
        const QString fault = obstacle(card, group);
        if (!fault.isEmpty())
            return {.fault = QString("Карточка \"%1\" не может быть отправлена: %2")
                                 .arg(card[Name].trimmed(), fault)};
        if (body.size() > 1)
            body += ',';
        JsonObjectText json(body);
        addHead(json, card, group, moderation ? 1 : 0);
        // A set doesn't send the group's attributes. Its pieces go into a member of their own,
        // left out when there are none.
        if (card.kind() == CardKind::Set) {
            if (!card.components.isEmpty())
                json.addJson("set_gtins", componentsJson(card.components));
            json.addJson("good_attrs", setAttributes(card, group, source));
        } else {
            json.addJson("good_attrs", attributesJson(attributes, card));
        }
    }
    body += ']';
    return {.body = body};
}

CatalogueCard readCard(const Json &answer, const WorkbenchGroup &group, CardAnswer kind)
{
    CatalogueCard card;
    const Json &attributes = memberOf(answer, "good_attrs");
    // Id, kind and category are set before the attributes are read, since the conditions of a
    // group may ask for them; those of medical devices depend on the category.
    card.set(GoodId, textOf(answer, "good_id"));
    card.set(Status, CardStatusText(textOf(answer, "good_status")));
    card.set(Name, textOf(answer, "good_name"));
    card.set(Brand, textOf(answer, "brand_name"));
    card.set(Kind, cardKindText(kindOf(answer)));
    card.set(Category, categoryOf(answer, group));
    const Json &identifiers = memberOf(answer, "identified_by");
    // The first identifier gives the GTIN. The check comes first because front() of an empty array
    // is undefined.
    if (identifiers.is_array() && !identifiers.empty())
        card.set(Gtin, textOf(identifiers.front(), "value"));

    // The heading first: it decides which attributes the card has.
    const QString heading = firstAttribute(attributes, HeadingAttribute);
    // Without a heading the customs code supplies it: "4015190000" gives "4015".
    card.set(Heading, heading.isEmpty() ? firstAttribute(attributes, CustomsCodeAttribute).left(4)
                                        : heading.left(4));
    // In the group's order, not in the answer's: whether a card has some depends on those before.
    for (const CardAttribute &attribute : group.attributes) {
        for (const Json &json : attributes) {
            // The condition is asked at the moment of reading, so it sees the fields filled by the
            // attributes before this one.
            if (textOf(json, "attr_id") != QString::number(attribute.id) ||
                (attribute.when && !attribute.when(card)))
                continue;
            // Ordinary attributes are taken even when empty. One that is only read must not spoil
            // a field that another attribute shares: in an answer read alone it has to bring a
            // value, otherwise it may only fill a field that is still empty.
            const bool isWanted = attribute.use != AttributeUse::OnlyRead ||
                                  (kind == CardAnswer::Alone ? !textOf(json, "attr_value").isEmpty()
                                                             : card[attribute.field].isEmpty());
            if (isWanted)
                readAttribute(json, attribute, card, kind);
        }
    }
    if (group.showsPackaging)
        readPackaging(answer, attributes, card);
    // The kind was set from the answer's flags above. The pieces are taken by readSetCard from the
    // whole answer, since they aren't among the attributes; the last member of each stays empty.
    if (card.kind() == CardKind::Set) {
        card.set(SetContents, firstAttribute(attributes, SetContentsAttribute));
        card.set(SetQuantity, firstAttribute(attributes, SetQuantityAttribute));
        for (const SetCard::Part &part : readSetCard(answer).parts)
            card.components << SetComponent{part.gtin, part.quantity, {}};
    }
    return card;
}
