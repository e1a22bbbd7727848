#include "upd_blocks.h"

#include "text.h"

namespace
{
const QString officialDuties = "Должностные обязанности";

void writeSigner(UpdXml &xml, const UpdSigner &signer)
{
    xml.open("Подписант",
             {{"Должн", trimmedText(signer.post)}, {"ТипПодпис", "1"}, {"СпосПодтПолном", "6"}});
    writePerson(xml, signer.person);
    xml.close();
}

void writeSigner501(UpdXml &xml, const UpdDocument &document, SigningPower power)
{
    const UpdParty &seller = document.seller;
    const QString ogrn = trimmedText(seller.ogrn);
    const bool isRegistered = ogrn.size() == 15;
    const bool isPerson = seller.isPerson();
    xml.open("Подписант", {{"ОблПолн", QString::number(int(power))},
                           {"Статус", isPerson ? QString("4") : "1"},
                           {"ОснПолн", isPerson && isRegistered ? ogrn : officialDuties}});
    if (isPerson) {
        xml.open("ИП", {{"ИННФЛ", trimmedText(seller.inn)}});
        if (isRegistered)
            xml.attribute("СвГосРегИП", ogrn);
    } else {
        xml.open("ЮЛ", {{"ИННЮЛ", trimmedText(seller.inn)},
                        {"НаимОрг", seller.name},
                        {"Должн", trimmedText(document.signer.post)}});
    }
    writePerson(xml, document.signer.person);
    xml.close();
    xml.close();
}
} // namespace

UpdXml::UpdXml()
    : m_writer(&m_text)
{
    m_writer.setAutoFormatting(true);
    m_writer.setAutoFormattingIndent(1);
}

void UpdXml::open(const QString &element, std::initializer_list<Attribute> attributes)
{
    m_writer.writeStartElement(element);
    for (const auto &[name, value] : attributes)
        m_writer.writeAttribute(name, value);
}

void UpdXml::attribute(const QString &name, const QString &value)
{
    m_writer.writeAttribute(name, value);
}

void UpdXml::attributeIfFilled(const QString &name, const QString &value)
{
    const QString trimmed = trimmedText(value);
    if (!trimmed.isEmpty())
        m_writer.writeAttribute(name, trimmed);
}

void UpdXml::add(const QString &element, std::initializer_list<Attribute> attributes)
{
    open(element, attributes);
    close();
}

void UpdXml::add(const QString &element, const QString &text)
{
    m_writer.writeTextElement(element, text);
}

QString UpdXml::text()
{
    m_writer.writeEndDocument();
    // Texts that were pasted in may hold characters that no XML file can.
    m_text.removeIf([](QChar character) { return character < u' ' && character != '\n'; });
    return trimmedText(m_text);
}

QString updIdentifier(const UpdDocument &document, const QString &guid)
{
    const QStringList parts = {document.is501() ? QString("ON_NSCHFDOPPRMARK") : "ON_NSCHFDOPPR",
                               trimmedText(document.buyer.edoId),
                               trimmedText(document.seller.edoId),
                               document.date.toString("yyyyMMdd"), guid};
    // The second flag tells that the document lists marking codes.
    const QString flags = document.buyout ? "_0_0_0_0_0_00" : "_0_1_0_0_0_00";
    return parts.join('_') + (document.is501() ? QString() : flags);
}

void writePerson(UpdXml &xml, const PersonName &person)
{
    xml.open("ФИО", {{"Фамилия", trimmedText(person.surname)}, {"Имя", trimmedText(person.name)}});
    xml.attributeIfFilled("Отчество", person.patronymic);
    xml.close();
}

void writeOperator(UpdXml &xml, const UpdDocument &document)
{
    xml.open("СвУчДокОбор", {{"ИдОтпр", trimmedText(document.seller.edoId)},
                             {"ИдПол", trimmedText(document.buyer.edoId)}});
    xml.add("СвОЭДОтпр",
            {{"НаимОрг", "ООО \"Оператор-ЦРПТ\""}, {"ИННЮЛ", "7731376812"}, {"ИдЭДО", "2LT"}});
    xml.close();
}

void writeSigner(UpdXml &xml, const UpdDocument &document, SigningPower power)
{
    if (document.is501())
        writeSigner501(xml, document, power);
    else
        writeSigner(xml, document.signer);
}
