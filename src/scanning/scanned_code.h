#pragma once

#include "marking_code.h"

#include <QList>

class CodeTable;

/// What a scanned code does to the code table. The numbers are those of the settings.
enum class ScanMode { Add, Verify, Delete, Information };

struct ScanRules {
    ScanMode mode = ScanMode::Add;
    bool eanAllowed = false; ///< "Разрешить EAN 13"
    bool taskActive = false; ///< the phone counts codes: repeats are meant
    /// Its reads of 29 characters are codes too.
    bool serialScanner = false;
};

struct ScanNotice {
    enum class Kind { Warning, Information, MessageBox };
    Kind kind;
    QString text;
    bool sound;
};

struct ScanOutcome {
    QList<ScanNotice> notices;
    int row = -1;       ///< to be shown
    MarkingCode wanted; ///< the user wants to know about this code
};

/// Does with the code what the mode says. All kinds of scanner come here. In a table of packages a
/// new code goes into the package of the current row; without one into the last package.
ScanOutcome takeScannedCode(CodeTable &table, const QString &scanned, const ScanRules &rules,
                            int currentRow = -1);

/// Gets the column of marks ready for a new comparison of the table with the goods.
void prepareVerification(CodeTable &table);
