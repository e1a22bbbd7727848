/*
 * Takes the export of a cash register apart. readCashExport() checks the signature and the count,
 * documentsOf() cuts the bytes into documents by a table of offsets, and readDocument() notes each
 * one's date and makes a table row for each product with a code. The text of a document is made
 * only on request, by going through its records again. Documents are views into the bytes that
 * CashExport::file holds, so they must not outlive them.
 */
#include "cash_export.h"

#include "code_layout.h"
#include "fiscal_records.h"
#include "fiscal_tags.h"
#include "text.h"

#include <functional>
#include <optional>

namespace
{
constexpr qsizetype headerSize = 8;
constexpr qsizetype numberSize = 4;

enum DocumentTag { DateTime = 1012, DocumentNumber = 1040 };

/// Where the documents lie in the file, or nothing when the table contradicts the file's size.
std::optional<QList<QByteArrayView>> documentsOf(QByteArrayView bytes, quint32 count)
{
    // Dividing the size, rather than multiplying the count, can't overflow. A file of 20 bytes has
    // room for (20 - 8) / 4 = 3 offsets. The caller must have made sure that there are 8 bytes at
    // least.
    if (count > quint64(bytes.size() - headerSize) / numberSize)
        return {};
    const QByteArrayView table = bytes.sliced(headerSize, numberSize * qsizetype(count));
    const QByteArrayView data = bytes.sliced(headerSize + table.size());
    // Offsets count from the end of the table, not from the start of the file.
    const auto offset = [&](qsizetype i) {
        return qsizetype(littleEndian(table.sliced(i * numberSize, numberSize)));
    };
    QList<QByteArrayView> documents;
    // A document ends where the next offset points, so 3 offsets bound 2 documents. Rising offsets
    // within the data are what keeps sliced() in range.
    for (qsizetype i = 0; i + 1 < qsizetype(count); ++i) {
        if (offset(i) > offset(i + 1) || offset(i + 1) > data.size())
            return {};
        documents << data.sliced(offset(i), offset(i + 1) - offset(i));
    }
    return documents;
}

/// Type and length stand in front of the records.
QByteArrayView headerOf(QByteArrayView document)
{
    // A document of fewer than 4 bytes gives what it has, so that callers can halve the header
    // without leaving its range.
    return document.first(qMin<qsizetype>(document.size(), 4));
}

/// Goes through all records and tells the goods in them; the text is collected only where one is
/// given.
QList<FiscalProduct> readRecords(QByteArrayView document, QString *text,
                                 const std::function<void(const FiscalRecord &)> &single)
{
    QList<FiscalProduct> products;
    FiscalRecords records(document.sliced(headerOf(document).size()));
    while (const std::optional<FiscalRecord> record = records.next()) {
        QString lines;
        if (isFiscalBlock(record->tag)) {
            FiscalProduct product;
            lines = FormatTagBlock(*record, product);
            // Goods without a code yield no product, but their lines still go into the text.
            if (!product.code.isEmpty())
                products << product;
        } else {
            single(*record);
            if (text)
                lines = FormatTagValue(*record);
        }
        // The break stands in front, because the caller has already written the first line.
        if (text)
            *text += '\n' + lines;
    }
    return products;
}

void readDocument(QByteArrayView bytes, CashExport &result)
{
    CashDocument document{bytes, {}};
    QString number;
    const QList<FiscalProduct> products =
        readRecords(bytes, nullptr, [&](const FiscalRecord &record) {
            // Only records outside the blocks of goods come here; if a tag occurs twice, the later
            // one counts.
            if (record.tag == DateTime)
                document.date = fiscalValue(record);
            else if (record.tag == DocumentNumber)
                number = fiscalValue(record);
        });
    // Only now, since date and number may stand behind the goods.
    for (const FiscalProduct &product : products) {
        CodeFacts facts;
        facts.identifier = product.code;
        facts.receiptDate = document.date.left(10);
        facts.receiptNumber = number;
        facts.price = product.price;
        facts.productName = product.name;
        setFacts(result.products.emplace_back(), codeLayout(TableContent::Receipts), facts);
    }
    result.documents.push_back(std::move(document));
}
} // namespace

QString CashExport::typeOf(const CashDocument &document)
{
    const QByteArrayView header = headerOf(document.bytes);
    // The first half of the header is the type, the second the length: two bytes each when the
    // header is whole.
    return DocTypeCaption(int(littleEndian(header.first(header.size() / 2))));
}

QString CashExport::textOf(const CashDocument &document)
{
    const QByteArrayView header = headerOf(document.bytes);
    QString text = QString("Длина документа:").leftJustified(40) +
                   QString::number(littleEndian(header.sliced(header.size() / 2)));
    readRecords(document.bytes, &text, [](const FiscalRecord &) {});
    return text;
}

QString CashExport::reportOf(const CashDocument &document)
{
    // One less than the 40 in textOf(), as the caption itself begins with a space: type and length
    // then start in the same column.
    return '\n' + QString(58, '=') + '\n' + QString("Документ:").leftJustified(39) +
           typeOf(document) + '\n' + textOf(document) + '\n';
}

CashExport readCashExport(const QByteArray &bytes)
{
    CashExport result;
    if (!bytes.startsWith("CRPT")) {
        result.error = "Файл, который Вы пытаетесь открыть не является файлом выгрузки из ККТ";
        return result;
    }
    std::optional<QList<QByteArrayView>> documents;
    // A file that ends within its header leaves documents unset and is reported as damaged below.
    if (bytes.size() >= headerSize) {
        const auto count = quint32(littleEndian(QByteArrayView(bytes).sliced(4, numberSize)));
        if (count == 0) {
            result.error = "В файле нет документов для просмотра";
            return result;
        }
        documents = documentsOf(bytes, count);
    }
    if (!documents) {
        result.error =
            "При работе с потоком произошла ошибка (файл поврежден или получен не полностью)";
        return result;
    }
    // The copy shares its buffer with bytes, which the views already point into. Changing file
    // later could detach it and leave them dangling.
    result.file = bytes;
    for (const QByteArrayView document : std::as_const(*documents))
        readDocument(document, result);
    return result;
}
