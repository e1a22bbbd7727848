#pragma once

#include "grid_model.h"

#include <QColor>
#include <QTableView>

#include <functional>
#include <optional>

/// The program's table widget: a view over a GridModel, as quick with 150 000 rows as with ten.
///
/// Titles are its header; a click on one emits titleClicked(). Ctrl+C copies the selection as text
/// that Excel takes.
class StringGrid : public QTableView
{
    Q_OBJECT

public:
    struct RowColours {
        QColor background;
        QColor text = Qt::black;
    };
    /// The colours of a row, or nothing for the usual ones.
    using ColourRule = std::function<std::optional<RowColours>(int row)>;

    explicit StringGrid(QWidget *parent = nullptr);

    /// The model shown; made by the grid itself when nobody sets one.
    GridModel &grid() const;
    void setGrid(GridModel *model);

    int currentRow() const;
    void setCurrentRow(int row);

    /// -1 hides the column, and is read back from a hidden one.
    void setColumnWidth(int column, int width);
    int columnWidth(int column) const;

    /// Fits the column to its widest text and title; one without any text is hidden. Long tables
    /// are measured by their longest texts, not cell by cell.
    void AutoSizeGridColumn(int column);
    /// The same for all columns.
    void CorrektColumn();

    void setColourRule(ColourRule rule);
    /// The current row's colours, over those of the rule.
    void setCurrentRowColours(std::optional<RowColours> colours);

signals:
    void titleClicked(int column);
    void rowClicked(int row);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    ColourRule m_colourRule;
    std::optional<RowColours> m_currentRowColours;
};
