#pragma once

#include "package.h"

#include <QHash>

#include <functional>

class OperatorExchange;
class SendingNotes;

/// The packages that were sent in this run, until it is known what the operator has decided. What
/// lies in a refused one may stand nowhere but in the code table.
class PackagesUnderway
{
public:
    explicit PackagesUnderway(OperatorExchange &exchange)
        : m_exchange(exchange)
    {
    }

    bool isEmpty() const { return m_sent.isEmpty(); }
    /// They have gone. To be told before the code table counts them as saved.
    void add(const QList<Package> &packages);
    void accepted(const QStringList &codes);
    /// They count as unsaved again.
    void refused(const QStringList &codes);
    /// The same, but they stay to be asked about.
    void markUnsaved(const QStringList &codes);

    int count() const { return int(m_sent.size()); }

    /// Asks the operator, for as long as `goesOn` says. Nothing here is about what he has accepted.
    struct News {
        QStringList refused = {};
        QList<Package> lost = {}; ///< those of the refused that have left the code table
        QStringList open = {};    ///< he is at them, or can't be asked
    };
    News ask(const SendingNotes &notes, const std::function<bool(int asked)> &goesOn);

private:
    struct Sent {
        Package package;
        QString company;     ///< INN; another one isn't told
        QStringList unsaved; ///< codes that stood in no file
    };

    OperatorExchange &m_exchange;
    QHash<QString, Sent> m_sent; ///< by the package's code
};
