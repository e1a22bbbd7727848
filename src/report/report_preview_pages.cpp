/*
 * Shows the report's pages in a scrolling area, in rows of as many as the width holds, with zoom,
 * fit and a current page. Changes of report, scale or window size go through scaleTo(), which has
 * arrange() lay the pages out again and then scrolls to keep the anchor in place. The places are
 * pixels from the corner of the whole, and offset() turns them into positions in the view.
 * Internally pages are indexes from 0; the report's own numbers are used in showPage() and under
 * the pages.
 */
#include "report_preview_pages.h"

#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>

#include <algorithm>
#include <cmath>

namespace
{
constexpr int gap = 14;        // pixels around a page
constexpr int numberRoom = 16; // under a page
constexpr double leastZoom = 0.25;
constexpr double largestZoom = 10;
constexpr int cacheSize = 96 * 1024; // kilobytes
// 24576 kilobytes, at 4 bytes a pixel roughly a page of 2500 x 2500. Larger ones would push most
// others out of the cache, so paintPage() does not store them.
constexpr int largestDrawn = cacheSize / 4;
const QColor currentColour(31, 120, 184);
} // namespace

ReportPreviewPages::ReportPreviewPages(const PreparedReport &report, QWidget *parent)
    : QAbstractScrollArea(parent)
    , m_report(report)
    , m_drawn(cacheSize)
{
    setFocusPolicy(Qt::StrongFocus);
    setFrameShape(QFrame::NoFrame);
    viewport()->setBackgroundRole(QPalette::Mid);
    verticalScrollBar()->setSingleStep(40);
    horizontalScrollBar()->setSingleStep(40);
    arrange();
}

void ReportPreviewPages::setReport(const PreparedReport &report)
{
    m_report = report;
    // The stored pixmaps show the old report.
    m_drawn.clear();
    scaleTo(m_fit == Fit::None ? m_scale : fittingScale(), {});
}

void ReportPreviewPages::showPage(int page)
{
    if (m_places.isEmpty())
        return;
    // From the report's number to an index: if the report begins at 5, page 7 is index 2. Numbers
    // outside the report go to its nearest end.
    setPage(std::clamp(page - m_report.firstPage(), 0, int(m_places.size()) - 1));
    // Moving the scroll bars runs scrollContentsBy(), which may pick another page as current. The
    // one asked for is therefore set again at the end.
    const int kept = m_page;
    const QRect place = m_places.at(kept).adjusted(-gap, -gap, gap, gap + numberRoom);
    const QRect seen(QPoint(horizontalScrollBar()->value(), verticalScrollBar()->value()),
                     viewport()->size());
    // Scrolls only if the page with its margin and number is not wholly in view. One larger than
    // the view is shown from its top left corner.
    if (place.top() < seen.top() || place.bottom() > seen.bottom())
        verticalScrollBar()->setValue(place.top());
    if (place.left() < seen.left() || place.right() > seen.right())
        horizontalScrollBar()->setValue(place.left());
    setPage(kept);
}

void ReportPreviewPages::setPage(int page)
{
    // Stops needless repaints and signals when the page is set again, as showPage() and scaleTo()
    // do.
    if (page == m_page)
        return;
    m_page = page;
    viewport()->update();
    emit pageChanged();
}

double ReportPreviewPages::zoom() const
{
    // m_scale is pixels to the millimetre: at 96 dots to the inch, 100 % is about 3.78.
    return m_scale * 25.4 / logicalDpiX();
}

void ReportPreviewPages::setZoom(double zoom)
{
    m_fit = Fit::None;
    scaleTo(zoom * logicalDpiX() / 25.4, viewport()->rect().center());
}

void ReportPreviewPages::setFit(Fit fit)
{
    // Scaling about the middle of the view may leave another page in sight, so the current one is
    // brought back afterwards. m_fit has to be set before fittingScale(), which reads it.
    const int page = this->page();
    m_fit = fit;
    scaleTo(fittingScale(), viewport()->rect().center());
    showPage(page);
}

double ReportPreviewPages::fittingScale() const
{
    if (m_places.isEmpty())
        return m_scale;
    const QSizeF paper = m_report.pageSize(m_page);
    // The scroll bar's width is taken off even while it is hidden, or its appearing would change
    // the fit and the fit could hide it again. In a view 800 wide with a bar of 16, 756 pixels
    // remain, which is 3.6 to the millimetre for paper 210 wide.
    const double byWidth =
        (viewport()->width() - 2 * gap - verticalScrollBar()->sizeHint().width()) / paper.width();
    const double byHeight = (viewport()->height() - 2 * gap - numberRoom) / paper.height();
    return m_fit == Fit::Width ? byWidth : qMin(byWidth, byHeight);
}

/// What is under the anchor stays there, also when the rows take another number of pages.
void ReportPreviewPages::scaleTo(double scale, QPoint anchor)
{
    const double unit = logicalDpiX() / 25.4;
    // The anchor is remembered as a fraction of the page under or near it, since page sizes and
    // rows are about to change. In a gap the fraction may lie outside 0 to 1.
    const int page = pageAt(anchor);
    QPointF part;
    if (page >= 0) {
        const QRect before = m_places.at(page);
        const QPoint from = anchor - offset() - before.topLeft();
        part = {double(from.x()) / before.width(), double(from.y()) / before.height()};
    }
    // The scroll bars move in arrange() and below, and scrollContentsBy() might change the current
    // page meanwhile.
    const int kept = m_page;
    m_scale = std::clamp(scale, leastZoom * unit, largestZoom * unit);
    m_drawn.clear();
    arrange();
    if (page >= 0) {
        const QRect now = m_places.at(page);
        // If the anchor at x 400 was over the middle of a page that now starts at 14 and is 1200
        // wide, the point is 614 and the bar goes to 214. The bars' ranges limit this near the
        // edges.
        const QPointF point =
            now.topLeft() + QPointF(part.x() * now.width(), part.y() * now.height());
        horizontalScrollBar()->setValue(int(point.x()) - anchor.x());
        verticalScrollBar()->setValue(int(point.y()) - anchor.y());
    }
    setPage(kept);
    viewport()->update();
    emit zoomChanged();
}

void ReportPreviewPages::arrange()
{
    m_highest = 0;
    m_places.clear();
    m_places.reserve(m_report.pageCount());
    const int width = qMax(1, viewport()->width());
    int x = gap, y = gap, rowHeight = 0, widest = 0;
    for (int page = 0; page < m_report.pageCount(); ++page) {
        // At least one pixel each way, because scaleTo() divides by these sizes.
        const QSize size = (m_report.pageSize(page) * m_scale).toSize().expandedTo({1, 1});
        // A page at the start of a row stays there even if it is wider than the view. With a view
        // of 500 and pages of 200, the second ends at 428 and the third would need 656, so it
        // begins a new row.
        if (x > gap && x + size.width() + gap > width) {
            x = gap;
            y += rowHeight + gap + numberRoom;
            rowHeight = 0;
        }
        m_places.append({QPoint(x, y), size});
        x += size.width() + gap;
        widest = qMax(widest, x);
        rowHeight = qMax(rowHeight, size.height());
        // The highest page of all, which pagesBetween() needs as a bound for each row.
        m_highest = qMax(m_highest, rowHeight);
    }
    m_size = {widest, y + rowHeight + gap + numberRoom};
    horizontalScrollBar()->setPageStep(viewport()->width());
    horizontalScrollBar()->setRange(0, qMax(0, m_size.width() - viewport()->width()));
    verticalScrollBar()->setPageStep(viewport()->height());
    verticalScrollBar()->setRange(0, qMax(0, m_size.height() - viewport()->height()));
}

/// From the corner of the whole to that of the view.
QPoint ReportPreviewPages::offset() const
{
    // A whole smaller than the view is centred: 500 pixels in a view of 800 start at 150.
    return {qMax(0, (viewport()->width() - m_size.width()) / 2) - horizontalScrollBar()->value(),
            qMax(0, (viewport()->height() - m_size.height()) / 2) - verticalScrollBar()->value()};
}

// Gives the half-open range of indexes whose rows may touch this strip of the view. It can include
// pages that end above the strip, so callers check further.
std::pair<int, int> ReportPreviewPages::pagesBetween(int top, int bottom) const
{
    top -= offset().y();
    bottom -= offset().y();
    // The pages of a row begin at the same height, but need not be equally high.
    const auto first =
        std::partition_point(m_places.begin(), m_places.end(), [&](const QRect &place) {
            // The binary search needs a condition that holds for a first run of pages and no later
            // one. Tops rise from row to row, while bottoms vary within a row, so m_highest stands
            // in for each page's own height.
            return place.top() + m_highest + numberRoom < top;
        });
    const auto last = std::partition_point(
        first, m_places.end(), [&](const QRect &place) { return place.top() <= bottom; });
    return {int(first - m_places.begin()), int(last - m_places.begin())};
}

int ReportPreviewPages::pageAt(QPoint point) const
{
    if (m_places.isEmpty())
        return -1;
    const auto [first, last] = pagesBetween(point.y(), point.y());
    // A point outside the pages still gets one nearby; -1 is returned only for a report without
    // pages. The loop then takes the last page in the range whose left edge is not right of the
    // point.
    int found = qBound(0, first, int(m_places.size()) - 1);
    for (int page = first; page < last; ++page) {
        if (m_places.at(page).left() + offset().x() <= point.x())
            found = page;
    }
    return found;
}

void ReportPreviewPages::paintPage(QPainter &painter, int page, const QRect &place)
{
    const auto draw = [&](QPainter &onto) {
        // Taken from the rounded place and not from m_scale, so that the drawing fills the
        // rectangle exactly.
        onto.scale(place.width() / m_report.pageSize(page).width(),
                   place.height() / m_report.pageSize(page).height());
        m_report.paint(onto, page);
    };
    const double ratio = devicePixelRatioF();
    // Counted in the screen's own pixels: 800 x 1000 at a ratio of 2 takes 12500.
    const double kilobytes = place.width() * ratio * place.height() * ratio * 4 / 1024;
    // Drawn anew at each repaint, straight into the view.
    if (kilobytes > largestDrawn) {
        painter.save();
        painter.setClipRect(place);
        painter.fillRect(place, Qt::white);
        painter.translate(place.topLeft());
        draw(painter);
        painter.restore();
        return;
    }
    QPixmap *drawn = m_drawn.object(page);
    if (!drawn) {
        drawn = new QPixmap((QSizeF(place.size()) * ratio).toSize());
        drawn->setDevicePixelRatio(ratio);
        drawn->fill(Qt::white);
        QPainter onto(drawn);
        draw(onto);
        onto.end();
        // The cache takes ownership and would delete at once an entry that costs more than its
        // limit. The check above keeps the cost to a quarter of that, so the pointer is still good
        // below.
        m_drawn.insert(page, drawn, qMax(1, int(kilobytes)));
    }
    painter.drawPixmap(place.topLeft(), *drawn);
}

void ReportPreviewPages::paintEvent(QPaintEvent *event)
{
    QPainter painter(viewport());
    const auto [first, last] =
        pagesBetween(event->rect().top() - gap, event->rect().bottom() + gap);
    for (int page = first; page < last; ++page) {
        const QRect place = m_places.at(page).translated(offset());
        // pagesBetween() goes by rows, so pages beside or above the exposed part are passed over
        // here.
        if (!place.adjusted(-gap, -gap, gap, gap + numberRoom).intersects(event->rect()))
            continue;
        painter.fillRect(place.translated(2, 2), QColor(0, 0, 0, 50));
        paintPage(painter, page, place);
        const bool isCurrent = page == m_page;
        if (isCurrent) {
            painter.setPen(QPen(currentColour, 2));
            painter.drawRect(QRectF(place).adjusted(-2, -2, 2, 2));
        }
        painter.setPen(palette().color(QPalette::WindowText));
        painter.drawText(QRect(place.left(), place.bottom() + 4, place.width(), numberRoom),
                         Qt::AlignHCenter | Qt::AlignTop,
                         QString::number(m_report.firstPage() + page));
    }
}

void ReportPreviewPages::resizeEvent(QResizeEvent *)
{
    // Needed even without a fit, since the width decides how many pages a row holds.
    scaleTo(m_fit == Fit::None ? m_scale : fittingScale(), {});
}

/// The page number follows, unless that page is still to be seen.
void ReportPreviewPages::scrollContentsBy(int, int)
{
    viewport()->update();
    if (m_page >= m_places.size())
        return;
    const QRect current = m_places.at(m_page).translated(offset());
    const QRect seen = viewport()->rect();
    // The current page stays while at least half of what could be seen of it is in view: for a
    // page 1000 high in a view of 600, that is 300 pixels. Otherwise the page at the left edge, a
    // third of the way down, takes over.
    if (!seen.intersects(current) ||
        (current & seen).height() < qMin(current.height(), seen.height()) / 2)
        setPage(pageAt({0, seen.height() / 3}));
}

void ReportPreviewPages::mousePressEvent(QMouseEvent *event)
{
    const int page = pageAt(event->position().toPoint());
    if (page >= 0)
        setPage(page);
}

void ReportPreviewPages::wheelEvent(QWheelEvent *event)
{
    if (!(event->modifiers() & Qt::ControlModifier)) {
        QAbstractScrollArea::wheelEvent(event);
        return;
    }
    m_fit = Fit::None;
    // One notch of the wheel is 120 units and zooms by 1.2, two by 1.44; smaller steps of a
    // touchpad count in proportion. The point under the cursor is the anchor.
    scaleTo(m_scale * std::pow(1.2, event->angleDelta().y() / 120.0), event->position().toPoint());
    event->accept();
}

void ReportPreviewPages::keyPressEvent(QKeyEvent *event)
{
    QScrollBar *bar = verticalScrollBar();
    // Goes through showPage(), so the current page changes even if all pages are in view and
    // nothing scrolls.
    if (event->key() == Qt::Key_Home)
        showPage(m_report.firstPage());
    else if (event->key() == Qt::Key_End)
        showPage(m_report.lastPage());
    else if (event->key() == Qt::Key_Space)
        bar->triggerAction(QAbstractSlider::SliderPageStepAdd);
    else
        QAbstractScrollArea::keyPressEvent(event);
}
