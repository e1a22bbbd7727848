/*
 * Plans which band of a template stands where on which page, for a number of records, without
 * drawing anything. For each template page a Flow starts a sheet with its heads and feet, sets the
 * repeating bands between them and then the bands for the end, going on to further columns and
 * sheets as room runs out. The flows append to one shared list, so their order is the order of the
 * sheets. roomToGrow() and arrangeBands() use the same rules for a single band and for the
 * template itself.
 */
#include "report_layout.h"

namespace
{
using Where = ReportBand::Where;

/// Lengths in files are rounded: a row that misses the page by so little still belongs there.
constexpr double tolerance = 0.1;
/// Bands without a height would never fill a page.
constexpr double leastHeight = 1;

/// Puts the bands of one page of the template one after the other.
class Flow
{
public:
    // The page, the growth and the list are held by reference and must outlive the flow.
    Flow(const ReportPage &page, int index, const BandGrowth &growth, QList<PlannedPage> &pages)
        : m_page(page)
        , m_index(index)
        , m_size(printableSize(page))
        , m_growth(growth)
        , m_pages(pages)
    {
    }

    // Each repeating band goes through all its records before the next band begins. The bands for
    // the end follow and belong to the last record.
    void run(int recordCount)
    {
        startPage(0);
        for (int band = 0; band < m_page.bands.size(); ++band) {
            if (m_page.bands.at(band).repeats)
                placeRecords(band, recordCount);
        }
        const int last = qMax(0, recordCount - 1);
        for (int band = 0; band < m_page.bands.size(); ++band) {
            const ReportBand &end = m_page.bands.at(band);
            if (end.repeats || end.where != Where::End)
                continue;
            const double height = heightOf(band, last);
            makeRoom(height, last);
            place(band, last, 0);
            m_y += height;
        }
    }

private:
    double heightOf(int band, int record) const
    {
        const ReportBand &flowing = m_page.bands.at(band);
        return flowing.height +
               (m_growth && flowing.stretched ? m_growth(m_index, band, record) : 0);
    }

    void placeRecords(int band, int recordCount)
    {
        const ReportBand &data = m_page.bands.at(band);
        const int columns = qMax(1, data.columns);
        // Without a width of their own the columns share the page: 190 mm, two columns and a gap
        // of 5 give 95 - 5 = 90, and the second starts at 90 + 5 = 95.
        const double width =
            data.columnWidth > 0 ? data.columnWidth : m_size.width() / columns - data.columnGap;
        const int count = data.fixedCount > 0 ? data.fixedCount : recordCount;
        double rowHeight = 0;
        for (int i = 0; i < count; ++i) {
            // A fixed count repeats the first record, however many there are.
            const int record = data.fixedCount > 0 ? 0 : i;
            const int column = i % columns;
            if (column == 0) {
                if (i > 0)
                    m_y += qMax(rowHeight, leastHeight);
                rowHeight = 0;
                // The highest cell sets the height of the row, and it is known before the first
                // cell is placed. Room is made only at column 0, so a row is never split between
                // pages.
                for (int beside = i; beside < qMin(i + columns, count); ++beside)
                    rowHeight = qMax(rowHeight, heightOf(band, data.fixedCount > 0 ? 0 : beside));
                makeRoom(rowHeight, record);
            }
            place(band, record, column * (width + data.columnGap));
            m_columnIsEmpty = false;
        }
        // Inside the loop a row is passed only when the next one starts, so the last is passed
        // here.
        if (count > 0)
            m_y += qMax(rowHeight, leastHeight);
    }

    /// Goes on in the next column or page when there is no room left in this one. A band higher
    /// than the page has one of its own.
    void makeRoom(double height, int record)
    {
        // In an empty column even a band that is too high is placed; moving on would only leave an
        // empty page before it.
        if (m_columnIsEmpty || m_y + height <= m_bottom + tolerance)
            return;
        if (++m_column < m_page.columns) {
            m_y = m_top;
            m_columnIsEmpty = true;
        } else {
            startPage(record);
        }
    }

    void startPage(int record)
    {
        // Has to be asked before the new sheet is added. The list may end with a sheet of another
        // template page, which has another index.
        const bool isFirst = m_pages.isEmpty() || m_pages.last().page != m_index;
        m_pages << PlannedPage{m_index, {}};
        m_column = 0;
        m_y = 0;
        m_bottom = m_size.height();
        // Bands behind come first and take no height, so the heads start at the top as well.
        for (const Where where : {Where::Behind, Where::FirstPageTop, Where::PageTop}) {
            for (int band = 0; band < m_page.bands.size(); ++band) {
                const ReportBand &head = m_page.bands.at(band);
                if (head.repeats || head.where != where ||
                    (where == Where::FirstPageTop && !isFirst))
                    continue;
                place(band, record, 0);
                if (where != Where::Behind)
                    m_y += head.height;
            }
        }
        m_top = m_y;
        // From the last foot upwards: with a height of 277 and feet of 10 and 5, the last stands
        // at 272 and the first at 262.
        for (int band = int(m_page.bands.size()) - 1; band >= 0; --band) {
            const ReportBand &foot = m_page.bands.at(band);
            if (foot.repeats || foot.where != Where::PageBottom)
                continue;
            m_bottom -= foot.height;
            // place() reads m_y, so it is lent to the foot and then set back under the heads.
            m_y = m_bottom;
            place(band, record, 0);
            m_y = m_top;
        }
        m_columnIsEmpty = true;
    }

    void place(int band, int record, double x)
    {
        // The first column starts at the margin. Others use their listed position or, without one,
        // a multiple of the width: the third at 60 mm each starts at 120.
        double column = 0;
        if (m_column > 0 && m_column < m_page.columnPositions.size())
            column = m_page.columnPositions.at(m_column);
        else if (m_column > 0)
            column = m_column * (m_page.columnWidth > 0 ? m_page.columnWidth
                                                        : m_size.width() / m_page.columns);
        m_pages.last().bands << PlacedBand{
            band, record, {m_page.left + column + x, m_page.top + m_y}};
    }

    const ReportPage &m_page;
    int m_index;
    QSizeF m_size;
    const BandGrowth &m_growth;
    QList<PlannedPage> &m_pages;

    int m_column = 0;
    double m_y = 0;
    double m_top = 0; ///< under the heads
    double m_bottom = 0;
    bool m_columnIsEmpty = true;
};
} // namespace

QSizeF printableSize(const ReportPage &page)
{
    // At least 1 mm, even when the margins take up the whole paper.
    return {qMax(1.0, page.paper.width() - page.left - page.right),
            qMax(1.0, page.paper.height() - page.top - page.bottom)};
}

QList<PlannedPage> planPages(const ReportTemplate &layout, int recordCount,
                             const BandGrowth &growth)
{
    QList<PlannedPage> pages;
    if (recordCount <= 0)
        return pages;
    for (int page = 0; page < layout.pages.size(); ++page)
        Flow(layout.pages.at(page), page, growth, pages).run(recordCount);
    return pages;
}

double roomToGrow(const ReportPage &page, const ReportBand &band)
{
    if (!band.stretched || !(band.repeats || band.where == Where::End))
        return 0;
    // With 277 printable, a band of 20, a head of 15 and a foot of 10, 232 is left. Heads of the
    // first page count too, so the band fits there as well.
    double room = printableSize(page).height() - band.height;
    for (const ReportBand &other : page.bands) {
        if (!other.repeats && other.where != Where::End && other.where != Where::Behind)
            room -= other.height;
    }
    return qMax(0.0, room);
}

void arrangeBands(ReportPage &page)
{
    QList<PlannedPage> pages;
    // The copy keeps the order of the bands, so an index from the plan also fits the page itself.
    ReportPage once = page; // no band repeats here
    for (ReportBand &band : once.bands) {
        band.objects.clear();
        band.fixedCount = 0;
    }
    // The empty growth is a temporary that lives until the end of this statement, so run() has to
    // be called within it.
    Flow(once, 0, {}, pages).run(1);
    double pageTop = 0; // should the bands need several pages, these stand one under the other
    for (const PlannedPage &planned : std::as_const(pages)) {
        for (const PlacedBand &placed : planned.bands) {
            ReportBand &band = page.bands[placed.band];
            // Heads and feet come again on every sheet, and only their first place counts. A band
            // at 5 on the second sheet of 297 mm paper gets 302.
            if (&planned == &pages.first() || band.where == ReportBand::Where::End || band.repeats)
                band.top = pageTop + placed.corner.y() - page.top;
        }
        pageTop += page.paper.height();
    }
}
