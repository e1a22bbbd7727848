#pragma once

#include "company_lookup.h"
#include "document_tab.h"
#include "machine_settings.h"
#include "operator_exchange.h"
#include "program_state.h"

#include <QFileInfo>

/// What a document tab is given, around the state of a test.
struct TestParts {
    explicit TestParts(ProgramState &program)
        : state(program)
    {
    }
    operator DocumentParts() { return {state, exchange, companies, machine}; }

    ProgramState &state;
    OperatorExchange exchange{state};
    CompanyLookup companies{exchange.http(), state.settings};
    MachineSettings machine{QString()};
};
