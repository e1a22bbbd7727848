#include "order_closing.h"

#include "busy.h"
#include "dialogs.h"
#include "ini_file.h"
#include "journal.h"
#include "operator_exchange.h"
#include "order_list.h"
#include "order_refresh.h"
#include "program_state.h"
#include "service_failure.h"
#include "short_list.h"
#include "station_orders.h"
#include "text.h"
#include "unsaved_orders.h"

namespace
{
bool agreed(QWidget *asking, const QString &title, const QString &text, const QString &lostCodes)
{
    // The list comes first: whoever only reads the question at the end has still seen it.
    return Dialogs::instance().message(
               asking, {.icon = lostCodes.isEmpty() ? QMessageBox::Question : QMessageBox::Warning,
                        .title = title,
                        .text = lostCodes.isEmpty() ? text
                                                    : "Не все коды сохранены в файл:\r\n" +
                                                          lostCodes + "\r\n\r\n" + text,
                        .buttons = QMessageBox::Yes | QMessageBox::No,
                        .defaultButton = QMessageBox::No}) == QMessageBox::Yes;
}

QString noAnswer(const ClosingReply &closing)
{
    return closing.unsent.isEmpty() ? stationUnavailable : closing.unsent;
}
} // namespace

OrderClosing::OrderClosing(OperatorExchange &exchange, Journal &journal, QWidget *widget)
    : QObject(widget)
    , m_exchange(exchange)
    , m_journal(journal)
    , m_widget(widget)
{
}

void OrderClosing::closeSubOrder(int row)
{
    const GridModel::Row subOrder = m_journal.list().row(row);
    const QString lostCodes = codesLostByClosing(m_journal.list(), {row});
    if (!lostCodes.isEmpty()) {
        if (!agreed(m_widget, "Подтверждение закрытия подзаказа",
                    "ВНИМАНИЕ! Если закрыть подзаказ сейчас, то получить из него коды станет "
                    "невозможным. Вы действительно хотите закрыть подзаказ?",
                    lostCodes))
            return;
    } else if (availableCodes(subOrder) == 0 &&
               !agreed(m_widget, "Подтверждение закрытия заказа",
                       "ПРЕДУПРЕЖДЕНИЕ!\r\nПри закрытии заказа повторное получение кодов "
                       "невозможно.\r\n"
                       "Через два дня заказ закроется автоматически и будет не доступен.\r\n\r\n"
                       "Вы уверены, что хотите закрыть заказ прямо сейчас?",
                       {})) {
        return;
    }

    emit errorText({});
    ClosingReply closing;
    {
        const Busy busy(m_widget);
        closing = CloseZakazSUZ(m_exchange, subOrder.value(OrderColumn::OrderId),
                                subOrder.value(OrderColumn::Gtin));
    }
    const HttpReply &reply = closing.reply;
    if (reply.code == 0) {
        showMessage(m_widget, noAnswer(closing));
    } else if (!isDone(reply)) {
        showMessage(m_widget,
                    "Ошибка (" + QString::number(reply.code) + ") " + firstRefusal(reply));
    } else {
        showClosed(row);
        const ProgramState &state = m_exchange.state();
        IniFile states(orderStateFile(state));
        forgetOrderState(states, subOrder);
    }
}

void OrderClosing::cancelOrder(int row)
{
    const GridModel &list = m_journal.list();
    const QString orderId = list.text(row, OrderColumn::OrderId);
    QStringList products;
    for (int other = 0; other < list.rows(); ++other) {
        if (list.text(other, OrderColumn::OrderId) != orderId)
            continue;
        const QString total = list.text(other, OrderColumn::Total);
        products << "ГТИН " + list.text(other, OrderColumn::Gtin) + ", " +
                        (total.isEmpty() ? u"количество неизвестно"_qs : total + " шт.") + "  " +
                        list.text(other, OrderColumn::Name);
    }
    if (!agreed(m_widget, "Подтверждение аннулирования заказа",
                "Заказ " + orderId + " будет аннулирован целиком:\r\n" +
                    shortList(products, "\r\n") + "\r\n\r\nАннулировать заказ?",
                {}))
        return;

    emit errorText({});
    HttpReply reply;
    {
        const Busy busy(m_widget);
        reply = DeleteZakazSUZ(m_exchange, orderId);
    }
    if (reply.code == 0)
        showMessage(m_widget, "Станция управлениями заказами не доступна или отсутствует интернет");
    else if (!isDone(reply))
        emit errorText("Ошибка удаления заказа (" + QString::number(reply.code) + ") " +
                       firstRefusal(reply));
    else
        emit doneText("Заказ " + orderId + " аннулирован");
}

bool OrderClosing::isAgreedToCloseAll() const
{
    return agreed(m_widget, "Подтверждение закрытия заказов",
                  "ВНИМАНИЕ! Будут закрыты все заказы, присутствующие в таблице и получение кодов "
                  "из них станет не возможным\r\nВы действительно хотите закрыть все заказы?",
                  codesLostByClosing(m_journal.list(), m_journal.shownRows()));
}

bool OrderClosing::closeAll()
{
    m_isStopped = false;
    Busy busy(m_widget);
    busy.allowStop("ПРЕРВАТЬ");
    const GridModel &list = m_journal.list();
    std::vector<int> rows = m_journal.shownRows();
    std::erase_if(rows, [&](int row) { return list.text(row, OrderColumn::Status) == "Закрыт"; });
    int done = 0;
    // Row by row: an order closed as a whole would take along goods that a filter hides, or that
    // the user has taken out of the table, with the codes paid for them.
    for (const int row : rows) {
        m_journal.setCurrentRow(row);
        busy.progress("Закрытие заказов", done++, int(rows.size()));
        if (m_isStopped || busy.stopRequested())
            return false;
        const ClosingReply closing = CloseZakazSUZ(m_exchange, list.text(row, OrderColumn::OrderId),
                                                   list.text(row, OrderColumn::Gtin));
        if (!isDone(closing.reply)) {
            emit errorText(closing.reply.code == 0 ? noAnswer(closing)
                                                   : firstRefusal(closing.reply));
            return false;
        }
        showClosed(row);
    }
    return true;
}

void OrderClosing::showClosed(int row)
{
    GridModel &list = m_journal.list();
    list.setText(row, OrderColumn::Status, "Закрыт");
    forgetUnsavedCodes(m_exchange.state().folder, list.text(row, OrderColumn::OrderId),
                       list.text(row, OrderColumn::Gtin));
}
