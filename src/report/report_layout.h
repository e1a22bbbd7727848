#pragma once

#include "report_template.h"

#include <QPointF>

#include <functional>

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

/// How much higher a band gets with the values of a record.
using BandGrowth = std::function<double(int page, int band, int record)>;

/// What stands on which page when there are so many records.
QList<PlannedPage> planPages(const ReportTemplate &layout, int recordCount,
                             const BandGrowth &growth = {});

/// By how much the band can grow and still stand on one page with its heads and feet.
double roomToGrow(const ReportPage &page, const ReportBand &band);

/// Inside the margins.
QSizeF printableSize(const ReportPage &page);
