#pragma once

#include "code_table.h"
#include "exchange_log.h"
#include "participant.h"
#include "product_group.h"
#include "session.h"
#include "settings.h"

class Signer;

/// What the whole program shares. app/ makes the one object; windows get it in their constructor
/// and pass on to plain classes only what those need.
struct ProgramState {
    ProgramState(const QString &settingsFile, const QString &logFile, Signer &userSigner)
        : settings(settingsFile)
        , session(settings)
        , participant(settings)
        , exchangeLog(logFile)
        , signer(userSigner)
    {
    }

    Settings settings;
    Session session;
    Participant participant;
    CurrentGroup group;
    CodeTable codeTable;
    ExchangeLog exchangeLog;
    Signer &signer;
};
