#pragma once

#include "report_template.h"

#include <QPointF>

/// A band on a page of the finished report.
struct PlacedBand {
    int band = 0;   ///< of the template's page
    int record = 0; ///< whose values it shows
    QPointF corner; ///< from the paper's corner
};

struct PlannedPage {
    int page = 0; ///< of the template
    QList<PlacedBand> bands;
};

/// What stands on which page when there are so many records.
QList<PlannedPage> planPages(const ReportTemplate &layout, int recordCount);

/// Inside the margins.
QSizeF printableSize(const ReportPage &page);
