#include "operator_dictionaries.h"

#include "code_statuses.h"

#include <algorithm>
#include <iterator>

namespace
{
struct Entry {
    QStringView code;
    QStringView text;
};

const Entry codeStatuses[] = {
    {OperatorStatus::Emitted, CodeStatus::Emitted},
    {OperatorStatus::Applied, CodeStatus::Applied},
    {OperatorStatus::Introduced, CodeStatus::Introduced},
    {OperatorStatus::Recycled, CodeStatus::Recycled},
    {OperatorStatus::Retired, CodeStatus::Retired},
    {OperatorStatus::Withdrawn, CodeStatus::Retired},
    {OperatorStatus::WrittenOff, CodeStatus::WrittenOff},
    {OperatorStatus::Disaggregation, CodeStatus::Disaggregation},
    {OperatorStatus::ReservedNotUsed, CodeStatus::ReservedNotUsed},
    {OperatorStatus::IntroducedReturned, CodeStatus::IntroducedReturned},
    {OperatorStatus::Disaggregated, CodeStatus::Disaggregated},
    {OperatorStatus::WaitShipment, CodeStatus::WaitShipment},
    {OperatorStatus::Exported, CodeStatus::Exported},
    {OperatorStatus::LoanRetired, CodeStatus::LoanRetired},
    {OperatorStatus::RemarkRetired, CodeStatus::RemarkRetired},
    {OperatorStatus::AppliedNotPaid, CodeStatus::AppliedNotPaid},
    {OperatorStatus::CustomsRefused, CodeStatus::CustomsRefused},
    {OperatorStatus::CustomsWaiting, CodeStatus::CustomsWaiting},
    {OperatorStatus::CustomsControl, CodeStatus::CustomsControl},
};

const Entry extendedStatuses[] = {
    {u"EMPTY", u""},
    {OperatorStatus::WaitShipment, CodeStatus::WaitShipment},
    {u"WAIT_TRANSFER_TO_OWNER", u"Ожидает передачу"},
    {OperatorStatus::RemarkRetired, u"Перемаркирован"},
    {u"RETIRED_CANCELLATION", u"Списание"},
    {u"WAIT_REMARK", u"Ожидает перемаркировку"},
};

constexpr Entry emissionTypes[] = {
    {u"LOCAL", u"Производство РФ ("},         {u"FOREIGN", u"Ввезен в РФ ("},
    {u"REMAINS", u"Маркировка остатков ("},   {u"CROSSBORDER", u"Ввезен из стран ЕАЭС ("},
    {u"REMARK", u"Перемаркировка ("},         {u"REAPPLY", u"Маркировка вне производства ("},
    {u"COMMISSION", u"Принят на комиссию ("},
};

constexpr Entry packageTypes[] = {
    {u"UNIT", u"Единица товара ("},
    {u"LEVEL1", u"Упаковка 1-го уровня ("},
    {u"LEVEL2", u"Упаковка 2-го уровня(Коробка) ("},
    {u"LEVEL3", u"Упаковка 3-го уровня(Паллета) ("},
    {u"LEVEL4", u"Упаковка 4-го уровня ("},
    {u"LEVEL5", u"Упаковка 5-го уровня ("},
    {u"GROUP", u"Групповая упаковка ("},
    {u"BUNDLE", u"Комплект ("},
    {u"SET", u"Набор ("},
    {u"ATK", u"Агрегированный таможенный код ("},
};

constexpr Entry permitTypes[] = {
    {u"CONFORMITY_CERTIFICATE", u"Сертификат соответствия"},
    {u"CONFORMITY_DECLARATION", u"Декларация о соответствии"},
    {u"STATE_REGISTRATION_CERTIFICATE", u"Свидетельство о гос. регистрации"},
};

constexpr Entry documentStatuses[] = {
    {u"IN_PROGRESS", u"Проверяется"},
    {u"CHECKED_OK", u"Обработан"},
    {u"SUCCESS", u"Обработан успешно"},
    {u"ACCEPTED", u"Принят"},
    {u"CHECKED_NOT_OK", u"Обработан с ошибками"},
    {u"PARSE_ERROR", u"Обработан с ошибками"},
    {u"FAILED", u"Обработан с ошибками"},
    {u"PROCESSING_ERROR", u"Техническая ошибка"},
    {u"UNDEFINED", u"Не определён"},
    {u"CANCELLED", u"Аннулирован"},
    {u"WAIT_ACCEPTANCE", u"Ожидает приемку"},
    {u"WAIT_PARTICIPANT_REGISTRATION", u"Ожидает регистрации участника в ГИС МТ"},
    {u"WAIT_FOR_CONTINUATION", u"Проверяется"},
    {u"PARTIALLY", u"Обработан частично"},
};

constexpr Entry productGroupNames[] = {
    {u"shoes", u"Обувные товары"},
    {u"lp", u"Одежда, белье"},
    {u"clothes", u"Одежда, белье"},
    {u"tobacco", u"Табачные изделия"},
    {u"perfumery", u"Духи и туалетная вода"},
    {u"tires", u"Шины и покрышки"},
    {u"electronics", u"Фотокамеры (кроме кинокамер)"},
    {u"milk", u"Молочная продукция"},
    {u"bicycle", u"Велосипеды и велосипедные рамы"},
    {u"wheelchairs", u"Медицинские изделия"},
    {u"otp", u"Альтернативная табачная продукция"},
    {u"water", u"Питьевая вода"},
    {u"bio", u"Биологически активные добавки"},
    {u"softdrinks", u"Соковая продукция и безалкогольные напитки"},
    {u"antiseptic", u"Антисептики и дезинфицирующие средства"},
    {u"toys", u"Игры и игрушки для детей"},
};

constexpr Entry reasons[] = {
    {u"DONATION", u"Безвозмездная передача"},
    {u"PRODUCTION_USE", u"Использование для производственных целей"},
    {u"OWN_USE", u"Использование для собственных нужд"},
    {u"NO_RETAIL_USE", u"Использование для собственных нужд"},
    {u"ENTERPRISE_USE", u"Использование для собственных нужд"},
    {u"OWN_USE_EXCISE", u"Списание для собственных нужд с уплатой акциза"},
    {u"EXPIRATION", u"Истечение срока годности"},
    {u"EXPIRY", u"Истечение срока годности"},
    {u"CONFISCATION", u"Конфискация"},
    {u"STATE_CONTRACT", u"Продажа по государственному (муниципальному) контракту"},
    {u"STATE_ENTERPRISE", u"Приобретение гос. предприятием"},
    {u"STATE_SECRET", u"Продажа по сделке с государственной тайной"},
    {u"EAS_TRADE", u"Трансграничная продажа в страны ЕАЭС"},
    {u"EEC_EXPORT", u"Трансграничная продажа в страны ЕАЭС"},
    {u"EEC_EXPORT_RETURN", u"Возврат ранее экспортированного в ЕАЭС"},
    {u"DESTRUCTION", u"Уничтожение"},
    {u"KM_DESTROYED", u"Уничтожение"},
    {u"UTILIZATION", u"Утилизация"},
    {u"LOSS", u"Утрата"},
    {u"DAMAGE_LOSS", u"Утрата"},
    {u"KM_LOST", u"Утрата"},
    {u"BEYOND_EEC_EXPORT", u"Экспорт за пределы стран ЕАЭС"},
    {u"OTHER", u"Прочее"},
    {u"RETAIL", u"Розничная продажа"},
    {u"RETAIL_RETURN", u"Возврат розничной продажи"},
    {u"DISTANCE", u"Дистанционная продажа"},
    {u"REMOTE_SALE", u"Дистанционная продажа"},
    {u"BY_SAMPLES", u"Продажа по образцам"},
    {u"REMOTE_SALE_RETURN", u"Возврат дистанционной продажи"},
    {u"VENDING", u"Продажа через вендинговый аппарат"},
    {u"PACKING", u"Фасовка"},
    {u"AUTO_CANCELLATION", u"Аннулирование неиспользованных КМ по истечении срока"},
    {u"BALANCE_CORRECTION", u"Корректировка остатков(ОСУ)"},
    {u"BEFORE_MARKING", u"Выбытие до обязательности маркировки"},
    {u"COMPLAINTS", u"Рекламации"},
    {u"DEFECT", u"Повреждение / брак"},
    {u"KM_SPOILED", u"Испорчен"},
    {u"KM_SPOILED_OR_LOST", u"Испорчено либо утеряно СИ с КМ"},
    {u"DEMO_SAMPLES", u"Демонстрационные образцы"},
    {u"DESCRIPTION_ERRORS", u"Выявлены ошибки описания товара"},
    {u"INTERNAL_RETURN", u"Реализация приобретенных ранее для собственных нужд"},
    {u"LEGAL_RETURN", u"Возврат от конечного покупателя"},
    {u"KM_CANCELATION", u"Списание при трансформации"},
    {u"KM_CANCELLATION", u"Аннулирование неиспользованных КМ по инициативе УОТ"},
    {u"LIQUIDATION", u"Ликвидация"},
    {u"PRODUCT_TESTING", u"Тестовые образцы"},
    {u"PRODUCT_RECALL", u"Отзыв с рынка"},
    {u"RECALL", u"Отзыв с рынка"},
    {u"QA_SAMPLES", u"Лабораторные образцы"},
    {u"RETURN", u"Возврат физическому лицу"},
    {u"REMAINS_CANCELLATION",
     u"Аннулирование остатков, описанных по короткому атрибутивному составу"},
};

constexpr Entry productGroupNumbers[] = {
    {u"lp", u"1"},          {u"shoes", u"2"},
    {u"tobacco", u"3"},     {u"perfumery", u"4"},
    {u"tires", u"5"},       {u"electronics", u"6"},
    {u"pharma", u"7"},      {u"milk", u"8"},
    {u"bicycle", u"9"},     {u"wheelchairs", u"10"},
    {u"alcohol", u"11"},    {u"otp", u"12"},
    {u"water", u"13"},      {u"furs", u"14"},
    {u"beer", u"15"},       {u"ncp", u"16"},
    {u"bio", u"17"},        {u"antiseptic", u"19"},
    {u"petfood", u"20"},    {u"seafood", u"21"},
    {u"nabeer", u"22"},     {u"softdrinks", u"23"},
    {u"vetpharma", u"26"},  {u"toys", u"27"},
    {u"radio", u"28"},      {u"titan", u"31"},
    {u"conserve", u"32"},   {u"vegetableoil", u"33"},
    {u"opticfiber", u"34"}, {u"chemistry", u"35"},
    {u"books", u"36"},      {u"grocery", u"37"},
    {u"pharmaraw", u"38"},  {u"construction", u"39"},
    {u"fire", u"40"},       {u"heater", u"41"},
    {u"cableraw", u"42"},   {u"autofluids", u"43"},
    {u"polymer", u"44"},    {u"sweets", u"45"},
    {u"carparts", u"46"},
};

constexpr Entry documentTypes[] = {
    {u"AGGREGATION_DOCUMENT", u"Агрегация"},
    {u"AGGREGATION_DOCUMENT_CSV", u"Агрегация (csv)"},
    {u"AGGREGATION_DOCUMENT_XML", u"Агрегация (xml)"},
    {u"SETS_AGGREGATION", u"Формирование наборов"},
    {u"SETS_AGGREGATION_CSV", u"Формирование наборов (csv)"},
    {u"SETS_AGGREGATION_XML", u"Формирование наборов (xml)"},
    {u"DISAGGREGATION_DOCUMENT", u"Расформирование агрегата"},
    {u"DISAGGREGATION_DOCUMENT_CSV", u"Расформирование агрегата (csv)"},
    {u"DISAGGREGATION_DOCUMENT_XML", u"Расформирование агрегата (xml)"},
    {u"REAGGREGATION_DOCUMENT", u"Трансформация агрегата"},
    {u"REAGGREGATION_DOCUMENT_CSV", u"Трансформация агрегата (csv)"},
    {u"REAGGREGATION_DOCUMENT_XML", u"Трансформация агрегата (xml)"},
    {u"LP_INTRODUCE_GOODS", u"Ввод в оборот. Производство РФ"},
    {u"LP_INTRODUCE_GOODS_CSV", u"Ввод в оборот. Производство РФ (csv)"},
    {u"LP_INTRODUCE_GOODS_XML", u"Ввод в оборот. Производство РФ (xml)"},
    {u"LP_SHIP_GOODS", u"Отгрузка"},
    {u"LP_SHIP_GOODS_CSV", u"Отгрузка (csv)"},
    {u"LP_SHIP_GOODS_XML", u"Отгрузка (xml)"},
    {u"LP_SHIP_RECEIPT", u"Отгрузка c выводом из оборота"},
    {u"LP_SHIP_RECEIPT_CSV", u"Отгрузка c выводом из оборота (csv)"},
    {u"LP_SHIP_RECEIPT_XML", u"Отгрузка c выводом из оборота (xml)"},
    {u"LP_SHIP_GOODS_CROSSBORDER", u"Отгрузка при трансграничной торговле"},
    {u"LP_ACCEPT_GOODS", u"Приемка"},
    {u"LP_ACCEPT_GOODS_CSV", u"Приемка (csv)"},
    {u"LP_ACCEPT_GOODS_XML", u"Приемка (xml)"},
    {u"LK_REMARK", u"Перемаркировка"},
    {u"LK_REMARK_CSV", u"Перемаркировка (csv)"},
    {u"LK_REMARK_XML", u"Перемаркировка (xml)"},
    {u"LP_GOODS_IMPORT", u"Ввод в оборот. Импорт"},
    {u"LP_GOODS_IMPORT_CSV", u"Ввод в оборот. Импорт (csv)"},
    {u"LP_GOODS_IMPORT_XML", u"Ввод в оборот. Импорт (xml)"},
    {u"LP_CANCEL_SHIPMENT", u"Отмена отгрузки"},
    {u"LP_CANCEL_SHIPMENT_CROSSBORDER", u"Отмена отгрузки при трансграничной торговле"},
    {u"LK_KM_CANCELLATION", u"Списание ненанесенных КМ"},
    {u"LK_KM_CANCELLATION_CSV", u"Списание ненанесенных КМ (csv)"},
    {u"LK_KM_CANCELLATION_XML", u"Списание ненанесенных КМ (xml)"},
    {u"LK_APPLIED_KM_CANCELLATION", u"Списание нанесенных КМ"},
    {u"LK_APPLIED_KM_CANCELLATION_CSV", u"Списание нанесенных КМ (csv)"},
    {u"LK_APPLIED_KM_CANCELLATION_XML", u"Списание нанесенных КМ (xml)"},
    {u"LK_CONTRACT_COMMISSIONING", u"Ввод в оборот товара. Контрактное производство РФ"},
    {u"LK_CONTRACT_COMMISSIONING_CSV", u"Ввод в оборот товара. Контрактное производство РФ (csv)"},
    {u"LK_CONTRACT_COMMISSIONING_XML", u"Ввод в оборот товара. Контрактное производство РФ (xml)"},
    {u"LK_INDI_COMMISSIONING", u"Ввод в оборот товара. Полученных от физических лиц"},
    {u"LK_INDI_COMMISSIONING_CSV", u"Ввод в оборот товара. Полученных от физических лиц (csv)"},
    {u"LK_INDI_COMMISSIONING_XML", u"Ввод в оборот товара. Полученных от физических лиц (xml)"},
    {u"LP_RETURN", u"Возврат в оборот"},
    {u"LP_RETURN_CSV", u"Возврат в оборот (csv)"},
    {u"LP_RETURN_XML", u"Возврат в оборот (xml)"},
    {u"OST_DESCRIPTION", u"Описание остатков товара"},
    {u"OST_DESCRIPTION_CSV", u"Описание остатков товара (csv)"},
    {u"OST_DESCRIPTION_XML", u"Описание остатков товара (xml)"},
    {u"LP_INTRODUCE_OST", u"Ввод в оборот остатков"},
    {u"LP_INTRODUCE_OST_CSV", u"Ввод в оборот остатков (csv)"},
    {u"LP_INTRODUCE_OST_XML", u"Ввод в оборот остатков (xml)"},
    {u"CROSSBORDER", u"Ввод в оборот (трансграничная торговля)"},
    {u"CROSSBORDER_CSV", u"Ввод в оборот (трансграничная торговля) (csv)"},
    {u"CROSSBORDER_XML", u"Ввод в оборот (трансграничная торговля) (xml)"},
    {u"LK_RECEIPT", u"Вывод из оборота"},
    {u"LK_RECEIPT_CSV", u"Вывод из оборота (csv)"},
    {u"LK_RECEIPT_XML", u"Вывод из оборота (xml)"},
    {u"LK_GTIN_RECEIPT", u"Вывод из оборота ОСУ"},
    {u"LK_GTIN_RECEIPT_CANCEL", u"Отмена вывода из оборота ОСУ"},
    {u"LP_INTRODUCE_GOODS_CROSSBORDER_CSD", u"Ввод в оборот. Трансграничная торговля (контракт)"},
    {u"LP_INTRODUCE_GOODS_CROSSBORDER_CSD_CSV",
     u"Ввод в оборот. Трансграничная торговля (контракт)(csv)"},
    {u"LP_INTRODUCE_GOODS_CROSSBORDER_CSD_XML",
     u"Ввод в оборот. Трансграничная торговля (контракт)(xml)"},
    {u"LP_FTS_INTRODUCE", u"Ввод в оборот. Импорт с ФТС"},
    {u"LP_FTS_INTRODUCE_CSV", u"Ввод в оборот. Импорт с ФТС (csv)"},
    {u"LP_FTS_INTRODUCE_XML", u"Ввод в оборот. Импорт с ФТС (xml)"},
    {u"LP_FTS_INTRODUCE_RESPONSE", u"Декларация на товар"},
    {u"ATK_AGGREGATION", u"Формирование АТК"},
    {u"ATK_AGGREGATION_CSV", u"Формирование АТК (csv)"},
    {u"ATK_AGGREGATION_XML", u"Формирование АТК (xml)"},
    {u"ATK_TRANSFORMATION", u"Трансформация АТК"},
    {u"ATK_TRANSFORMATION_CSV", u"Трансформация АТК (csv)"},
    {u"ATK_TRANSFORMATION_XML", u"Трансформация АТК (xml)"},
    {u"ATK_DISAGGREGATION", u"Расформирование АТК"},
    {u"ATK_DISAGGREGATION_CSV", u"Расформирование АТК (csv)"},
    {u"ATK_DISAGGREGATION_XML", u"Расформирование АТК (xml)"},
    {u"LK_LOAN_RECEIPT", u"Вывод из оборота (договор рассрочки)"},
    {u"LK_LOAN_RECEIPT_CSV", u"Вывод из оборота (договор рассрочки) (csv)"},
    {u"LK_LOAN_RECEIPT_XML", u"Вывод из оборота (договор рассрочки) (xml)"},
    {u"RECEIPT", u"Вывод из оборота (ОФД)"},
    {u"RECEIPT_RETURN", u"Возврат в оборот (ОФД)"},
    {u"RECEIPT_CORRECTION", u"Чек коррекции (ОФД)"},
    {u"RECEIPT_CORRECTION_FOR_RETURN", u"Чек коррекции возврата (ОФД)"},
    {u"EAS_CROSSBORDER", u"Отгрузка из ЕАЭС с признанием КИ"},
    {u"EAS_CROSSBORDER_EXPORT", u"Отгрузка в ЕАЭС с признанием КИ (экспорт)"},
    {u"EAS_CROSSBORDER_EXPORT_CSV", u"Отгрузка в ЕАЭС с признанием КИ (экспорт) (csv)"},
    {u"CIS_INFORMATION_CHANGE", u"Корректировка сведений о кодах"},
    {u"WRITE_OFF", u"Списание (общий документ)"},
    {u"LK_RECEIPT_CANCEL", u"Отмена вывода из оборота"},
    {u"UNIVERSAL_TRANSFER_DOCUMENT", u"Универсальный передаточный документ (УПД)"},
};

template <size_t Size>
const Entry *find(const Entry (&table)[Size], const QString &code)
{
    const Entry *found = std::find_if(std::begin(table), std::end(table),
                                      [&](const Entry &entry) { return entry.code == code; });
    return found == std::end(table) ? nullptr : found;
}

template <size_t Size>
QString textIn(const Entry (&table)[Size], const QString &code, const QString &otherwise)
{
    const Entry *found = find(table, code);
    return found ? found->text.toString() : otherwise;
}
} // namespace

QString StatusKM(const QString &code)
{
    return textIn(codeStatuses, code, code);
}

QString StatusExKM(const QString &code)
{
    return textIn(extendedStatuses, code, {});
}

QString EmissionType(const QString &code)
{
    const Entry *found = find(emissionTypes, code);
    return found ? found->text.toString() + code + ")" : code;
}

QString PackageTypeKM(const QString &code)
{
    return textIn(packageTypes, code, "Не определен (") + code + ")";
}

QString CertDocType(const QString &code)
{
    return textIn(permitTypes, code, code);
}

QString TovarGruppa(const QString &code)
{
    return textIn(productGroupNames, code, "Не определена");
}

QString LK_Prichina(const QString &code)
{
    return textIn(reasons, code, code);
}

QString TypeDocument(const QString &code)
{
    return textIn(documentTypes, code, code);
}

QString StatusDocument(const QString &code)
{
    return textIn(documentStatuses, code, code);
}

QString ProductGroupIdQuery(const QString &GruppKod)
{
    const Entry *found = find(productGroupNumbers, GruppKod);
    return found ? "?productGroupId=" + found->text.toString() : "/all";
}

int productGroupNumber(const QString &GruppKod)
{
    const Entry *found = find(productGroupNumbers, GruppKod);
    return found ? found->text.toInt() : 0;
}
