#pragma once

#include "lost_documents.h"
#include "packages_underway.h"

#include <QMessageBox>
#include <QObject>

class QWidget;

/// Tells the user what has become of packages that were sent: when he wants to know it, and at the
/// latest when the program closes.
class PackageResults : public QObject
{
    Q_OBJECT

public:
    PackageResults(OperatorExchange &exchange, QWidget *window);

    void add(const QList<Package> &packages) { m_underway.add(packages); }
    void decided(const QStringList &codes, Decision decision);
    /// The user hasn't been told: closing names them, unless they go again.
    void foundRefused(const QStringList &codes);

    struct Sent {
        Package package;
        QString document;
    };
    /// Shows the message, and the results if the user asks for them: a document that was sent may
    /// still be refused.
    void offer(const QString &message, QMessageBox::Icon icon, const QList<Sent> &sent);

    /// Asks what has become of those that nobody has asked about, and names each that isn't
    /// accepted. False when the user wants to stay.
    bool mayClose(const SendingNotes &notes);

signals:
    void refused(const QStringList &codes);

private:
    void show(const QList<Sent> &sent);

    OperatorExchange &m_exchange;
    QWidget *m_window;
    PackagesUnderway m_underway;
};
