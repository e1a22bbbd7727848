#include "page_columns.h"

#include <QBoxLayout>
#include <QEvent>
#include <QScrollArea>

namespace
{
class PageColumns : public QObject
{
public:
    PageColumns(QScrollArea *page, QBoxLayout *columns)
        : QObject(page)
        , m_page(*page)
        , m_columns(*columns)
        , m_gap(columns->spacing())
    {
        page->installEventFilter(this);
        page->widget()->installEventFilter(this);
    }

    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::Resize || event->type() == QEvent::LayoutRequest)
            arrange();
        return false;
    }

private:
    void arrange()
    {
        const bool fits = neededWidth() <= m_page.maximumViewportSize().width();
        const auto direction = fits ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom;
        if (direction == m_columns.direction())
            return;
        m_columns.setDirection(direction);
        m_columns.setSpacing(fits ? m_gap : -1);
    }

    int neededWidth() const
    {
        int width = 0;
        for (int i = 0; i < m_columns.count(); ++i) {
            const QLayoutItem *column = m_columns.itemAt(i);
            if (!column->isEmpty())
                width += column->sizeHint().width() + (width > 0 ? m_gap : 0);
        }
        return width;
    }

    QScrollArea &m_page;
    QBoxLayout &m_columns;
    const int m_gap;
};
} // namespace

void stackWhereNarrow(QScrollArea *page, QBoxLayout *columns)
{
    new PageColumns(page, columns);
}
