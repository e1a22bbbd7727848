#pragma once

#include "cades_signer.h"
#include "program_state.h"

#include <QTemporaryDir>

/// What windows need to be made in a test: settings in a folder of their own, and no certificate.
struct TestState {
    QTemporaryDir folder;
    CadesSigner signer{folder.path(), [](auto...) { return std::nullopt; }};

    /// As the program finds its settings when it starts.
    std::unique_ptr<ProgramState> start()
    {
        return std::make_unique<ProgramState>(ProgramFolder(folder.path()), signer);
    }
};
