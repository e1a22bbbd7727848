#pragma once

#include "report_template.h"

class ProgramFolder;
class QWidget;

/// The layout of package labels, "SSCC.fr3" in the program folder: users change it there. A missing
/// one is restored when the user wants it. Nothing when there is none to print with.
std::optional<ReportTemplate> ssccLayout(QWidget *asking, const ProgramFolder &folder);
