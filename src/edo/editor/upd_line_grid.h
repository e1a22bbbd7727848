#pragma once

#include "outgoing_upd.h"
#include "sheet_grid.h"

class UpdLineModel;

/// The lines of an invoice on the screen: typed into like a sheet, and sorted by name.
class UpdLineGrid : public SheetGrid
{
    Q_OBJECT

public:
    using SheetGrid::SheetGrid;

    /// What can be done with them depends on where they come from.
    void setLines(UpdLineModel &lines, OutgoingUpd::Source source);

    /// Ozon's ids are required there, and could not be typed into a hidden column.
    void fitColumns(bool toOzon);
    void sortByName();
    /// Numbers the lines as they stand, once they were sorted.
    void renumberSorted();

signals:
    /// The user wants to edit the card of the goods in the current line.
    void cardWanted();

protected:
    /// A line with a GTIN belongs to these goods: it may have been sorted meanwhile.
    QList<int> rowsFor(const QList<QStringList> &lines, QList<int> &columns,
                       int first) const override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void fillRoom();

    UpdLineModel *m_lines = nullptr;
    Qt::SortOrder m_order = Qt::DescendingOrder;
    bool m_isSorted = false;
};
