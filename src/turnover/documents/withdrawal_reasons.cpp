/*
 * Holds the table of reasons for withdrawal and finds a row by its name. The rows are data only:
 * the tab and the document builders read the flags and behave accordingly, so changing a flag here
 * changes the form, the checks and the documents together. The table is built at the first call
 * and then shared by reference. The name serves both as the text in the user's list and as the key
 * for the search, so it has to match the names that a product group offers exactly.
 */
#include "withdrawal_reasons.h"

#include <algorithm>

namespace
{
using Buyer = WithdrawalReason::Buyer;

QList<WithdrawalReason> makeReasons()
{
    // A single kind makes the form show the row with nothing to choose, whereas an empty list
    // hides the row. The text never reaches a document, because the reasons that use it also clear
    // documentNumber, which makes hasDocument() false.
    const QStringList notTold = {"Не указывается"};
    // A field that a row leaves out keeps its default from the struct: "LOSS" thus has a document
    // with number and date, no price, no buyer, and a file with full details. The price flags are
    // independent of each other: price only shows the field, while priceSent and priceInFile
    // decide where the value goes. "VENDING" puts it into the file but not into the sent document,
    // "OWN_USE" the other way round.
    return {
        {
            .name = "Розничная реализация",
            .code = "RETAIL",
            .documentKinds = {"Кассовый чек", "Товарный чек", OtherDocument},
            .price = true,
            .priceSent = true,
            .priceInFile = true,
        },
        {
            .name = "Трансграничная продажа в страны ЕАЭС",
            .code = "EAS_TRADE",
            .documentKinds = notTold,
            .documentNumber = false,
            .exportCountry = true,
            .hasFile = false,
        },
        {
            .name = "Экспорт за пределы стран ЕАЭС",
            .code = "BEYOND_EEC_EXPORT",
            .documentKinds = {"Таможенная декларация", OtherDocument},
        },
        {.name = "Возврат физическому лицу", .code = "RETURN", .documentKinds = {OtherDocument}},
        {.name = "Утрата", .code = "LOSS", .documentKinds = {OtherDocument}},
        {.name = "Утилизация", .code = "UTILIZATION", .documentKinds = {OtherDocument}},
        {.name = "Использование для медицинского применения",
         .code = "MEDICAL_USE",
         .documentKinds = {OtherDocument},
         .detailsInFile = false},
        {.name = "Истечение срока годности",
         .code = "EXPIRY",
         .documentKinds = {OtherDocument},
         .detailsInFile = false},
        {.name = "Дистанционная продажа",
         .code = "DISTANCE",
         .documentNumber = false,
         .price = true,
         .priceSent = true,
         .priceInFile = true},
        {.name = "Демонстрационные образцы",
         .code = "BY_SAMPLES",
         .documentNumber = false,
         .price = true,
         .priceSent = true,
         .priceInFile = true},
        {.name = "Реализация через вендинговый аппарат",
         .code = "VENDING",
         .documentNumber = false,
         .price = true,
         .priceInFile = true},
        {
            .name = "Использование для собственных нужд",
            .code = "OWN_USE",
            .documentKinds = {OtherDocument},
            .price = true,
            .priceSent = true,
            .buyer = Buyer::Optional,
        },
        {
            .name = "Использование для производственных целей",
            .code = "PRODUCTION_USE",
            .documentKinds = {"Электронный сертификат", "Акт протезно-ортопедического изделия",
                              OtherDocument},
            .price = true,
            .buyer = Buyer::Optional,
            .detailsInFile = false,
        },
        {.name = "Уничтожение",
         .code = "DESTRUCTION",
         .documentKinds = {"Акт уничтожения", OtherDocument}},
        {
            .name = "Конфискация",
            .code = "CONFISCATION",
            .documentKinds = {"Товарная накладная", "Универсальный передаточный документ",
                              OtherDocument},
        },
        {
            .name = "Безвозмездная передача",
            .code = "DONATION",
            .documentKinds = {"Товарная накладная", OtherDocument},
            .buyer = Buyer::Required,
        },
        {
            .name = "Продажа по государственному контракту",
            .code = "STATE_CONTRACT",
            .documentKinds = notTold,
            .documentNumber = false,
            .stateContract = true,
        },
        {
            .name = "Продажа по сделке с государственной тайной",
            .code = "STATE_SECRET",
            .documentKinds = notTold,
            .documentNumber = false,
            .stateContract = true,
        },
        {.name = "Другое", .code = "OTHER", .documentKinds = {OtherDocument}, .description = true},
        // No group offers these, but the operator knows them.
        {.name = "Аннулирование неиспользованных КМ", .code = "AUTO_CANCELLATION"},
        {.name = "Корректировка остатков (ОСУ)", .code = "BALANCE_CORRECTION"},
        {.name = "Выбытие до обязательности маркировки", .code = "BEFORE_MARKING"},
        {.name = "Рекламации", .code = "COMPLAINTS"},
    };
}
} // namespace

const QList<WithdrawalReason> &withdrawalReasons()
{
    static const QList<WithdrawalReason> reasons = makeReasons();
    return reasons;
}

// The comparison is exact, including case, and the first match wins. An empty name, which the
// reason box has while it is being refilled, matches no row and gives the unknown reason, so
// callers need no test of their own.
const WithdrawalReason &withdrawalReason(const QString &name)
{
    // With no kinds its hasDocument() is false, and it asks for neither price nor buyer.
    static const WithdrawalReason unknown = {};
    const QList<WithdrawalReason> &reasons = withdrawalReasons();
    const auto found = std::find_if(reasons.begin(), reasons.end(),
                                    [&](const WithdrawalReason &r) { return r.name == name; });
    return found == reasons.end() ? unknown : *found;
}
