/*
 * Prepares УПД files that marketplaces have made for signing by the user. The files are not read
 * into an UpdDocument and written anew: UpdElements tells where elements stand, and pieces are
 * inserted, replaced or cut in the text, so that what lies between stays as the marketplace wrote
 * it. All offsets belong to the text that was parsed, so each change has to come behind the places
 * that are still needed, or be made in order while copying. The user's own document supplies only
 * signer, operator, participants and identifier.
 */
#include "upd_supplied.h"

#include "escaping.h"
#include "marking_code.h"
#include "text.h"
#include "upd_blocks.h"
#include "upd_elements.h"
#include "upd_text.h"

#include <QRegularExpression>

namespace
{
const QString unfitFile = "Вы загрузили не корректный xml для УПД";
const QString notIdentified = "В загруженном файле отсутствует обязательный реквизит \"ИдФайл\"\r\n"
                              "Подписать его не возможно";
const QString endTags = "\n</Документ>\n</Файл>";

/// The text with another identifier of the file.
QString identified(const QString &text, const UpdElements &elements, const QString &identifier)
{
    // The blank in front keeps a longer attribute name that ends the same from matching. The group
    // is the value between the quotes.
    static const QRegularExpression value(R"(\sИдФайл\s*=\s*["']([^"']*))");
    const qsizetype tagBegin = elements.at(0).begin;
    const QRegularExpressionMatch match = value.match(text, tagBegin);
    const QString escaped = escapedForXml(identifier);
    QString result = text;
    // A match behind the root's start tag belongs to something else. Then the root has no
    // identifier, and one is inserted right behind its name: with "<Файл" at 0 that is 0 + 1 + 4 =
    // 5.
    if (match.hasMatch() && match.capturedEnd() < elements.at(0).tagEnd)
        return result.replace(match.capturedStart(1), match.capturedLength(1), escaped);
    const qsizetype behindName = tagBegin + 1 + elements.at(0).name.size();
    return result.insert(behindName, " ИдФайл=\"" + escaped + '"');
}

QString signerOf(const UpdDocument &own, SigningPower power = SigningPower::Position)
{
    UpdXml xml;
    writeSigner(xml, own, power);
    return xml.text();
}

/// The text with the user's signer. One that tells of no transfer keeps the signer that it has.
QString signedBy(const UpdDocument &own, const QString &text, const UpdElements &elements)
{
    const int transfer = elements.find("СвПродПер");
    // Everything behind the transfer is dropped, the old signer included, and the closing tags are
    // written anew.
    return transfer < 0 ? text
                        : text.first(elements.at(transfer).end) + '\n' + signerOf(own) + endTags;
}

SuppliedUpd supplied(const QString &identifier, const QString &text)
{
    return {{identifier + ".xml", updFile(text)}, {}};
}

bool isSame(const QString &name, const QString &other)
{
    // Letter case and outer blanks don't count, so "ИВАНОВ" is the same as "Иванов".
    return trimmedText(name).toUpper() == trimmedText(other).toUpper();
}

bool isSigner(const UpdElements &elements, const PersonName &person)
{
    const int signer = elements.find("Подписант");
    return isSame(elements.value("Фамилия", signer), person.surname) &&
           isSame(elements.value("Имя", signer), person.name) &&
           isSame(elements.value("Отчество", signer), person.patronymic);
}

bool hasCodes(const UpdElements &elements)
{
    return elements.find("КИЗ") >= 0 || elements.find("НомУпак") >= 0 ||
           !elements.value("ИдентТрансУпак").isEmpty();
}

/// Ozon's name of the file with the participants as the user has them: its beginning, date and GUID
/// stay.
QString ozonIdentifier(const UpdElements &elements, const UpdDocument &own, const QString &guid)
{
    // Parts 0, 1, 4 and 5 are kept, 2 and 3 are replaced by the user's ids. A name with too few
    // parts gets the date of the user's document and the given GUID. The end of the name tells
    // whether the file lists codes, so it is chosen by what is in the file.
    const QStringList parts = elements.value("ИдФайл").split('_');
    return QStringList{parts.value(0),
                       parts.value(1),
                       trimmedText(own.buyer.edoId),
                       trimmedText(own.seller.edoId),
                       parts.value(4, own.date.toString("yyyyMMdd")),
                       parts.value(5, guid),
                       hasCodes(elements) ? QString("0_1_0_0_0_00") : "0_0_0_0_0_00"}
        .join('_');
}

/// Where the document's end tag begins.
qsizetype endOfContent(const QString &text, const UpdElement &document)
{
    return text.lastIndexOf("</", document.end - 1);
}

/// The element that the marketplace's document is; -1 when the file has none.
int documentIn(const UpdElements &elements)
{
    // An empty list must not be searched, since at() would throw. A document counts only with an
    // invoice part in it; otherwise callers report an unfit file.
    const int document = elements.isValid() ? elements.find("Документ") : -1;
    return elements.find("СвСчФакт", document) < 0 ? -1 : document;
}

/// The older format gets a head and a signer of our own around the document.
SuppliedUpd oldOzonUpd(const QString &text, const UpdElements &elements, int document,
                       const UpdDocument &own, const QString &guid)
{
    const QString identifier = updIdentifier(own, guid);
    UpdXml head;
    head.open("Файл", {{"ИдФайл", identifier}, {"ВерсФорм", "5.01"}, {"ВерсПрог", OwnProgram}});
    writeOperator(head, own);
    QString result = head.text();
    // Cuts off the last tag, so that the root stays open for the document that follows; endTags
    // closes it at the end.
    result.truncate(result.lastIndexOf('<'));

    const int signer = elements.find("Подписант", document);
    const qsizetype begin = elements.at(document).begin;
    // The document is copied up to its signer, or up to its own end tag when it has none. That end
    // tag is left out because endTags brings it.
    const qsizetype end =
        signer < 0 ? text.lastIndexOf("</", elements.at(document).end) : elements.at(signer).begin;
    result += text.sliced(begin, end - begin) + signerOf(own, SigningPower::ForeignDocument);
    return supplied(identifier, result + endTags);
}

/// As the code table has it: without a check part.
QString identifierOf(const QString &code)
{
    return splitAfterIdentifier(trimmedText(code)).identifier;
}
} // namespace

SuppliedUpd wildberriesUpd(const QByteArray &file, const UpdDocument &own, const QString &guid)
{
    const QString text = updText(file);
    const UpdElements elements(text);
    const int document = documentIn(elements);
    if (document < 0)
        return {{}, unfitFile};

    const QString identifier = updIdentifier(own, guid);
    QString result = text;
    if (own.is501()) {
        UpdXml service;
        writeOperator(service, own);
        // The later place first, so that the earlier one stays where it is.
        result.insert(endOfContent(text, elements.at(document)), signerOf(own) + '\n');
        // In the old format the operator goes in front of the document and the signer before its
        // end tag.
        result.insert(elements.at(document).begin, service.text() + '\n');
    } else {
        result = signedBy(own, text, elements);
    }
    // The root's start tag lies in front of all that was inserted, so the offsets that
    // identified() uses still fit the changed text.
    return supplied(identifier, identified(result, elements, identifier));
}

SuppliedUpd ozonUpd(const QByteArray &file, const UpdDocument &own, const QString &guid)
{
    const QString text = updText(file);
    const UpdElements elements(text);
    const int document = documentIn(elements);
    if (document < 0)
        return {{}, unfitFile};
    if (own.is501())
        return oldOzonUpd(text, elements, document, own, guid);
    // The new identifier reuses parts of the old one, so here it has to exist. wildberriesUpd
    // builds its identifier without it.
    if (elements.value("ИдФайл").isNull())
        return {{}, notIdentified};

    const QString identifier = ozonIdentifier(elements, own, guid);
    // If the file already names the user as signer, only its identifier changes.
    const QString result =
        isSigner(elements, own.signer.person) ? text : signedBy(own, text, elements);
    return supplied(identifier, identified(result, elements, identifier));
}

// Cuts the given codes out of the file, comparing identifiers without their check parts on both
// sides. Text that is no XML gives an empty array.
QByteArray withoutCodes(const QByteArray &file, const QSet<QString> &identifiers)
{
    const QString text = updText(file);
    const UpdElements elements(text);
    if (!elements.isValid())
        return {};
    QSet<QString> unfit;
    for (const QString &identifier : identifiers)
        unfit << identifierOf(identifier);
    // An empty identifier would fit elements that have no text and take them out too.
    unfit.remove({});

    QString result;
    qsizetype copied = 0;
    // Copies what lies between the last cut and this one, then jumps over the element. Elements
    // have to come in the order of the text and must not overlap, or the length to copy would be
    // negative.
    const auto leaveOut = [&](int element) {
        const UpdElement &place = elements.at(element);
        result += QStringView(text).sliced(copied, place.begin - copied);
        copied = place.end;
    };
    const QString listName = "НомСредИдентТов";
    // Goes on behind the last element of the list just done, so the cuts keep their order.
    for (int list = elements.find(listName); list >= 0;
         list = elements.find(listName, 0, elements.at(list).last)) {
        QVector<int> removed;
        for (int code = list + 1; code <= elements.at(list).last; ++code) {
            if (unfit.contains(identifierOf(elements.at(code).text)))
                removed << code;
        }
        const QString package = elements.at(list).attributes.value("ИдентТрансУпак").toString();
        const bool isUnfitPackage = unfit.contains(identifierOf(package));
        // A list goes as a whole when nothing in it would remain. With three codes, all unfit, and
        // no package, 3 == 3 and the list is cut; with two unfit, only those two are. If the list
        // names a package, that must be unfit as well: a fit one keeps the list though its codes
        // go. A list that was empty from the start, without a package, stays.
        const bool isEmptied = removed.size() == elements.at(list).last - list &&
                               (package.isEmpty() ? !removed.isEmpty() : isUnfitPackage);
        // The list takes the place of its codes, since cutting both would overlap.
        if (isEmptied)
            removed = {list};
        for (const int element : removed)
            leaveOut(element);
    }
    result += QStringView(text).sliced(copied);
    return updFile(result);
}
