#pragma once

#include "report_canvas_rulers.h"
#include "report_designer_model.h"

#include <QAbstractScrollArea>

class DesignerSample;
class PreparedReport;

/// The label as it prints, with the selected objects to move and resize by mouse and keyboard.
class ReportCanvas : public QAbstractScrollArea
{
    Q_OBJECT

public:
    ReportCanvas(DesignerModel &model, DesignerSample &sample, QWidget *parent = nullptr);
    ~ReportCanvas() override;

    /// In millimetres; 0 moves freely.
    void setStep(double step) { m_step = step; }

    /// 1 is the size on paper.
    double zoom() const;
    void setZoom(double zoom);
    /// The whole label, also when the window changes.
    void fitLabel();
    bool fitsLabel() const { return m_fits; }

    /// Draws the label anew after the sample has changed.
    void refresh();

signals:
    void zoomChanged();
    void editRequested(); ///< an object was double-clicked

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    enum class Drag { None, Pressed, Move, Resize, Frame };

    void scaleTo(double scale, QPointF anchor);
    void updateScrollBars();
    CanvasView view() const;

    QRectF placeOnPaper(ObjectRef ref) const;
    QRectF selectedArea() const;
    QList<ObjectRef> objectsAt(QPointF pixels) const;
    int edgesAt(QPointF pixels) const;
    void press(QPointF pixels, Qt::KeyboardModifiers modifiers);
    void showCursor(QPointF pixels);

    /// As far as the selected objects, placed so, stay on the paper.
    QPointF insidePaper(QPointF by, const QRectF &area) const;
    void place(const QString &step, const std::function<QRectF(const QRectF &)> &change);
    void nextObject(int direction);

    DesignerModel &m_model;
    DesignerSample &m_sample;
    std::unique_ptr<PreparedReport> m_report;
    int m_reportPage = 0;
    QList<QPointF> m_bandCorners; ///< on the paper
    QList<QRectF> m_otherLabels;  ///< of the same sheet

    double m_scale = 4;
    bool m_fits = true;
    double m_step = 0.5;

    Drag m_drag = Drag::None;
    int m_edges = 0;
    QPointF m_from; ///< pixels
    QPointF m_to;
    QList<ObjectRef> m_held; ///< moved or resized by the mouse
    QRectF m_areaBefore;
    QList<QRectF> m_placesBefore;
};
