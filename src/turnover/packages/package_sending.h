#pragma once

#include "document_summary.h"
#include "package_results.h"

#include <QObject>

#include <functional>

class OperatorExchange;
class QWidget;
class SendingNotes;

/// Reports new packages to the operator: each once, whatever became of the answers before.
class PackageSending : public QObject
{
    Q_OBJECT

public:
    PackageSending(OperatorExchange &exchange, QWidget *window);

    struct Document {
        DocumentSummary summary;
        TurnoverDocument body;
    };
    using MakeDocument = std::function<Document(const QList<Package> &)>;
    enum class Way {
        One,
        Each, ///< in a document of its own
    };
    /// Asks and tells the user what he has to know. What the operator has already stays behind.
    /// In the question "%1" is their number. True when a document exists.
    bool send(const QList<Package> &packages, const MakeDocument &makeDocument, Way way,
              const QString &question);

    /// A file has them now, or the operator.
    void packagesKept(const QList<Package> &packages);

    /// Asks before the program closes what has become of those that were sent, and tells the user
    /// of each that isn't accepted. False when he wants to stay.
    bool mayClose();

signals:
    /// Packages by their codes; a refusal may come much later.
    void kept(const QStringList &codes);
    void refused(const QStringList &codes);
    void tried(bool isGone); ///< the document exists, or may exist

private:
    bool sendAsOne(const QList<Package> &packages, const Document &document, SendingNotes &notes);
    bool SendAggregationDocEach(const QList<Package> &packages, const MakeDocument &makeDocument,
                                SendingNotes &notes);
    QList<Package> unreported(const QList<Package> &packages, const SendingNotes &notes);
    void packagesGone(const QList<Package> &packages);

    OperatorExchange &m_exchange;
    QWidget *m_window;
    PackageResults *m_results;
};
