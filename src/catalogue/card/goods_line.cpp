#include "goods_line.h"

#include "countries.h"
#include "group_description.h"

#include <algorithm>

using namespace CardFields;

namespace
{
/// What the lists of all groups tell by the same names.
const QVector<GoodsText> &commonTexts()
{
    static const QVector<GoodsText> texts = {
        {"name", Name},
        {"brand", Brand},
        {"model", Article},
        {"tnVedCode", Heading},
        {"tnVedCode10", TariffCode},
        {"country", {}, [](const CatalogueCard &card) { return countryEntry(card[Country]); }},
        {"countryAlpha2", Country},
        {"goodStatus", Status},
        {"id", GoodId},
    };
    return texts;
}

const GoodsText *textFor(const QVector<GoodsText> &texts, const CardColumn &column)
{
    const auto found = std::find_if(texts.begin(), texts.end(), [&](const GoodsText &text) {
        return qstrcmp(text.member, column.member) == 0;
    });
    return found == texts.end() ? nullptr : &*found;
}
} // namespace

QStringList goodsLine(const WorkbenchGroup &group, const CatalogueCard &card, const QString &inn)
{
    QStringList line{card[Gtin].trimmed().rightJustified(14, u'0')};
    for (const CardColumn &column : descriptionOf(group.key).cards.columns) {
        if (column.text != CardText::Member) {
            line << card[column.text == CardText::Status ? Status : Kind];
            continue;
        }
        if (qstrcmp(column.member, "inn") == 0) {
            line << inn;
            continue;
        }
        const GoodsText *text = textFor(group.goodsTexts, column);
        if (!text)
            text = textFor(commonTexts(), column);
        line << (!text ? QString() : text->text ? text->text(card) : card[text->field]);
    }
    return line;
}
