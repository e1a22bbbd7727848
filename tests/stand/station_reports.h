#pragma once

#include "json.h"
#include "operator_books.h"
#include "practice_server.h"

#include <QHash>
#include <QMutex>

class SignInService;

/// The code-order station's reports on codes put on goods or spoilt, with their receipts.
class StationReports
{
public:
    StationReports(PracticeServer &server, const SignInService &signIn, OperatorBooks &books);

    /// Lets reports pass that have no signature at all. A wrong one never passes.
    void acceptUnsigned();
    /// The states that every new report goes through before its last one, a state for each question
    /// after it ("PENDING", "IN_PROGRESS"). None at first: reports are done at once.
    void setStatesBeforeLast(const QStringList &states);

private:
    struct Result {
        QString cis;
        int code = 0;
        QString description = "OK";
    };
    struct Report {
        QString inn;
        QString documentId;
        QStringList statesLeft; // the last one stays
        QList<Result> results;
    };
    enum class Kind { Utilisation, Dropout };

    PracticeReply take(Kind kind, const PracticeRequest &request);
    Result process(Kind kind, const QString &code, const QString &inn, const QString &documentId,
                   const QString &reason);
    PracticeReply tell(const PracticeRequest &request, const QString &idName,
                       const std::function<PracticeReply(Report &report)> &answer);
    static PracticeReply state(const QString &id, Report &report);
    static PracticeReply receipt(const Report &report);
    static PracticeReply document(const PracticeRequest &request, const Report &report);

    const SignInService &m_signIn;
    OperatorBooks &m_books;
    QMutex m_mutex;
    bool m_unsignedPasses = false;
    QStringList m_statesBeforeLast;
    QHash<QString, Report> m_reports;
};
