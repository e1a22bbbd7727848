#pragma once

#include <QHash>
#include <QString>

struct SoldReceipt;

/// The sales that the operator has taken already, kept in a file: whoever goes on after a broken
/// line, or opens the same report again the next day, reports nothing twice.
class ReportedSales
{
public:
    explicit ReportedSales(const QString &fileName);

    /// False when the file can't be read: nobody would know then what has been reported.
    bool isReadable() const { return m_isReadable; }
    /// The document that has taken all codes of the receipt; "" when there is none.
    QString documentOf(const SoldReceipt &receipt) const;
    /// False when it can't be written down: then nothing more may be sent.
    bool add(const SoldReceipt &receipt, const QString &documentId);

private:
    QString m_fileName;
    bool m_isReadable = true;
    QHash<QString, QString> m_documents; ///< by code
};
