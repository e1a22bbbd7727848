#pragma once

#include "marking_code.h"

#include <QList>

class CodeTable;

/// What a scanned code does to the code table. The numbers are those of the settings.
enum class ScanMode { Add, Verify, Delete, Information };

/// The package that new codes go into, in a table of packages.
struct FilledPackage {
    MarkingCode code = {};
    /// By a click or by its label. Otherwise it is the one that a code was taken out of last, since
    /// its substitute comes next.
    bool isChosen = false;
};

struct ScanRules {
    ScanMode mode = ScanMode::Add;
    bool eanAllowed = false; ///< "Разрешить EAN 13"
    bool taskActive = false; ///< the phone counts codes: repeats are meant
    /// Its reads of 29 characters are codes too.
    bool serialScanner = false;

    FilledPackage package = {};
    /// What the label of a package means that the table doesn't know.
    enum class NewPackage { AsTableTells, Begins, IsContent } newPackage = NewPackage::AsTableTells;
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
    FilledPackage package;
    /// Where packages lie in packages, only the user knows what a new one's label means. Nothing
    /// has been done yet.
    bool isNewPackageUnclear = false;

    void tell(ScanNotice::Kind kind, const QString &text, bool sound = true)
    {
        notices.append({kind, text, sound});
    }
};

/// Does with the code what the mode says. All kinds of scanner come here. As long as no package is
/// being filled it is that of the current row, or else the last.
ScanOutcome takeScannedCode(CodeTable &table, const QString &scanned, const ScanRules &rules,
                            int currentRow = -1);

/// Whether a code goes into the package that stands beside it in a list. Where packages lie in
/// packages, that one may itself be content.
bool isPackedByRow(const CodeTable &table, const ScanRules &rules);

/// The package that the row's code lies in; empty when the table has none.
MarkingCode packageOf(const CodeTable &table, int row);

/// Gets the column of marks ready for a new comparison of the table with the goods.
void prepareVerification(CodeTable &table);
