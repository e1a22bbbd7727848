#include "reported_sales.h"

#include "sold_receipt.h"
#include "whole_file.h"

#include <QFile>

ReportedSales::ReportedSales(const QString &fileName)
    : m_fileName(fileName)
{
    const std::optional<QByteArray> known = readWholeFile(fileName);
    m_isReadable = known || !QFile::exists(fileName);
    for (const QByteArray &line : known.value_or(QByteArray()).split('\n')) {
        // The last line may be cut short by a power failure.
        const qsizetype tab = line.lastIndexOf('\t');
        if (tab > 0)
            m_documents.insert(QString::fromUtf8(line.left(tab)),
                               QString::fromUtf8(line.mid(tab + 1)));
    }
}

QString ReportedSales::documentOf(const SoldReceipt &receipt) const
{
    QString document;
    for (const SoldReceipt::Sale &sale : receipt.sales) {
        document = m_documents.value(sale.code);
        if (document.isEmpty())
            return {};
    }
    return document;
}

bool ReportedSales::add(const SoldReceipt &receipt, const QString &documentId)
{
    QByteArray lines;
    for (const SoldReceipt::Sale &sale : receipt.sales) {
        m_documents.insert(sale.code, documentId);
        lines += '\n' + sale.code.toUtf8() + '\t' + documentId.toUtf8();
    }
    QFile file(m_fileName);
    // What is lost here would be reported a second time.
    return file.open(QFile::Append | QFile::Unbuffered) && file.write(lines) == lines.size() &&
           isOnDisk(file);
}
