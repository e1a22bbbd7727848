/*
 * Decides whether goods may be ordered and works out what they cost. faultOfLine judges a single
 * entry against the lines already in the table, faultOfOrder the whole table against the chosen
 * release method. Each returns the first fault it meets, with the field or row to correct and
 * sometimes a value to propose, so the order of the checks decides which message is seen; an empty
 * result means there is no fault. The rules for technical GTINs occur in both and have to be
 * changed together.
 */
#include "order_rules.h"

#include "order_group.h"

namespace
{
using Field = OrderFault::Field;

constexpr int codePrice = 61; // kopecks

// Counts on the leading zero of a 14-digit GTIN: the same number written with 13 digits begins
// with "29" and is not matched.
bool isTechnical(const QString &gtin)
{
    return gtin.startsWith("029");
}

bool isSet(const QString &codeType)
{
    return codeType == CodeType::Set || codeType == CodeType::SetWithContents;
}

// The group must have at least one technical method, as first() is called on the list
// unconditionally.
QString technicalText(const OrderGroup &group)
{
    const QStringList &methods = group.technicalMethods;
    if (methods.first() == ReleaseMethod::Remark) {
        QString text = "Вы добавляете ГТИН технической карточки!\r\n"
                       "Способ выпуска для него может быть только " +
                       methods.first().toUpper();
        for (const QString &method : methods.mid(1))
            text += " или " + method.toUpper();
        return text;
    }
    // The last method is set apart: A, B and C become "A", "B" или "C".
    return "Вы добавляете технический ГТИН. Способ выпуска для него может быть только \"" +
           methods.first(methods.size() - 1).join("\", \"") + "\" или \"" + methods.last() + "\"";
}

// `what` completes the sentence, so it has to fit its grammar. Rows count from 0 in the code and
// from 1 in the message: row 4 is shown as 5.
OrderFault emptyCell(const QString &what, int row)
{
    return {.text = "Не во всех строках таблицы " + what + " (первая строка " +
                    QString::number(row + 1) + ")\r\nИсправьте таблицу и загрузите заново",
            .row = row};
}
} // namespace

std::optional<OrderFault> faultOfLine(const OrderLine &line, const OrderGroup &group,
                                      const OrderTable &orders)
{
    // An empty GTIN would fail the length check too; asking first gives it a message of its own.
    if (line.gtin.isEmpty())
        return OrderFault{.text = "Вы не ввели GTIN, который хотите добавить в заказ!",
                          .field = Field::Gtin};
    if (line.gtin.size() != 14)
        return OrderFault{.text = "Длина GTIN должна быть 14 символов!", .field = Field::Gtin};
    // The length is known to be 14 by now, which isTechnical relies on. The group's first
    // technical method is what gets proposed.
    if (isTechnical(line.gtin) && isNewGoods(line.releaseMethod))
        return OrderFault{.text = technicalText(group),
                          .field = Field::ReleaseMethod,
                          .proposal = group.technicalMethods.first()};
    if (isTechnical(line.gtin) && isSet(line.codeType))
        return OrderFault{.text = "Вы добавляете ГТИН технической карточки. Он не может "
                                  "использоваться для наборов",
                          .field = Field::CodeType,
                          .proposal = CodeType::Unit};
    // Row 0 stands for the whole table, as all lines of an order share one method. An empty table
    // accepts any method.
    if (orders.rows() > 0 && orders.text(0, OrderTable::Method) != line.releaseMethod)
        return OrderFault{.text = "Способ выпуска товаров в пределах одного заказа должен быть "
                                  "одинаков: " +
                                  orders.text(0, OrderTable::Method),
                          .field = Field::ReleaseMethod};
    return {};
}

std::optional<OrderFault> faultOfOrder(const OrderTable &orders, const OrderGroup &group,
                                       const QString &releaseMethod)
{
    const int count = orders.rows();
    if (count > OrderTable::MostLines)
        return OrderFault{.text = "Количество заказов не может превышать 100 (один заказ 10 строк)"
                                  "\r\nСократите таблицу до 1000 строк и попробуйте снова"};
    // Gives the first row whose cell is blank, or `count` when there is none, so callers compare
    // the result with `count`.
    const auto firstEmpty = [&](OrderTable::Column column) {
        int row = 0;
        while (row < count && !orders.text(row, column).trimmed().isEmpty())
            ++row;
        return row;
    };
    if (const int row = firstEmpty(OrderTable::Gtin); row < count)
        return emptyCell("заполнен ГТИН", row);
    if (const int row = firstEmpty(OrderTable::Quantity); row < count)
        return emptyCell("заполнено количество", row);

    for (int row = 0; row < count; ++row) {
        // orderedQuantity caps what it reads at one above MostCodes, so even a number too long for
        // an int is caught as too large. Text that can't be read as a quantity comes back as 0 and
        // gets the message about zero. The limit is checked for each line, not for the sum of
        // lines with the same GTIN.
        const int quantity = orderedQuantity(orders.text(row, OrderTable::Quantity));
        if (quantity > OrderTable::MostCodes)
            return OrderFault{.text = "Количество кодов по одному GTIN не должно превышать 150 000",
                              .row = row};
        if (quantity == 0)
            return OrderFault{.text = "Количество заказываемых кодов не должно быть нулевым",
                              .row = row};
    }
    for (int row = 0; row < count; ++row) {
        if (!isTechnical(orders.text(row, OrderTable::Gtin)))
            continue;
        const QString &allowed = group.technicalMethods.first();
        // Checks the method passed in, not the one in the rows. The fault names no row, since the
        // remedy is another choice in the entry.
        if (isNewGoods(releaseMethod))
            return OrderFault{.text = "В таблице присутствуют технические ГТИН. Способ выпуска для "
                                      "них может быть только \"" +
                                      allowed + "\"",
                              .field = Field::ReleaseMethod,
                              .proposal = allowed};
        if (isSet(orders.text(row, OrderTable::Type)))
            return OrderFault{.text = "В таблице присутствуют технические ГТИН. Они не могут "
                                      "использоваться в наборах",
                              .field = Field::CodeType,
                              .proposal = CodeType::Unit};
    }
    return {};
}

// Unreadable quantities add 0 and excessive ones MostCodes + 1, so the total is exact only for a
// table that faultOfOrder has nothing against.
qint64 orderedCodes(const OrderTable &orders)
{
    qint64 codes = 0;
    for (int row = 0; row < orders.rows(); ++row)
        codes += orderedQuantity(orders.text(row, OrderTable::Quantity));
    return codes;
}

// 100 codes cost 6100 kopecks. The 64 bits are needed: 1000 lines of 150 000 codes, the limits
// named in the messages above, come to 9 150 000 000 kopecks, more than an int holds.
qint64 orderCost(const OrderTable &orders)
{
    return orderedCodes(orders) * codePrice;
}
