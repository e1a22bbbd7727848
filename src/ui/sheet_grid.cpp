#include "sheet_grid.h"

#include "key_guard.h"

#include <QApplication>
#include <QClipboard>
#include <QKeyEvent>
#include <QRegularExpression>

#include <numeric>

namespace
{
/// Whether the quote is the spreadsheet's own, which it puts around what would fall apart. Names
/// begin with quotes of theirs.
bool isWrappedFrom(const QString &block, qsizetype quote)
{
    static const QRegularExpression wrapped(R"re("((?:[^"]++|"")*+)"(?=[\t\r\n]|\z))re");
    static const QRegularExpression needsIt(R"([\t\n]|"")");
    const QRegularExpressionMatch cell =
        wrapped.match(block, quote, QRegularExpression::NormalMatch,
                      QRegularExpression::AnchorAtOffsetMatchOption);
    return cell.capturedView(1).contains(needsIt);
}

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
        } else if (character == '"' && cell.isEmpty() && isWrappedFrom(block, i)) {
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
    int firstRow = start.row();
    int firstColumn = start.column();
    for (const QModelIndex &index : selectionModel()->selectedIndexes()) {
        firstRow = std::min(firstRow, index.row());
        firstColumn = std::min(firstColumn, index.column());
    }
    QList<int> columns;
    for (int column = firstColumn; column < model()->columnCount(); ++column) {
        if (!isColumnHidden(column))
            columns << column;
    }
    const QList<int> rows = rowsFor(cells, columns, firstRow);
    // Some cells reckon others anew, such as a rate the amounts before it. The second time all
    // stand as they were copied.
    for (int time = 0; time < 2; ++time) {
        refused = int(rows.count(-1));
        for (qsizetype line = 0; line < cells.size(); ++line) {
            const QStringList &texts = cells.at(line);
            for (qsizetype i = 0; i < std::min(texts.size(), columns.size()); ++i)
                write(model()->index(rows.at(line), columns.at(i)), texts.at(i));
        }
    }
    return refused;
}

QList<int> SheetGrid::rowsFor(const QList<QStringList> &lines, QList<int> & /*columns*/,
                              int first) const
{
    QList<int> rows(lines.size());
    std::iota(rows.begin(), rows.end(), first);
    return rows;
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
    } else if (isPlain && isEnter(*event)) {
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
