#pragma once

#include "json.h"
#include "operator_books.h"
#include "practice_server.h"

#include <QDateTime>
#include <QMutex>

class SignInService;

/// A turnover document or cash receipt, as the monitoring API keeps it. A receipt's content is JSON
/// with what the register has told in its member "receipt".
struct KeptDocument {
    QString id = {}; ///< made up when empty
    QString type;
    QString inn; ///< who sent it
    QString receiverInn = {};
    QString productGroup = "tires";
    QString status = "CHECKED_OK";
    QStringList errors = {};
    QByteArray content = {}; ///< the very bytes that were signed
    QDateTime received = QDateTime::currentDateTimeUtc();
    bool isReceipt = false;
};

/// The monitoring API: codes, documents, account.
class MonitoringService
{
public:
    MonitoringService(PracticeServer &server, const SignInService &signIn, OperatorBooks &books);

    /// How long new documents are "IN_PROGRESS"; they are done at once when this isn't called.
    void setProcessing(int milliseconds);
    /// The next document is taken and then found to have these errors.
    void findErrorsInNext(const QStringList &errors);

    /// Enters a document as if it had come in; returns its id.
    QString addDocument(KeptDocument document);
    QList<KeptDocument> documents() const; ///< oldest first

    /// Without a call everybody has one that is made from his INN; empty for none.
    void setEdoId(const QString &inn, const QString &id);
    static QString contractId(const QString &inn);

private:
    using Answer = PracticeReply (MonitoringService::*)(const PracticeRequest &,
                                                        const QString &inn);
    void handle(const QByteArray &method, const QString &path, Answer answer);

    PracticeReply codeInformation(const PracticeRequest &request, const QString &inn);
    PracticeReply codeStates(const PracticeRequest &request, const QString &inn);
    PracticeReply codeSearch(const PracticeRequest &request, const QString &inn);
    PracticeReply codeHistory(const PracticeRequest &request, const QString &inn);
    PracticeReply createDocument(const PracticeRequest &request, const QString &inn);
    PracticeReply documentList(const PracticeRequest &request, const QString &inn);
    PracticeReply receiptSearch(const PracticeRequest &request, const QString &inn);
    PracticeReply soldCodes(const PracticeRequest &request, const QString &inn);
    PracticeReply documentInformation(const PracticeRequest &request, const QString &inn);
    PracticeReply edoId(const PracticeRequest &request, const QString &inn);
    PracticeReply balance(const PracticeRequest &request, const QString &inn);
    PracticeReply productGtins(const PracticeRequest &request, const QString &inn);
    PracticeReply productRecords(const PracticeRequest &request, const QString &inn);
    PracticeReply productSearch(const PracticeRequest &request, const QString &inn);
    PracticeReply requestInvoice(const PracticeRequest &request, const QString &inn);

    PracticeServer &m_server;
    const SignInService &m_signIn;
    OperatorBooks &m_books;

    mutable QMutex m_mutex;
    QList<KeptDocument> m_documents;
    /// Returns what is wrong, as applyDocument() does.
    QStringList cancelWithdrawal(const QString &withdrawal, const QString &documentId,
                                 const QString &inn);
    QStringList cancelGtinWithdrawal(const QString &withdrawal, const QString &inn);
    QString statusOf(const KeptDocument &document) const;
    /// Of the participant's group and time, newest first.
    QList<KeptDocument> listed(const QString &inn, bool receipts, const QString &productGroup,
                               const QString &from, const QString &to) const;

    int m_processing = 0;
    QStringList m_nextErrors;
    QHash<QString, QString> m_edoIds;
};
