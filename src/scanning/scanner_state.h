#pragma once

#include "com_port.h"
#include "phone_server.h"
#include "scanned_code.h"

/// What the scanners, and the dialog that sets them up, share.
struct ScannerState {
    explicit ScannerState(Settings &settings)
        : ServerSocket1(settings)
    {
    }

    TComPort ComPortSkaner;
    PhoneServer ServerSocket1;
    /// What codes of the serial scanner do: the mode last saved.
    ScanMode SkanMode = ScanMode::Add;
    /// What codes of the phone and typed ones do, as chosen in the dialog.
    ScanRules rules;
    /// The phone's codes are typed into the window in front.
    bool AndKeyboardMode = false;
};

/// The mode that the settings hold.
ScanMode storedScanMode(const Settings &settings);
