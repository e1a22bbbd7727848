#include "upd_check.h"

#include "marketplace_buyers.h"
#include "text.h"

#include <algorithm>

namespace
{
const QString UsesOtherOperator = "УОТ использует другого оператора ЭДО";
const QString Unregistered = "Организация не зарегистрирована";

/// The first line that lacks a text; -1 when all have it.
int lineWithout(QString UpdLine::*text, const QVector<UpdLine> &lines)
{
    const auto found = std::find_if(lines.begin(), lines.end(), [text](const UpdLine &line) {
        return trimmedView(line.*text).isEmpty();
    });
    return found == lines.end() ? -1 : int(found - lines.begin());
}

QString idMissing(const QString &whose)
{
    return "Не заполнен идентификатор ЭДО " + whose + ". Создание УПД не возможно!";
}
} // namespace

std::optional<UpdFault> updFault(const UpdDocument &document, bool isSupplied)
{
    using Place = UpdFault::Place;
    if (document.lines.isEmpty())
        return UpdFault{Place::Lines, "В документе нет ни одной позиции, отгружать нечего"};
    if (trimmedView(document.number).isEmpty())
        return UpdFault{Place::Number, "Вы не указали номер первичного документа"};
    const QString sellerId = trimmedText(document.seller.edoId);
    if (sellerId.isEmpty() || sellerId == UsesOtherOperator)
        return UpdFault{Place::SellerEdoId, idMissing("продавца")};
    const QString buyerId = trimmedText(document.buyer.edoId);
    if (buyerId.isEmpty() || buyerId == UsesOtherOperator || buyerId == Unregistered)
        return UpdFault{Place::BuyerEdoId, idMissing("покупателя")};
    if (const int line = lineWithout(&UpdLine::name, document.lines); line >= 0)
        return UpdFault{Place::LineName,
                        "Не во всех строках документа указано наименование (первая  " +
                            QString::number(line + 1) + ")",
                        line};
    if (isSupplied || !isOzon(trimmedText(document.buyer.inn)))
        return {};
    if (const int line = lineWithout(&UpdLine::ozonId, document.lines); line >= 0)
        return UpdFault{Place::OzonId,
                        "ОШИБКА!\r\n"
                        "Вы отгружаете УПД на OZON и для каждого товара необходимо указать ID\r\n"
                        "Заполнить эти данные можно выгрузив xml из личного кабинета OZON",
                        line};
    return {};
}
