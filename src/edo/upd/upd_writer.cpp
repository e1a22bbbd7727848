/*
 * Builds the XML of a УПД from a document in one pass, in format 5.01 or 5.03, and returns it with
 * its file name. The writers add their parts to the same UpdXml, so the order of the calls is the
 * order in the file: invoice head, table of goods, transfer, signer. Branches on is501() switch
 * between names, places and parts that differ in the two formats. Sums, totals and VAT rates are
 * taken from the document as they stand; nothing is calculated here.
 */
#include "upd_writer.h"

#include "dates.h"
#include "regions.h"
#include "text.h"
#include "upd_blocks.h"
#include "upd_operations.h"
#include "upd_text.h"

#include <QDateTime>

namespace
{
const QString deedName = "Документ об отгрузке товаров (выполнении работ), передаче имущественных "
                         "прав (документ об оказании услуг)";
const QString invoiceAndDeedName =
    "Счет-фактура и документ об отгрузке товаров (выполнении работ), передаче имущественных прав "
    "(документ об оказании услуг)";
const QString noVat = "без НДС";

/// Wants its own number of each product.
const QString ozonInn = "7704217370";

// The code goes into the line in both formats, the name only in 5.03.
struct Unit {
    QString code;
    QString name;
};

/// Lines of a document that was read have the unit's code.
const Unit &unitOf(const QString &typed)
{
    static const QHash<QString, Unit> units = [] {
        QHash<QString, Unit> known = {{"Л", {"112", "Литр"}},       {"Г", {"163", "Грамм"}},
                                      {"КГ", {"166", "Килограмм"}}, {"НАБОР", {"704", "Набор"}},
                                      {"БУТ", {"868", "Бутылка"}},  {"УПАК", {"778", "Упаковка"}},
                                      {"КОР", {"8751", "Коробка"}}};
        // values() gives a copy, so the hash can grow inside the loop. With the codes as keys too,
        // "КГ" and "166" find the same unit.
        for (const Unit &unit : known.values())
            known.insert(unit.code, unit);
        return known;
    }();
    static const Unit piece = {"796", "шт"};
    // Case doesn't matter, so "кг" finds "КГ", but spaces around it do. What isn't found, an empty
    // unit included, counts as pieces.
    const auto unit = units.constFind(typed.toUpper());
    return unit == units.cend() ? piece : *unit;
}

// Writes an integer as a decimal fraction without going through floating point. Zeros on the left
// make sure of a digit before the point: 5 with 2 places is padded to "005" and gives "0.05";
// -1234 gives "-12.34".
QString decimal(qint64 value, int places)
{
    QString digits = QString::number(qAbs(value)).rightJustified(places + 1, '0');
    digits.insert(digits.size() - places, '.');
    return value < 0 ? '-' + digits : digits;
}

// An amount that isn't known is written as 0.00.
QString money(std::optional<qint64> kopecks)
{
    return decimal(kopecks.value_or(0), 2);
}

void writeAddress(UpdXml &xml, const UpdAddress &address, bool is501)
{
    if (!address.isKnown())
        return;
    xml.open("Адрес");
    // Either branch opens one more element inside Адрес, so the two close() calls at the end fit
    // both.
    if (!address.isInParts()) {
        xml.open("АдрИнф");
        if (!is501)
            xml.attribute("НаимСтран", "РОССИЯ");
        xml.attribute("КодСтр", "643");
        xml.attribute("АдрТекст", trimmedText(address.text));
    } else {
        const QString index = trimmedText(address.index);
        const QString regionCode = trimmedText(address.regionCode);
        const QString region = trimmedText(address.region);
        xml.open("АдрРФ");
        // An index that hasn't six characters is left out, as is one that is empty.
        if (index.size() == 6)
            xml.attribute("Индекс", index);
        // "7" becomes "07"; an empty code or one of more than two characters is left out.
        if (regionCode.size() == 1 || regionCode.size() == 2)
            xml.attribute("КодРегион", regionCode.rightJustified(2, '0'));
        // Without a region in the address its name is derived from the code; a code that is no
        // number is looked up as 0.
        if (!is501)
            xml.attributeIfFilled("НаимРегион",
                                  region.isEmpty() ? NameRegion(regionCode.toInt()) : region);
        xml.attributeIfFilled("Район", address.area);
        xml.attributeIfFilled("Город", address.city);
        xml.attributeIfFilled("НаселПункт", address.settlement);
        xml.attributeIfFilled("Улица", address.street);
        xml.attributeIfFilled("Дом", address.house);
        xml.attributeIfFilled("Корпус", address.block);
        xml.attributeIfFilled("Кварт", address.flat);
    }
    xml.close();
    xml.close();
}

void writeParty(UpdXml &xml, const QString &element, const UpdParty &party,
                const UpdDocument &document)
{
    const QString inn = trimmedText(party.inn);
    xml.open(element);
    xml.open("ИдСв");
    if (party.isPerson()) {
        xml.open("СвИП", {{"ИННФЛ", inn}});
        // Compares addresses, not contents: the number is written only when the caller passes
        // document.seller itself. A copy of the seller would lose it.
        if (!document.is501() && &party == &document.seller)
            xml.attributeIfFilled("ОГРНИП", party.ogrn);
        writePerson(xml, party.person);
        xml.close();
    } else {
        xml.add("СвЮЛУч",
                {{"НаимОрг", party.name}, {"ИННЮЛ", inn}, {"КПП", trimmedText(party.kpp)}});
    }
    xml.close();
    writeAddress(xml, party.address, document.is501());
    xml.close();
}

// Written only for a deed, and only when the list of the document's format has a code for the
// chosen operation.
void writeOperation(UpdXml &xml, const UpdDocument &document)
{
    if (document.function != UpdFunction::Deed)
        return;
    const QString code = updOperations(document.format).value(document.operation).code;
    if (!code.isEmpty())
        xml.add("ДопСвФХЖ1", {{document.is501() ? QString("ОбстФормСЧФ") : "СпОбстФДОП", code}});
}

void writeInvoice(UpdXml &xml, const UpdDocument &document, const QString &documentName)
{
    const QString number = trimmedText(document.number);
    const QString date = dateText(document.date);
    if (!document.is501())
        xml.open("СвСчФакт", {{"НомерДок", number}, {"ДатаДок", date}});
    else
        xml.open("СвСчФакт", {{"НомерСчФ", number}, {"ДатаСчФ", date}, {"КодОКВ", "643"}});
    writeParty(xml, "СвПрод", document.seller, document);
    // 5.01 points back to the seller with "он же", where 5.03 repeats him in full.
    xml.open("ГрузОт");
    if (!document.is501())
        writeParty(xml, "ГрузОтпр", document.seller, document);
    else
        xml.add("ОнЖе", "он же");
    xml.close();
    // The consignee and the buyer are both written from document.buyer, so the two can't differ in
    // a file.
    writeParty(xml, "ГрузПолуч", document.buyer, document);
    if (!document.is501())
        xml.add("ДокПодтвОтгрНом",
                {{"РеквНаимДок", documentName}, {"РеквНомерДок", number}, {"РеквДатаДок", date}});
    writeParty(xml, "СвПокуп", document.buyer, document);
    if (!document.is501())
        xml.add("ДенИзм", {{"КодОКВ", "643"}, {"НаимОКВ", "Российский рубль"}});
    writeOperation(xml, document);
    // 0 or less means that there is no reason to tell, and the whole block is left out.
    if (document.withdrawalReason > 0) {
        xml.open("ИнфПолФХЖ1");
        xml.add("ТекстИнф", {{"Идентиф", "СвВыбытияМАРК"},
                             {"Значен", QString::number(document.withdrawalReason)}});
        xml.close();
    }
    xml.close();
}

/// The format allows one kind of code in a list.
void writeCodes(UpdXml &xml, const QVector<UpdCode> &codes)
{
    const QString list = "НомСредИдентТов";
    // Each transport package gets a list of its own, while item codes share one list and group
    // packages another. Two transport packages, three items and one group package give four lists.
    for (const UpdCode &code : codes) {
        if (code.kind == UpdCode::TransportPackage)
            xml.add(list, {{"ИдентТрансУпак", code.text}});
    }
    for (const auto &[kind, element] : {std::pair(UpdCode::Item, QString("КИЗ")),
                                        std::pair(UpdCode::GroupPackage, QString("НомУпак"))}) {
        bool isOpen = false;
        for (const UpdCode &code : codes) {
            if (code.kind != kind)
                continue;
            // The list is opened at the first code of the kind, so a kind without codes leaves no
            // empty list behind.
            if (!isOpen)
                xml.open(list);
            isOpen = true;
            xml.add(element, code.text);
        }
        if (isOpen)
            xml.close();
    }
}

void writeGoods(UpdXml &xml, const UpdLine &line, const UpdDocument &document)
{
    // The first code decides for the whole line; the others aren't looked at.
    const bool isPackage =
        !line.codes.isEmpty() && line.codes.first().kind == UpdCode::TransportPackage;
    xml.open("ДопСведТов", {{"ПрТовРаб", "1"}});
    if (!document.is501())
        xml.attributeIfFilled("АртикулТов", line.article);
    else
        xml.attribute("НаимЕдИзм", "шт");
    // A transport package goes by its GTIN in both formats, other goods by the product code and
    // only in 5.03.
    if (isPackage)
        xml.attributeIfFilled("КодТов", line.gtin);
    else if (!document.is501())
        xml.attributeIfFilled("КодТов", line.productCode);
    if (!document.buyout)
        writeCodes(xml, line.codes);
    xml.close();
}

// Writes either the words for no VAT or an amount. An unknown VAT that isn't free is written as
// 0.00, not as free.
void writeVat(UpdXml &xml, const QString &element, bool isFree, std::optional<qint64> vat)
{
    xml.open(element);
    if (isFree)
        xml.add("БезНДС", noVat);
    else
        xml.add("СумНал", money(vat));
    xml.close();
}

void writeLine(UpdXml &xml, const UpdLine &line, const UpdDocument &document)
{
    const Unit unit = unitOf(line.unit);
    xml.open("СведТов", {{"НомСтр", line.number}, {"НаимТов", line.name}, {"ОКЕИ_Тов", unit.code}});
    if (!document.is501())
        xml.attribute("НаимЕдИзм", unit.name);
    // Quantities are counted in thousandths: 1500 gives "1.500", and a missing one gives "0.000".
    xml.attribute("КолТов", decimal(line.quantity.value_or(0), 3));
    // A price of zero or none is left out in 5.03 but written as 0.00 in 5.01.
    if (document.is501() || line.price.value_or(0) != 0)
        xml.attribute("ЦенаТов", money(line.price));
    xml.attribute("СтТовБезНДС", money(line.cost));
    xml.attribute("НалСт", line.vatRate);
    xml.attribute("СтТовУчНал", money(line.sum));
    // The additional data stand before the excise in 5.03 and after the VAT in 5.01, hence two
    // calls, of which one runs.
    if (!document.is501())
        writeGoods(xml, line, document);
    xml.open("Акциз");
    xml.add("БезАкциз", "без акциза");
    xml.close();
    // Free of VAT is told by the text of the rate, which must equal noVat exactly. A rate of "0%"
    // is written as an amount.
    writeVat(xml, "СумНал", line.vatRate == noVat, line.vat);
    if (document.is501())
        writeGoods(xml, line, document);
    const QString ozonId = trimmedText(line.ozonId);
    if (!document.buyout && trimmedText(document.buyer.inn) == ozonInn && !ozonId.isEmpty())
        xml.add("ИнфПолФХЖ2", {{"Значен", ozonId}, {"Идентиф", "ID товара"}});
    xml.close();
}

void writeTable(UpdXml &xml, const UpdDocument &document)
{
    const UpdTotals &totals = document.totals;
    xml.open("ТаблСчФакт");
    for (const UpdLine &line : document.lines)
        writeLine(xml, line, document);
    xml.open("ВсегоОпл",
             {{"СтТовБезНДСВсего", money(totals.cost)}, {"СтТовУчНалВсего", money(totals.sum)}});
    writeVat(xml, "СумНалВсего", totals.vat == 0, totals.vat);
    xml.close();
    xml.close();
}

void writeTransfer(UpdXml &xml, const UpdDocument &document)
{
    const UpdBasis &basis = document.basis;
    const QString name = trimmedText(basis.name);
    const QString number = trimmedText(basis.number);
    const QString date = dateText(basis.date);
    xml.open("СвПродПер");
    xml.open("СвПер", {{"СодОпер", "Товары переданы"}});
    if (!document.is501()) {
        xml.attribute("ДатаПер", dateText(document.date));
        // The number alone decides whether there is a basis: a name or a date without a number is
        // dropped in both formats.
        if (number.isEmpty())
            xml.add("БезДокОснПер", "1");
        else
            xml.add("ОснПер",
                    {{"РеквНаимДок", name}, {"РеквНомерДок", number}, {"РеквДатаДок", date}});
    } else if (number.isEmpty()) {
        xml.add("ОснПер", {{"НаимОсн", "Без документа-основания"}});
    } else {
        xml.add("ОснПер", {{"ДатаОсн", date}, {"НомОсн", number}, {"НаимОсн", name}});
    }
    xml.close();
    xml.close();
}
} // namespace

UpdFile writeUpd(const UpdDocument &document, const QString &guid, const QDateTime &now)
{
    // One identifier serves both ИдФайл and the file's name, so the two agree.
    const QString identifier = updIdentifier(document, guid);
    const bool isDeed = document.function == UpdFunction::Deed;
    // In 5.01 a deed bears the joint name of invoice and deed too; only a deed in 5.03 has the
    // name of its own.
    const QString documentName = isDeed && !document.is501() ? deedName : invoiceAndDeedName;

    UpdXml xml;
    xml.open("Файл", {{"ИдФайл", identifier},
                      {"ВерсФорм", document.is501() ? QString("5.01") : "5.03"},
                      {"ВерсПрог", OwnProgram}});
    if (document.is501())
        writeOperator(xml, document);
    xml.open("Документ", {{"КНД", "1115131"},
                          {"Функция", isDeed ? QString("ДОП") : "СЧФДОП"},
                          {"ПоФактХЖ", deedName},
                          {"НаимДокОпр", documentName},
                          {"ДатаИнфПр", dateText(now.date())},
                          {"ВремИнфПр", now.toString("HH.mm.ss")}});
    if (document.is501())
        xml.attribute("НаимЭконСубСост",
                      document.seller.name + ", ИНН: " + trimmedText(document.seller.inn));
    writeInvoice(xml, document, documentName);
    writeTable(xml, document);
    writeTransfer(xml, document);
    writeSigner(xml, document);
    return {identifier + ".xml", updFile(xml.text())};
}
