#include "row_faults.h"

#include "card_rows.h"
#include "check_digits.h"
#include "common_card_parts.h"
#include "customs_codes.h"
#include "group_description.h"
#include "marking_code.h"

#include <QHash>

using namespace CardFields;

namespace
{
/// The catalogue takes goods into sets, not packages of them.
bool isGtinOfGoods(const QString &text)
{
    return isWholeGtin(text) && gtinOf(text).startsWith(u'0');
}

/// What the user sees beside the field; one without a caption shares that of its row.
QString captionOf(CardField field, const CatalogueCard &card, const WorkbenchGroup &group)
{
    QString ofRow;
    for (qsizetype i = 0; i < group.fields.size(); ++i) {
        const EditorField &candidate = group.fields.at(i);
        if (!candidate.besidePrevious || !candidate.caption.isEmpty())
            ofRow = candidate.caption;
        if (candidate.field == field && (!candidate.when || candidate.when(card)))
            return ofRow.remove(u'&').remove(u':').simplified();
    }
    const QVector<TableColumn> columns = group.columns(card);
    return columns.value(columnOf(field, columns)).title;
}

/// Sets have the same rules in all groups.
std::optional<CardFault> setFault(const CatalogueCard &card)
{
    for (const SetComponent &piece : card.components) {
        if (piece.gtin.trimmed().isEmpty())
            return CardFault{PieceGtin, "Не для всех наборов в таблице заполнен ГТИН единиц"};
        if (!IsDigits(piece.gtin.trimmed()))
            return CardFault{PieceGtin, "ГТИН в составе наборов должен состоять из чисел"};
        if (!isGtinOfGoods(piece.gtin))
            return CardFault{PieceGtin, "ГТИН должен состоять из 13 или 14 цифр"};
        if (gtinOf(piece.gtin) == gtinOf(card[Gtin]))
            return CardFault{PieceGtin, "Набор не может входить сам в себя"};
        const QString quantity = piece.quantity.trimmed();
        if (quantity.isEmpty())
            return CardFault{PieceQuantity,
                             "Не для всех наборов в таблице заполнено количество единиц внутри"};
        if (!IsDigits(quantity))
            return CardFault{PieceQuantity, "Не все количества в таблице представлены числом"};
    }
    if (card.components.isEmpty() && card[SetContents].trimmed().isEmpty())
        return CardFault{PieceGtin, "Не для всех наборов в таблице заполнен ГТИН единиц"};
    if (!card[GoodId].isEmpty())
        return {}; // the catalogue has the rest
    if (card[Name].trimmed().isEmpty())
        return CardFault{Name, "Вы не указали название набора"};
    if (card[Brand].trimmed().isEmpty())
        return CardFault{Brand, "Вы не заполнили обязательный реквизит \"Товарный знак\""};
    const QString code = card[TariffCode].trimmed();
    if (code.isEmpty())
        return CardFault{TariffCode, "Вы не заполнили обязательный реквизит ТН ВЭД"};
    if (code.size() != CustomsCodeLength)
        return CardFault{TariffCode, "Длина ТН ВЭД должна быть 10 символов"};
    if (!IsDigits(code))
        return CardFault{TariffCode, "ТН ВЭД должен быть числом длиной 10 цифр"};
    return {};
}
} // namespace

std::optional<CardFault> cardFault(const CatalogueCard &card, const WorkbenchGroup &group)
{
    if (card.unread)
        return CardFault{{}, "Реквизиты не получены из каталога"};
    const std::optional<CardKind> kind = card.kind();
    if (card[GoodId].isEmpty() && (!kind || !group.kinds.contains(*kind)))
        return CardFault{Kind, card[Kind].trimmed().isEmpty()
                                   ? "Необходимо указать признак карточки"
                                   : "Карточек с признаком \"" + card[Kind] +
                                         "\" у этой группы товаров нет"};
    const QString gtin = card[Gtin].trimmed();
    if (!gtin.isEmpty() && !isWholeGtin(gtin))
        return CardFault{Gtin, "ГТИН должен состоять из 13 или 14 цифр"};
    if (kind == CardKind::Set && !group.setsInTable)
        return CardFault{
            Kind, "Набор отправляется отдельно, кнопкой \"Отправить одну карточку на модерацию\""};
    if (kind == CardKind::Set)
        return setFault(card);
    const std::optional<CardFault> fault = permitFault(card);
    return fault ? fault : group.checkRow(card);
}

std::optional<CardFault> newCardFault(const CatalogueCard &card, const WorkbenchGroup &group)
{
    if (!card[GoodId].trimmed().isEmpty() || card.kind() == CardKind::Set)
        return {}; // a set has hardly more than its pieces
    const QString code = group.tnved(card);
    if (!code.isEmpty() && !belongsTo(descriptionOf(group.key), code))
        return CardFault{TariffCode,
                         "Карточек с кодом ТН ВЭД " + code + " у этой группы товаров нет"};
    for (const CardAttribute &attribute : group.attributes) {
        if (attribute.use == AttributeUse::OnlyRead || (attribute.when && !attribute.when(card)) ||
            (attribute.mayLack && attribute.mayLack(card)))
            continue;
        const bool hasValue = !card[attribute.field].trimmed().isEmpty();
        if (!hasValue && attribute.evenEmpty)
            return CardFault{attribute.field, "Необходимо заполнить \"" +
                                                  captionOf(attribute.field, card, group) + '"'};
        const bool hasUnit = attribute.codec == AttributeCodec::TypedText;
        if (hasValue && hasUnit && card[attribute.type].trimmed().isEmpty())
            return CardFault{attribute.type, "Необходимо выбрать тип или единицу измерения: \"" +
                                                 captionOf(attribute.type, card, group) + '"'};
    }
    return {};
}

QStringList rowFaults(const QVector<CatalogueCard> &cards, const WorkbenchGroup &group)
{
    QStringList faults;
    QHash<QString, qsizetype> rows; // by GTIN
    for (const CatalogueCard &card : cards) {
        std::optional<CardFault> found = cardFault(card, group);
        if (!found)
            found = newCardFault(card, group);
        QString fault = found.value_or(CardFault()).message;
        const QString gtin = gtinOf(card[Gtin]);
        const qsizetype first = gtin.isEmpty() ? -1 : rows.value(gtin, -1);
        if (first < 0) {
            rows.insert(gtin, faults.size());
        } else {
            // The second card would replace the first one in the catalogue.
            const QString twice = "ГТИН " + card[Gtin].trimmed() + " уже есть в таблице";
            if (fault.isEmpty())
                fault = twice;
            // Lines of a set may have come under another name: neither is whole.
            if (card.kind() == CardKind::Set && faults.at(first).isEmpty())
                faults[first] = twice;
        }
        faults << fault;
    }
    return faults;
}
