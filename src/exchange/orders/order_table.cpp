/*
 * Keeps the lines of an order being put together as rows of text, and changes them so that row
 * numbers and the contents of sets stay consistent. Lines come in through append, replaceLines or
 * merge and are read back with line(). Rows that belong to one set share a SetId, which deleteLine
 * and setData use to carry a change of the set over to its contents. Quantities stay text in the
 * cells, and orderedQuantity turns them into numbers wherever they are compared or added.
 */
#include "order_table.h"

#include "check_digits.h"
#include "order_group.h"
#include "text.h"
#include "typed_number.h"

#include <QHash>

#include <algorithm>
#include <climits>

namespace
{
// Leaves Number empty, as only the caller knows the line's place.
OrderTable::Row cellsOf(const OrderLine &line)
{
    OrderTable::Row cells(OrderTable::ColumnCount);
    cells[OrderTable::Gtin] = line.gtin;
    cells[OrderTable::Method] = line.releaseMethod;
    cells[OrderTable::Quantity] = line.quantity;
    cells[OrderTable::Type] = line.codeType;
    cells[OrderTable::Name] = line.name;
    // Details that would run into SetId are dropped; missing ones leave their cells empty.
    for (int i = 0; i < line.details.size() && OrderTable::FirstDetail + i < OrderTable::SetId; ++i)
        cells[OrderTable::FirstDetail + i] = line.details.at(i);
    cells[OrderTable::SetId] = line.setId;
    return cells;
}
} // namespace

OrderTable::OrderTable(QObject *parent)
    : GridModel(parent)
{
    setColumns(ColumnCount);
    setEditableColumns({Quantity});
}

OrderLine OrderTable::line(int row) const
{
    // The details come back at the full width of their columns, so a line stored with fewer
    // returns with empty ones at the end.
    return {
        .gtin = text(row, Gtin),
        .releaseMethod = text(row, Method),
        .quantity = text(row, Quantity),
        .codeType = text(row, Type),
        .name = text(row, Name),
        .details = this->row(row).mid(FirstDetail, SetId - FirstDetail),
        .setId = text(row, SetId),
    };
}

void OrderTable::append(const OrderLine &line)
{
    Row cells = cellsOf(line);
    cells[Number] = QString::number(rows() + 1);
    addRow(cells);
}

void OrderTable::replaceLines(const QList<OrderLine> &lines)
{
    std::vector<Row> rows;
    for (const OrderLine &line : lines) {
        rows.push_back(cellsOf(line));
        rows.back()[Number] = QString::number(rows.size());
    }
    replaceRows(std::move(rows), ColumnCount);
}

OrderTable::Merged OrderTable::merge(const OrderLine &line)
{
    for (int row = 0; row < rows(); ++row) {
        // Rows that belong to a set are passed over, because their quantity depends on the set's.
        if (!text(row, SetId).isEmpty() || text(row, Gtin) != line.gtin ||
            text(row, Method) != line.releaseMethod || text(row, Type) != line.codeType)
            continue;
        const int added = orderedQuantity(line.quantity);
        if (added == 0)
            return Merged::Yes;
        const int sum = orderedQuantity(text(row, Quantity)) + added;
        // Beyond the limit the new quantity replaces the old one instead of being added: with a
        // limit of 150 000, a row of 100 000 and a line of 60 000 leave 60 000 and TooMany.
        setText(row, Quantity, sum > MostCodes ? line.quantity : QString::number(sum));
        return sum > MostCodes ? Merged::TooMany : Merged::Yes;
    }
    return Merged::No;
}

void OrderTable::deleteLine(int row)
{
    const OrderLine deleted = line(row);
    QList<int> rows = {row};
    // Deleting a set takes its contents along, while deleting one of the contents removes just
    // that row.
    if (deleted.codeType == CodeType::SetWithContents) {
        for (int other = 0; other < this->rows(); ++other) {
            if (other != row && text(other, SetId) == deleted.setId)
                rows << other;
        }
    }
    deleteLines(rows);
}

void OrderTable::deleteLines(const QList<int> &rows)
{
    const OneChange change(*this);
    QList<int> upwards = rows;
    // From the bottom up, so that a deletion doesn't shift rows still to be deleted: of 2 and 5,
    // row 5 goes first. A row must not be listed twice, or its successor would go too.
    std::sort(upwards.begin(), upwards.end(), std::greater());
    for (const int row : upwards)
        deleteRow(row);
    numberRows();
}

void OrderTable::setReleaseMethod(const QString &caption)
{
    const OneChange change(*this);
    for (int row = 0; row < rows(); ++row)
        setText(row, Method, caption);
}

void OrderTable::showTitles(const OrderGroup &group)
{
    QStringList titles = {"№", "GTIN", "Способ выпуска", "Кол-во", "Тип КМ", "Наименование"};
    for (const OrderDetail &detail : group.details)
        titles << detail.title;
    // Fills up with empty titles when the group has few details; SetId can be set by index only
    // after that.
    titles.resize(ColumnCount);
    titles[SetId] = "Id набора";
    setTitles(titles);
}

QVariant OrderTable::data(const QModelIndex &index, int role) const
{
    if (role != Qt::TextAlignmentRole)
        return GridModel::data(index, role);
    const bool isNumber = index.column() == Number || index.column() == Quantity;
    return int((isNumber ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter);
}

// Takes any edit as a quantity without looking at the column, which works because the constructor
// makes Quantity the only editable one. Words, zero and numbers above the limit are refused.
bool OrderTable::setData(const QModelIndex &index, const QVariant &value, int role)
{
    const int after = orderedQuantity(value.toString());
    if (after < 1 || after > MostCodes)
        return false;
    const int row = index.row();
    // Read before the base class overwrites the cell, as the contents are scaled by the old
    // quantity.
    const int before = orderedQuantity(text(row, Quantity));
    const OneChange change(*this);
    if (!GridModel::setData(index, QString::number(after), role))
        return false;
    if (text(row, Type) != CodeType::SetWithContents)
        return true;
    for (int part = 0; part < rows(); ++part) {
        // Keeps the number of parts for each set: when 10 sets with 20 parts become 4, the parts
        // become 20 / 10 * 4 = 8. Parts that don't divide evenly are left alone. The product is
        // formed in 64 bits because two large quantities would overflow an int.
        const int parts = orderedQuantity(text(part, Quantity));
        if (part != row && text(part, SetId) == text(row, SetId) && before > 0 &&
            parts % before == 0)
            setText(part, Quantity, QString::number(qint64(parts / before) * after));
    }
    return true;
}

int joinLines(QList<OrderLine> &lines)
{
    QList<OrderLine> joined;
    QHash<QStringList, qsizetype> places;
    for (const OrderLine &line : std::as_const(lines)) {
        const QStringList same = {line.gtin, line.releaseMethod, line.codeType};
        const int quantity = orderedQuantity(line.quantity);
        // Lines without a valid quantity are neither joined nor remembered as a place, so they
        // remain visible as separate rows. A joined line keeps the name and details of its first
        // occurrence.
        const qsizetype place = places.value(same, -1);
        if (place >= 0 && quantity > 0) {
            // A sum that is too large stays to be seen: such an order can't be sent.
            QString &sum = joined[place].quantity;
            sum = QString::number(qint64(orderedQuantity(sum)) + quantity);
            continue;
        }
        if (quantity > 0)
            places.insert(same, joined.size());
        joined << line;
    }
    const auto gone = int(lines.size() - joined.size());
    lines = std::move(joined);
    return gone;
}

int orderedQuantity(const QString &text)
{
    if (text != plainNumber(text)) // words are no quantity, nor is a number among them
        return 0;
    // Ten digits or more may not fit an int, so they are taken as the largest one without being
    // converted. The cap then gives MostCodes + 1 for everything above the limit, which still
    // shows as too many and leaves room to add two quantities in an int.
    const bool isHuge = text.size() > 9 && IsDigits(text);
    return std::min(isHuge ? INT_MAX : toCount(text).value_or(0), OrderTable::MostCodes + 1);
}

QString wholeGtin(const QString &text)
{
    const QString gtin = trimmedText(text);
    // A 13-digit code gets the zero in front that makes it a 14-digit GTIN: 4600000000000 becomes
    // 04600000000000. Other lengths pass unchanged, and faultOfLine refuses those that are not 14.
    return gtin.size() == 13 ? '0' + gtin : gtin;
}
