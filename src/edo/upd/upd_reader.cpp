/*
 * Reads a УПД into an UpdDocument, whichever of the two formats it has. UpdElements parses the
 * text once, and the readers below pick attributes out of it by element index. An element that is
 * absent has the index -1, which find and value answer with -1 and null, so missing parts need no
 * checks of their own and end as empty fields. Where the formats name an attribute differently,
 * firstOf takes whichever is there.
 */
#include "upd_reader.h"

#include "dates.h"
#include "money.h"
#include "regions.h"
#include "text.h"
#include "upd_blocks.h"
#include "upd_elements.h"
#include "upd_lines.h"
#include "upd_operations.h"
#include "upd_text.h"

#include <algorithm>

namespace
{
/// Amounts that can't be read count as nothing; those that are missing stay missing.
std::optional<qint64> kopecks(const QString &value)
{
    return value.isNull() ? std::nullopt : std::optional(toKopecks(value).value_or(0));
}

std::optional<qint64> thousandths(const QString &value)
{
    // The bound keeps the thousandths well inside qint64. The comparison is negated so that NaN,
    // which is less than nothing, is turned away as well.
    constexpr double most = 1e12;
    const double number = value.toDouble();
    if (value.isNull() || !(qAbs(number) < most))
        return std::nullopt;
    return qRound64(number * 1000);
}

QString firstOf(const QString &value, const QString &other)
{
    // Only a null value gives way to the other; an attribute that is there but empty stands.
    return value.isNull() ? other : value;
}

/// The parts of an address in one line, as documents without such a line are shown.
QString lineOf(const UpdAddress &address)
{
    QString line;
    if (!address.regionCode.isNull())
        line = KodRegion(address.regionCode.toInt());
    const std::pair<QString, QString> parts[] = {{", ", address.index},
                                                 {", ", address.city},
                                                 {", ул. ", address.street},
                                                 {", д.", address.house},
                                                 {", к.", address.flat}};
    for (const auto &[separator, part] : parts) {
        if (!part.isNull())
            line += separator + part;
    }
    return line;
}

UpdAddress readAddress(const UpdElements &elements, int party)
{
    // Looks through the whole party, so it doesn't matter which kind of address element holds the
    // attribute. The first hit in the order of the text counts.
    const auto value = [&](const QString &name) { return elements.value(name, party); };
    UpdAddress address = {.text = value("АдрТекст"),
                          .index = value("Индекс"),
                          .regionCode = value("КодРегион"),
                          .region = value("НаимРегион"),
                          .area = value("Район"),
                          .city = value("Город"),
                          .settlement = value("НаселПункт"),
                          .street = value("Улица"),
                          .house = value("Дом"),
                          .block = value("Корпус"),
                          .flat = value("Кварт")};
    // A text that the file gives wins over parts, and the address is written as one line again. A
    // line put together here from parts is for showing only, and isInParts() still goes by the
    // parts.
    address.asOneLine = !address.text.isNull();
    if (!address.asOneLine)
        address.text = lineOf(address);
    return address;
}

PersonName readPerson(const UpdElements &elements, int within)
{
    return {elements.value("Фамилия", within), elements.value("Имя", within),
            elements.value("Отчество", within)};
}

UpdParty readParty(const UpdElements &elements, int party)
{
    UpdParty result;
    if (party < 0)
        return result;
    // The first is the number of a company, the second that of a person.
    result.inn = firstOf(elements.value("ИННЮЛ", party), elements.value("ИННФЛ", party));
    result.kpp = elements.value("КПП", party);
    result.ogrn = elements.value("ОГРНИП", party);
    result.person = readPerson(elements, party);
    result.name = elements.value("НаимОрг", party);
    // An entrepreneur has no company name, so the name is built from the person. Missing parts are
    // dropped first, lest the patronymic's absence leave a blank at the end.
    if (result.name.isNull()) {
        QStringList names = {result.person.surname, result.person.name, result.person.patronymic};
        names.removeAll({});
        result.name = names.join(' ');
    }
    result.address = readAddress(elements, party);
    return result;
}

/// The participants' ids in the file's name: "ON_NSCHFDOPPR_buyer_seller_date_guid_flags".
void readIdsOfName(UpdDocument &document)
{
    // An id counts only when another part follows it. "ON_NSCHFDOPPR_A_B_20261225" has five parts,
    // so A is the buyer's id and B the seller's; without the date B would not be taken.
    const QStringList parts = document.fileId.split('_');
    if (parts.size() > 3)
        document.buyer.edoId = parts.at(2);
    if (parts.size() > 4)
        document.seller.edoId = parts.at(3);
}

void readInvoice(const UpdElements &elements, UpdDocument &document)
{
    const int invoice = elements.find("СвСчФакт");
    document.number =
        firstOf(elements.value("НомерСчФ", invoice), elements.value("НомерДок", invoice));
    const QString date =
        firstOf(elements.value("ДатаСчФ", invoice), elements.value("ДатаДок", invoice));
    document.date = toDate(date).value_or(QDate());
    document.currency = elements.value("КодОКВ", invoice);
    const QString operation =
        firstOf(elements.value("ОбстФормСЧФ", invoice), elements.value("СпОбстФДОП", invoice));
    // The code is looked up in the list of the document's format, so the format has to be set
    // before. A code that the list lacks gives -1 and is read as place 0, like a document that
    // tells none.
    document.operation = std::max(0, operationWithCode(document.format, operation));
    document.seller = readParty(elements, elements.find("СвПрод", invoice));
    document.buyer = readParty(elements, elements.find("СвПокуп", invoice));
}

void readBasis(const UpdElements &elements, UpdBasis &basis)
{
    const int transfer = elements.find("СвПродПер");
    basis.number =
        firstOf(elements.value("НомОсн", transfer), elements.value("РеквНомерДок", transfer));
    const QString date =
        firstOf(elements.value("ДатаОсн", transfer), elements.value("РеквДатаДок", transfer));
    basis.date = toDate(date).value_or(QDate());
    const QString name =
        firstOf(elements.value("НаимОсн", transfer), elements.value("РеквНаимДок", transfer));
    // A file without a name for the basis leaves the default of UpdBasis in place. Number and date
    // are overwritten in any case.
    if (!name.isNull())
        basis.name = name;
}

qint64 readVat(const UpdElements &elements, int line)
{
    // The amount stands in an element that has the same name as the one around it. Passing the
    // outer one as `after` makes the second search skip it. Without an inner element, as in a line
    // free of VAT, the amount is 0 and not missing.
    const int vat = elements.find("СумНал", line);
    const int amount = vat < 0 ? -1 : elements.find("СумНал", vat, vat);
    return amount < 0 ? 0 : toKopecks(elements.at(amount).text).value_or(0);
}

/// Items first, then packages.
QVector<UpdCode> readCodes(const UpdElements &elements, int line)
{
    QVector<UpdCode> codes;
    const auto addTexts = [&](const QString &element, UpdCode::Kind kind) {
        for (int i = elements.find(element, line); i >= 0; i = elements.find(element, line, i))
            codes << UpdCode{kind,
                             trimmedText(elements.at(i).text)}; // may stand on a line of its own
    };
    addTexts("КИЗ", UpdCode::Item);
    addTexts("НомУпак", UpdCode::GroupPackage);
    // A transport package is an attribute and not an element's text, so each element of the line
    // is looked at, the line itself included. These codes have to come last: readLine looks only
    // at the last code to learn whether the line has a transport package.
    for (int i = line; i <= elements.at(line).last; ++i) {
        const QStringView package = trimmedView(elements.at(i).attributes.value("ИдентТрансУпак"));
        if (!package.isEmpty())
            codes << UpdCode{UpdCode::TransportPackage, package.toString()};
    }
    return codes;
}

QString readOzonId(const UpdElements &elements, int line)
{
    // The line's extra fields are pairs of a name and a value in elements of one kind, so they are
    // passed through until the name fits.
    for (int i = elements.find("ИнфПолФХЖ2", line); i >= 0;
         i = elements.find("ИнфПолФХЖ2", line, i)) {
        if (elements.at(i).attributes.value("Идентиф") == u"ID товара")
            return elements.value("Значен", i);
    }
    return {};
}

UpdLine readLine(const UpdElements &elements, int line)
{
    const auto value = [&](const QString &name) { return elements.value(name, line); };
    UpdLine result;
    result.number = value("НомСтр");
    result.name = value("НаимТов");
    result.quantity = thousandths(value("КолТов"));
    result.unit = value("ОКЕИ_Тов");
    result.price = kopecks(value("ЦенаТов"));
    result.cost = kopecks(value("СтТовБезНДС"));
    result.vatRate = value("НалСт");
    // Unlike the other amounts, VAT is text within elements and not an attribute.
    result.vat = readVat(elements, line);
    result.sum = kopecks(value("СтТовУчНал"));
    result.codes = readCodes(elements, line);
    result.ozonId = readOzonId(elements, line);
    result.productCode = value("КодТов");
    result.article = value("АртикулТов");
    // Only packages are written with the GTIN as the code of the goods.
    if (!result.codes.isEmpty() && result.codes.last().kind == UpdCode::TransportPackage)
        result.gtin = result.productCode;
    return result;
}

/// As the document states them; what it leaves out is that of its lines.
UpdTotals readTotals(const UpdElements &elements, int table, const QVector<UpdLine> &lines)
{
    // Starts from the sums of the lines and replaces each one that the document states. Without a
    // table or its totals `stated` is -1, and the lines' sums remain. A stated cost or sum that
    // can't be read becomes 0; it doesn't fall back to the lines.
    UpdTotals totals = totalsOf(lines);
    const int stated = elements.find("ВсегоОпл", table);
    totals.cost = kopecks(elements.value("СтТовБезНДСВсего", stated)).value_or(totals.cost);
    totals.sum = kopecks(elements.value("СтТовУчНалВсего", stated)).value_or(totals.sum);
    if (const int vat = elements.find("СумНал", stated); vat >= 0)
        totals.vat = toKopecks(elements.at(vat).text).value_or(0);
    return totals;
}

// Gives 0, which means no withdrawal, both when the field is absent and when its value is no
// number.
int readReason(const UpdElements &elements)
{
    const int invoice = elements.find("СвСчФакт");
    for (int i = elements.find("ТекстИнф", invoice); i >= 0;
         i = elements.find("ТекстИнф", invoice, i)) {
        if (elements.at(i).attributes.value("Идентиф") == u"СвВыбытияМАРК")
            return elements.value("Значен", i).toInt();
    }
    return 0;
}

/// Not when it has only put a head and a signer around what a marketplace has made.
bool isOwn(const UpdElements &elements)
{
    // The program's name alone proves nothing: oldOzonUpd writes it into the head around a
    // marketplace's document too. That one is signed with the power ForeignDocument, which tells
    // the two apart.
    return elements.value("ВерсПрог") == OwnProgram &&
           elements.value("ОблПолн").toInt() != int(SigningPower::ForeignDocument);
}
} // namespace

// The order matters: the format comes first, since readInvoice looks up the operation by it, and
// readInvoice has to come before the ids, since it replaces both parties as a whole and would wipe
// them.
std::optional<UpdDocument> readUpd(const QByteArray &xml)
{
    const UpdElements elements(updText(xml));
    // Well-formed XML without a format version is no УПД.
    if (!elements.isValid() || elements.value("ВерсФорм").isNull())
        return std::nullopt;

    UpdDocument document;
    document.version = elements.value("ВерсФорм");
    // Only exactly "5.01" is the old format; "5.02" and whatever comes later are treated as 5.03.
    document.format = document.version == "5.01" ? UpdFormat::V501 : UpdFormat::V503;
    document.kind = elements.value("Функция");
    // A third function, such as "СЧФ", is held as a deed here. `kind` keeps the name as it was, so
    // that updSummary can still tell an invoice.
    document.function = document.kind == "СЧФДОП" ? UpdFunction::Invoice : UpdFunction::Deed;
    document.fileId = elements.value("ИдФайл");
    document.isOwn = isOwn(elements);
    readInvoice(elements, document);
    if (!document.is501())
        readIdsOfName(document);
    // Ids stated in attributes win over those taken from the file's name.
    document.seller.edoId = firstOf(elements.value("ИдОтпр"), document.seller.edoId);
    document.buyer.edoId = firstOf(elements.value("ИдПол"), document.buyer.edoId);
    document.withdrawalReason = readReason(elements);
    readBasis(elements, document.basis);
    const int signer = elements.find("Подписант");
    document.signer = {elements.value("Должн", signer), readPerson(elements, signer)};

    const int table = elements.find("ТаблСчФакт");
    // Each search goes on behind the previous line's index. Without a table the first one gives -1
    // and the document has no lines.
    for (int line = elements.find("СведТов", table); line >= 0;
         line = elements.find("СведТов", table, line))
        document.lines << readLine(elements, line);
    document.totals = readTotals(elements, table, document.lines);
    return document;
}
