#include "filled_columns.h"

#include "check_digits.h"
#include "ean_of_code.h"
#include "json_flag.h"
#include "product_card.h"

#include <QDate>
#include <QHash>
#include <QRegularExpression>

#include <algorithm>

namespace
{
using Part = LabelAttribute::Part;

constexpr qsizetype mostColumns = 95;

/// Attributes that have several values come several times, each with a column.
struct Attribute {
    QString key;
    QString name;
    QString value;
    QString unit;
};

QList<Attribute> attributesOf(const Json &card)
{
    QList<Attribute> attributes;
    QHash<QString, int> times;
    const Json &nodes = memberOf(card, "good_attrs");
    for (const Json &node : nodes.is_array() ? nodes : Json::array()) {
        const QString name = textOf(node, "attr_name");
        const QString id = textOf(node, "attr_id");
        const QString key = id.isEmpty() ? name : id;
        const int time = times[key]++;
        attributes << Attribute{time == 0 ? key : key + '#' + QString::number(time), name,
                                textOf(node, "attr_value"), textOf(node, "attr_value_type")};
    }
    return attributes;
}

/// A permit's value is its number, ":::" and its date as yyyy-mm-dd.
QString partOf(const Attribute &attribute, Part part)
{
    const qsizetype end = attribute.value.indexOf(":::");
    switch (part) {
    case Part::Value:
        return attribute.value;
    case Part::Unit:
        return attribute.unit;
    case Part::PermitNumber:
        return attribute.value.left(std::max<qsizetype>(end, 0));
    case Part::PermitDate:
        return end < 0 ? QString()
                       : QDate::fromString(attribute.value.mid(end + 3, 10), Qt::ISODate)
                             .toString("dd.MM.yyyy");
    }
    return {};
}

/// What catalogueCardTitles() name. Labels can't.
GridModel::Row ofCardItself(const Json &card)
{
    const QString kind = isTrue(card, "is_kit")         ? u"Комплект"_qs
                         : isTrue(card, "is_set")       ? u"Набор"_qs
                         : isTrue(card, "is_tech_gtin") ? u"Техническая карточка"_qs
                                                        : u"Единица товара"_qs;
    QString category;
    const Json &categories = memberOf(card, "categories");
    for (const Json &node : categories.is_array() ? categories : Json::array()) {
        const QString name = textOf(node, "cat_name");
        if (!IsDigits(name.left(2))) // a customs heading
            category = name;
    }
    return {kind, CardStatusText(textOf(card, "good_status")),
            StatusListText(textOf(card, "good_detailed_status")), textOf(card, "good_id"),
            category};
}

/// Without the variable that stands behind it.
QString bareTitle(const QString &title)
{
    static const QRegularExpression variable(" (\\([0-9]+\\)|\\[Pr[0-9]+\\])$");
    return QString(title).remove(variable);
}
} // namespace

FilledColumns::FilledColumns(const QList<LabelAttribute> &places, const QList<CodeColumn> &present,
                             const Cards &cards)
    : m_hasPlaces(!places.isEmpty())
{
    if (m_hasPlaces)
        m_columns = {{.title = "ГТИН", .fact = &CodeFacts::gtin},
                     {.title = "Наименование", .fact = &CodeFacts::productName},
                     {.title = "Брэнд", .fact = &CodeFacts::brand}};
    else
        m_columns = {{.title = "Статус в каталоге", .fact = &CodeFacts::catalogueStatus},
                     {.title = "Наименование", .fact = &CodeFacts::productName}};
    for (const LabelAttribute &place : places)
        m_columns << Column{
            .attribute = QString::number(place.id), .part = place.part, .partTitle = place.title};
    for (const CodeColumn &column : present)
        m_kept << keep(column);
    for (const auto &[key, card] : cards)
        learn(card);
    m_columns.resize(std::min<qsizetype>(m_columns.size(), mostColumns - First));
    m_ofCardItself = int(m_columns.size());
    for (const QString &title : m_hasPlaces ? catalogueCardTitles() : QStringList())
        m_columns << Column{.title = title};
    for (int &column : m_kept) {
        if (column < 0)
            column += int(m_columns.size());
        else if (column >= m_ofCardItself)
            column = -1;
    }
}

int FilledColumns::find(const QString &attribute, Part part) const
{
    for (int i = 0; i < m_columns.size(); ++i) {
        if (m_columns.at(i).attribute == attribute && m_columns.at(i).part == part)
            return i;
    }
    return -1;
}

int FilledColumns::keep(const CodeColumn &present)
{
    for (int i = 0; present.fact && i < m_columns.size(); ++i) {
        if (m_columns.at(i).fact == present.fact)
            return i;
    }
    const QString title = bareTitle(present.title);
    if (const qsizetype place = catalogueCardTitles().indexOf(title); m_hasPlaces && place >= 0)
        return int(place - catalogueCardTitles().size()); // their columns come last
    static const QRegularExpression variable(" \\[Pr([0-9]+)\\]$");
    if (const auto match = variable.match(present.title); m_hasPlaces && match.hasMatch()) {
        const int place = labelColumn(match.captured(1).toInt()) - First;
        if (place < m_columns.size()) {
            m_columns[place].title = title;
            return place;
        }
    }
    m_columns << Column{.title = title};
    return int(m_columns.size() - 1);
}

void FilledColumns::learn(const Json &card)
{
    for (const Attribute &attribute : attributesOf(card)) {
        bool hasPlace = false;
        for (Column &column : m_columns) {
            if (column.attribute != attribute.key)
                continue;
            hasPlace = true;
            if (column.title.isEmpty())
                column.title = column.partTitle.isEmpty() ? attribute.name : column.partTitle;
        }
        if (!hasPlace) {
            const auto kept =
                std::find_if(m_columns.begin(), m_columns.end(), [&](const Column &column) {
                    return !column.fact && column.attribute.isEmpty() &&
                           column.title == attribute.name;
                });
            if (kept != m_columns.end())
                kept->attribute = attribute.key;
            else
                m_columns << Column{.attribute = attribute.key, .title = attribute.name};
        }
        const bool isPlaced = find(attribute.key, Part::Value) < 0; // a permit
        if (m_hasPlaces && !attribute.unit.isEmpty() && !isPlaced &&
            find(attribute.key, Part::Unit) < 0)
            m_columns << Column{.attribute = attribute.key, .part = Part::Unit, .title = "Тип"};
    }
}

GridModel::Row FilledColumns::cellsOf(const Json &card) const
{
    GridModel::Row cells(m_columns.size());
    if (m_hasPlaces)
        std::ranges::copy(ofCardItself(card), cells.begin() + m_ofCardItself);
    const auto put = [&](Fact fact, const QString &text) {
        for (int i = 0; i < m_columns.size(); ++i) {
            if (m_columns.at(i).fact == fact)
                cells[i] = text;
        }
    };
    put(&CodeFacts::catalogueStatus, StatusListText(textOf(card, "good_detailed_status")));
    put(&CodeFacts::productName, textOf(card, "good_name"));
    put(&CodeFacts::brand, textOf(card, "brand_name"));
    put(&CodeFacts::gtin, cardEan(card));
    for (const Attribute &attribute : attributesOf(card)) {
        for (int i = 0; i < m_columns.size(); ++i) {
            if (m_columns.at(i).attribute == attribute.key)
                cells[i] = partOf(attribute, m_columns.at(i).part);
        }
    }
    return cells;
}

GridModel::Row FilledColumns::arranged(const QStringList &texts) const
{
    GridModel::Row cells(m_columns.size());
    for (qsizetype i = 0; i < texts.size(); ++i) {
        if (m_kept.at(i) >= 0)
            cells[m_kept.at(i)] = texts.at(i);
    }
    return cells;
}

CodeLayout FilledColumns::layout() const
{
    const CodeLayout usual = codeLayout(TableContent::Catalogue);
    CodeLayout layout = usual.first(First);
    for (int i = 0; i < m_columns.size(); ++i) {
        const Column &column = m_columns.at(i);
        const int place = First + i;
        QString title = column.title;
        if (!m_hasPlaces) {
            title = column.fact ? usual.at(place).title : titleWithVariable(title, place);
        } else if (!title.isEmpty() && column.fact != &CodeFacts::gtin && i < m_ofCardItself) {
            if (title == "Количество единиц употребления в потребительской упаковке")
                title = "В упаковке";
            title += QString(" [Pr%1]").arg(place - labelColumn(0));
        }
        layout << CodeColumn{.fact = column.fact, .title = title, .isAnswer = true};
    }
    return layout;
}

QString cardEan(const Json &card)
{
    const Json &numbers = memberOf(card, "identified_by");
    if (!numbers.is_array() || numbers.empty() || textOf(numbers.front(), "type") != "gtin")
        return {};
    return eanOf(textOf(numbers.front(), "value").rightJustified(13, '0'));
}
