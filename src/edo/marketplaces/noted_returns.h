#pragma once

#include "sending_notes.h"

/// Up to when the sales of a piece have come back, by all reports that were checked. Kept in the
/// file of reported sales, and for all companies: a report is often checked while another one
/// works, and a piece that has come back is no longer sold, whoever had sold it.
class NotedReturns
{
public:
    explicit NotedReturns(const NotesText &file)
        : m_notes(file, "return")
    {
    }

    /// Invalid for a piece that never came back.
    QDateTime undone(const QString &code) const
    {
        const std::optional<SendingNotes::Note> note = m_notes.find(code);
        return note ? QDateTime::fromString(note->document, Qt::ISODate) : QDateTime();
    }
    /// False when it can't be written down.
    bool note(const QDateTime &undone, const QStringList &codes)
    {
        return m_notes.noteDocument(undone.toString(Qt::ISODate), codes);
    }
    const QString &failure() const { return m_notes.failure(); }

private:
    SendingNotes m_notes;
};
