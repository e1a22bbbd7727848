#include "row_faults.h"

#include "check_digits.h"
#include "marking_code.h"

#include <QSet>

using namespace CardFields;

namespace
{
QString faultOf(const CatalogueCard &card, const WorkbenchGroup &group)
{
    if (card.unread)
        return "Реквизиты не получены из каталога";
    if (!group.checkRow)
        return {};
    const std::optional<CardKind> kind = card.kind();
    if (card[GoodId].isEmpty() && (!kind || !group.kinds.contains(*kind)))
        return "Необходимо указать признак карточки";
    const QString gtin = card[Gtin].trimmed();
    if (!gtin.isEmpty() && !(IsDigits(gtin) && (gtin.size() == 13 || gtin.size() == 14)))
        return "ГТИН должен состоять из 13 цифр";
    const std::optional<CardFault> fault = group.checkRow(card);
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
