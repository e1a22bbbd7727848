/*
 * Brings a finished invoice to the buyer: makes its XML, compares what EDO Lite holds with what
 * was uploaded, and signs the stored bytes. signUploadedUpd() fetches them with storedUpd(), has
 * foreignUpd() compare them and only then calls sendUpd(), which makes a note before signing and
 * adds the outcome afterwards. sentInvoice() and unsentNumber() both build the name with
 * invoiceName(), so a number can be looked up among the names sent.
 */
#include "upd_sending.h"

#include "dates.h"
#include "document_sending.h"
#include "invoice_number.h"
#include "operator_exchange.h"
#include "text.h"
#include "upd_operations.h"
#include "upd_reader.h"
#include "upd_summary.h"
#include "upd_writer.h"

#include <QUuid>

namespace
{
QString invoiceName(const QString &number)
{
    return "УПД " + numberText(number);
}
} // namespace

SuppliedUpd makeUpd(const UpdDocument &document, OutgoingUpd::Source source,
                    const QByteArray &supplied)
{
    const QString guid = QUuid::createUuid().toString(QUuid::WithoutBraces);
    if (source == OutgoingUpd::Source::Wildberries)
        return wildberriesUpd(supplied, document, guid);
    if (source == OutgoingUpd::Source::Ozon)
        return ozonUpd(supplied, document, guid);
    return {writeUpd(document, guid, now()), {}};
}

StoredUpd storedUpd(OperatorExchange &exchange, const QString &id)
{
    // The bytes stay beside what was read from them, because sendUpd() signs these very bytes and
    // not a document written anew.
    const QByteArray xml = GetContentUPD(exchange, id, EdoDirection::Outgoing);
    return {xml, readUpd(xml)};
}

QString foreignUpd(const UpdDocument &stored, const UpdDocument &expected)
{
    return isSameUpd(stored, expected)
               ? QString()
               : "ЭДО лайт вернул другой документ: " + updSummary(stored, stored.buyer) +
                     "\r\nОн не подписан. Проверьте исходящие документы ЭДО лайт";
}

SentDocument sentInvoice(const UpdDocument &document)
{
    // An operation that this format's list doesn't have yields a default one here instead of
    // failing.
    const UpdOperation operation = updOperations(document.format).value(document.operation);
    SentDocument sent{.type = InvoiceType,
                      .purpose = operation.code.isEmpty() ? QString() : operation.caption,
                      .name = invoiceName(document.number),
                      .partnerInn = document.buyer.inn,
                      .keepsOwner = operation.keepsOwner};
    for (const UpdLine &line : document.lines) {
        for (const UpdCode &code : line.codes)
            sent.codes << code.text;
    }
    if (sent.codes.isEmpty()) // only its number sets it apart then
        sent.purpose = sent.name;
    return sent;
}

QString unsentNumber(OperatorExchange &exchange, QString number)
{
    const QDate newYear(now().date().year(), 1, 1);
    const QSet<QString> sent = exchange.sentDocuments().namesSince(newYear, InvoiceType);
    // Goes on until a name is free: if 7 and 8 were sent this year, 7 becomes 9. Names from before
    // 1 January don't count.
    while (sent.contains(invoiceName(number)))
        number = nextInvoiceNumber(number);
    return number;
}

UpdSending sendUpd(OperatorExchange &exchange, const QString &id, const StoredUpd &stored)
{
    // The document is dereferenced untested, so the caller has to make sure that there is one, as
    // signUploadedUpd() does.
    const SentDocument sent = sentInvoice(*stored.document);
    const QString key = noteSending(exchange, sent);
    // Without a note nothing is signed.
    if (key.isEmpty())
        return {notNoted(exchange)};
    const UpdSending sending = SendSignUPD(exchange, id, stored.xml);
    // An empty id stands for a failed signing; whether the outcome is in doubt is passed on
    // separately.
    noteOutcome(exchange, key, sent.codes, sending.failure.isEmpty() ? id : QString(),
                sending.isInDoubt);
    return sending;
}

UpdSending signUploadedUpd(OperatorExchange &exchange, const QString &id,
                           const UpdDocument &uploaded)
{
    const StoredUpd stored = storedUpd(exchange, id);
    if (!stored.document)
        return {NoStoredUpd};
    if (const QString foreign = foreignUpd(*stored.document, uploaded); !foreign.isEmpty())
        return {foreign};
    return sendUpd(exchange, id, stored);
}
