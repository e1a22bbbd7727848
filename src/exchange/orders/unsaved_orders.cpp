#include "unsaved_orders.h"

#include "dates.h"
#include "order_list.h"

#include <algorithm>

namespace
{
constexpr int mostNamed = 15;    // a message has to fit the screen
constexpr int stillAtWork = 600; // seconds

bool isClosed(const GridModel::Row &row)
{
    return row.value(OrderColumn::Status) == "Закрыт";
}

/// Why closing the row would cost codes; empty when it doesn't. Of an order that is still being
/// prepared nothing is available yet, and all is missing.
QString lossByClosing(const GridModel::Row &row)
{
    const QString status = row.value(OrderColumn::Status);
    if (status == unsavedStatus)
        return "коды не сохранены в файл";
    if (isClosed(row) || status == StatusZakaz("REJECTED"))
        return {};
    const std::optional<int> total = codesIn(row, OrderColumn::Total);
    const int passed = codesIn(row, OrderColumn::Passed).value_or(0);
    const int missing = std::max(total.value_or(0) - passed, availableCodes(row).value_or(0));
    if (missing > 0)
        return "не получено кодов: " + QString::number(missing);
    return total ? QString() : u"неизвестно, все ли коды получены"_qs;
}

/// Codes are handed out one after the other, so none is missing when the station has given no more
/// than had been given before the question and been saved since. But it may still be at work on a
/// question that we have given up.
bool isSettled(const UnsavedCodes &codes, const GridModel::Row &row, std::optional<int> saved)
{
    const std::optional<int> passed = codesIn(row, OrderColumn::Passed);
    return saved && passed && *passed - *saved <= codes.subOrder.passed &&
           (*saved > 0 || codes.since.secsTo(now()) > stillAtWork);
}

/// One of the row's notes that is not settled.
std::optional<SubOrder> unsettled(const ProgramFolder &folder, const GridModel::Row &row,
                                  std::optional<int> saved)
{
    std::optional<SubOrder> found;
    for (const UnsavedCodes &codes : unsavedCodes(folder)) {
        if (!codes.isOf(row.value(OrderColumn::OrderId), row.value(OrderColumn::Gtin)))
            continue;
        if (isSettled(codes, row, saved))
            forget(folder, codes);
        else
            found = codes.subOrder;
    }
    return found;
}
} // namespace

std::optional<SubOrder> markUnsaved(GridModel &list, const ProgramFolder &folder, int row,
                                    std::optional<int> saved)
{
    const std::optional<SubOrder> subOrder = unsettled(folder, list.row(row), saved);
    if (!subOrder)
        return {};
    if (isClosed(list.row(row))) {
        forgetUnsavedCodes(folder, subOrder->orderId, subOrder->gtin);
        return subOrder;
    }
    list.setText(row, OrderColumn::Status, unsavedStatus);
    return {};
}

QList<SubOrder> markUnsaved(GridModel &list, const ProgramFolder &folder)
{
    QList<SubOrder> lost;
    if (unsavedCodes(folder).isEmpty())
        return lost;
    const GridModel::OneChange change(list);
    for (int row = 0; row < list.rows(); ++row) {
        if (const std::optional<SubOrder> subOrder = markUnsaved(list, folder, row, 0))
            lost << *subOrder;
    }
    return lost;
}

void showSaved(GridModel &list, int row)
{
    if (list.text(row, OrderColumn::Status) == unsavedStatus)
        list.setText(row, OrderColumn::Status,
                     availableCodes(list.row(row)) == 0 ? StatusZakaz("EXHAUSTED")
                                                        : StatusZakaz("ACTIVE"));
}

QString codesLostByClosing(const GridModel &list, const std::vector<int> &rows)
{
    QStringList names;
    for (const int number : rows) {
        const GridModel::Row &row = list.row(number);
        const QString reason = lossByClosing(row);
        if (!reason.isEmpty())
            names << nameOf({row.value(OrderColumn::OrderId), row.value(OrderColumn::Gtin)}) +
                         " (" + reason + ")";
    }
    const qsizetype more = names.size() - mostNamed;
    if (more > 0)
        names = names.first(mostNamed) << "и еще " + QString::number(more);
    return names.join("\r\n");
}

QString nameOf(const SubOrder &subOrder)
{
    return "ГТИН " + subOrder.gtin + ", заказ " + subOrder.orderId;
}
