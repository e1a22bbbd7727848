#include "sheet_grid.h"

#include <QApplication>
#include <QClipboard>
#include <QKeyEvent>

namespace
{
/// The cells of a block as spreadsheets copy them: tabs between, and quotes around what holds a tab
/// or line break itself.
QList<QStringList> cellsOf(const QString &block)
{
    QList<QStringList> rows = {{QString()}};
    bool isQuoted = false;
    for (qsizetype i = 0; i < block.size(); ++i) {
        const QChar character = block.at(i);
        QString &cell = rows.last().last();
        if (isQuoted) {
            if (character != '"')
                cell += character;
            else if (i + 1 < block.size() && block.at(i + 1) == '"')
                cell += block.at(++i);
            else
                isQuoted = false;
        } else if (character == '"' && cell.isEmpty() && block.indexOf('"', i + 1) > 0) {
            isQuoted = true;
        } else if (character == '\t') {
            rows.last() << QString();
        } else if (character == '\n') {
            rows << QStringList{QString()};
        } else if (character != '\r') {
            cell += character;
        }
    }
    if (rows.size() > 1 && rows.last() == QStringList{QString()})
        rows.removeLast(); // the break behind the last line
    return rows;
}
} // namespace

SheetGrid::SheetGrid(QWidget *parent)
    : StringGrid(parent)
{
    setSelectionBehavior(SelectItems);
    setSelectionMode(ContiguousSelection);
    setTabKeyNavigation(true);
    setEditTriggers(DoubleClicked | EditKeyPressed | AnyKeyPressed);
    setAlternatingRowColors(false);
}

int SheetGrid::paste(const QString &block)
{
    const QList<QStringList> cells = cellsOf(block);
    const QModelIndex start = currentIndex();
    if (!start.isValid())
        return 0;
    emit stepBegins();
    int refused = 0;
    const auto write = [this, &refused](const QModelIndex &index, const QString &text) {
        if (index.isValid() && (index.flags() & Qt::ItemIsEditable) &&
            !model()->setData(index, text))
            ++refused;
    };
    if (cells.size() == 1 && cells.first().size() == 1) {
        for (const QModelIndex &index : editableSelection())
            write(index, cells.first().first());
        return refused;
    }
    int row = start.row();
    for (const QModelIndex &index : selectionModel()->selectedIndexes())
        row = std::min(row, index.row());
    int firstColumn = start.column();
    for (const QModelIndex &index : selectionModel()->selectedIndexes())
        firstColumn = std::min(firstColumn, index.column());
    for (const QStringList &line : cells) {
        int column = firstColumn;
        for (const QString &text : line) {
            while (column < model()->columnCount() && isColumnHidden(column))
                ++column;
            write(model()->index(row, column++), text);
        }
        ++row;
    }
    return refused;
}

void SheetGrid::keyPressEvent(QKeyEvent *event)
{
    const bool isShifted = event->modifiers() & Qt::ShiftModifier;
    const bool isPlain = !(event->modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier));
    if (event->matches(QKeySequence::Paste)) {
        if (const int refused = paste(QApplication::clipboard()->text()))
            emit valuesRefused(refused);
    } else if (event->matches(QKeySequence::Cut)) {
        QKeyEvent copy(QEvent::KeyPress, Qt::Key_C, Qt::ControlModifier);
        StringGrid::keyPressEvent(&copy);
        emptySelection();
    } else if (isPlain && (event->key() == Qt::Key_Delete || event->key() == Qt::Key_Backspace)) {
        emptySelection();
    } else if (isPlain && (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)) {
        if (state() != EditingState) // else the editor goes on once it has closed
            moveTo(isShifted ? -1 : 1, 0);
    } else if (event->key() == Qt::Key_Tab || event->key() == Qt::Key_Backtab) {
        moveTo(0, event->key() == Qt::Key_Tab ? 1 : -1);
    } else {
        const QModelIndex before = currentIndex();
        StringGrid::keyPressEvent(event);
        if (currentIndex() != before)
            m_firstOfRow = -1;
    }
}

void SheetGrid::mousePressEvent(QMouseEvent *event)
{
    m_firstOfRow = -1;
    StringGrid::mousePressEvent(event);
}

void SheetGrid::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint)
{
    StringGrid::closeEditor(editor, QAbstractItemDelegate::NoHint);
    if (hint == QAbstractItemDelegate::EditNextItem)
        moveTo(0, 1);
    else if (hint == QAbstractItemDelegate::EditPreviousItem)
        moveTo(0, -1);
    else if (hint == QAbstractItemDelegate::SubmitModelCache)
        moveTo(1, 0);
}

void SheetGrid::commitData(QWidget *editor)
{
    emit stepBegins();
    StringGrid::commitData(editor);
}

/// Past hidden columns, and not out of the sheet.
void SheetGrid::moveTo(int rows, int columns)
{
    const QModelIndex from = currentIndex();
    int column = from.column();
    if (columns != 0) {
        if (m_firstOfRow < 0)
            m_firstOfRow = column;
        do
            column += columns;
        while (column >= 0 && column < model()->columnCount() && isColumnHidden(column));
    } else if (m_firstOfRow >= 0) {
        column = m_firstOfRow;
        m_firstOfRow = -1;
    }
    const QModelIndex to = model()->index(from.row() + rows, column);
    if (to.isValid())
        setCurrentIndex(to);
    else if (columns != 0) // the keyboard leads out of the sheet at the ends of a row
        QWidget::focusNextPrevChild(columns > 0);
}

void SheetGrid::emptySelection()
{
    const QModelIndexList cells = editableSelection();
    if (cells.isEmpty())
        return;
    emit stepBegins();
    for (const QModelIndex &index : cells)
        model()->setData(index, QString());
}

QModelIndexList SheetGrid::editableSelection() const
{
    QModelIndexList cells;
    for (const QModelIndex &index : selectionModel()->selectedIndexes()) {
        if ((index.flags() & Qt::ItemIsEditable) && !isColumnHidden(index.column()))
            cells << index;
    }
    return cells;
}
