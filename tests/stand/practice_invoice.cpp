/*
 * Reads a УПД into a PracticeInvoice, and writes one from a seller, a buyer and goods. The reader
 * goes through the XML as a stream and keeps the path of open elements: readElement() takes what
 * stands in attributes, readText() what stands between tags. Both just fill in fields;
 * readPracticeInvoice() decides at the end whether they make an invoice. The writer joins the XML
 * as text, in whole roubles with 20% VAT, and encodes it last.
 */
#include "practice_invoice.h"

#include "text.h"

#include <QDate>
#include <QUuid>
#include <QXmlStreamReader>

namespace
{
qint64 kopecks(const QString &roubles)
{
    // Rounded, not cut, because a double may lie just below the decimal: "1.15" times 100 is
    // 114.99999999999999 and has to give 115. Text that is no number gives 0.
    return qRound64(roubles.toDouble() * 100);
}

void readElement(PracticeInvoice &invoice, const QStringList &path, const QXmlStreamReader &xml)
{
    const QString &element = path.constLast();
    const auto value = [&](const QString &name) { return xml.attributes().value(name).toString(); };
    if (element == "Файл") {
        invoice.fileId = value("ИдФайл");
        // The id splits into "ON", "NSCHFDOPPR", buyer, seller and the rest, hence 2 and 3.
        // value() gives an empty string when there are fewer parts.
        const QStringList parts = invoice.fileId.split('_');
        invoice.buyerEdoId = parts.value(2);
        invoice.sellerEdoId = parts.value(3);
        // The type grows in two steps: the version gives two digits here, and Документ, which
        // comes inside Файл, adds the third. "5.03" with "СЧФДОП" makes "52" and then "524";
        // "5.01" with "ДОП" makes "500".
        invoice.type = value("ВерсФорм") == "5.01" ? "50" : "52";
    } else if (element == "Документ") {
        invoice.type += value("Функция") == "ДОП" ? "0" : "4";
    } else if (element == "СвСчФакт") {
        // Number and date may each stand under either of two names. A missing attribute reads as
        // empty, so joining both gives the one that is there.
        invoice.number = value("НомерДок") + value("НомерСчФ");
        invoice.date = value("ДатаДок") + value("ДатаСчФ");
    } else if (element == "ВсегоОпл") {
        invoice.sum = kopecks(value("СтТовУчНалВсего"));
    } else if (const QString package = value("ИдентТрансУпак"); !package.isEmpty()) {
        // A package's code may be an attribute, as here, or the text of an element of that name,
        // which readText() takes.
        invoice.codes << package;
    }

    // Seller and buyer are described by the same elements, so the enclosing ones in the path tell
    // whose they are.
    const bool isSeller = path.contains("СвПрод");
    if (!isSeller && !path.contains("СвПокуп"))
        return;
    PracticeInvoice::Party &party = isSeller ? invoice.seller : invoice.buyer;
    // A company has INN and name in one element. A sole trader's name comes from ФИО, so his two
    // fields are set one by one.
    if (element == "СвЮЛУч")
        party = {value("ИННЮЛ"), value("НаимОрг")};
    else if (element == "СвИП")
        party.inn = value("ИННФЛ");
    else if (element == "ФИО")
        party.name = value("Фамилия") + ' ' + value("Имя");
}

void readText(PracticeInvoice &invoice, const QStringList &path, const QString &text)
{
    // Lines of goods have a СумНал too; the one inside СумНалВсего is the VAT of the whole
    // invoice.
    const QString &element = path.constLast();
    if (element == "КИЗ" || element == "НомУпак" || element == "ИдентТрансУпак")
        invoice.codes << text;
    else if (element == "СумНал" && path.contains("СумНалВсего"))
        invoice.vat = kopecks(text);
}

QString partyElement(const QString &element, const PracticeInvoice::Party &party)
{
    return QString(R"(<%1><ИдСв><СвЮЛУч НаимОрг="%2" ИННЮЛ="%3" КПП="770001001"/></ИдСв><Адрес>)"
                   R"(<АдрИнф НаимСтран="РОССИЯ" КодСтр="643" АдрТекст="г. Москва, Складская, 1"/>)"
                   "</Адрес></%1>")
        .arg(element, party.name.toHtmlEscaped(), party.inn);
}
} // namespace

PracticeInvoice readPracticeInvoice(const QByteArray &bytes)
{
    PracticeInvoice invoice;
    if (!bytes.startsWith("<?xml") || !bytes.left(bytes.indexOf('>')).contains("windows-1251")) {
        invoice.fault = "Файл должен начинаться с объявления XML в кодировке windows-1251";
        return invoice;
    }
    QXmlStreamReader xml(fromWindows1251(bytes));
    QStringList path;
    while (!xml.atEnd()) {
        xml.readNext();
        if (xml.isStartElement()) {
            // Pushed before the call, because readElement() takes the element's name from the end
            // of the path.
            path << xml.name().toString();
            readElement(invoice, path, xml);
        } else if (xml.isEndElement()) {
            path.removeLast();
        } else if (xml.isCharacters() && !xml.isWhitespace()) {
            readText(invoice, path, xml.text().toString());
        }
    }
    // What was read before an error stays in the fields, so a caller has to look at fault first.
    if (xml.hasError())
        invoice.fault = "Ошибка разбора XML: " + xml.errorString();
    else if (invoice.fileId.isEmpty() || invoice.number.isEmpty() || invoice.buyer.inn.isEmpty())
        invoice.fault = "Файл не является УПД";
    return invoice;
}

QByteArray makePracticeInvoice(const QString &number, const PracticeInvoice::Party &seller,
                               const PracticeInvoice::Party &buyer,
                               const QList<PracticeGoods> &goods)
{
    const QDate today = QDate::currentDate();
    QString lines;
    int cost = 0;
    for (const PracticeGoods &sold : goods) {
        const int count = int(sold.codes.size());
        // Two tyres at 500 roubles cost 1000, with 200 of VAT and 1200 in all. Fractions are cut:
        // 1001 gives 200 and 1201, which still add up.
        const int lineCost = sold.price * count;
        cost += lineCost;
        // The row number is the distance of sold from the start of the list, plus one. That works
        // because the loop takes references into goods, not copies.
        lines +=
            QString(R"(<СведТов НомСтр="%1" НаимТов="%2" ОКЕИ_Тов="796" НаимЕдИзм="шт" КолТов="%3")"
                    R"( ЦенаТов="%4.00" СтТовБезНДС="%5.00" НалСт="20%" СтТовУчНал="%6.00">)"
                    "<СумНал><СумНал>%7.00</СумНал></СумНал>"
                    R"(<ДопСведТов ПрТовРаб="1"><НомСредИдентТов>)")
                .arg(&sold - goods.data() + 1)
                .arg(sold.name.toHtmlEscaped())
                .arg(count)
                .arg(sold.price)
                .arg(lineCost)
                .arg(lineCost * 6 / 5)
                .arg(lineCost / 5);
        for (const QString &code : sold.codes)
            lines += "<КИЗ>" + code.toHtmlEscaped() + "</КИЗ>";
        lines += "</НомСредИдентТов></ДопСведТов></СведТов>";
    }
    // The buyer comes before the seller, in the places where readElement() looks for them. The new
    // UUID keeps the ids of two invoices apart that agree in parties and day.
    const QString id = "ON_NSCHFDOPPR_2LT-1100" + buyer.inn + "_2LT-1100" + seller.inn + '_' +
                       today.toString("yyyyMMdd") + '_' +
                       QUuid::createUuid().toString(QUuid::WithoutBraces) + "_0_1_0_0_0_00";
    // Declaration and bytes have to agree on windows-1251; readPracticeInvoice() refuses a file
    // that doesn't declare it.
    return toWindows1251(
        R"(<?xml version="1.0" encoding="windows-1251"?><Файл ИдФайл=")" + id +
        R"(" ВерсФорм="5.03"><Документ КНД="1115131" Функция="СЧФДОП"><СвСчФакт НомерДок=")" +
        number.toHtmlEscaped() + R"(" ДатаДок=")" + today.toString("dd.MM.yyyy") + "\">" +
        partyElement("СвПрод", seller) + partyElement("СвПокуп", buyer) +
        R"(<ДенИзм КодОКВ="643" НаимОКВ="Российский рубль"/></СвСчФакт><ТаблСчФакт>)" + lines +
        QString(R"(<ВсегоОпл СтТовБезНДСВсего="%1.00" СтТовУчНалВсего="%2.00"><СумНалВсего>)"
                "<СумНал>%3.00</СумНал></СумНалВсего></ВсегоОпл>")
            .arg(cost)
            .arg(cost * 6 / 5)
            .arg(cost / 5) +
        "</ТаблСчФакт></Документ></Файл>");
}
