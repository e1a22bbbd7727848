#pragma once

#include "sending_notes.h"

struct SoldReceipt;

/// The sales that were sent to the operator. The same goods may come back and be sold again, so a
/// sale is the code with its receipt, register and day.
class ReportedSales
{
public:
    /// Another company's say nothing.
    ReportedSales(const NotesText &file, const QString &inn);

    bool isReadable() const { return m_notes.isReadable(); }
    std::optional<SendingNotes::Note> find(const SoldReceipt &receipt, const QString &code) const;
    /// Of the piece's last sale, whichever that was.
    std::optional<SendingNotes::Note> lastSale(const QString &code) const
    {
        return m_notes.last(code);
    }
    /// The day of its receipt; invalid when it didn't go, or its note doesn't tell.
    QDate lastSaleDay(const QString &code) const;
    const SendingNotes &notes() const { return m_notes; }

    // See SendingNotes.
    bool noteSending(const SoldReceipt &receipt, const std::function<bool()> &mayGo = {});
    bool noteDocument(const SoldReceipt &receipt, const QString &document);
    bool noteRefusal(const SoldReceipt &receipt);

private:
    SendingNotes m_notes;
};
