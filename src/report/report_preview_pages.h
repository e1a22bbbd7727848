#pragma once

#include "prepared_report.h"

#include <QAbstractScrollArea>
#include <QCache>
#include <QPixmap>

/// The pages of a report, side by side as far as they fit. Each is drawn when it comes into view.
class ReportPreviewPages : public QAbstractScrollArea
{
    Q_OBJECT

public:
    enum class Fit { None, Page, Width };

    explicit ReportPreviewPages(const PreparedReport &report, QWidget *parent = nullptr);

    const PreparedReport &report() const { return m_report; }
    /// Another form of the same report.
    void setReport(const PreparedReport &report);

    /// By the number that the report gives it.
    int page() const { return m_report.firstPage() + m_page; }
    void showPage(int page);

    /// 1 is the size on paper.
    double zoom() const;
    void setZoom(double zoom);
    Fit fit() const { return m_fit; }
    void setFit(Fit fit);

signals:
    void pageChanged();
    void zoomChanged();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void mousePressEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void scaleTo(double scale, QPoint anchor);
    double fittingScale() const;
    void arrange();
    void setPage(int page);
    /// The page at the point, or the nearest before it.
    int pageAt(QPoint point) const;
    /// Those that reach into a strip of the view.
    std::pair<int, int> pagesBetween(int top, int bottom) const;
    QPoint offset() const;
    void paintPage(QPainter &painter, int page, const QRect &place);

    PreparedReport m_report;
    QList<QRect> m_places; ///< in pixels, from the corner of the whole
    int m_highest = 0;     ///< of the pages, in pixels
    QSize m_size;
    double m_scale = 4; ///< pixels a millimetre
    Fit m_fit = Fit::None;
    int m_page = 0;
    QCache<int, QPixmap> m_drawn; ///< cost: kilobytes
};
