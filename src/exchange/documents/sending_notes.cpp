/*
 * Keeps a journal of sendings in a file and answers from an index by code. The constructor indexes
 * the text that NotesText has read under the lock. Later notes go through add, which locks the
 * file, reads what has been appended meanwhile, asks mayGo, appends its line and reads that back,
 * so that the index grows only from what the file holds. The index consists of views into
 * m_file.text and m_added, whose bytes must therefore stay unchanged as long as it is used.
 */
#include "sending_notes.h"

#include "dates.h"
#include "locked_folder.h"
#include "whole_file.h"

#include <QFile>
#include <QVarLengthArray>

#include <cerrno>

namespace
{
// A line is the word, when, the document, the occasion, the codes, the company and the last word.
// One cut short by a power failure lacks that. Older versions take the company for one more code.
const QByteArray LastWord = ".";
const QByteArray CompanyMark = "inn=";
const QByteArray Refused = "-"; ///< in place of the document
// Places of the fixed fields. The occasion's texts start at Occasion and the codes right after
// them, so with one text the first code is field 4.
enum Field { Word, Time, Document, Occasion };

using Fields = QVarLengthArray<QByteArrayView, 16>;

/// The first fields of a line, as many as are asked for.
Fields fieldsOf(QByteArrayView line, qsizetype most)
{
    Fields fields;
    // Without a further tab, end is -1: the step then slices at 0, which is harmless, and the
    // condition ends the loop. The rest of the line has become the last field by then.
    for (qsizetype end = 0; end >= 0 && fields.size() < most; line = line.sliced(end + 1)) {
        end = line.indexOf('\t');
        fields << (end < 0 ? line : line.first(end));
    }
    return fields;
}

/// What could be mistaken for the end of a field or line becomes a blank.
QStringList inOneField(const QStringList &texts)
{
    QStringList simple;
    for (const QString &text : texts)
        simple << text.simplified();
    return simple;
}

/// One text may be missing on either side, since not every source tells them all.
bool isSameOccasion(const QStringList &noted, const QStringList &told)
{
    if (noted.size() != told.size())
        return false;
    int missing = 0;
    for (qsizetype i = 0; i < told.size(); ++i) {
        if (noted.at(i) == told.at(i))
            continue;
        if (!noted.at(i).isEmpty() && !told.at(i).isEmpty())
            return false;
        ++missing;
    }
    // ("A", "") matches ("A", "B"), but ("", "B") doesn't match ("A", ""), where two texts are
    // missing. Two empty texts are equal and don't count.
    return missing <= 1;
}
} // namespace

NotesText::NotesText(const QString &name)
    : fileName(name)
{
    const LockedFolder lock(name); // nobody is in the middle of a line
    const std::optional<QByteArray> known = readWholeFile(name);
    // A file that doesn't exist counts as readable, since nothing has been noted yet. Only one
    // that exists and can't be read makes this false.
    isReadable = known || !QFile::exists(name);
    text = known.value_or(QByteArray());
}

SendingNotes::SendingNotes(const NotesText &file, const QString &word, qsizetype occasionTexts,
                           const QString &inn)
    : m_file(file)
    , m_read(file.text.size())
    , m_word(word.toUtf8())
    , m_company(inn.isEmpty() ? QByteArray() : CompanyMark + inn.toUtf8())
    , m_occasionTexts(occasionTexts)
{
    // The member's text is indexed and not the parameter's, because the views have to point into
    // bytes that this object holds.
    take(m_file.text);
}

void SendingNotes::take(QByteArrayView lines)
{
    for (qsizetype end = lines.indexOf('\n'); end >= 0; end = lines.indexOf('\n')) {
        takeLine(lines.first(end));
        lines = lines.sliced(end + 1);
    }
    // The last line has no line break behind it, as add writes the break in front of its line.
    takeLine(lines);
}

/// What has been noted since.
void SendingNotes::readOn()
{
    QFile file(m_file.fileName);
    if (!file.open(QFile::ReadOnly) || !file.seek(m_read))
        return;
    // The list may move its byte arrays when it grows, but their bytes stay where they are, so
    // earlier views remain valid.
    m_added << file.readAll();
    m_read += m_added.last().size();
    take(m_added.last());
}

void SendingNotes::takeLine(QByteArrayView line)
{
    const qsizetype firstEnd = line.indexOf('\t');
    if (firstEnd < 0)
        return;
    // A line with another first word and a single tab is a code with its document. With more tabs
    // it is a note for another word.
    if (line.first(firstEnd) != m_word) {
        const QByteArrayView rest = line.sliced(firstEnd + 1);
        if (rest.contains('\t'))
            return;
        m_lines[line.first(firstEnd)] << line;
        m_documents << rest;
        return;
    }
    const Fields fields = fieldsOf(line, line.size());
    const qsizetype codes = Occasion + m_occasionTexts;
    // At least one field must stand between the occasion and the last word. With one occasion
    // text, codes is 4 and a line needs six fields.
    if (fields.size() <= codes + 1 || fields.last() != LastWord)
        return;
    // From here on, end is the place behind the last code: first that of the last word, then that
    // of the company if there is one.
    qsizetype end = fields.size() - 1;
    if (fields.at(end - 1).startsWith(CompanyMark)) {
        --end;
        // Another company's line is passed over before its document is taken, so it doesn't make
        // knows() true either.
        if (!m_company.isEmpty() && fields.at(end) != m_company)
            return;
    }
    if (!fields.at(Document).isEmpty() && fields.at(Document) != Refused)
        m_documents << fields.at(Document);
    for (qsizetype i = codes; i < end; ++i)
        m_lines[fields.at(i)] << line;
}

SendingNotes::Note SendingNotes::noteIn(QByteArrayView line) const
{
    const Fields fields = fieldsOf(line, Occasion + m_occasionTexts); // thousands of codes follow
    const auto text = [&fields](qsizetype field) { return QString::fromUtf8(fields.at(field)); };
    // Lines with this class's word got into the index with more fields than this, so two can only
    // be a code and its document.
    if (fields.size() == 2)
        return {.document = text(1), .time = {}, .tellsOccasion = false};
    Note note;
    note.refused = fields.at(Document) == Refused;
    note.document = note.refused ? QString() : text(Document);
    note.time = QDateTime::fromString(text(Time), Qt::ISODate);
    for (qsizetype i = 0; i < m_occasionTexts; ++i)
        note.occasion << text(Occasion + i);
    return note;
}

std::optional<SendingNotes::Note> SendingNotes::find(const QString &code,
                                                     const QStringList &occasion) const
{
    const QStringList told = inOneField(occasion);
    const QList<QByteArrayView> lines = m_lines.value(code.toUtf8());
    std::optional<Note> older;
    // The latest line comes first. A note that tells a matching occasion wins even over a later
    // one that tells none, which is kept as the second choice.
    for (auto line = lines.crbegin(); line != lines.crend(); ++line) {
        const Note note = noteIn(*line);
        if (isSameOccasion(note.occasion, told))
            return note;
        if (!note.tellsOccasion && !older)
            older = note;
    }
    return older;
}

std::optional<SendingNotes::Note> SendingNotes::last(const QString &code) const
{
    const auto lines = m_lines.constFind(code.toUtf8());
    // A list in m_lines is created by adding a line to it, so it has a last one.
    return lines == m_lines.constEnd() ? std::nullopt : std::optional(noteIn(lines->last()));
}

bool SendingNotes::noteSending(const QStringList &codes, const QStringList &occasion,
                               const std::function<bool()> &mayGo)
{
    // The document stays empty until noteDocument adds a later line for the same codes, which find
    // and last then meet first.
    return add({}, codes, occasion, mayGo);
}

bool SendingNotes::noteDocument(const QString &document, const QStringList &codes,
                                const QStringList &occasion)
{
    return add(document.toUtf8(), codes, occasion);
}

bool SendingNotes::noteRefusal(const QStringList &codes, const QStringList &occasion)
{
    return add(Refused, codes, occasion);
}

bool SendingNotes::add(const QByteArray &document, const QStringList &codes,
                       const QStringList &occasion, const std::function<bool()> &mayGo)
{
    // Held until the function returns, so that what readOn finds still holds when the line is
    // written.
    const LockedFolder lock(m_file.fileName);
    readOn();
    if (mayGo && !mayGo())
        return false;
    QByteArrayList fields = {m_word, now().toUTC().toString(Qt::ISODate).toUtf8(), document};
    // The occasion is simplified but the codes go in as they are, so they must contain no tab or
    // line break.
    for (const QString &text : inOneField(occasion) + codes)
        fields << text.toUtf8();
    if (!m_company.isEmpty())
        fields << m_company;
    fields << LastWord;
    // What is lost here would be sent a second time.
    const bool isWritten = appendNote(m_file.fileName, '\n' + fields.join('\t'));
    if (!isWritten)
        m_failure = whyNotWritten(errno);
    // Done after a failure too: m_read then stands behind whatever part was written, and a part
    // without the last word is ignored.
    readOn();
    return isWritten;
}
