#include "primary_document.h"

#include "text.h"
#include "xml_document.h"

#include <QHash>

bool PrimaryDocument::isOther() const
{
    return kind == OtherDocument;
}

QString PrimaryDocument::title() const
{
    return (isOther() ? name : kind) + ' ' + numberText(number);
}

QString PrimaryDocument::typeCode() const
{
    static const QHash<QString, QString> codes = {
        {"Кассовый чек", "RECEIPT"},
        {"Товарный чек", "SALES_RECEIPT"},
        {"Таможенная декларация", "CUSTOMS_DECLARATION"},
        {"Акт уничтожения", "DESTRUCTION_ACT"},
        {"Товарная накладная", "CONSIGNMENT_NOTE"},
        {"Универсальный передаточный документ", "UTD"},
        {"Электронный сертификат", "DIGITAL_CERTIFICATE"},
        {"Акт протезно-ортопедического изделия", "ORTHOPEDIC_PRODUCT_ACT"},
        {OtherDocument, "OTHER"},
    };
    return codes.value(kind);
}

void addPrimaryDocument(XmlDocument &xml, const PrimaryDocument &document, const QString &date)
{
    xml.add("primary_document_number", document.number);
    xml.add("primary_document_date", date);
    xml.add("primary_document_type", document.typeCode());
    if (document.isOther())
        xml.add("primary_document_custom_name", document.name);
}
