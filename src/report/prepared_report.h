#pragma once

#include <QPointF>
#include <QSizeF>
#include <QStringList>

#include <memory>

class QPainter;
class ReportSource;
struct ReportTemplate;

/// As a print journal names it.
struct PrintedRecord {
    int number = 0;
    QString code;
};

/// A report as it will leave the printer: a snapshot of all texts, symbols and visibilities.
/// Preview, printer, PDF and journal work from it and never look at the live table. Copies share
/// one snapshot. Pages are drawn when they are asked for.
class PreparedReport
{
public:
    PreparedReport(const ReportTemplate &layout, ReportSource &source);

    /// The same report on other paper, all of it shifted to the right and down: not every printer
    /// begins where the label does.
    PreparedReport onPaper(const QSizeF &paper, const QPointF &shift) const;

    int pageCount() const;
    /// What the user calls the first page by: the number of its label, or, where several find room
    /// on a page, 1. The others follow.
    int firstPage() const;
    int lastPage() const { return firstPage() + pageCount() - 1; }
    /// The pages, as paint() counts them, that a text such as "1,3-5" names; empty: all.
    QList<int> pagesOfRange(const QString &range) const;

    /// In millimetres, as the page lies: a landscape page is wider than high.
    QSizeF pageSize(int page) const;
    /// Draws page 0, 1, … The painter's unit is a millimetre, its origin the paper's corner.
    void paint(QPainter &painter, int page) const;
    /// The texts that lose their end, since no letters are small enough for their place.
    QStringList cutTexts() const;
    /// The records on a page.
    QList<PrintedRecord> records(int page) const;

private:
    struct Data;
    std::shared_ptr<const Data> m_data;
    QSizeF m_paper; ///< in place of the template's, if valid
    QPointF m_shift;
};
