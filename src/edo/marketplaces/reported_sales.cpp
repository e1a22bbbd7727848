/*
 * Keeps track of sent sales by translating receipts into the terms of the sending notes: a list of
 * codes and an occasion. Noting and finding build the occasion with the same function, so a sale
 * is found again only with the same number, register and day.
 */
#include "reported_sales.h"

#include "sold_receipt.h"

namespace
{
// The day must stay last and in ISO form, as in 2024-03-15: lastSaleDay() reads it back from the
// end of the list.
QStringList occasionOf(const SoldReceipt &receipt)
{
    return {receipt.number, receipt.cashRegister, receipt.date.toString(Qt::ISODate)};
}

QStringList codesOf(const SoldReceipt &receipt)
{
    QStringList codes;
    for (const SoldReceipt::Sale &sale : receipt.sales)
        codes << sale.code;
    return codes;
}
} // namespace

ReportedSales::ReportedSales(const NotesText &file, const QString &inn)
    : m_notes(file, "sale", 3, inn)
{
}

std::optional<SendingNotes::Note> ReportedSales::find(const SoldReceipt &receipt,
                                                      const QString &code) const
{
    return m_notes.find(code, occasionOf(receipt));
}

QDate ReportedSales::lastSaleDay(const QString &code) const
{
    const std::optional<SendingNotes::Note> note = lastSale(code);
    // The occasion may only be read after tellsOccasion, since last() needs a list that isn't
    // empty.
    return note && !note->refused && note->tellsOccasion
               ? QDate::fromString(note->occasion.last(), Qt::ISODate)
               : QDate();
}

bool ReportedSales::noteSending(const SoldReceipt &receipt, const std::function<bool()> &mayGo)
{
    return m_notes.noteSending(codesOf(receipt), occasionOf(receipt), mayGo);
}

bool ReportedSales::noteDocument(const SoldReceipt &receipt, const QString &document)
{
    return m_notes.noteDocument(document, codesOf(receipt), occasionOf(receipt));
}

bool ReportedSales::noteRefusal(const SoldReceipt &receipt)
{
    return m_notes.noteRefusal(codesOf(receipt), occasionOf(receipt));
}
