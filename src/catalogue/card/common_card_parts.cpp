#include "common_card_parts.h"

using namespace CardFields;
using Codec = AttributeCodec;

QVector<TableColumn> permitColumns()
{
    return {
        {Registration, "Свидетельство о ГР", true},
        {Declaration, "Декларация о соответствии", true},
        {DeclarationDate, "Дата ДС", true, true},
        {ConformityCertificate, "Сертификат соответствия", true},
        {CertificateDate, "Дата СС", true, true},
    };
}

QVector<TableColumn> partyColumns()
{
    return {
        {Producer, "Производитель", true},
        {Importer, "Импортер", true},
        {SupplierCode, "Код товара", true},
    };
}

CardAttribute articleAttribute()
{
    return {.id = 13914,
            .field = Article,
            .codec = Codec::TypedText,
            .type = ArticleType,
            .evenEmpty = true};
}

QVector<CardAttribute> permitAttributes()
{
    return {
        {.id = 23300, .field = Refusal, .codec = Codec::GroundsText},
        {.id = 23765, .field = Registration},
        {.id = 23557, .field = Declaration, .codec = Codec::Permit, .type = DeclarationDate},
        {.id = 23561, .field = ConformityCertificate, .codec = Codec::Permit, .type = CertificateDate},
    };
}

QVector<CardAttribute> partyAttributes()
{
    return {
        {.id = 2503, .field = Producer},
        {.id = 2482, .field = Importer},
        {.id = 13797, .field = SupplierCode},
    };
}
