/*
 * Keeps one list in a grid model and shows it through a sorting and filtering view. A new list
 * passes through show(), which sets mode, hidden columns and search field before it replaces the
 * rows; the model's reset then fits the columns, updates the tools and tells the listeners. The
 * grid speaks in rows of the view, while signals and public methods use rows of the list, so each
 * crossing is translated by the view. Search is a filter over the whole list, and the workbook
 * takes only the rows that are shown, in their shown order.
 */
#include "journal.h"
#include "ui_journal.h"

#include "busy.h"
#include "colours.h"
#include "dialogs.h"
#include "file_name.h"
#include "gtin_list.h"
#include "order_list.h"
#include "program_state.h"
#include "sorted_view.h"
#include "text.h"
#include "xlsx.h"

#include <QMenu>
#include <QShortcut>

#include <algorithm>

namespace
{
// Goods get at least this many columns, so that the Ordered column, 21, exists even when the
// titles and rows are shorter.
constexpr int goodsColumns = 30;
constexpr double pixelsOfCharacter = 7; // a workbook measures its columns in characters

// Adds the alignment of cells to the sorted view. It asks the journal for its mode at each call,
// because the same columns hold numbers in one list and text in another.
class JournalView : public SortedView
{
public:
    explicit JournalView(Journal &journal)
        : SortedView(journal.list())
        , m_journal(journal)
    {
    }

    QVariant data(const QModelIndex &index, int role) const override
    {
        if (role != Qt::TextAlignmentRole)
            return SortedView::data(index, role);
        static const QList<int> numbers{0, 7, 8, 9};
        static const QList<int> numbersOfIncoming{0, 2};
        const bool incoming = m_journal.mode() == ZakazGridMode::EDO_IN;
        const bool right = (incoming ? numbersOfIncoming : numbers).contains(index.column());
        return int((right ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter);
    }

private:
    const Journal &m_journal;
};

using Colours = StringGrid::RowColours;

// The first group that fits decides, so the order of the tests matters. An ordered row with the
// status "Создан" is yellow, not green, but an ordered one with "Отклонен" is green, since the
// order mark is tested before the errors. A status that fits nowhere gets no colours of its own.
std::optional<Colours> coloursOf(const QString &status, bool ordered)
{
    const auto isOneOf = [&](const QStringList &texts) { return texts.contains(status); };
    if (isOneOf({"Закрыт", "Требуется аннулирование", "Подпись не требуется",
                 "Подпись не требуется (документ просмотрен)"})) {
        return Colours{.background = QColor(240, 240, 240), .text = QColor(105, 105, 105)};
    }
    if (isOneOf({"Ожидание", "Доставлен (ожидается подпись)", "Требуется подпись"}))
        return Colours{.background = QColor(255, 221, 221)};
    if (isOneOf({"Подписан. Отправлен в ГИС МТ", "Получен", "Аннулирован: Отправлен в ГИС МТ"}))
        return Colours{.background = QColor(238, 255, 255)};
    if (isOneOf({"Создан", "Просмотрен (ожидается подпись)",
                 "Требуется подпись (документ просмотрен)"})) {
        return Colours{.background = QColor(255, 255, 170)};
    }
    if (ordered || isOneOf({"Доступен", "Подписан", "Активен"}))
        return Colours{.background = QColor(204, 255, 204)};
    if (isOneOf({"Отклонен", "Не сохранен", "Ошибка доставки", "Неизвестный статус"}) ||
        status.contains("Ошибка обработки")) {
        return Colours{.background = QColor(255, 170, 170)};
    }
    return {};
}

QString workbookName(ZakazGridMode mode)
{
    switch (mode) {
    case ZakazGridMode::GTIN:
        return "Описание GTIN Gondavel ИНН ";
    case ZakazGridMode::DOKUMENT:
        return "Реестр документов Gondavel ИНН ";
    case ZakazGridMode::VOUCHER:
        return "Реестр кассовых чеков Gondavel ИНН ";
    case ZakazGridMode::EDO_IN:
    case ZakazGridMode::EDO_OU:
        return "Реестр документов ЭДО Gondavel ИНН ";
    default:
        return "Реестр заказов СУЗ Gondavel ИНН ";
    }
}
} // namespace

// The view is built on m_list, which the class declares before it, so the list exists when the
// view is made and outlives it.
Journal::Journal(ProgramState &state, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::Journal>())
    , m_state(state)
    , m_view(std::make_unique<JournalView>(*this))
    , m_menu(new QMenu(this))
{
    ui->setupUi(this);
    setTone(ui->lbRemark, Tone::Bad);
    StringGrid *grid = ui->sgZakaz;
    grid->setModel(m_view.get());
    // The grid asks by its own row, which has to be translated before the status is read from the
    // whole list.
    grid->setColourRule([this](int row) {
        const GridModel::Row &cells = m_list.row(m_view->listRow(row));
        return coloursOf(cells.value(Status), cells.value(Ordered) == "1");
    });

    connect(grid, &StringGrid::rowClicked, this, [this] { emit rowChosen(currentRow()); });
    const auto open = [this] {
        if (currentRow() >= 0)
            emit rowOpened(currentRow());
    };
    connect(grid, &StringGrid::doubleClicked, this, open);
    // Return is the main key and Enter that of the number pad; the shortcuts work only while the
    // grid has the focus.
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Enter})
        connect(new QShortcut(key, grid, nullptr, nullptr, Qt::WidgetShortcut),
                &QShortcut::activated, this, open);
    connect(grid, &StringGrid::customContextMenuRequested, this, &Journal::showMenu);

    connect(ui->sbViewGtin, &QToolButton::clicked, this, &Journal::sbViewGtinClick);
    connect(ui->sbSaveGtinXls, &QToolButton::clicked, this, &Journal::sbSaveGtinXlsClick);
    connect(ui->sbSearch, &QToolButton::clicked, this, &Journal::sbSearchClick);
    connect(ui->edSearch, &QLineEdit::returnPressed, this, &Journal::sbSearchClick);
    // Emptying the field by hand shows all rows again. textEdited is not emitted for setText() or
    // clear(), so show() and search() start no search through it.
    connect(ui->edSearch, &QLineEdit::textEdited, this, [this](const QString &text) {
        if (text.isEmpty())
            sbSearchClick();
    });

    connect(&m_list, &GridModel::modelReset, this, [this] {
        fitColumns();
        tellNewRows();
    });
    connect(&m_list, &GridModel::dataChanged, this, &Journal::takeChangedCells);
    // Runs the whole path of show() once, so that the search columns and the tools are set up for
    // an empty list too.
    ClearZakazGrid();
}

// Defined here because the unique_ptrs need the complete types of the form and the view to delete
// them.
Journal::~Journal() = default;

void Journal::setMode(ZakazGridMode mode)
{
    if (m_mode == mode)
        return;
    m_mode = mode;
    showTools();
    emit modeChanged(mode);
}

void Journal::show(ZakazGridMode mode, const QStringList &titles, std::vector<GridModel::Row> rows,
                   const QList<int> &hiddenColumns, const QString &remark)
{
    const bool goods = mode == ZakazGridMode::GTIN || mode == ZakazGridMode::EXCEL;
    // The widest of titles, rows and the minimum counts: 9 titles with a row of 11 cells give 11
    // columns, but goods of the same size get 30.
    qsizetype columns = goods ? qsizetype(goodsColumns) : 1;
    columns = std::max(columns, titles.size());
    for (const GridModel::Row &row : rows)
        columns = std::max(columns, row.size());

    // Mode and hidden columns must be set before the rows are replaced, because the handlers of
    // the model's reset read both.
    setMode(mode);
    m_hiddenColumns = hiddenColumns;
    if (goods)
        m_hiddenColumns << Ordered;

    ui->lbRemark->setText(trimmedText(remark));
    ui->lbRemark->setHidden(ui->lbRemark->text().isEmpty());
    ui->edSearch->clear();
    ui->cbSearch->clear();
    // Its value of -1 makes sbSearchClick() look through every column but the first. Column 0 is
    // not offered, as it holds only the row numbers.
    ui->cbSearch->addItem("Выберите колонку для поиска", -1);
    for (int column = 1; column < titles.size(); ++column) {
        if (!titles.at(column).trimmed().isEmpty())
            ui->cbSearch->addItem(titles.at(column), column);
    }

    m_list.setTitles(titles);
    m_list.replaceRows(std::move(rows), int(columns));
}

void Journal::ClearZakazGrid()
{
    show(m_mode, {}, {});
}

// An index outside the list is ignored. While rows remain the column widths stay as they are; only
// the loss of the last row hides the columns.
void Journal::deleteRow(int listRow)
{
    if (listRow < 0 || listRow >= listRows())
        return;
    m_list.deleteRow(listRow);
    if (listRows() == 0)
        fitColumns();
    tellNewRows();
}

void Journal::fitColumns()
{
    if (m_view->rowCount() == 0) {
        // Filtered away: the columns stay as they were. Without any rows there is nothing to show.
        if (listRows() == 0) {
            for (int column = 0; column < m_list.columns(); ++column)
                ui->sgZakaz->setColumnWidth(column, -1);
        }
        return;
    }
    // The named columns are hidden after the fitting, so that the width it gives them does not
    // last.
    ui->sgZakaz->CorrektColumn();
    for (const int column : std::as_const(m_hiddenColumns))
        ui->sgZakaz->setColumnWidth(column, -1);
}

std::vector<int> Journal::shownRows() const
{
    return m_view->listRows();
}

int Journal::currentRow() const
{
    return m_view->listRow(ui->sgZakaz->currentRow());
}

// A row that the filter has left out has no place in the view: the current row stays, and no
// signal goes out.
void Journal::setCurrentRow(int listRow)
{
    const int row = m_view->viewRow(listRow);
    if (row < 0)
        return;
    ui->sgZakaz->setCurrentRow(row);
    emit rowChosen(listRow);
}

QString Journal::currentCell() const
{
    return ui->sgZakaz->currentIndex().data().toString();
}

// The count in the tools depends on the filter, and the current row may have been filtered away,
// so both are told anew.
void Journal::setFilter(std::function<bool(const GridModel::Row &row)> passes)
{
    m_view->setFilter(std::move(passes));
    showTools();
    emit rowChosen(currentRow());
}

void Journal::tellNewRows()
{
    showTools();
    emit listChanged();
    emit rowChosen(currentRow());
}

void Journal::takeChangedCells(const QModelIndex &first, const QModelIndex &last)
{
    // A mark on the current row does not make it another one.
    const int current = currentRow();
    // The signal comes from the list, so all rows here are list rows. With row 4 current, a change
    // of rows 3 to 5 is passed on and one of row 7 is not. Only a change that begins in the
    // Ordered column is passed over.
    if (current >= first.row() && current <= last.row() && first.column() != Ordered)
        emit rowChosen(current);
}

void Journal::search(const QString &text, const QString &columnTitle)
{
    ui->edSearch->setText(text);
    // findText() gives -1 for an unknown or empty title, which becomes entry 0, the search in all
    // columns.
    ui->cbSearch->setCurrentIndex(std::max(0, ui->cbSearch->findText(columnTitle)));
    sbSearchClick();
}

void Journal::sbSearchClick()
{
    const QString text = ui->edSearch->text();
    if (text.trimmed().isEmpty()) {
        // Fewer rows in view than in the list means that a filter is at work; otherwise there is
        // nothing to undo.
        if (m_view->rowCount() != listRows())
            setFilter(nullptr);
        return;
    }
    const int column = ui->cbSearch->currentData().toInt();
    // Text and column are captured by value, since the view keeps the filter after this method has
    // returned.
    const auto matches = [text, column](const GridModel::Row &row) {
        if (column > 0)
            return row.value(column).contains(text, Qt::CaseInsensitive);
        // Skips the row number in column 0. The min() keeps the start within an empty row, where
        // begin and end are the same.
        return std::any_of(
            row.begin() + std::min<qsizetype>(1, row.size()), row.end(),
            [&](const QString &cell) { return cell.contains(text, Qt::CaseInsensitive); });
    };
    // The filter is set only once some row of the whole list matches. A search without a result
    // therefore leaves the rows on screen as they were.
    for (int row = 0; row < listRows(); ++row) {
        if (matches(m_list.row(row))) {
            setFilter(matches);
            return;
        }
    }
    if (listRows() > 0)
        showMessage(window(), "По фильтру " + text + " ни чего не найдено");
}

void Journal::showSavedGoods()
{
    const QString file = gtinListFile(m_state);
    std::vector<GridModel::Row> rows = readGtinList(file);
    // The first row holds the titles, so fewer than two rows means that there are no goods to
    // show.
    if (rows.size() < 2)
        return;
    const QStringList titles = rows.front();
    rows.erase(rows.begin());
    show(ZakazGridMode::GTIN, titles, std::move(rows), {}, gtinListRemark(file));
}

void Journal::sbSaveGtinXlsClick()
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        window(), {.title = "Сохранить в формате Excel",
                   .fileName = checkedFileName(workbookName(m_mode) + m_state.participant.inn()),
                   .filters = {"Таблица в формате Excel (*.xlsx)"},
                   .suffix = "xlsx"});
    if (chosen.names.isEmpty())
        return;

    const bool goods = m_mode == ZakazGridMode::GTIN;
    Xlsx::Sheet sheet{.name = goods ? u"Описания товаров"_qs : u"Список документов"_qs,
                      .rows = {},
                      .columnWidths = {},
                      .firstRowIsTitle = true};
    QStringList titles;
    for (int column = 0; column < m_list.columns(); ++column) {
        titles << m_list.title(column);
        const int width = ui->sgZakaz->columnWidth(column);
        // A hidden column gets the width 0, and one of 140 pixels becomes 20 characters wide.
        sheet.columnWidths << std::max(width, 0) / pixelsOfCharacter;
    }
    // The list of goods, with numbers written into its first column, is a file to order from.
    if (goods) {
        titles[Number] = "Количество";
        sheet.columnWidths[Number] = 90 / pixelsOfCharacter;
    }
    if (m_mode == ZakazGridMode::ZAKAZ && m_list.columns() > 1)
        sheet.columnWidths[OrderColumn::OrderId] = 200 / pixelsOfCharacter;
    sheet.rows << titles;
    // The number column is emptied in the copies only; the list itself stays unchanged.
    for (const int row : shownRows()) {
        sheet.rows << m_list.row(row);
        if (!sheet.rows.last().isEmpty())
            sheet.rows.last()[Number].clear();
    }

    // Goes into the second column, because the first is that of numbers or, for goods, of
    // quantities.
    if (const QString remark = ui->lbRemark->text(); !remark.isEmpty())
        sheet.rows << QStringList{QString(), remark};

    bool written = false;
    {
        const Busy busy(window());
        written = Xlsx::write(chosen.names.first(), {sheet});
    }
    if (!written)
        showError(window(), "Не удалось сохранить файл " + chosen.names.first());
}

// The grid needs the action for its shortcut and the menu for its entry. Neither takes ownership,
// so the maker must keep the action alive.
void Journal::addMenuAction(QAction *action)
{
    action->setShortcutContext(Qt::WidgetShortcut);
    ui->sgZakaz->addAction(action);
    m_menu->addAction(action);
}

void Journal::showMenu(const QPoint &position)
{
    const QList<QAction *> actions = m_menu->actions();
    // No menu opens without a current row, or when every action has been made invisible for it.
    if (currentRow() >= 0 &&
        std::any_of(actions.begin(), actions.end(), [](QAction *a) { return a->isVisible(); }))
        m_menu->popup(ui->sgZakaz->viewport()->mapToGlobal(position));
}

void Journal::offerSavedGoods(bool offered)
{
    m_offersSavedGoods = offered;
    showTools();
}

// Has to run after each change of mode, rows, filter or offer, since it works everything out from
// these. The number counts the rows in view: 15 when a filter leaves 15 of 120 goods.
void Journal::showTools()
{
    const bool goods = m_mode == ZakazGridMode::GTIN || m_mode == ZakazGridMode::EXCEL;
    const bool hasRows = listRows() > 0;
    ui->pKnopki->setVisible(hasRows || m_offersSavedGoods);
    ui->sbViewGtin->setVisible(m_offersSavedGoods);
    ui->sbSaveGtinXls->setEnabled(hasRows);
    ui->pSearsh->setVisible(hasRows && m_mode != ZakazGridMode::ZAKAZ);
    ui->pColGtin->setText(hasRows && goods ? QString::number(m_view->rowCount()) + "  " : "");
}
