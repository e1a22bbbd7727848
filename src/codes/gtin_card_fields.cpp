#include "gtin_card_fields.h"

const QList<GtinCardField> &gtinCardFields()
{
    using namespace GtinColumn;
    static const QList<GtinCardField> fields = {
        {NamePrint, "nameprint", "Наименование для печати", "Наименование для печати (29)",
         &CodeFacts::printedName},
        {BrandPrint, "brandprint", "Товарный знак", "Брэнд для печати (30)"},
        {Country, "country", "Страна", "Страна (31)"},
        {Producer, "produser", "Производитель", "Производитель (32)"},
        {Inn, "inn", "ИНН", "ИНН (33)"},
        {Address, "adres", "Адрес", "Адрес (34)"},
        {Phone, "telefon", "Телефон", "Телефон (35)"},
        {Email, "email", "E-Mail", "E-Mail (36)"},
        {Site, "www", "Сайт", "Сайт (37)"},
        {Ean, "ean", "EAN13", "EAN-13 (38)"},
        {Price, "price", "Цена", "Цена (39)", &CodeFacts::price},
        {VatRate, "sno", "Ставка НДС", "Ставка НДС (40)"},
        {OzonArticle, "OzonArt", "ОЗОН артикул", "OZON артикул"},
        {OzonId, "OzonId", "ОЗОН ID", "ID OZON (42)"},
        {Quantity, "quantity", "В упаковке", "Кол-во (43)"},
        {FirstPair, "dp1Name", "Имя Р1", "ДР1_Н (44)"},
        {FirstPair + 1, "dp1Value", "Знач Р1", "ДР1_З (45)"},
        {FirstPair + 2, "dp2Name", "Имя Р2", "ДР2_Н (46)"},
        {FirstPair + 3, "dp2Value", "Знач Р2", "ДР2_З (47)"},
        {FirstPair + 4, "dp3Name", "Имя Р3", "ДР3_Н (48)"},
        {FirstPair + 5, "dp3Value", "Знач Р3", "ДР3_З (49)"},
        {FirstPair + 6, "dp4Name", "Имя Р4", "ДР4_Н (50)"},
        {FirstPair + 7, "dp4Value", "Знач Р4", "ДР4_З (51)"},
        {FirstPair + 8, "dp5Name", "Имя Р5", "ДР5_Н (52)"},
        {FirstPair + 9, "dp5Value", "Знач Р5", "ДР5_З (53)"},
        {Description, "deskription", "Описание", "Описание (54)"},
        {Picture, "picture", "Рисунок", "Рисунок (55)"}};
    return fields;
}
