#include "code_grid.h"

#include <QApplication>
#include <QEvent>
#include <QHeaderView>
#include <QTimer>

#include <algorithm>

namespace
{
constexpr int margin = 11;
constexpr int mostSingleRows = 10;
constexpr int emptyWidths[] = {62, 260, 790};
} // namespace

CodeGrid::CodeGrid(QWidget *parent)
    : StringGrid(parent)
{
    setHint("В таблице пока нет кодов маркировки.\n"
            "Откройте файл с кодами (Ctrl+O), нажмите «Сканировать этикетки» или закажите новые "
            "коды в окне "
            "«Честный знак».");
    connect(this, &QTableView::doubleClicked, this, [this](const QModelIndex &cell) {
        const int width = fontMetrics().horizontalAdvance(cell.data().toString() + "  ");
        if (columnWidth(cell.column()) < width)
            setColumnWidth(cell.column(), width);
    });
}

void CodeGrid::setTable(CodeTable &table)
{
    m_table = &table;
    setGrid(&table);
    for (const auto changed : {&CodeTable::columnsInserted, &CodeTable::columnsRemoved})
        connect(&table, changed, this, &CodeGrid::columnsChanged);
    connect(&table, &CodeTable::modelReset, this, &CodeGrid::columnsChanged);
    connect(&table, &CodeTable::headerDataChanged, this, &CodeGrid::columnsChanged);
    connect(&table, &CodeTable::dataChanged, this,
            [this](const QModelIndex &first, const QModelIndex &last) {
                if (first.row() == last.row())
                    fitCells(first.row(), first.column(), last.column());
                else
                    fitLater();
            });
    connect(&table, &CodeTable::rowsInserted, this,
            [this](const QModelIndex &, int first, int last) {
                if (last - first >= mostSingleRows)
                    fitLater();
                for (int row = first; !m_isFitAwaited && row <= last; ++row)
                    fitCells(row, 0, m_table->columns() - 1);
            });
    connect(&table, &CodeTable::rowWanted, this, &StringGrid::setCurrentRow);
    columnsChanged();
    fit();
}

void CodeGrid::showCheckParts(bool shown)
{
    m_showsCheckParts = shown;
    if (shown && m_table->column(&CodeFacts::package) < 0)
        m_table->setColumnHidden(m_table->column(&CodeFacts::checkPart), false);
    columnsChanged();
}

void CodeGrid::changeEvent(QEvent *event)
{
    StringGrid::changeEvent(event);
    if (m_table && event->type() == QEvent::FontChange)
        columnsChanged();
}

void CodeGrid::columnsChanged()
{
    m_hasNewColumns = true;
    fitLater();
}

/// Once for many changes, before the next picture. Where long tables change again and again, for
/// instance during a status check, measuring them takes a tenth of the time at most.
void CodeGrid::fitLater()
{
    if (m_isFitAwaited)
        return;
    m_isFitAwaited = true;
    const qint64 rest = m_sinceFit.isValid() ? m_pause - m_sinceFit.elapsed() : 0;
    if (rest > 0)
        QTimer::singleShot(int(rest), this, &CodeGrid::fit);
    else
        QMetaObject::invokeMethod(this, &CodeGrid::fit, Qt::QueuedConnection);
}

void CodeGrid::fit()
{
    m_isFitAwaited = false;
    if (m_table->isEmpty()) {
        for (int column = 0; column < int(std::size(emptyWidths)); ++column)
            setColumnWidth(column, emptyWidths[column]);
        m_hasNewColumns = true;
        return;
    }

    QElapsedTimer time;
    time.start();
    QList<int> before;
    for (int column = 0; column < m_table->columns(); ++column)
        before << columnWidth(column);
    CorrektColumn();
    for (int column = 0; column < m_table->columns(); ++column) {
        const bool isUsers = before.at(column) != m_fitted.value(column, -1);
        if (!isWanted(column))
            setColumnWidth(column, -1);
        else if (!m_hasNewColumns && columnWidth(column) > 0 && before.at(column) > 0 &&
                 (isUsers || before.at(column) > columnWidth(column)))
            setColumnWidth(column, before.at(column));
        if (m_hasNewColumns || !isUsers) {
            m_fitted.resize(m_table->columns(), -1);
            m_fitted[column] = columnWidth(column);
        }
    }
    m_hasNewColumns = false;
    m_pause = 10 * time.elapsed();
    m_sinceFit.start();
}

/// A scanned code or a typed word must not cost the measuring of all rows.
void CodeGrid::fitCells(int row, int firstColumn, int lastColumn)
{
    if (m_hasNewColumns) {
        fitLater();
        return;
    }
    for (int column = firstColumn; column <= lastColumn; ++column) {
        const QString text = m_table->text(row, column);
        const int present = columnWidth(column);
        if (text.isEmpty() || !isWanted(column) || present != m_fitted.value(column, -1))
            continue;
        const int title = present < 0 ? horizontalHeader()->sectionSizeHint(column) : 0;
        const int width =
            std::max({present, title, fontMetrics().horizontalAdvance(text) + margin});
        setColumnWidth(column, width);
        m_fitted[column] = width;
    }
}

bool CodeGrid::isWanted(int column) const
{
    if (column == m_table->column(&CodeFacts::checkPart) && !m_showsCheckParts)
        return false;
    return !m_table->isColumnHidden(column);
}
