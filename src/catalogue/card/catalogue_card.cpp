/*
 * Translates kinds of cards to words and back, takes over the numbers that belong to one company,
 * and judges texts as GTINs or brands.
 */
#include "catalogue_card.h"

#include "check_digits.h"

#include <QStringList>

namespace
{
const QStringList &kindTexts()
{
    // The order is that of CardKind, as both directions convert between position and enum value.
    static const QStringList texts{"Единица товара", "Комплект", "Набор", "Техническая карточка"};
    return texts;
}
} // namespace

QString cardKindText(CardKind kind)
{
    return kindTexts().at(int(kind));
}

std::optional<CardKind> cardKind(const QString &text)
{
    const QString wanted = text.trimmed();
    for (int i = 0; i < kindTexts().size(); ++i) {
        if (wanted.compare(kindTexts().at(i), Qt::CaseInsensitive) == 0)
            return CardKind(i);
    }
    // Workbooks of older versions have shorter words.
    if (wanted.compare("Тех. карточка", Qt::CaseInsensitive) == 0)
        return CardKind::Technical;
    if (wanted.compare("Товар", Qt::CaseInsensitive) == 0)
        return CardKind::Unit;
    return {};
}

void CatalogueCard::takeNumbers(const CatalogueCard &from)
{
    using namespace CardFields;
    for (const CardField field : {Gtin, GoodId, Status, Picture}) {
        // Removed first, so that a number which the other card lacks doesn't stay behind from this
        // one.
        values.remove(field);
        if (const auto value = from.values.constFind(field); value != from.values.constEnd())
            values.insert(field, *value);
    }
    packages = from.packages;
}

bool isWholeGtin(const QString &text)
{
    const QString gtin = text.trimmed();
    // Only length and digits count here; the check digit is not looked at.
    return IsDigits(gtin) && (gtin.size() == 13 || gtin.size() == 14);
}

bool isBrandName(const QString &text)
{
    // In lower case, as are the words it is compared with.
    const QString brand = text.trimmed().toLower();
    return !brand.isEmpty() && brand != "без товарного знака" && brand != "нет";
}
