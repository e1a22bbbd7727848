#pragma once

#include <QString>
#include <QStringList>

class OperatorExchange;

/// The participant's places of activity, registered in his account with the operator.
struct PlacesOfActivity {
    /// The VETIS ids of those where food supplements are handled.
    QStringList vetisGuids = {};
    QString message = {};   ///< why there are none
    bool isMissing = false; ///< none are registered at all
};
PlacesOfActivity GetModSUZ(OperatorExchange &exchange);
