#pragma once

#include "grid_model.h"

#include <QWidget>

#include <functional>
#include <memory>

class QAction;
class QMenu;
class SortedView;
struct ProgramState;

namespace Ui
{
class Journal;
}

/// What the journal of the operator form lists.
enum class ZakazGridMode {
    ZAKAZ,    ///< code orders
    GTIN,     ///< the participant's described goods
    EXCEL,    ///< the same, beside an order that was read from a file
    DOKUMENT, ///< turnover documents
    VOUCHER,  ///< cash receipts
    EDO_IN,   ///< incoming electronic documents
    EDO_OU,   ///< outgoing ones
};

/// The lower half of the operator form: one table that shows in turn several lists, with search,
/// filter, sorting and saving as a workbook.
///
/// It holds the whole list; what a filter or search leaves is only a view of it. Rows are named by
/// their index in the whole list, which no sorting, search or filter changes, so a loop that lets
/// the user sort meanwhile still changes the row it means.
class Journal : public QWidget
{
    Q_OBJECT

public:
    /// Every list has the status of its rows in one column, by which they are coloured. Goods have
    /// a "1" in another one while they are in the order that is being prepared.
    enum Column { Number, Status = 6, Ordered = 21 };

    explicit Journal(ProgramState &state, QWidget *parent = nullptr);
    ~Journal() override;

    ZakazGridMode mode() const { return m_mode; }
    /// For a list that stays and now serves something else.
    void setMode(ZakazGridMode mode);

    /// The whole list, titles in its header. Change cells here; the view follows. Rows go by
    /// deleteRow(). The rows' numbers in column 0 are the view's.
    GridModel &list() { return m_list; }
    const GridModel &list() const { return m_list; }
    int listRows() const { return m_list.rows(); }

    /// Replaces the list. Columns that are empty or named here are hidden. Orders come with the
    /// newest first. The remark tells what is missing: it stands above the list as long as that is
    /// shown, and in its workbook.
    void show(ZakazGridMode mode, const QStringList &titles, std::vector<GridModel::Row> rows,
              const QList<int> &hiddenColumns = {}, const QString &remark = {});
    using QWidget::show;
    void ClearZakazGrid();
    void deleteRow(int listRow);
    /// Fits the columns to what has been written into the list since it was shown.
    void fitColumns();

    /// Rows of the list as they are shown now, from top to bottom.
    std::vector<int> shownRows() const;
    /// The current row of the list, or -1.
    int currentRow() const;
    void setCurrentRow(int listRow);
    /// The text of the cell that was clicked last.
    QString currentCell() const;

    /// Shows only the rows that pass; nothing shows all again. Rows that change later stay shown
    /// until the next filter.
    void setFilter(std::function<bool(const GridModel::Row &row)> passes);

    /// Types a text into the search field, chooses the column with that title if there is one, and
    /// searches.
    void search(const QString &text, const QString &columnTitle = {});

    /// "Показать сохраненные GTIN". The list stays when nothing has been saved.
    void sbViewGtinClick() { showSavedGoods(); }
    void showSavedGoods();

    /// Actions of the popup menu, made by whoever carries them out; rowChosen() tells for which row
    /// they are to be shown.
    void addMenuAction(QAction *action);

    /// Whether the button for the saved goods is there, also above an empty list.
    void offerSavedGoods(bool offered);

signals:
    void modeChanged(ZakazGridMode mode);
    void listChanged(); ///< another list, or rows fewer
    /// The user came to a row, or another row became the current one by a new list, filter or
    /// deletion, or the cells of the current row changed. -1 when none is shown.
    void rowChosen(int listRow);
    void rowOpened(int listRow); ///< double click or Enter

private:
    void sbSearchClick();
    void sbSaveGtinXlsClick();

    void tellNewRows();
    void takeChangedCells(const QModelIndex &first, const QModelIndex &last);
    void showTools();
    void showMenu(const QPoint &position);

    std::unique_ptr<Ui::Journal> ui;
    ProgramState &m_state;
    ZakazGridMode m_mode = ZakazGridMode::GTIN;
    GridModel m_list;
    std::unique_ptr<SortedView> m_view;
    QList<int> m_hiddenColumns;
    QMenu *m_menu;
    bool m_offersSavedGoods = false;
};
