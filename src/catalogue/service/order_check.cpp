#include "order_check.h"

#include "countries.h"
#include "customs_codes.h"
#include "text.h"

#include <QHash>
#include <QSet>

#include <algorithm>
#include <numeric>

using namespace CardFields;

namespace
{

void tidy(CatalogueCard &card, const WorkbenchGroup &group)
{
    for (QString &value : card.values)
        value = value.trimmed();
    if (!isBrandName(card[Brand]))
        card.set(Brand, WithoutBrand);
    card.set(Heading, card[TariffCode].left(4));
    card.set(Kind, cardKindText(CardKind::Technical));
    for (const EditorField &field : group.fields) {
        if (!field.box.isEmpty() || (field.when && !field.when(card)))
            continue;
        QString value = card[field.field];
        if (field.control == FieldControl::Choice) {
            // A fixed list: its own writing of the value, or what it begins with.
            const QStringList entries = field.list(card);
            const auto known =
                std::find_if(entries.begin(), entries.end(), [&](const QString &entry) {
                    return entry.compare(value, Qt::CaseInsensitive) == 0;
                });
            if (value.isEmpty())
                value = field.preset;
            else if (known != entries.end())
                value = *known;
        }
        card.set(field.field, field.capitals ? value.toUpper() : value);
    }
}

/// Each value once.
void note(QStringList &values, const QString &value)
{
    if (!value.isEmpty() && !values.contains(value))
        values << value;
}

QString listed(QStringList &values)
{
    values.sort(Qt::CaseInsensitive);
    return "\r\n" + values.join("  ") + "  ";
}

/// The first row whose code isn't right; -1 for none.
int firstWrong(const QVector<CatalogueCard> &cards,
               const std::function<bool(const QString &)> &isRight)
{
    const auto wrong = std::find_if(cards.begin(), cards.end(), [&](const CatalogueCard &card) {
        return !isRight(card[TariffCode]);
    });
    return wrong == cards.end() ? -1 : int(wrong - cards.begin());
}

std::optional<qint64> totalOf(const QVector<CatalogueCard> &cards)
{
    qint64 total = 0;
    for (const CatalogueCard &card : cards) {
        const std::optional<int> quantity = toInteger(card[Quantity]);
        if (!quantity || *quantity < 0)
            return {};
        total += *quantity;
    }
    return total;
}

void merge(QVector<CatalogueCard> &cards)
{
    QHash<QString, qsizetype> places;
    QVector<CatalogueCard> merged;
    for (const CatalogueCard &card : std::as_const(cards)) {
        const auto known = places.constFind(card[Name]);
        if (known == places.constEnd()) {
            places.insert(card[Name], merged.size());
            merged << card;
            continue;
        }
        CatalogueCard &first = merged[*known];
        first.set(Quantity,
                  QString::number(first[Quantity].toLongLong() + card[Quantity].toLongLong()));
    }
    cards = merged;
}
} // namespace

OrderCheck checkOrder(QVector<CatalogueCard> &cards, const WorkbenchGroup &group,
                      const ProductGroup &productGroup, const Naming &naming)
{
    OrderCheck check;
    QStringList strangeCountries;
    QVector<QStringList> strangeValues(group.checkedValues.size());
    for (CatalogueCard &card : cards) {
        tidy(card, group);
        if (const QString country = countryCode(card[Country]); !country.isEmpty())
            card.set(Country, country);
        else
            note(strangeCountries, card[Country]);
        card.set(Name, group.buildName(card, naming));
        for (qsizetype i = 0; i < strangeValues.size(); ++i) {
            const CheckedValue &checked = group.checkedValues.at(i);
            if (!checked.list(card).contains(card[checked.field]))
                note(strangeValues[i], card[checked.field]);
        }
    }
    if (!strangeCountries.isEmpty())
        check.findings << OrderCheck::Finding{
            "Не удалось определить страну производства в таблице " + listed(strangeCountries) +
                " исправьте ее и попробуйте снова",
            "Страны не существуют.txt", strangeCountries};
    for (qsizetype i = 0; i < strangeValues.size(); ++i) {
        const CheckedValue &checked = group.checkedValues.at(i);
        if (!strangeValues.at(i).isEmpty())
            check.findings << OrderCheck::Finding{checked.message + listed(strangeValues[i]) +
                                                      checked.advice,
                                                  checked.fileName, strangeValues.at(i)};
    }

    const int wrongLength =
        firstWrong(cards, [](const QString &code) { return code.size() == CustomsCodeLength; });
    if (wrongLength >= 0) {
        check.findings << OrderCheck::Finding{
            QString("Не все строки содержат 10 знаков ТН ВЭД. Первая (%1). Исправьте и попробуйте "
                    "снова")
                .arg(wrongLength + 1)};
        return check;
    }
    QSet<QString> codes;
    for (const CustomsNode &node : customsTree(productGroup).nodes)
        codes.insert(node.code());
    const auto isKnown = [&](const QString &code) { return codes.contains(code); };
    const int unknownCode = firstWrong(cards, isKnown);
    if (unknownCode >= 0) {
        for (CatalogueCard &card : cards) {
            if (!isKnown(card[TariffCode]))
                card.set(TariffCode, card[TariffCode] + "_НЕТ"); // for the client to see
        }
        check.findings << OrderCheck::Finding{
            QString("Не все строки содержат допустимый ТН ВЭД. Первая (%1). Сохраните таблицу и "
                    "отправьте клиенту для редактирования")
                .arg(unknownCode + 1)};
        return check;
    }

    const std::optional<qint64> ordered = totalOf(cards);
    if (!ordered) {
        check.findings << OrderCheck::Finding{
            "Не удалось просчитать количество кодов в заказе. Проверьте первую колонку"};
        return check;
    }
    check.findings << OrderCheck::Finding{QString("Количество кодов в заказе: %1").arg(*ordered)};
    merge(cards);
    check.findings << OrderCheck::Finding{
        QString("Количество кодов в заказе клиента: %1\r\nКоличество кодов  после  обработки: %2")
            .arg(*ordered)
            .arg(totalOf(cards).value_or(0))};
    check.isReady = true;
    return check;
}

int matchWithCatalogue(QVector<CatalogueCard> &cards, const QVector<ListedCard> &listed)
{
    QHash<QString, qsizetype> places;
    for (qsizetype i = cards.size(); i-- > 0;)
        places.insert(cards.at(i)[Name], i); // of two with one name the upper
    int matched = 0;
    for (const ListedCard &found : listed) {
        const auto place = places.constFind(found.name);
        if (place == places.constEnd() || found.name.isEmpty())
            continue;
        cards[*place].set(Gtin, found.gtin.rightJustified(14, u'0'));
        cards[*place].set(GoodId, found.goodId);
        ++matched;
    }
    return matched;
}
