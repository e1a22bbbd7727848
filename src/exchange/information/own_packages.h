#pragma once

#include <QStringList>

class OperatorExchange;

/// The participant's packages, as the operator knows them.
struct OwnPackages {
    QStringList codes = {};
    QString message = {}; ///< why there are none, or not all, for the user
};

/// Asks for those of a type ("BOX", "ATK"); the operator gives the first 1000 of all types.
OwnPackages GetOnlyAgregat(OperatorExchange &exchange, const QString &packageType,
                           const QString &noneFound);
