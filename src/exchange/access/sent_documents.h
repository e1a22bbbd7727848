#pragma once

#include "file_version.h"
#include "json.h"

#include <QDateTime>
#include <QMap>
#include <QSet>
#include <QString>
#include <QStringList>

#include <optional>

/// A document that was sent, or may have been.
struct SentDocument {
    QString type;           ///< the service's own code
    QString purpose = {};   ///< what sets it apart from others of its type for the same codes
    QStringList codes = {}; ///< none for one that names no codes
    QString id = {};        ///< empty: nobody knows whether the service has created it
    QDateTime time = {};
    QString status = {}; ///< what became of it, for the user, once that is known
    QString name = {};   ///< what the user knows it by, when that isn't its id: "УПД № 105"
    QString partnerInn = {}; ///< of who gets the goods, where the document tells him
    /// The goods go to an agent or into storage: other documents follow for them.
    bool keepsOwner = false;
    bool isAccepted = false; ///< the operator has said so

    bool isUncertain() const { return id.isEmpty(); }
};

/// How the operator calls an invoice.
inline const QString InvoiceType = "UNIVERSAL_TRANSFER_DOCUMENT";
/// One that a partner has sent and the participant accepted.
inline const QString ReceivedInvoiceType = "RECEIVED_" + InvoiceType;

/// The documents that were sent, so that no codes go out twice unnoticed. Those that name codes are
/// kept in a file for 30 days and written down before they go: neither a crash nor a restart
/// forgets them. Each company has its own.
class SentDocuments
{
public:
    /// Whose documents are meant from here on, and the file that keeps all of them.
    void open(const QString &inn, const QString &fileName);

    /// To be called before the document goes. It counts as uncertain until one of the next two is
    /// called with the key that it returns. "" when it can't be written down: then it must not go.
    /// Out of the file stays what has notes of its own, by which the operator is asked what became
    /// of it.
    enum class Kept { InFile, InThisRun };
    QString begin(const SentDocument &document, Kept kept = Kept::InFile);
    void created(const QString &key, const QString &id);
    void refused(const QString &key);
    /// Why the last one couldn't be written down, for the user.
    const QString &failure() const { return m_failure; }

    /// What the operator has told of a document. One that he has refused as a whole counts no more.
    enum class Result { Other, Accepted, Refused };
    void setStatus(const QString &id, const QString &status, Result result);
    bool hasStatus(const QString &id) const;

    struct Repeat {
        SentDocument last;       ///< of the documents that share codes
        qsizetype documents = 0; ///< how many do
        qsizetype codes = 0;     ///< how many of the asked ones have been sent
    };
    /// What a document would repeat: one with the same type and purpose that shares codes with it
    /// or, like it, has none.
    std::optional<Repeat> repeatOf(const SentDocument &next);
    /// By which other documents its codes have left the company already.
    std::optional<Repeat> departureBefore(const SentDocument &next);
    /// What the user knows the documents of a type by that have gone since that day, or may have.
    QSet<QString> namesSince(const QDate &day, const QString &type);

private:
    struct Entry {
        QString inn;
        SentDocument document;
        bool isRefused = false;
    };
    using Fits = bool (*)(const SentDocument &earlier, const SentDocument &next);

    QString keyOf(const QString &id) const;
    std::optional<Repeat> find(const SentDocument &next, Fits fits);
    void read();
    bool note(const Json &line);
    bool take(const Json &line);

    QString m_inn;
    QString m_fileName;
    QSet<QString> m_notKept;        ///< keys of what stays out of the file
    QMap<QString, Entry> m_entries; ///< by their keys, which begin with the time
    FileVersion m_version;          ///< of the file as it was read
    bool m_isOldGone = false;       ///< out of the file, in this run
    QString m_failure;
};
