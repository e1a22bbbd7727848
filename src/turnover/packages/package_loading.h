#pragma once

class QWidget;
struct ProgramState;

// Each asks for a file that lists codes with the package of each, and puts them into the code
// table. False when it stays as it is; the user knows why.

bool openPackageWorkbook(QWidget *asking, ProgramState &state);
/// What a data terminal has scanned.
bool openTerminalPackages(QWidget *asking, ProgramState &state);
