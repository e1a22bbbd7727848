/*
 * Draws the millimetre grid on the canvas's paper and the rulers along two sides of its viewport.
 * Both work in pixels and take scale and position from the same CanvasView, and both count from
 * its zero, so grid lines meet the rulers' marks. Positions are rounded to whole pixels to keep
 * the lines sharp.
 */
#include "report_canvas_rulers.h"

#include <QPainter>

#include <cmath>

namespace
{
constexpr double leastGap = 5; // pixels between two marks
const QColor gridColour(226, 232, 238);
const QColor rulerColour(245, 247, 249);
const QColor markColour(120, 132, 144);
const QColor selectedColour(190, 216, 236);

double markStep(double scale)
{
    // The first step whose marks are at least 5 pixels apart: at 4 pixels a millimetre 1 mm is too
    // narrow, and 5 mm give 20 pixels.
    for (const double step : {1.0, 5.0, 10.0}) {
        if (step * scale >= leastGap)
            return step;
    }
    return 50;
}

/// Draws a ruler of the length; zero and the marked part are pixels along it.
void paintRuler(QPainter &painter, Qt::Orientation orientation, int length, double scale,
                double zero, double markedFrom, double markedTo)
{
    constexpr int size = CanvasView::rulerSize;
    // Swaps the axes for the upright ruler, so that the rest is written once, along and across.
    const auto at = [orientation](double along, double across, double longer, double wider) {
        return orientation == Qt::Horizontal ? QRectF(along, across, longer, wider)
                                             : QRectF(across, along, wider, longer);
    };
    painter.fillRect(at(0, 0, length, size), rulerColour);
    painter.fillRect(at(markedFrom, 0, markedTo - markedFrom, size), selectedColour);
    painter.fillRect(at(0, size - 1, length, 1), markColour);

    const double step = markStep(scale);
    // Keeps the numbers at least 20 pixels apart down to a scale of 1: 5 mm at scale 4, 10 mm at
    // scale 2.
    const int numbered = scale >= 4 ? 5 : scale >= 2 ? 10 : 50;
    // Marks before zero count negative. With zero at pixel 122, scale 4 and step 5, -6.1 becomes
    // -7: the first mark is -35 mm at pixel -18, just outside.
    const int first = int(std::floor(-zero / scale / step));
    const int last = int(std::ceil((length - zero) / scale / step));
    painter.setPen(markColour.darker(150));
    for (int i = first; i <= last; ++i) {
        const int millimetre = int(std::lround(i * step));
        const double mark = std::round(zero + millimetre * scale);
        const bool hasNumber = millimetre % numbered == 0;
        const double height = hasNumber ? 8 : 4;
        painter.fillRect(at(mark, size - height, 1, height), markColour);
        if (!hasNumber)
            continue;
        const QRectF text = orientation == Qt::Horizontal ? QRectF(mark + 3, 1, 40, 12)
                                                          : QRectF(1, mark + 2, size - 3, 12);
        painter.drawText(text, Qt::AlignLeft | Qt::AlignVCenter, QString::number(millimetre));
    }
}
} // namespace

void paintGrid(QPainter &painter, const CanvasView &view, const QSizeF &paper)
{
    constexpr double step = 5;
    // Below 2 pixels a millimetre the lines would be under 10 pixels apart, so there is no grid.
    if (step * view.scale < leastGap * 2)
        return;
    const QRectF sheet = view.toScreen(QRectF(QPointF(), paper));
    painter.setPen(gridColour);
    // Starts at the first line on the paper that is in step with zero: with zero at 12 mm the
    // lines are at 2, 7, 12 and so on.
    for (double x = std::fmod(view.zero.x(), step); x < paper.width(); x += step) {
        const double at = std::round(sheet.left() + x * view.scale);
        painter.drawLine(QPointF(at, sheet.top()), QPointF(at, sheet.bottom()));
    }
    for (double y = std::fmod(view.zero.y(), step); y < paper.height(); y += step) {
        const double at = std::round(sheet.top() + y * view.scale);
        painter.drawLine(QPointF(sheet.left(), at), QPointF(sheet.right(), at));
    }
}

void paintRulers(QPainter &painter, const CanvasView &view, const QSize &area, const QRectF &marked)
{
    constexpr int size = CanvasView::rulerSize;
    painter.save();
    QFont font = painter.font();
    font.setPixelSize(10);
    painter.setFont(font);
    const QPointF zero = view.toScreen(view.zero);
    // With nothing selected both ends are 0, and the marked strip has no length.
    const QRectF selected = marked.isNull() ? QRectF() : view.toScreen(marked);

    paintRuler(painter, Qt::Horizontal, area.width(), view.scale, zero.x(), selected.left(),
               selected.right());
    paintRuler(painter, Qt::Vertical, area.height(), view.scale, zero.y(), selected.top(),
               selected.bottom());
    painter.restore();
    // Painted after both rulers, to cover the marks and numbers that run into their common corner.
    painter.fillRect(0, 0, size, size, rulerColour);
}
