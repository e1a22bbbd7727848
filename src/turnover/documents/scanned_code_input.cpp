#include "scanned_code_input.h"

#include "caps_lock.h"
#include "marking_code.h"
#include "pasted_codes.h"
#include "string_grid.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>

#include <algorithm>

namespace
{
bool hasCyrillicLetter(QStringView text)
{
    return std::any_of(text.begin(), text.end(),
                       [](QChar c) { return (c >= u'А' && c <= u'я') || c == u'Ё' || c == u'ё'; });
}

QString typedText(const QObject *editor)
{
    return editor->property("text").toString();
}
} // namespace

ScannedCodeInput::ScannedCodeInput(StringGrid *grid, std::optional<int> checkPartColumn)
    : QStyledItemDelegate(grid)
    , m_grid(*grid)
    , m_checkPartColumn(checkPartColumn)
{
    grid->installEventFilter(this);
}

QWidget *ScannedCodeInput::createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                                        const QModelIndex &index) const
{
    QWidget *editor = QStyledItemDelegate::createEditor(parent, option, index);
    new CapsLockOff(editor);
    return editor;
}

void ScannedCodeInput::setModelData(QWidget *editor, QAbstractItemModel *,
                                    const QModelIndex &index) const
{
    put(typedText(editor), index);
}

/// The row of the last code; none when one of them was refused.
std::optional<int> ScannedCodeInput::put(const QString &text, const QModelIndex &first) const
{
    QStringList codes = pastedCodes(text);
    if (codes.isEmpty())
        codes << QString();
    GridModel &table = m_grid.grid();
    int row = first.row();
    bool isRefused = false;
    {
        const GridModel::OneChange change(table);
        for (const QString &code : std::as_const(codes)) {
            if (row == table.rows())
                table.addRow({QString::number(row + 1)});
            const bool isCyrillic = hasCyrillicLetter(code);
            const MarkingCode parts = isCyrillic          ? MarkingCode()
                                      : m_checkPartColumn ? splitListedCode(code)
                                                          : splitAfterIdentifier(code);
            // Whoever only looks at a cell leaves the check part beside it.
            if (m_checkPartColumn && parts.identifier != table.text(row, first.column()))
                table.setText(row, *m_checkPartColumn, parts.checkPart);
            table.setText(row++, first.column(), parts.identifier);
            isRefused = isRefused || isCyrillic;
        }
    }
    if (isRefused)
        emit wrongLayout();
    return isRefused ? std::nullopt : std::optional(row - 1);
}

/// Into the current cell and those below it.
void ScannedCodeInput::take(const QString &text)
{
    const QModelIndex cell = m_grid.currentIndex();
    const std::optional<int> last = put(text, cell);
    if (!last)
        return;
    m_grid.setCurrentIndex(cell.siblingAtRow(*last));
    emit entered();
    // Ctrl may still be held down, with which Qt adds rows to the selection.
    m_grid.selectionModel()->select(m_grid.currentIndex(), QItemSelectionModel::ClearAndSelect |
                                                               QItemSelectionModel::Rows);
}

bool ScannedCodeInput::eventFilter(QObject *watched, QEvent *event)
{
    const bool isGrid = watched == &m_grid;
    if (event->type() != QEvent::KeyPress)
        return !isGrid && QStyledItemDelegate::eventFilter(watched, event);
    const auto &key = *static_cast<QKeyEvent *>(event);
    const QString pasted =
        key.matches(QKeySequence::Paste) ? QGuiApplication::clipboard()->text() : QString();
    if (isGrid) {
        const bool isMeant =
            !pasted.isEmpty() && m_grid.itemDelegateForIndex(m_grid.currentIndex()) == this;
        if (isMeant)
            take(pasted);
        return isMeant;
    }
    const bool isEnter = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    if (!isEnter && pastedCodes(pasted).size() < 2)
        return QStyledItemDelegate::eventFilter(watched, event);
    // Qt would close the editor a moment later. By then a fast scanner has typed the first
    // characters of its next code into it.
    const QString text = isEnter ? typedText(watched) : pasted;
    emit closeEditor(static_cast<QWidget *>(watched));
    take(text);
    return true;
}
