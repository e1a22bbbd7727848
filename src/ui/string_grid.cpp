#include "string_grid.h"

#include "colours.h"
#include "marking_code.h"
#include "sorted_view.h"

#include <QApplication>
#include <QClipboard>
#include <QFontInfo>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMimeData>
#include <QPainter>
#include <QRegularExpression>
#include <QScrollBar>
#include <QStyledItemDelegate>

#include <algorithm>
#include <set>

namespace
{
constexpr int measuredTexts = 200;
constexpr int narrowestColumn = 20;
constexpr int narrowestFirstColumn = 19;

class RowPainter : public QStyledItemDelegate
{
public:
    explicit RowPainter(StringGrid *grid)
        : QStyledItemDelegate(grid)
        , m_grid(*grid)
    {
    }

    /// Fonts have no picture for the separators in codes. A "|" stands in no code.
    QString displayText(const QVariant &value, const QLocale &) const override
    {
        return value.toString().replace(GS, u'|');
    }

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override
    {
        QStyledItemDelegate::initStyleOption(option, index);
        if (!(index.flags() & Qt::ItemIsEditable))
            option->state &= ~QStyle::State_HasFocus;
        if (!m_grid.isHighlighted(index.row())) {
            option->state &= ~QStyle::State_Selected;
            option->backgroundBrush = option->palette.base(); // over the highlight of the row
        }
        if (const auto colours = m_grid.coloursOf(index.row())) {
            option->backgroundBrush = colours->background;
            option->palette.setColor(QPalette::Text, colours->text);
        }
    }

private:
    const StringGrid &m_grid;
};

/// A cell as spreadsheets read it: quoted where it would fall apart otherwise.
QString clipboardCell(QString text)
{
    if (text.startsWith('"') || text.contains('\t') || text.contains('\n'))
        return '"' + text.replace('"', "\"\"") + '"';
    return text;
}

/// Spreadsheets take a code for a number, and leave 15 digits of it or none of its leading zeros.
/// What they should reckon with, such as amounts, is none.
bool isTakenForNumber(const QString &text)
{
    static const QRegularExpression code(R"(\A(?:0[0-9]+|[0-9]{12,}|[0-9]+[Ee][0-9]+)\z)");
    return code.match(text).hasMatch();
}

QString clipboardText(const QList<QStringList> &rows)
{
    QStringList lines;
    for (const QStringList &row : rows) {
        QStringList cells;
        for (const QString &text : row)
            cells << clipboardCell(text);
        lines << cells.join('\t');
    }
    return lines.join('\n');
}

/// Excel and LibreOffice have each their own way of marking a cell as text.
QString clipboardHtml(const QList<QStringList> &rows)
{
    QString html = "<table>";
    for (const QStringList &row : rows) {
        html += "<tr>";
        for (const QString &text : row) {
            html += isTakenForNumber(text)
                        ? QString(R"(<td style='mso-number-format:"\@"' sdnum="1049;0;@">)")
                        : QString("<td>");
            html += text.toHtmlEscaped() + "</td>";
        }
        html += "</tr>";
    }
    return html + "</table>";
}
} // namespace

StringGrid::StringGrid(QWidget *parent)
    : QTableView(parent)
{
    setItemDelegate(new RowPainter(this));
    setSelectionBehavior(SelectRows);
    setTabKeyNavigation(false);
    setWordWrap(false);
    setHorizontalScrollMode(ScrollPerPixel);

    // Rows of one height: a size of its own for each would be asked for 150 000 times.
    verticalHeader()->hide();
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    verticalHeader()->setMinimumSectionSize(1);
    fitRowHeight();

    QHeaderView *titles = horizontalHeader();
    titles->setDefaultSectionSize(150);
    titles->setMinimumSectionSize(narrowestFirstColumn);
    titles->setDefaultAlignment(Qt::AlignCenter);
    titles->setHighlightSections(false);
    titles->setSectionsClickable(true);
    // All of the font is set, so that titles don't follow the one of the rows.
    QFont font = QApplication::font();
    font.setFamily(font.family());
    font.setPointSizeF(QFontInfo(font).pointSizeF());
    font.setBold(true);
    titles->setFont(font);
    QPalette palette = titles->palette();
    palette.setColor(QPalette::ButtonText, readable(QColor(0, 0, 128), palette));
    titles->setPalette(palette);
    titles->setSortIndicatorShown(true);
    setSortArrow(-1);
    connect(titles, &QHeaderView::sectionClicked, this, [this](int column) {
        // Qt has moved the arrow already. Whoever sorts tells where it belongs.
        setSortArrow(m_arrowColumn, m_arrowOrder);
        emit titleClicked(column);
    });
    connect(this, &StringGrid::titleClicked, this, [this](int column) {
        if (auto *view = qobject_cast<SortedView *>(model())) {
            view->sortByTitle(column);
            scrollTo(currentIndex());
        }
    });

    setGrid(new GridModel(this));
}

GridModel &StringGrid::grid() const
{
    Q_ASSERT(qobject_cast<GridModel *>(model()));
    return *static_cast<GridModel *>(model());
}

void StringGrid::setModel(QAbstractItemModel *shown)
{
    QAbstractItemModel *oldModel = model();
    if (shown == oldModel)
        return;
    QItemSelectionModel *oldSelection = selectionModel();
    QTableView::setModel(shown);
    delete oldSelection;
    if (oldModel)
        oldModel->disconnect(this);
    if (oldModel && oldModel->parent() == this)
        delete oldModel;

    const auto startAnew = [this] {
        setSortArrow(-1);
        setCurrentRow(0);
    };
    startAnew();
    connect(shown, &QAbstractItemModel::modelReset, this, startAnew);
    connect(shown, &QAbstractItemModel::rowsInserted, this, [this] {
        if (!currentIndex().isValid()) // the first ones
            setCurrentRow(0);
    });
    if (const auto *view = qobject_cast<SortedView *>(shown)) {
        connect(view, &SortedView::layoutChanged, this, [this, view] {
            setSortArrow(view->sortColumn(), view->sortOrder());
            if (!currentIndex().isValid()) // filtered away
                setCurrentRow(0);
        });
    }
}

int StringGrid::currentRow() const
{
    return currentIndex().row();
}

void StringGrid::setCurrentRow(int row)
{
    int column = 0;
    while (column < model()->columnCount() - 1 && isColumnHidden(column))
        ++column;
    setCurrentIndex(model()->index(std::max(0, std::min(row, model()->rowCount() - 1)), column));
}

void StringGrid::chooseRow(int row)
{
    setCurrentRow(row);
    emit rowClicked(currentRow());
}

QString StringGrid::text(int row, int column) const
{
    return model()->index(row, column).data().toString();
}

void StringGrid::setColumnWidth(int column, int width)
{
    setColumnHidden(column, width < 0);
    if (width >= 0)
        QTableView::setColumnWidth(column, width);
}

int StringGrid::columnWidth(int column) const
{
    return isColumnHidden(column) ? -1 : QTableView::columnWidth(column);
}

void StringGrid::AutoSizeGridColumn(int column)
{
    const int widest = widestText(column);
    setColumnHidden(column, widest == 0);
    if (widest > 0) {
        const int title = horizontalHeader()->sectionSizeHint(column);
        setColumnWidth(column, std::max({widest + 11, title, narrowestColumn}));
    }
}

void StringGrid::CorrektColumn()
{
    if (isEmpty())
        return;
    for (int column = 0; column < model()->columnCount(); ++column)
        AutoSizeGridColumn(column);
    if (isColumnHidden(0))
        setColumnWidth(0, narrowestFirstColumn);
}

void StringGrid::setSortArrow(int column, Qt::SortOrder order)
{
    m_arrowColumn = column;
    m_arrowOrder = order;
    horizontalHeader()->setSortIndicator(column, order);
}

void StringGrid::setColourRule(ColourRule rule)
{
    m_colourRule = std::move(rule);
    viewport()->update();
}

void StringGrid::setCurrentRowColours(std::optional<RowColours> colours)
{
    m_currentRowColours = std::move(colours);
    viewport()->update();
}

std::optional<StringGrid::RowColours> StringGrid::coloursOf(int row) const
{
    if (m_currentRowColours && row == currentRow())
        return m_currentRowColours;
    return m_colourRule ? m_colourRule(row) : std::nullopt;
}

bool StringGrid::isHighlighted(int row) const
{
    return !(m_currentRowColours && row == currentRow());
}

void StringGrid::scrollTo(const QModelIndex &index, ScrollHint hint)
{
    const int left = horizontalScrollBar()->value();
    QTableView::scrollTo(index, hint);
    if (movesByRows())
        horizontalScrollBar()->setValue(left);
}

void StringGrid::keyboardSearch(const QString &)
{
    // Scanners type their codes: the current row must not wander off meanwhile.
}

void StringGrid::keyPressEvent(QKeyEvent *event)
{
    if (event->matches(QKeySequence::Copy)) {
        copySelection();
        return;
    }
    const int before = currentRow();
    QTableView::keyPressEvent(event);
    if (currentRow() != before)
        emit rowClicked(currentRow());
}

bool StringGrid::event(QEvent *event)
{
    // Where cells can be typed into, F2 opens them, whatever the window has this key for. Beside
    // them it does nothing.
    if (event->type() == QEvent::ShortcutOverride &&
        static_cast<QKeyEvent *>(event)->key() == Qt::Key_F2 && (editTriggers() & EditKeyPressed) &&
        isTypedInto()) {
        event->accept();
        return true;
    }
    return QTableView::event(event);
}

void StringGrid::paintEvent(QPaintEvent *event)
{
    QTableView::paintEvent(event);
    if (m_hint.isEmpty() || !isEmpty())
        return;
    const int edge = fontMetrics().height() * 2;
    QPainter painter(viewport());
    painter.setFont(QApplication::font());
    painter.setPen(palette().color(QPalette::PlaceholderText));
    painter.drawText(viewport()->rect().adjusted(edge, 0, -edge, 0),
                     Qt::AlignCenter | Qt::TextWordWrap, m_hint);
}

void StringGrid::scrollContentsBy(int dx, int dy)
{
    QTableView::scrollContentsBy(dx, dy);
    if (!m_hint.isEmpty() && isEmpty())
        viewport()->update(); // the hint stays where it is
}

bool StringGrid::viewportEvent(QEvent *event)
{
    const int before = currentRow();
    const bool handled = QTableView::viewportEvent(event);
    const bool pressed = event->type() == QEvent::MouseButtonPress &&
                         indexAt(static_cast<QMouseEvent *>(event)->pos()).isValid();
    const bool dragged = event->type() == QEvent::MouseMove && currentRow() != before;
    if (pressed || dragged)
        emit rowClicked(currentRow());
    return handled;
}

void StringGrid::changeEvent(QEvent *event)
{
    QTableView::changeEvent(event);
    if (event->type() == QEvent::FontChange || event->type() == QEvent::StyleChange)
        fitRowHeight();
}

QModelIndex StringGrid::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers)
{
    if (!movesByRows())
        return QTableView::moveCursor(action, modifiers);
    switch (action) {
    case MoveHome:
    case MoveEnd:
        // With Ctrl, Qt goes to the first and last row. Without, it only changes the column.
        return QTableView::moveCursor(action, modifiers | Qt::ControlModifier)
            .siblingAtColumn(currentIndex().column());
    case MoveLeft:
    case MoveRight:
        horizontalScrollBar()->triggerAction(action == MoveLeft
                                                 ? QAbstractSlider::SliderSingleStepSub
                                                 : QAbstractSlider::SliderSingleStepAdd);
        return currentIndex();
    default:
        return QTableView::moveCursor(action, modifiers);
    }
}

// A row's colours depend on all of its cells and on which row is the current one, so more has to be
// painted than what Qt knows to have changed. Only visible rows are.

void StringGrid::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    QTableView::currentChanged(current, previous);
    viewport()->update();
}

void StringGrid::dataChanged(const QModelIndex &topLeft, const QModelIndex &bottomRight,
                             const QList<int> &roles)
{
    QTableView::dataChanged(topLeft, bottomRight, roles);
    viewport()->update();
}

void StringGrid::rowsAboutToBeRemoved(const QModelIndex &parent, int first, int last)
{
    // The row that takes the place of the current one becomes current; Qt would take the one above.
    if (currentRow() >= first && currentRow() <= last)
        setCurrentRow(last + 1 < model()->rowCount() ? last + 1 : first - 1);
    QTableView::rowsAboutToBeRemoved(parent, first, last);
}

bool StringGrid::movesByRows() const
{
    return selectionBehavior() == SelectRows && !isTypedInto();
}

bool StringGrid::isTypedInto() const
{
    for (int column = 0; column < model()->columnCount(); ++column) {
        if (model()->flags(model()->index(currentRow(), column)) & Qt::ItemIsEditable)
            return true;
    }
    return false;
}

int StringGrid::widestText(int column) const
{
    std::vector<std::pair<qsizetype, int>> longest; // length and row
    for (int row = 0; row < model()->rowCount(); ++row) {
        if (const qsizetype length = text(row, column).size(); length > 0)
            longest.emplace_back(length, row);
    }
    if (longest.size() > measuredTexts) {
        std::nth_element(longest.begin(), longest.begin() + measuredTexts, longest.end(),
                         std::greater());
        longest.resize(measuredTexts);
    }
    const QFontMetrics metrics = fontMetrics();
    int widest = 0;
    for (const auto &[length, row] : longest)
        widest = std::max(widest, metrics.horizontalAdvance(text(row, column)));
    return widest;
}

void StringGrid::fitRowHeight()
{
    verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 5);
}

void StringGrid::copySelection() const
{
    std::set<int> rows;
    std::set<int> columns;
    for (const QItemSelectionRange &range : selectionModel()->selection()) {
        for (int row = range.top(); row <= range.bottom(); ++row)
            rows.insert(rows.end(), row);
        for (int column = range.left(); column <= range.right(); ++column) {
            if (!isColumnHidden(column))
                columns.insert(column);
        }
    }
    QList<QStringList> cells;
    for (const int row : rows) {
        QStringList &texts = cells.emplace_back();
        for (const int column : columns)
            texts << text(row, column);
    }
    if (cells.isEmpty())
        return;
    auto *copied = new QMimeData;
    copied->setText(clipboardText(cells));
    if (!copied->text().contains(GS)) // HTML would lose them, and labels could not be scanned
        copied->setHtml(clipboardHtml(cells));
    QApplication::clipboard()->setMimeData(copied);
}
