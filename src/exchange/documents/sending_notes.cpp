#include "sending_notes.h"

#include "dates.h"
#include "whole_file.h"

#include <QFile>

#include <cerrno>

namespace
{
// A line is the word, when, the document, the occasion, the codes, the company and the last word.
// One cut short by a power failure lacks that. Older versions take the company for one more code.
const QString LastWord = ".";
const QString CompanyMark = "inn=";
const QString Refused = "-"; ///< in place of the document
enum Field { Word, Time, Document, Occasion };

QString keyOf(const QString &code, const QStringList &occasion)
{
    return (QStringList(code) + occasion).join('\t');
}

/// The occasion once for each text, with another one in its place: an empty text fits any, since
/// not every source tells them all.
template <typename Change>
QList<QStringList> variants(const QStringList &occasion, Change change)
{
    QList<QStringList> all;
    for (qsizetype i = 0; i < occasion.size(); ++i) {
        QStringList variant = occasion;
        variant[i] = change(occasion.at(i));
        all << variant;
    }
    return all;
}
const QString AnyText = "\n"; ///< no field has it

/// What could be mistaken for the end of a field or line becomes a blank.
QStringList inOneField(const QStringList &texts)
{
    QStringList simple;
    for (const QString &text : texts)
        simple << text.simplified();
    return simple;
}
} // namespace

SendingNotes::SendingNotes(const QString &fileName, const QString &word, qsizetype occasionTexts,
                           const QString &inn)
    : m_fileName(fileName)
    , m_word(word)
    , m_company(inn.isEmpty() ? QString() : CompanyMark + inn)
    , m_occasionTexts(occasionTexts)
{
    const std::optional<QByteArray> known = readWholeFile(fileName);
    m_isReadable = known || !QFile::exists(fileName);
    for (const QByteArray &line : known.value_or(QByteArray()).split('\n'))
        take(QString::fromUtf8(line).split('\t'));
}

void SendingNotes::take(const QStringList &fields)
{
    if (fields.size() == 2 && fields.first() != m_word) {
        const Note note{.document = fields.last(), .time = {}, .tellsOccasion = false};
        m_notes.insert(fields.first(), note);
        m_last.insert(fields.first(), note);
        m_documents << fields.last();
        return;
    }
    const qsizetype codes = Occasion + m_occasionTexts;
    if (fields.size() <= codes + 1 || fields.first() != m_word || fields.last() != LastWord)
        return;
    qsizetype end = fields.size() - 1;
    if (fields.at(end - 1).startsWith(CompanyMark)) {
        --end;
        if (!m_company.isEmpty() && fields.at(end) != m_company)
            return;
    }
    Note note;
    note.refused = fields.at(Document) == Refused;
    note.document = note.refused ? QString() : fields.at(Document);
    note.time = QDateTime::fromString(fields.at(Time), Qt::ISODate);
    if (!note.document.isEmpty())
        m_documents << note.document;
    note.occasion = fields.mid(Occasion, m_occasionTexts);
    const QList<QStringList> occasions =
        variants(note.occasion, [](const QString &) { return AnyText; }) << note.occasion;
    for (qsizetype i = codes; i < end; ++i) {
        m_last.insert(fields.at(i), note);
        for (const QStringList &known : occasions)
            m_notes.insert(keyOf(fields.at(i), known), note);
    }
}

std::optional<SendingNotes::Note> SendingNotes::find(const QString &code,
                                                     const QStringList &occasion) const
{
    const QStringList told = inOneField(occasion);
    std::optional<Note> latest;
    const auto look = [&](const QString &key) {
        const auto note = m_notes.find(key);
        if (note != m_notes.end() && (!latest || latest->time < note->time))
            latest = *note;
    };
    look(keyOf(code, told));
    for (const QStringList &variant :
         variants(told, [](const QString &text) { return text.isEmpty() ? AnyText : QString(); }))
        look(keyOf(code, variant));
    if (!latest)
        look(code);
    return latest;
}

std::optional<SendingNotes::Note> SendingNotes::last(const QString &code) const
{
    const auto note = m_last.constFind(code);
    return note == m_last.constEnd() ? std::nullopt : std::optional(*note);
}

bool SendingNotes::noteSending(const QStringList &codes, const QStringList &occasion)
{
    return add({}, codes, occasion);
}

bool SendingNotes::noteDocument(const QString &document, const QStringList &codes,
                                const QStringList &occasion)
{
    return add(document, codes, occasion);
}

bool SendingNotes::noteRefusal(const QStringList &codes, const QStringList &occasion)
{
    return add(Refused, codes, occasion);
}

bool SendingNotes::add(const QString &document, const QStringList &codes,
                       const QStringList &occasion)
{
    QStringList fields = QStringList{m_word, now().toUTC().toString(Qt::ISODate), document} +
                         inOneField(occasion) + codes;
    if (!m_company.isEmpty())
        fields << m_company;
    fields << LastWord;
    take(fields);
    const QByteArray line = '\n' + fields.join('\t').toUtf8();
    QFile file(m_fileName);
    // What is lost here would be sent a second time.
    const bool isWritten = file.open(QFile::Append | QFile::Unbuffered) &&
                           file.write(line) == line.size() && isOnDisk(file);
    if (!isWritten)
        m_failure = whyNotWritten(errno);
    return isWritten;
}
