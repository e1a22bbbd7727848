#pragma once

#include "grid_model.h"

#include <QWidget>

#include <functional>
#include <memory>

struct ProgramState;

namespace Ui
{
class Journal;
}

/// What the journal of the operator form lists.
enum class ZakazGridMode {
    ZAKAZ,    ///< code orders
    GTIN,     ///< the participant's described goods
    EXCEL,    ///< the lines of an order file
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
    explicit Journal(ProgramState &state, QWidget *parent = nullptr);
    ~Journal() override;

    ZakazGridMode mode() const { return m_mode; }

    /// The whole list, titles in its header. Change cells here; the view follows.
    GridModel &list() { return m_list; }
    const GridModel &list() const { return m_list; }

    /// Replaces the list. Columns that are empty or named here are hidden.
    void show(ZakazGridMode mode, const QStringList &titles, std::vector<GridModel::Row> rows,
              const QList<int> &hiddenColumns = {});
    void ClearZakazGrid();
    void deleteRow(int listRow);

    /// Rows of the list as they are shown now, from top to bottom.
    std::vector<int> shownRows() const;
    /// The current row of the list, or -1.
    int currentRow() const;
    void setCurrentRow(int listRow);

    /// Shows only the rows that pass; nothing shows all again.
    void setFilter(std::function<bool(const GridModel::Row &row)> passes);

    /// "Показать сохраненные GTIN"
    void sbViewGtinClick();

    /// Actions of the popup menu, made by whoever carries them out; rowChosen() tells for which row
    /// they are to be shown.
    void addMenuAction(QAction *action);

signals:
    void modeChanged(ZakazGridMode mode);
    void listChanged(); ///< another list, or rows fewer
    void rowChosen(int listRow);
    void rowOpened(int listRow); ///< double click or Enter

private:
    std::unique_ptr<Ui::Journal> ui;
    ProgramState &m_state;
    ZakazGridMode m_mode = ZakazGridMode::GTIN;
    GridModel m_list;
};
