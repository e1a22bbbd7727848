#pragma once

#include <QDateTime>
#include <QHash>
#include <QSet>
#include <QString>

#include <optional>

struct SoldReceipt;

/// The sales that were sent to the operator, kept in a file. Each is noted before it goes: whatever
/// happens then, the next run knows what to ask about. The same goods may come back and be sold
/// again, so a sale is the code with its receipt, register and day.
class ReportedSales
{
public:
    /// What is known of the last document with a sale.
    struct Note {
        QString document;     ///< its id; empty while nobody has told it
        bool refused = false; ///< it was not even created
        QDateTime time;       ///< when it was to be sent; invalid in notes of older versions
        /// Older versions noted the code alone, so that the document may be of another sale.
        bool tellsSale = true;
    };

    explicit ReportedSales(const QString &fileName);

    /// False when the file can't be read: nobody would know then what has been reported.
    bool isReadable() const { return m_isReadable; }
    std::optional<Note> find(const SoldReceipt &receipt, const QString &code) const;
    /// Whether the document was noted with some sale.
    bool knows(const QString &document) const { return m_documents.contains(document); }

    // Each is false when it can't be written down: then nothing more may be sent.
    bool noteSending(const SoldReceipt &receipt);
    bool noteDocument(const SoldReceipt &receipt, const QString &document);
    bool noteRefusal(const SoldReceipt &receipt);

private:
    bool add(const SoldReceipt &receipt, const QString &document);
    void take(const QStringList &fields);

    QString m_fileName;
    bool m_isReadable = true;
    QHash<QString, Note> m_notes; ///< by sale; those of older versions by code
    QSet<QString> m_documents;
};
