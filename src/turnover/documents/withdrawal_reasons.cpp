#include "withdrawal_reasons.h"

#include <algorithm>

namespace
{
using Buyer = WithdrawalReason::Buyer;

QList<WithdrawalReason> makeReasons()
{
    const QStringList notTold = {"Не указывается"};
    return {
        {
            .name = "Розничная реализация",
            .documentKinds = {"Кассовый чек", "Товарный чек", OtherDocument},
            .price = true,
        },
        {
            .name = "Трансграничная продажа в страны ЕАЭС",
            .documentKinds = notTold,
            .documentNumber = false,
            .exportCountry = true,
        },
        {
            .name = "Экспорт за пределы стран ЕАЭС",
            .documentKinds = {"Таможенная декларация", OtherDocument},
        },
        {.name = "Возврат физическому лицу", .documentKinds = {OtherDocument}},
        {.name = "Утрата", .documentKinds = {OtherDocument}},
        {.name = "Утилизация", .documentKinds = {OtherDocument}},
        {.name = "Использование для медицинского применения", .documentKinds = {OtherDocument}},
        {.name = "Истечение срока годности", .documentKinds = {OtherDocument}},
        {.name = "Дистанционная продажа", .documentNumber = false, .price = true},
        {.name = "Демонстрационные образцы", .documentNumber = false, .price = true},
        {.name = "Реализация через вендинговый аппарат", .documentNumber = false, .price = true},
        {
            .name = "Использование для собственных нужд",
            .documentKinds = {OtherDocument},
            .price = true,
            .buyer = Buyer::Optional,
        },
        {
            .name = "Использование для производственных целей",
            .documentKinds = {"Электронный сертификат", "Акт протезно-ортопедического изделия",
                              OtherDocument},
            .price = true,
            .buyer = Buyer::Optional,
        },
        {.name = "Уничтожение", .documentKinds = {"Акт уничтожения", OtherDocument}},
        {
            .name = "Конфискация",
            .documentKinds = {"Товарная накладная", "Универсальный передаточный документ",
                              OtherDocument},
        },
        {
            .name = "Безвозмездная передача",
            .documentKinds = {"Товарная накладная", OtherDocument},
            .buyer = Buyer::Required,
        },
        {
            .name = "Продажа по государственному контракту",
            .documentKinds = notTold,
            .documentNumber = false,
            .stateContract = true,
        },
        {
            .name = "Продажа по сделке с государственной тайной",
            .documentKinds = notTold,
            .documentNumber = false,
            .stateContract = true,
        },
        {.name = "Другое", .documentKinds = {OtherDocument}, .description = true},
    };
}
} // namespace

const WithdrawalReason &withdrawalReason(const QString &name)
{
    static const QList<WithdrawalReason> reasons = makeReasons();
    static const WithdrawalReason unknown = {};
    const auto found = std::find_if(reasons.begin(), reasons.end(),
                                    [&](const WithdrawalReason &r) { return r.name == name; });
    return found == reasons.end() ? unknown : *found;
}
