#pragma once

#include "certificate_list.h"

#include <functional>
#include <optional>

class OperatorExchange;

/// An organisation that lets the user work for it by a power of attorney.
struct GrantingOrganisation {
    QString fullName;
    QString inn;
    QString text() const { return fullName + " ИНН " + inn; }
};

/// What the set-up asks the user on its way. Without an answer it stops, and all stays as it was.
struct SetupQuestions {
    /// Has the challenge signed on another computer.
    std::function<std::optional<QString>(const QString &challenge)> signature;
    /// For which organisation he wants to work. None offered: he types its INN.
    std::function<std::optional<QString>(const QList<GrantingOrganisation> &offered)> inn;
};

struct SetupOutcome {
    bool isSetUp = false;
    QString message = {}; ///< for a message box
    QString error = {};   ///< for the form's error label
};

/// Binds the program to a certificate and a participant: signs in, and stores who he is. An entry
/// without a thumbprint means that this computer has no certificate.
SetupOutcome setUpExchange(OperatorExchange &exchange, const CertificateEntry &certificate,
                           const SetupQuestions &ask);

/// Sorted, each one once.
QList<GrantingOrganisation> offeredOrganisations(QList<GrantingOrganisation> organisations);

/// Whether requests can be encrypted; if not, `missing` names what the computer lacks.
bool CheckDll(QString &missing);
