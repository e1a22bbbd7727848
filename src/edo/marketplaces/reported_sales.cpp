#include "reported_sales.h"

#include "dates.h"
#include "sold_receipt.h"
#include "whole_file.h"

#include <QFile>

namespace
{
// A line is the first word, when, the document, number, register and day of the receipt, its codes
// and the last word. One cut short by a power failure lacks that.
const QString FirstWord = "sale";
const QString LastWord = ".";
const QString Refused = "-"; ///< in place of the document
enum Field { Word, Time, Document, Number, Register, Day, Codes };

/// What could be mistaken for the end of a field or line becomes a blank.
QString saleKey(const QString &code, const QString &number, const QString &cashRegister,
                const QString &day)
{
    return QStringList{code, number.simplified(), cashRegister.simplified(), day}.join('\t');
}

QString dayOf(const SoldReceipt &receipt)
{
    return receipt.date.toString(Qt::ISODate);
}
} // namespace

ReportedSales::ReportedSales(const QString &fileName)
    : m_fileName(fileName)
{
    const std::optional<QByteArray> known = readWholeFile(fileName);
    m_isReadable = known || !QFile::exists(fileName);
    for (const QByteArray &line : known.value_or(QByteArray()).split('\n'))
        take(QString::fromUtf8(line).split('\t'));
}

void ReportedSales::take(const QStringList &fields)
{
    if (fields.size() == 2 && fields.first() != FirstWord) {
        m_notes.insert(fields.first(), {.document = fields.last(), .time = {}, .tellsSale = false});
        m_documents << fields.last();
        return;
    }
    if (fields.size() <= Codes + 1 || fields.first() != FirstWord || fields.last() != LastWord)
        return;
    Note note;
    note.refused = fields.at(Document) == Refused;
    note.document = note.refused ? QString() : fields.at(Document);
    note.time = QDateTime::fromString(fields.at(Time), Qt::ISODate);
    if (!note.document.isEmpty())
        m_documents << note.document;
    for (qsizetype i = Codes; i < fields.size() - 1; ++i)
        m_notes.insert(
            saleKey(fields.at(i), fields.at(Number), fields.at(Register), fields.at(Day)), note);
}

std::optional<ReportedSales::Note> ReportedSales::find(const SoldReceipt &receipt,
                                                       const QString &code) const
{
    for (const QString &key :
         {saleKey(code, receipt.number, receipt.cashRegister, dayOf(receipt)), code}) {
        if (const auto note = m_notes.find(key); note != m_notes.end())
            return *note;
    }
    return std::nullopt;
}

bool ReportedSales::noteSending(const SoldReceipt &receipt)
{
    return add(receipt, {});
}

bool ReportedSales::noteDocument(const SoldReceipt &receipt, const QString &document)
{
    return add(receipt, document);
}

bool ReportedSales::noteRefusal(const SoldReceipt &receipt)
{
    return add(receipt, Refused);
}

bool ReportedSales::add(const SoldReceipt &receipt, const QString &document)
{
    QStringList fields = {FirstWord,
                          now().toUTC().toString(Qt::ISODate),
                          document,
                          receipt.number.simplified(),
                          receipt.cashRegister.simplified(),
                          dayOf(receipt)};
    for (const SoldReceipt::Sale &sale : receipt.sales)
        fields << sale.code;
    fields << LastWord;
    take(fields);
    const QByteArray line = '\n' + fields.join('\t').toUtf8();
    QFile file(m_fileName);
    // What is lost here would be reported a second time.
    return file.open(QFile::Append | QFile::Unbuffered) && file.write(line) == line.size() &&
           isOnDisk(file);
}
