#pragma once

#include "com_port.h"
#include "phone_server.h"
#include "scanner_settings.h"

/// What the scanners, and the dialog that sets them up, share.
struct ScannerState {
    explicit ScannerState(Settings &settings)
        : stored(settings)
        , ServerSocket1(settings)
    {
    }

    ScannerSettings stored;
    TComPort ComPortSkaner;
    PhoneServer ServerSocket1;
    /// What codes do, whichever scanner they come from: as the dialog shows it, or showed it last.
    ScanRules rules;
    /// The phone's codes are typed into the window in front.
    bool AndKeyboardMode = false;
};
