#pragma once

class QWidget;

/// Closes the program because the user logs out of the desktop: whatever is open asks as it does
/// when it is closed by hand. False when the user wants to stay, or has to; he is told why then.
bool closeForLogout(QWidget &mainWindow);
