#pragma once

#include "json.h"

#include <QHash>
#include <QList>

#include <optional>

/// What the monitoring API tells of a marking code (see InfoCIS_Full), in the service's own words.
/// What it doesn't tell is empty.
struct KnownCode {
    struct Permit {
        QString type;
        QString number;
        QString date;
        QString wells;
    };
    struct Licence {
        QString number;
        QString date;
    };

    QString error = {}; ///< why the service tells less than it was asked for
    QString errorCode = {};

    QString identifier = {}; ///< may lack the end of the one that was asked for
    QString requested = {};  ///< the one that was asked for
    QString status = {};     ///< empty when the service knows no such code
    QString extendedStatus = {};
    QString withdrawReason = {};
    QString package = {}; ///< the code of the one that it lies in
    QString packageType = {};
    QStringList contents = {}; ///< the codes that lie in it
    bool isSoldByOther = false;

    QString gtin = {};
    QString productName = {};
    QString brand = {};
    QString productGroup = {};
    QString customsCode = {};
    QString emissionType = {};
    QString turnoverType = {};
    QString veterinaryDocument = {};
    QList<Permit> permits = {};
    QList<Licence> licences = {};

    QString ownerName = {};
    QString ownerInn = {};
    QString producerName = {};
    QString producerInn = {};
    QString agentName = {};
    QString agentInn = {};
    QString exporterName = {};

    QString emitted = {};
    QString produced = {};
    QString applied = {};
    QString introduced = {};
    QString expires = {};
};

/// One for each element of the answer; none when it is no list of codes.
QList<KnownCode> readKnownCodes(const Json &answer);

/// Finds the code that a part of an answer speaks of, among those asked for.
class AskedCodes
{
public:
    explicit AskedCodes(const QStringList &identifiers);

    /// Its place in the list; of equal codes the first. The service may have left off the end of a
    /// longer one.
    std::optional<int> find(const KnownCode &code) const;
    /// All its places, since the service may tell once of a code that was asked for twice.
    QList<int> places(const KnownCode &code) const;

private:
    QStringList m_identifiers;
    QHash<QString, QList<int>> m_places;
};
