/*
 * Completes the journal's rows with what the station tells about them after the list itself has
 * been loaded. FillZakazProductSUZ fills in the goods' names, first from kept answers and then by
 * asking order by order. checkAvailability asks for the state of one row after another, writes it
 * with showSubOrder and then brings the stored section of that sub-order in line with the row.
 * Both walk the grid directly and end at once when a reply has code 0, leaving the rows done so
 * far as they are.
 */
#include "order_refresh.h"

#include "file_name.h"
#include "ini_file.h"
#include "operator_exchange.h"
#include "order_group.h"
#include "order_list.h"
#include "program_state.h"
#include "service_failure.h"
#include "station_orders.h"
#include "text.h"
#include "unsaved_orders.h"

#include <set>

namespace
{
// The first flag that is "true" wins, so a product marked both as set and as kit is shown as a
// set. With no flag at all it is a plain unit.
QString kindOf(const Json &product)
{
    if (textOf(product, "isSet") == "true")
        return "Набор";
    if (textOf(product, "isKit") == "true")
        return "Комплект";
    if (textOf(product, "isTechGtin") == "true")
        return "Техническая карточка";
    return "Единица товара";
}

// Goes by GTIN alone, whatever order a row belongs to. One answer can thus name rows of other
// orders, which FillZakazProductSUZ uses to save requests.
void showProduct(GridModel &list, const QString &gtin, const Json &product, bool withDetails)
{
    for (int row = 0; row < list.rows(); ++row) {
        if (list.text(row, OrderColumn::Gtin) != gtin)
            continue;
        list.setText(row, OrderColumn::Name, textOf(product, "name"));
        if (withDetails) {
            list.setText(row, OrderColumn::Colour, textOf(product, "color"));
            list.setText(row, OrderColumn::Size, textOf(product, "size"));
            list.setText(row, OrderColumn::Kind, kindOf(product));
        }
    }
}

// Joins both parts because one order has several rows, and the same GTIN can occur in several
// orders.
QString stateSection(const GridModel::Row &subOrder)
{
    return subOrder.value(OrderColumn::OrderId) + "_" + subOrder.value(OrderColumn::Gtin);
}

// Rows in the statuses listed here are not asked about by checkAvailability. Any other text, the
// unsaved status included, counts as open to change.
bool canChange(const QString &status)
{
    return status != "Активен" && status != "Закрыт" && status != "Отклонен" && status != "Получен";
}

bool isClosed(const GridModel &list, int row)
{
    return list.text(row, OrderColumn::Status) == "Закрыт";
}
} // namespace

void FillZakazProductSUZ(OperatorExchange &exchange, GridModel &list, OrderedGoods &known,
                         const std::function<void(int done, int total)> &progress)
{
    const bool withDetails = orderGroup(exchange.state().group.group()).tellsLook;
    // Computed anew at each call, since every shown answer may have named more rows. The set makes
    // each order occur once, however many of its rows lack a name.
    const auto unnamedOrders = [&list] {
        std::set<QString> orders;
        for (int row = 0; row < list.rows(); ++row) {
            if (trimmedText(list.text(row, OrderColumn::Name)).isEmpty())
                orders.insert(list.text(row, OrderColumn::OrderId));
        }
        // Rows without an order id can't be asked about.
        orders.erase(QString());
        return orders;
    };
    const auto show = [&](const Json &products) {
        const GridModel::OneChange change(list);
        for (const auto &[gtin, product] : products.items()) {
            if (product.is_object())
                showProduct(list, QString::fromStdString(gtin), product, withDetails);
        }
    };
    // For an order that was never kept, value() gives a null Json, which has no items, so nothing
    // is shown for it.
    for (const QString &orderId : unnamedOrders())
        show(known.value(orderId));

    // Taken after the kept answers have been shown, so only orders that still need a request count
    // towards the total.
    const std::set<QString> unnamed = unnamedOrders();
    int done = 0;
    for (const QString &orderId : unnamed) {
        // Reported before the work and for skipped orders too: with 3 orders the calls are 0, 1
        // and 2 of 3.
        if (progress)
            progress(done++, int(unnamed.size()));
        if (!unnamedOrders().contains(orderId))
            continue; // an answer names the goods in all orders
        const HttpReply reply = ZakazProductSUZ(exchange, orderId);
        if (reply.code == 0)
            return; // the names come with the next list; waiting for each order would take hours
        const Json products = readAnswer(reply);
        if (!products.is_object())
            continue;
        show(products);
        // Kept only when no row of the order is left without a name. After a partial answer the
        // order is asked about again with the next list.
        if (!unnamedOrders().contains(orderId))
            known.insert(orderId, products);
    }
}

// Each pair of product group and participant has a file of its own.
QString orderStateFile(const ProgramState &state)
{
    return state.folder.file(checkedFileName("Orders_" + state.group.GruppKod() + "_" +
                                             state.participant.inn() + ".ini"));
}

void keepOrderState(IniFile &states, const GridModel::Row &subOrder)
{
    const QString section = stateSection(subOrder);
    // A section without entries counts as absent, which is what keeps new sub-orders out of the
    // file.
    if (states.ReadSection(section).isEmpty())
        return;
    states.WriteString(section, "orderStatus", subOrder.value(OrderColumn::Status));
    states.WriteString(section, "totalCodes", subOrder.value(OrderColumn::Total));
    states.WriteString(section, "totalPassed", subOrder.value(OrderColumn::Passed));
    states.WriteString(section, "availableCodes", subOrder.value(OrderColumn::Available));
    states.WriteString(section, "rejectionReason", subOrder.value(OrderColumn::Rejection));
}

void forgetOrderState(IniFile &states, const GridModel::Row &subOrder)
{
    const QString section = stateSection(subOrder);
    if (states.ReadSections().contains(section, Qt::CaseInsensitive))
        states.EraseSection(section);
}

AvailabilityCheck checkAvailability(OperatorExchange &exchange, GridModel &list,
                                    const std::function<void(int row)> &progress)
{
    const ProgramState &state = exchange.state();
    IniFile states(orderStateFile(state));
    AvailabilityCheck check;
    for (int row = 0; row < list.rows(); ++row) {
        // Called for skipped rows as well, so the progress runs through the whole list.
        if (progress)
            progress(row);
        if (!canChange(list.text(row, OrderColumn::Status)))
            continue;
        const HttpReply reply = askOrderStatus(exchange, list.text(row, OrderColumn::OrderId),
                                               list.text(row, OrderColumn::Gtin));
        // No later row would fare better, so the check ends here. Sub-orders already collected in
        // `lost` are returned with this and the other early ends.
        if (reply.code == 0) {
            check.message = stationUnavailable;
            return check;
        }
        if (reply.code != 200) {
            const QString reason = refusalText(reply);
            // An order the station doesn't know is recognised only by how the refusal text begins.
            // This must stay ahead of the error below, or one such row would end the check for all
            // that follow.
            if (reason.startsWith("Идентификатор заказа"))
                continue;
            const QString code = "Ошибка (" + QString::number(reply.code) + ")";
            check.error =
                reply.code == 400
                    ? code + " Операция не выполнена. Неверные входные параметры " + reason
                    : code + " " + reason;
            return check;
        }
        if (!showSubOrder(list, row, firstObject(readAnswer(reply)))) {
            check.message = unreadable(Service::Station);
            return check;
        }
        // Reads the status that showSubOrder has just written, so a sub-order closed since the
        // last check loses its section now.
        if (isClosed(list, row))
            forgetOrderState(states, list.row(row));
        else
            keepOrderState(states, list.row(row));
        // Comes after the file has been written, so the stored status is the one the station gave.
        if (const std::optional<SubOrder> lost = markUnsaved(list, state.folder, row, 0))
            check.lost << *lost;
    }
    return check;
}
