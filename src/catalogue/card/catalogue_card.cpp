#include "catalogue_card.h"

#include <QStringList>

namespace
{
const QStringList &kindTexts()
{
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
    // Workbooks of older versions shorten it.
    if (wanted.compare("Тех. карточка", Qt::CaseInsensitive) == 0)
        return CardKind::Technical;
    for (int i = 0; i < kindTexts().size(); ++i) {
        if (wanted.compare(kindTexts().at(i), Qt::CaseInsensitive) == 0)
            return CardKind(i);
    }
    return {};
}

bool isBrandName(const QString &text)
{
    const QString brand = text.trimmed().toLower();
    return !brand.isEmpty() && brand != "без товарного знака" && brand != "нет";
}
