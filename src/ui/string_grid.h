#pragma once

#include "grid_model.h"

#include <QColor>
#include <QTableView>

#include <functional>
#include <optional>

/// The program's table widget: as quick with 150 000 rows as with ten.
///
/// Whole rows are selected, and one of them is the current one as long as there are any. Titles are
/// the header; a click on one sorts a SortedView, and with any other model only emits
/// titleClicked(). Ctrl+C copies the selection as text that Excel takes, codes included.
class StringGrid : public QTableView
{
    Q_OBJECT

public:
    struct RowColours {
        QColor background;
        QColor text = Qt::black;
    };
    /// The colours of a row, or nothing for the usual ones. Asked for visible rows only.
    using ColourRule = std::function<std::optional<RowColours>(int row)>;

    explicit StringGrid(QWidget *parent = nullptr);

    void setModel(QAbstractItemModel *model) override;
    /// The model that the grid itself makes when nobody sets one, or that was set here.
    GridModel &grid() const;
    void setGrid(GridModel *model) { setModel(model); }

    int currentRow() const;
    void setCurrentRow(int row);
    /// The same for a row that the user has asked for: it counts as clicked.
    void chooseRow(int row);

    bool isEmpty() const { return model()->rowCount() == 0; }
    QString text(int row, int column) const;

    /// -1 hides the column, and is read back from a hidden one.
    void setColumnWidth(int column, int width);
    int columnWidth(int column) const;

    /// Fits the column to its widest text and its title; one whose cells are all empty is hidden.
    /// Long tables are measured by their longest texts, not cell by cell.
    void AutoSizeGridColumn(int column);
    /// The same for all columns, but the first one is never hidden.
    void CorrektColumn();

    /// The arrow beside a title that tells how the rows are sorted; column -1 for none. It goes
    /// when the rows are replaced.
    void setSortArrow(int column, Qt::SortOrder order = Qt::AscendingOrder);

    /// What an empty table says: how to begin.
    void setHint(const QString &text) { m_hint = text; }

    void setColourRule(ColourRule rule);
    /// The current row's colours, over those of the rule.
    void setCurrentRowColours(std::optional<RowColours> colours);
    /// What a row is painted with.
    std::optional<RowColours> coloursOf(int row) const;

    /// Whether the row, when selected, is painted as selections are.
    bool isHighlighted(int row) const;

    void scrollTo(const QModelIndex &index, ScrollHint hint = EnsureVisible) override;
    void keyboardSearch(const QString &search) override;

signals:
    void titleClicked(int column);
    /// The user came to a row by mouse or keyboard.
    void rowClicked(int row);

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    bool viewportEvent(QEvent *event) override;
    void changeEvent(QEvent *event) override;
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;
    void dataChanged(const QModelIndex &topLeft, const QModelIndex &bottomRight,
                     const QList<int> &roles = {}) override;
    void rowsAboutToBeRemoved(const QModelIndex &parent, int first, int last) override;

private:
    bool movesByRows() const;
    bool isTypedInto() const; ///< the current row, into any of its cells
    int widestText(int column) const;
    void fitRowHeight();
    void copySelection() const;

    QString m_hint;
    ColourRule m_colourRule;
    std::optional<RowColours> m_currentRowColours;
    int m_arrowColumn = -1;
    Qt::SortOrder m_arrowOrder = Qt::AscendingOrder;
};
