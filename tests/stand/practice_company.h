#pragma once

#include "cades_signer.h"
#include "operator_exchange.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "program_state.h"

#include <QTemporaryDir>

/// A company with a certificate, whose program talks to the practice server. What tests of a later
/// step don't care for is set up by a call.
struct PracticeCompany {
    const QString inn = PracticeInn;
    const QString device = "0f8fad5b-d9cb-469f-a165-70867728950e";

    PracticeCompany() { stand.server.writeHosts(state.settings); }

    void signIn()
    {
        state.participant.setInn(inn);
        state.session.setAccess(signer.certificates().value(0).thumbprint, {});
        state.session.accept(stand.signIn.giveBearerToken(inn));
    }
    void connectStation()
    {
        exchange.station().setConnectionId(device);
        exchange.station().setOmsId(StationService::omsId(inn));
        exchange.station().setClientToken(stand.signIn.giveClientToken(inn));
    }

    PracticeOperator stand;
    QTemporaryDir folder;
    CadesSigner signer{keyFolder(), [](auto...) { return std::nullopt; }};
    ProgramState state{ProgramFolder(folder.path()), signer};
    OperatorExchange exchange{state};

private:
    /// One certificate serves all tests of a program: it takes a while to make.
    static QString keyFolder()
    {
        static const QTemporaryDir keys;
        static const QString made = makePracticeCertificate({keys.path()});
        if (made.isEmpty())
            qFatal("There is no practice certificate");
        return keys.path();
    }
};
