#pragma once

#include <QDateTime>
#include <QHash>
#include <QSet>
#include <QStringList>

#include <optional>

/// What was sent to the operator, kept in a file. It is noted before it goes: whatever happens
/// then, the next run of the program knows what to ask about.
class SendingNotes
{
public:
    /// What is known of the last document with something.
    struct Note {
        QString document;     ///< its id; empty while nobody has told it
        bool refused = false; ///< it was not even created
        QDateTime time;       ///< when it was to be sent; invalid in notes of older versions
        /// Older versions noted the code alone, so that the document may be of another occasion.
        bool tellsOccasion = true;
        QStringList occasion = {};
    };

    /// The word begins each line. An occasion is told by as many texts. Another company's notes say
    /// nothing; those of older versions have no company and count for each. Without an INN all do.
    SendingNotes(const QString &fileName, const QString &word, qsizetype occasionTexts = 0,
                 const QString &inn = {});

    /// False when the file can't be read: nobody would know then what has been sent.
    bool isReadable() const { return m_isReadable; }
    std::optional<Note> find(const QString &code, const QStringList &occasion = {}) const;
    /// Whatever the occasion was.
    std::optional<Note> last(const QString &code) const;
    /// Whether the document was noted with something.
    bool knows(const QString &document) const { return m_documents.contains(document); }

    // Each is false when it can't be written down: then nothing more may be sent.
    bool noteSending(const QStringList &codes, const QStringList &occasion = {});
    bool noteDocument(const QString &document, const QStringList &codes,
                      const QStringList &occasion = {});
    bool noteRefusal(const QStringList &codes, const QStringList &occasion = {});
    /// Why the last one couldn't, for the user.
    const QString &failure() const { return m_failure; }

private:
    bool add(const QString &document, const QStringList &codes, const QStringList &occasion);
    void take(const QStringList &fields);

    QString m_fileName;
    QString m_word;
    QString m_company; ///< as it stands in a line; "" without an INN
    qsizetype m_occasionTexts;
    bool m_isReadable = true;
    QHash<QString, Note> m_notes; ///< by code and occasion; those of older versions by code
    QHash<QString, Note> m_last;  ///< by code
    QSet<QString> m_documents;
    QString m_failure;
};
