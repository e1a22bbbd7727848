#include "upd_line_grid.h"

#include "dialogs.h"
#include "line_editors.h"
#include "upd_line_model.h"

#include <QAction>

#include <algorithm>

void UpdLineGrid::setLines(UpdLineModel &lines, OutgoingUpd::Source source)
{
    const bool isBuyout = source == OutgoingUpd::Source::Buyout;
    m_lines = &lines;
    lines.setShowsCodes(source != OutgoingUpd::Source::Codes);
    lines.setPriceKind(isBuyout ? PriceKind::WithVat : PriceKind::WithoutVat);
    setModel(&lines);
    setItemDelegate(new LineEditors(lines, this));
    connect(this, &SheetGrid::stepBegins, &lines, &UpdLineModel::beginStep);
    connect(this, &SheetGrid::valuesRefused, this, [this](int count) {
        showWarning(this, "Не вставлено значений: " + QString::number(count) +
                              "\r\nВ числовые столбцы вставляются только числа, а строки с GTIN - "
                              "только к тем же товарам");
    });

    auto *card = new QAction("Редактировать", this);
    connect(card, &QAction::triggered, this, &UpdLineGrid::cardWanted);
    // A notice names its goods by the marketplace's codes, which have no cards.
    card->setVisible(!isBuyout);
    auto *undo = new QAction("Отменить изменение", this);
    undo->setShortcut(QKeySequence::Undo);
    undo->setShortcutContext(Qt::WidgetShortcut);
    connect(undo, &QAction::triggered, &lines, &UpdLineModel::undo);
    addActions({card, undo});

    if (isSupplied(source)) {
        setContextMenuPolicy(Qt::NoContextMenu);
        return;
    }
    setContextMenuPolicy(Qt::ActionsContextMenu);
    connect(this, &StringGrid::titleClicked, this, [this](int column) {
        if (column == UpdLineModel::Name)
            sortByName();
    });
}

QList<int> UpdLineGrid::rowsFor(const QList<QStringList> &lines, QList<int> &columns,
                                int first) const
{
    QList<int> rows = SheetGrid::rowsFor(lines, columns, first);
    qsizetype place = columns.indexOf(UpdLineModel::Gtin);
    if (place < 0)
        return rows;
    // Spreadsheets take the leading zeros off a GTIN.
    const auto key = [](const QString &gtin) { return gtin.trimmed().rightJustified(14, '0'); };
    // Of lines with the same GTIN those that the block lies on come first.
    QHash<QString, QList<int>> rowsOf;
    const int count = m_lines->rowCount();
    for (int i = 0; i < count; ++i) {
        const int row = (first + i) % count;
        rowsOf[key(m_lines->lines().at(row).gtin)] << row;
    }
    // The lines may come back without the numbers in front, or with more than these.
    const auto isGtin = [&](const QString &text) {
        return !text.trimmed().isEmpty() && rowsOf.contains(key(text));
    };
    for (const QStringList &line : lines) {
        const auto gtin = std::find_if(line.begin(), line.end(), isGtin);
        if (gtin == line.end())
            continue;
        for (; place > gtin - line.begin(); --place)
            columns.removeFirst();
        for (; place < gtin - line.begin(); ++place)
            columns.prepend(-1);
        break;
    }
    for (qsizetype line = 0; line < lines.size(); ++line) {
        if (place >= lines.at(line).size())
            continue;
        QList<int> &left = rowsOf[key(lines.at(line).at(place))];
        rows[line] = left.isEmpty() ? -1 : left.takeFirst();
    }
    return rows;
}

void UpdLineGrid::sortByName()
{
    if (m_lines->rowCount() == 0)
        return;
    m_order = m_order == Qt::AscendingOrder ? Qt::DescendingOrder : Qt::AscendingOrder;
    m_isSorted = true;
    m_lines->sortByName(m_order);
    setSortArrow(UpdLineModel::Name, m_order);
}

void UpdLineGrid::renumberSorted()
{
    if (m_isSorted)
        m_lines->renumber();
}

void UpdLineGrid::fitColumns(bool toOzon)
{
    using Column = UpdLineModel::Column;
    CorrektColumn();
    const auto widen = [this](Column column, int least) {
        setColumnWidth(column, std::max(columnWidth(column), least));
    };
    for (const auto &[column, least] :
         {std::pair(Column::Quantity, 70), std::pair(Column::Unit, 40),
          std::pair(Column::Price, 70), std::pair(Column::Cost, 90), std::pair(Column::Vat, 50),
          std::pair(Column::Sum, 70)})
        widen(column, least);
    if (toOzon)
        widen(Column::OzonId, 90);
    fillRoom();
}

void UpdLineGrid::resizeEvent(QResizeEvent *event)
{
    SheetGrid::resizeEvent(event);
    if (m_lines)
        fillRoom();
}

/// Names take the room that the other columns leave.
void UpdLineGrid::fillRoom()
{
    constexpr int narrowestName = 180;
    int others = 0;
    for (int column = 0; column < UpdLineModel::ColumnCount; ++column) {
        if (column != UpdLineModel::Name)
            others += std::max(0, columnWidth(column));
    }
    setColumnWidth(UpdLineModel::Name, std::max(narrowestName, viewport()->width() - others));
}
