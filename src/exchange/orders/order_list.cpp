/*
 * Flattens the station's order list into journal rows, one for each buffer of an order, and later
 * reads those rows back to decide what can be done with them. orderRows filters, builds, sorts and
 * numbers the rows; showSubOrder afterwards overwrites the changing cells of a single row with a
 * fresh answer. The Status cell holds the translated text and not the station's code, so
 * orderStatuses and subOrderActions compare Russian texts. Changing a text in statusNames
 * therefore means changing those comparisons too.
 */
#include "order_list.h"

#include "dates.h"
#include "order_group.h"
#include "text.h"

#include <algorithm>

namespace
{
constexpr qint64 rejectedFor = 24 * 3600;

// In the order of an order's life, which the status filter keeps.
const std::pair<QString, QString> statusNames[] = {
    {"CREATED", "Создан"},    {"PENDING", "Ожидание"},     {"DECLINED", "Отклонен"},
    {"REJECTED", "Отклонен"}, {"APPROVED", "Подтвержден"}, {"READY", "Доступен"},
    {"ACTIVE", "Активен"},    {"CLOSED", "Закрыт"},        {"EXHAUSTED", "Получен"},
};
const QString unknownStatus = "Неизвестен";

/// Where the station knows no number, it gives -1.
QString countOf(const Json &buffer, const char *member)
{
    // The minus sign becomes an empty cell, which codesIn reads as "not known". That keeps an
    // unknown count apart from a real 0, on which subOrderActions depends.
    const QString count = textOf(buffer, member);
    return count.startsWith(u'-') ? QString() : count;
}

// The creation time belongs to the order, so all its buffers get the same one. Number stays empty
// until orderRows has sorted the rows.
GridModel::Row orderRow(const Json &order, const Json &buffer, quint32 created)
{
    GridModel::Row row(OrderColumn::Count);
    row[OrderColumn::OrderId] = textOf(order, "orderId");
    row[OrderColumn::Time] = UnixTimeText(created, MoscowBias);
    row[OrderColumn::Gtin] = textOf(buffer, "gtin");
    row[OrderColumn::Quantity] = countOf(buffer, "totalCodes");
    row[OrderColumn::Status] = StatusZakaz(textOf(buffer, "bufferStatus"));
    row[OrderColumn::Total] = countOf(buffer, "totalCodes");
    row[OrderColumn::Passed] = countOf(buffer, "totalPassed");
    row[OrderColumn::Available] = countOf(buffer, "availableCodes");
    row[OrderColumn::Created] = QString::number(created);
    row[OrderColumn::Rejection] = textOf(buffer, "rejectionReason");
    row[OrderColumn::ProductionId] = textOf(buffer, "productionOrderId");
    return row;
}
} // namespace

QString StatusZakaz(const QString &code)
{
    // Two codes share the text "Отклонен", so a text can't be turned back into one code.
    const auto *found = std::find_if(std::begin(statusNames), std::end(statusNames),
                                     [&](const auto &status) { return status.first == code; });
    return found == std::end(statusNames) ? unknownStatus : found->second;
}

QStringList orderTitles(const OrderGroup &group)
{
    QStringList titles{"№",
                       "",
                       "Время заказа",
                       "GTIN товара",
                       "Кол-во",
                       "Тип КМ",
                       "Статус",
                       "Заказано",
                       "Получено",
                       "Доступно",
                       "",
                       "Способ выпуска",
                       "Наименование",
                       "Причина отклонения заказа",
                       "",
                       "",
                       "",
                       "Идентификатор заказа"};
    // Without these titles the three columns keep the empty ones from the list above, whose
    // entries must stay in step with the OrderColumn enumeration.
    if (group.tellsLook) {
        titles[OrderColumn::Colour] = "Цвет";
        titles[OrderColumn::Size] = "Размер";
        titles[OrderColumn::Kind] = "Тип кодов";
    }
    return titles;
}

std::vector<GridModel::Row> orderRows(const Json &answer, const QString &groupCode)
{
    std::vector<GridModel::Row> rows;
    for (const Json &order : memberOf(answer, "orderInfos")) {
        if (textOf(order, "productGroup") != groupCode)
            continue;
        // Ten digits are the whole seconds of a time in milliseconds: "1700000000123" gives
        // 1700000000. Text that is no number gives 0, which sorts last and counts as long ago.
        const quint32 created = textOf(order, "createdTimestamp").left(10).toUInt();
        const QString status = StatusZakaz(textOf(order, "orderStatus"));
        // The order's own status decides here, not that of its buffers. rejectedFor is 64 bits
        // wide, so the sum can't wrap: an order created at 1700000000 is left out from 1700086401
        // on.
        if (status == "Отклонен" && created + rejectedFor < now().toSecsSinceEpoch())
            continue;
        for (const Json &buffer : memberOf(order, "buffers"))
            rows.push_back(orderRow(order, buffer, created));
    }
    // Stable, so that the buffers of one order, which have equal times, stay together in the order
    // of the answer. The numbers are given only afterwards, as they count the sorted rows.
    std::stable_sort(rows.begin(), rows.end(), [](const auto &left, const auto &right) {
        return left[OrderColumn::Created].toUInt() > right[OrderColumn::Created].toUInt();
    });
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i][OrderColumn::Number] = QString::number(i + 1);
    return rows;
}

bool showSubOrder(GridModel &list, int row, const Json &buffer)
{
    // Without a status the row stays as it was, and checkAvailability takes the false as an
    // unreadable answer.
    if (textOf(buffer, "bufferStatus").isEmpty())
        return false;
    const GridModel::OneChange change(list);
    list.setText(row, OrderColumn::Status, StatusZakaz(textOf(buffer, "bufferStatus")));
    list.setText(row, OrderColumn::Total, countOf(buffer, "totalCodes"));
    list.setText(row, OrderColumn::Passed, countOf(buffer, "totalPassed"));
    list.setText(row, OrderColumn::Available, countOf(buffer, "availableCodes"));
    list.setText(row, OrderColumn::Rejection, textOf(buffer, "rejectionReason"));
    return true;
}

QStringList orderStatuses(const GridModel &list)
{
    QStringList present;
    for (int row = 0; row < list.rows(); ++row)
        present << list.text(row, OrderColumn::Status);
    QStringList ordered;
    for (const auto &[code, text] : statusNames) {
        // The second condition keeps "Отклонен" from being listed twice, once for each of its
        // codes.
        if (present.contains(text) && !ordered.contains(text))
            ordered << text;
    }
    for (const QString &text : {unsavedStatus, unknownStatus}) {
        if (present.contains(text))
            ordered << text;
    }
    return ordered;
}

std::optional<int> codesIn(const GridModel::Row &subOrder, int column)
{
    // Empty text, words and negative numbers all give nothing, while "0" gives 0.
    bool isNumber = false;
    const int codes = trimmedText(subOrder.value(column)).toInt(&isNumber);
    return isNumber && codes >= 0 ? std::optional(codes) : std::nullopt;
}

std::optional<int> availableCodes(const GridModel::Row &subOrder)
{
    return codesIn(subOrder, OrderColumn::Available);
}

SubOrderActions subOrderActions(const GridModel::Row &subOrder)
{
    SubOrderActions actions;
    const std::optional<int> available = availableCodes(subOrder);
    const QString status = subOrder.value(OrderColumn::Status);
    const bool isPending = status == "Ожидание";
    const bool isOver = status == "Отклонен" || status == "Закрыт";

    // With 5 codes available, "Активен" allows getCodes, close and download. With 0 available,
    // downloadAgain takes the place of download.
    actions.getCodes = available.has_value() && !isOver;
    actions.close = available.has_value() && status != "Закрыт";
    const bool isUnsaved = status == unsavedStatus;
    actions.download = available.value_or(0) > 0 && (status == "Активен" || isUnsaved);
    // An empty optional is not equal to 0, so an unknown count doesn't allow this by itself; the
    // unsaved status does, whatever the count.
    actions.downloadAgain = (available == 0 || isUnsaved) && !isOver && !isPending;
    actions.remove = isOver || isPending;
    actions.cancel = isPending;
    return actions;
}
