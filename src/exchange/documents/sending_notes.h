#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QHash>
#include <QSet>
#include <QStringList>

#include <functional>
#include <optional>

/// A file of notes as it stands at this moment, read once for all words that are looked for in it.
/// Where a single one is, the file's name will do.
struct NotesText {
    NotesText(const QString &fileName);

    QString fileName;
    bool isReadable;
    QByteArray text;
};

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
    SendingNotes(const NotesText &file, const QString &word, qsizetype occasionTexts = 0,
                 const QString &inn = {});

    const QString &fileName() const { return m_file.fileName; }
    /// False when the file can't be read: nobody would know then what has been sent.
    bool isReadable() const { return m_file.isReadable; }
    std::optional<Note> find(const QString &code, const QStringList &occasion = {}) const;
    /// Whatever the occasion was.
    std::optional<Note> last(const QString &code) const;
    /// How often something was noted. More than a moment ago: another program has just sent it.
    qsizetype count(const QString &code) const { return m_lines.value(code.toUtf8()).size(); }
    /// Whether the document was noted with something.
    bool knows(const QString &document) const { return m_documents.contains(document.toUtf8()); }

    // Each is false when it can't be written down: then nothing more may be sent.
    /// `mayGo` is asked once this knows what other programs have noted. None of them notes anything
    /// between its answer and the note; when it says no, there is none.
    bool noteSending(const QStringList &codes, const QStringList &occasion = {},
                     const std::function<bool()> &mayGo = {});
    bool noteDocument(const QString &document, const QStringList &codes,
                      const QStringList &occasion = {});
    bool noteRefusal(const QStringList &codes, const QStringList &occasion = {});
    /// Why the last one couldn't, for the user.
    const QString &failure() const { return m_failure; }

private:
    bool add(const QByteArray &document, const QStringList &codes, const QStringList &occasion,
             const std::function<bool()> &mayGo = {});
    void readOn();
    void take(QByteArrayView lines);
    void takeLine(QByteArrayView line);
    Note noteIn(QByteArrayView line) const;

    NotesText m_file;
    QByteArrayList m_added; ///< since then, by other programs too
    qint64 m_read;          ///< so much of the file is known
    QByteArray m_word;
    QByteArray m_company; ///< as it stands in a line; "" without an INN
    qsizetype m_occasionTexts;
    // There may be hundreds of thousands, so these point into the texts, and a line is taken apart
    // when it is asked for.
    QHash<QByteArrayView, QList<QByteArrayView>> m_lines; ///< by code, the latest one last
    QSet<QByteArrayView> m_documents;
    QString m_failure;
};
