#pragma once

#include "string_grid.h"

/// A grid that is filled in like a sheet of a spreadsheet program: a typed key starts a cell, Enter
/// goes down and Tab to the right, blocks of cells are copied and pasted, Delete empties them.
class SheetGrid : public StringGrid
{
    Q_OBJECT

public:
    explicit SheetGrid(QWidget *parent = nullptr);

    /// Writes a block as it stands in the clipboard, from the current cell on. A single value fills
    /// the whole selection. What doesn't fit, or can't be edited, is left out; returns how many
    /// values were refused by their cells, or lines by the sheet.
    int paste(const QString &block);

signals:
    /// Cells are about to change by one command of the user.
    void stepBegins();
    /// Some pasted values were refused by their cells.
    void valuesRefused(int count);

protected:
    /// The row that each pasted line belongs to, -1 for none. As a rule they go one below the
    /// other. Their texts go into these columns, of which some may be put right here; -1 takes
    /// none.
    virtual QList<int> rowsFor(const QList<QStringList> &lines, QList<int> &columns,
                               int first) const;

    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint) override;
    void commitData(QWidget *editor) override;

private:
    void moveTo(int rows, int columns);
    void emptySelection();
    QModelIndexList editableSelection() const;

    int m_firstOfRow = -1; ///< column where Tab began, to which Enter returns
};
