/*
 * Finds out what became of the document behind a noted sale. A note with a document id is answered
 * by asking for that document; one without an id leads to a search through the operator's list for
 * its day. Answers and lists are kept as long as the object lives, so many codes of one document
 * cost one request. The operator's words, a missing document and failed requests all end up as a
 * DocumentFate.
 */
#include "sale_documents.h"

#include "dates.h"
#include "document_submission.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "sale_date.h"
#include "service_failure.h"
#include "sold_receipt.h"
#include "text.h"

#include <algorithm>

namespace
{
constexpr int processingSeconds = 24 * 60 * 60;
constexpr int NotFound = 404;

/// By the operator's status of a document that was sent then.
DocumentFate::Kind kindOf(const QString &status, const QDateTime &sent)
{
    switch (decisionOn(status)) {
    case Decision::Accepted:
        return DocumentFate::Accepted;
    case Decision::Refused:
        // Of one that was accepted in part, only codes that are still in circulation come up again.
        return DocumentFate::Gone;
    case Decision::Open:
        return DocumentFate::Underway;
    case Decision::Unknown:
        break;
    }
    // An unknown word counts as work in progress for the first 24 hours after sending. After 23
    // hours it is Underway, after 25 Unclear; without a valid time it is Unclear at once.
    const bool isRecent = sent.isValid() && sent.secsTo(now()) < processingSeconds;
    return isRecent ? DocumentFate::Underway : DocumentFate::Unclear;
}

DocumentFate fateIn(const Json &document, const QString &id, const QDateTime &sent)
{
    const QString status = textOf(document, "status");
    QStringList texts = {StatusDocument(status)};
    for (const Json &error : memberOf(document, "errors"))
        texts << textOf(error);
    return {kindOf(status, sent), id, texts.join(". ")};
}

/// The withdrawal in a document; null when it can't be read.
Json bodyOf(const Json &document)
{
    // The content comes as text within the document, so it has to be parsed a second time.
    return parseJson(textOf(document, "body").toUtf8()).value_or(Json());
}

// A missing date doesn't speak against the document, but a different one does. The code must be
// among the products in either case.
bool isAbout(const Json &body, const SoldReceipt &receipt, const QString &code)
{
    const Json &products = memberOf(body, "products");
    const std::optional<QDateTime> day = saleTime(textOf(body, "document_date"));
    const bool isSameReceipt =
        trimmedText(textOf(body, "document_number")) == trimmedText(receipt.number) &&
        (!day || day->date() == receipt.date);
    return (receipt.number.isEmpty() || isSameReceipt) &&
           std::any_of(products.begin(), products.end(),
                       [&](const Json &product) { return textOf(product, "cis") == code; });
}

// Not being found proves nothing shortly after sending: as long as the document may still arrive,
// sending the sale again could report it twice.
DocumentFate missing(const QDateTime &sent, const QString &id)
{
    if (!mayStillArrive(sent))
        return {DocumentFate::Gone, id};
    return {DocumentFate::InDoubt, id,
            "Пока неизвестно, дошел ли отправленный документ. Повторите контроль и вывод через "
            "5 минут"};
}
} // namespace

DocumentFate askFate(OperatorExchange &exchange, const QString &id)
{
    const HttpReply reply =
        GetDocForIdTrueApi(exchange, id, DocumentSort::Document, WithContent::No);
    const Json answer = readAnswer(reply);
    const Json &document = firstObject(answer);
    // The current time stands for the time of sending, so a status that the program doesn't know
    // counts as Underway here.
    if (reply.code == 200 && !textOf(document, "status").isEmpty())
        return fateIn(document, id, now());
    // The operator may need a moment until he knows it himself.
    return {reply.code == NotFound ? DocumentFate::Underway : DocumentFate::Unknown, id,
            failureText(Service::Monitoring, reply)};
}

// Failures are kept like answers and not asked for again. Use the reference before reading another
// id: a growing QHash may move its entries.
const SaleDocuments::Answer &SaleDocuments::read(const QString &id)
{
    if (const auto known = m_answers.constFind(id); known != m_answers.constEnd())
        return *known;
    const HttpReply reply =
        GetDocForIdTrueApi(m_exchange, id, DocumentSort::Document, WithContent::Yes);
    const Json answer = readAnswer(reply);
    Answer read{reply.code, firstObject(answer), {}};
    if (reply.code != 200 || textOf(read.document, "status").isEmpty())
        read.failure = failureText(Service::Monitoring, reply);
    return *m_answers.insert(id, read);
}

const UnknownDocuments &SaleDocuments::list(const QDateTime &time, const QString &productGroup)
{
    // The day is that of UTC: 00:30 on 15 March at UTC+3 belongs to 14 March.
    const std::pair<QDate, QString> key(time.toUTC().date(), productGroup);
    if (const auto known = m_lists.constFind(key); known != m_lists.constEnd())
        return *known;
    return *m_lists.insert(
        key, unknownDocuments(m_exchange, m_reported.notes(), "LK_RECEIPT", time, productGroup));
}

// For a note that has no document id, where nobody knows whether the sending succeeded. A listed
// document that can't be read ends the search as Unknown, since it might be the very one.
DocumentFate SaleDocuments::search(const SendingNotes::Note &note, const SoldReceipt &receipt,
                                   const QString &code)
{
    const UnknownDocuments &listed = list(note.time, receipt.productGroup);
    if (!listed.failure.isEmpty())
        return {DocumentFate::Unknown, {}, listed.failure};
    DocumentFate found{DocumentFate::Gone};
    for (const Json &document : listed.documents) {
        const QString id = textOf(document, "number");
        const Answer &answer = read(id);
        if (!answer.failure.isEmpty())
            return {DocumentFate::Unknown, id, answer.failure};
        const Json body = bodyOf(answer.document);
        const DocumentFate fate = fateIn(answer.document, id, note.time);
        // The operator may tell a document's content only when he is through with it.
        const bool isOpen =
            fate.kind == DocumentFate::Underway || fate.kind == DocumentFate::Unclear;
        // An open document without readable content can't be ruled out, so it is taken for the one
        // sought rather than risking a second report of the sale.
        const bool mayBeIt = !body.is_object() && isOpen;
        if (!mayBeIt && !isAbout(body, receipt, code))
            continue;
        if (fate.kind != DocumentFate::Gone)
            return fate;
        // A refused document doesn't end the search, because a later one in the list may have the
        // same sale and still be valid.
        found = fate;
    }
    if (!found.document.isEmpty())
        return found;
    // Among too many documents it may be there unseen. A day later it has been processed, and codes
    // that are still in circulation were not in it.
    if (!listed.isWhole && note.time.secsTo(now()) < processingSeconds)
        return {DocumentFate::InDoubt,
                {},
                "Отправленный документ не найден среди последних 1000. Проверьте журнал документов "
                "или повторите контроль и вывод через сутки"};
    return missing(note.time, {});
}

DocumentFate SaleDocuments::fateOf(const SendingNotes::Note &note, const SoldReceipt &receipt,
                                   const QString &code)
{
    if (note.refused)
        return {DocumentFate::Gone};
    if (note.document.isEmpty())
        return search(note, receipt, code);
    const Answer &answer = read(note.document);
    // This has to come before the check for a failure, which read() also sets for a 404: otherwise
    // a document that never arrived would count as Unknown and not as missing.
    if (answer.code == NotFound)
        return missing(note.time, note.document);
    if (!answer.failure.isEmpty())
        return {DocumentFate::Unknown, note.document, answer.failure};
    const Json body = bodyOf(answer.document);
    // A note without its occasion only tells the code, so the content has to show which sale it
    // was. When that can't be read, the document is taken to be about this one.
    if (!note.tellsOccasion && body.is_object() && !isAbout(body, receipt, code))
        return {DocumentFate::Gone, note.document}; // it was about an earlier sale
    return fateIn(answer.document, note.document, note.time);
}
