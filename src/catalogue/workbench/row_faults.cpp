#include "row_faults.h"

#include "common_card_parts.h"
#include "marking_code.h"

#include <QSet>

using namespace CardFields;

namespace
{
QString faultOf(const CatalogueCard &card, const WorkbenchGroup &group)
{
    if (card.unread)
        return "Реквизиты не получены из каталога";
    const std::optional<CardKind> kind = card.kind();
    if (card[GoodId].isEmpty() && (!kind || !group.kinds.contains(*kind)))
        return "Необходимо указать признак карточки";
    const QString gtin = card[Gtin].trimmed();
    if (!gtin.isEmpty() && !isWholeGtin(gtin))
        return "ГТИН должен состоять из 13 цифр";
    if (kind == CardKind::Set && !group.setsInTable)
        return "Набор отправляется отдельно, кнопкой \"Отправить одну карточку на модерацию\"";
    std::optional<CardFault> fault = permitFault(card);
    if (!fault)
        fault = group.checkRow(card);
    return fault ? fault->message : QString();
}
} // namespace

QStringList rowFaults(const QVector<CatalogueCard> &cards, const WorkbenchGroup &group)
{
    QStringList faults;
    QSet<QString> gtins;
    for (const CatalogueCard &card : cards) {
        QString fault = faultOf(card, group);
        const QString gtin = gtinOf(card[Gtin]);
        // The second card would replace the first one in the catalogue.
        if (!gtin.isEmpty() && gtins.contains(gtin) && fault.isEmpty())
            fault = "ГТИН " + card[Gtin].trimmed() + " уже есть в таблице";
        gtins.insert(gtin);
        faults << fault;
    }
    return faults;
}
