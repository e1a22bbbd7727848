#pragma once

#include <QRectF>

class QPainter;

/// How the designer's canvas lies on the screen.
struct CanvasView {
    double scale = 4; ///< pixels a millimetre
    QPointF paper;    ///< its corner, in pixels
    QPointF zero;     ///< where lengths are measured from, in millimetres on the paper
    static constexpr int rulerSize = 22;

    QPointF toScreen(QPointF millimetres) const { return paper + millimetres * scale; }
    QRectF toScreen(const QRectF &millimetres) const
    {
        return {toScreen(millimetres.topLeft()), millimetres.size() * scale};
    }
    QPointF toPaper(QPointF pixels) const { return (pixels - paper) / scale; }
};

void paintGrid(QPainter &painter, const CanvasView &view, const QSizeF &paper);
/// Along the top and left edges; `marked` is what is selected, in millimetres on the paper.
void paintRulers(QPainter &painter, const CanvasView &view, const QSize &area,
                 const QRectF &marked);
