#pragma once

#include "code_table.h"
#include "exchange_log.h"
#include "participant.h"
#include "product_group.h"
#include "program_folder.h"
#include "session.h"
#include "settings.h"

class Signer;

/// What the whole program shares. app/ makes the one object; windows get it in their constructor
/// and pass on to plain classes only what those need.
struct ProgramState {
    ProgramState(ProgramFolder programFolder, Signer &userSigner)
        : folder(std::move(programFolder))
        , settings(folder.settingsFile())
        , session(settings)
        , participant(settings)
        , exchangeLog(folder.file("GridLog.txt"))
        , signer(userSigner)
    {
        // Before anybody else hears of another company, its sign-in is there.
        const auto follow = [this] { session.setCompany(participant.company()); };
        QObject::connect(&participant, &Participant::changed, &session, follow);
        follow();
    }

    const ProgramFolder folder;
    Settings settings;
    Session session;
    Participant participant;
    CurrentGroup group;
    CodeTable codeTable;
    ExchangeLog exchangeLog;
    Signer &signer;
};
