#pragma once

class QWidget;

/// Enter presses none of the dialog's buttons: a scanner that types sends it after each code. Space
/// and Alt with a letter still do.
void makeDeafToEnter(QWidget &dialog);
