/*
 * Puts a permit of the goods into words for the user, into JSON and into XML. Both addPermit
 * functions write the same three values: the code for the kind, the trimmed number and the ISO
 * date. Without a permit they leave the product untouched, while permitText says so in words.
 */
#include "permit_document.h"

#include "dates.h"
#include "text.h"
#include "xml_document.h"

QString CertificateTypeCode(const QString &kind)
{
    // The kinds are compared to the letter, capitals included.
    if (kind == "Сертификат соответствия")
        return "CONFORMITY_CERTIFICATE";
    if (kind == "Декларация о соответствии")
        return "CONFORMITY_DECLARATION";
    if (kind == "Свидетельство о гос. регистрации")
        return "STATE_REGISTRATION_CERTIFICATE";
    return {};
}

QString permitText(const std::optional<PermitDocument> &permit)
{
    if (!permit)
        return "без разрешительного документа";
    // Only the first letter is lowered, and first(1) needs a kind that isn't empty.
    return permit->kind.first(1).toLower() + permit->kind.mid(1) + ' ' +
           numberText(permit->number) + " от " + dateText(permit->date);
}

void addPermit(Json &product, const std::optional<PermitDocument> &permit)
{
    if (!permit)
        return;
    // The permit goes in as an array with one object, and replaces what the product had under this
    // key.
    product["certificate_document_data"] =
        Json::array({Json{{"certificate_type", CertificateTypeCode(permit->kind)},
                          {"certificate_number", trimmedText(permit->number)},
                          {"certificate_date", permit->date.toString(Qt::ISODate)}}});
}

void addPermit(XmlDocument &xml, const std::optional<PermitDocument> &permit)
{
    if (!permit)
        return;
    xml.setColumn(6); // for the whole block, as the operator's upload pages know it
    xml.open("certificate_document_data");
    xml.open("product");
    xml.add("certificate_type", CertificateTypeCode(permit->kind));
    xml.add("certificate_number", trimmedText(permit->number));
    xml.add("certificate_date", permit->date.toString(Qt::ISODate));
    xml.close();
    xml.close();
    xml.setColumn({});
}

QString CountryCodeEAEU(int place)
{
    static const QStringList codes = {"112", "417", "398", "051"};
    // value() returns an empty string outside the list: 0 gives "112", 3 gives "051", -1 and 4
    // give "".
    return codes.value(place);
}
