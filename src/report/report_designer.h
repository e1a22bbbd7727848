#pragma once

#include "report_template.h"

#include <QString>

class QWidget;
class ReportSource;

struct DesignedReport {
    ReportTemplate layout;
    QString fileName = {}; ///< empty while it has not been saved to a file
    QString folder = {};   ///< offered for the first file
};

/// The designer, until it is closed. `sample` gives the first record for its view and preview. The
/// result is the report as it was left, also when the user saved nothing: a built-in layout keeps
/// its changes until the program ends.
DesignedReport designReport(QWidget *parent, const DesignedReport &start, ReportSource &sample);
