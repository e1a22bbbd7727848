#include "known_party.h"

#include "ini_file.h"
#include "text.h"

#include <pugixml.hpp>

namespace
{
using Field = QString &(*)(KnownParty &known);

struct PartyField {
    QString key; ///< in the settings
    Field field;
    const char *path = ""; ///< in the answer about a company, below "data"
};

const QList<PartyField> &partyFields()
{
    static const QList<PartyField> fields = {
        {"full_name", [](KnownParty &k) -> QString & { return k.party.name; },
         "name/full_with_opf"},
        {"kpp", [](KnownParty &k) -> QString & { return k.party.kpp; }, "kpp"},
        {"EDO_ID", [](KnownParty &k) -> QString & { return k.party.edoId; }},
        {"Status", [](KnownParty &k) -> QString & { return k.status; }, "state/status"},
        {"geo", [](KnownParty &k) -> QString & { return k.geo; }},
        {"Surname", [](KnownParty &k) -> QString & { return k.party.person.surname; }},
        {"Name", [](KnownParty &k) -> QString & { return k.party.person.name; }},
        {"Patronymic", [](KnownParty &k) -> QString & { return k.party.person.patronymic; }},
        {"full_adress", [](KnownParty &k) -> QString & { return k.party.address.text; },
         "address/unrestricted_value"},
        {"country", [](KnownParty &k) -> QString & { return k.party.address.country; },
         "address/data/country"}};
    return fields;
}

/// The parts of an address, which answers about addresses have as well.
const QList<PartyField> &addressFields()
{
    static const QList<PartyField> fields = {
        {"postal_code", [](KnownParty &k) -> QString & { return k.party.address.index; },
         "postal_code"},
        {"region_code", [](KnownParty &k) -> QString & { return k.party.address.regionCode; },
         "region_kladr_id"},
        {"region", [](KnownParty &k) -> QString & { return k.party.address.region; },
         "region_with_type"},
        {"area", [](KnownParty &k) -> QString & { return k.party.address.area; }, "area"},
        {"city", [](KnownParty &k) -> QString & { return k.party.address.city; }, "city"},
        {"settlement", [](KnownParty &k) -> QString & { return k.party.address.settlement; },
         "settlement"},
        {"street", [](KnownParty &k) -> QString & { return k.party.address.street; }, "street"},
        {"house", [](KnownParty &k) -> QString & { return k.party.address.house; }, "house"},
        {"block", [](KnownParty &k) -> QString & { return k.party.address.block; }, "block"},
        {"flat", [](KnownParty &k) -> QString & { return k.party.address.flat; }, "flat"}};
    return fields;
}

const QString AsOneLine = "my_adress";
const QString Ogrn = "ogrn";

QString textAt(const pugi::xml_node &node, const char *path)
{
    return QString::fromUtf8(node.first_element_by_path(path).child_value());
}

void readAddress(KnownParty &known, const pugi::xml_node &address)
{
    for (const PartyField &field : addressFields())
        field.field(known) = textAt(address, field.path);
    known.party.address.regionCode.truncate(2); // the rest names the district
    const QString latitude = textAt(address, "geo_lat");
    if (!latitude.isEmpty())
        known.geo = latitude + "," + textAt(address, "geo_lon");
}

/// The head of a company stands there as one text.
PersonName nameOfHead(const QString &text)
{
    PersonName person;
    QString rest = text;
    if (rest.contains(' '))
        person.surname = SplitOff(rest, " ");
    if (rest.contains(' '))
        person.name = SplitOff(rest, " ");
    person.patronymic = rest;
    return person;
}

pugi::xml_node firstSuggestion(pugi::xml_document &document, const QByteArray &xml)
{
    document.load_buffer(xml.constData(), std::size_t(xml.size()));
    return document.document_element().child("suggestions").child("data");
}
} // namespace

KnownParty readParty(const IniFile &settings, const QString &inn)
{
    KnownParty known;
    known.party.inn = inn;
    known.party.ogrn = settings.ReadString(inn, Ogrn);
    known.party.address.asOneLine = settings.ReadBool(inn, AsOneLine);
    for (const PartyField &field : partyFields() + addressFields())
        field.field(known) = settings.ReadString(inn, field.key, field.field(known));
    return known;
}

bool writeParty(IniFile &settings, const KnownParty &known, PartyRole role)
{
    const QString &inn = known.party.inn;
    if (inn.isEmpty())
        return true;
    KnownParty written = known;
    QList<IniFile::Change> changes = {
        {inn, AsOneLine, QString(known.party.address.asOneLine ? "1" : "0")}};
    for (const PartyField &field : partyFields() + addressFields())
        changes.append({inn, field.key, field.field(written)});
    if (role == PartyRole::Seller)
        changes.append({inn, Ogrn, known.party.ogrn});
    return settings.WriteAll(changes);
}

bool keepOgrn(IniFile &settings, const UpdParty &seller)
{
    return seller.inn.isEmpty() || settings.WriteString(seller.inn, Ogrn, seller.ogrn);
}

bool takeCompany(KnownParty &known, const QByteArray &xml, PartyRole role)
{
    pugi::xml_document document;
    const pugi::xml_node data = firstSuggestion(document, xml);
    if (!data)
        return false;
    for (const PartyField &field : partyFields()) {
        if (*field.path)
            field.field(known) = textAt(data, field.path);
    }
    if (known.party.address.country.isEmpty())
        known.party.address.country = UpdAddress().country;
    readAddress(known, data.first_element_by_path("address/data"));
    if (known.party.isPerson())
        known.party.person = {textAt(data, "fio/surname"), textAt(data, "fio/name"),
                              textAt(data, "fio/patronymic")};
    else if (role == PartyRole::Seller)
        known.party.person = nameOfHead(textAt(data, "management/name"));
    if (role == PartyRole::Seller)
        known.party.ogrn = textAt(data, "ogrn");
    return true;
}

bool takeAddress(KnownParty &known, const QByteArray &xml, PartyRole role)
{
    pugi::xml_document document;
    const pugi::xml_node data = firstSuggestion(document, xml);
    if (!data)
        return false;
    const QString geo = role == PartyRole::Seller ? known.geo : QString();
    known.geo = geo;
    readAddress(known, data);
    if (role == PartyRole::Seller)
        known.geo = geo;
    return true;
}
