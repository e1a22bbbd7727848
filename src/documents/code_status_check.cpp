#include "code_status_check.h"

#include "busy.h"
#include "code_checks.h"
#include "code_status.h"
#include "code_statuses.h"
#include "code_table.h"
#include "dialogs.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"

#include <algorithm>
#include <optional>

namespace
{
constexpr int batchSize = 1000;

/// Old answers must not pass for new ones.
void forgetStatuses(CodeTable &table)
{
    const GridModel::OneChange change(table);
    table.setDetails(codeLayout(TableContent::Codes));
    table.needColumn(&CodeFacts::status);
}

/// Says something in the rows that still have no status.
void markRest(CodeTable &table, int first, int last, const QString &text,
              const QString &explanation = {})
{
    const int status = table.column(&CodeFacts::status);
    const int extendedStatus = table.column(&CodeFacts::extendedStatus);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (int i = first; i <= last; ++i) {
            GridModel::Row &row = rows[std::size_t(i)];
            if (!row.value(status).isEmpty())
                continue;
            GridModel::put(row, status, text);
            if (!explanation.isEmpty())
                GridModel::put(row, extendedStatus, explanation);
        }
    });
}

/// The service has said nothing of these rows, not even that it does not know them.
void markUnanswered(CodeTable &table, int first, int last)
{
    markRest(table, first, last, CodeStatus::Error, "Статус не получен");
}

QString failureText(CodeTable &table, int code)
{
    switch (code) {
    case 0:
        return monitoringUnavailable;
    case RangeStatus::EmptyAnswer:
    case RangeStatus::NoResults:
        return "Получен пустой ответ на запрос. Возможно не подключена ЭЦП";
    case 403:
        return "Ошибка 403 получения информации о кодах. Расшифровка ошибок в таблице";
    default:
        break;
    }
    const QString faulty = CheckKodSymbols(table);
    if (!faulty.isEmpty())
        return "В кодах маркировки " + faulty +
               " обнаружены не допустимые символы\r\n"
               "Удалите эти коды или устраните ошибки. Далее проверьте коды заново";
    return "Ошибка " + QString::number(code) + " получения информации о кодах. Попробуйте позже";
}

bool checkAtOnce(QWidget *window, OperatorExchange &exchange, CodeTable &table)
{
    RangeStatus status;
    QString failure;
    {
        const Busy busy(window);
        status = InfoRangeCISTrueApi(exchange, table, 0, table.rows() - 1);
        if (status.isFilled) {
            markRest(table, 0, table.rows() - 1, CodeStatus::NotFound);
            table.untitleEmptyColumns();
            return true;
        }
        failure = failureText(table, status.code);
    }
    if (!status.message.isEmpty())
        showError(window, status.message);
    const bool isExplained = status.code == 403 && !status.message.isEmpty();
    if (!isExplained)
        showError(window, failure);
    return false;
}

bool wantsToGoOn(QWidget *window, int code)
{
    return Dialogs::instance().message(window, {.icon = QMessageBox::Critical,
                                                .title = "Ошибка проверки статуса",
                                                .text = "ОШИБКА " + QString::number(code) +
                                                        "\r\nНе удалось проверить статус 1000 кодов"
                                                        "\r\nПродолжить проверку?",
                                                .buttons = QMessageBox::Yes | QMessageBox::No}) ==
           QMessageBox::Yes;
}

bool checkInBatches(QWidget *window, OperatorExchange &exchange, CodeTable &table)
{
    const int rows = table.rows();
    bool isComplete = true;
    auto busy = std::make_optional<Busy>(window);
    for (int first = 0; first < rows; first += batchSize) {
        busy->progress("Проверка статуса кодов", first, rows);
        const int last = std::min(first + batchSize, rows) - 1;
        const RangeStatus status = InfoRangeCISTrueApi(exchange, table, first, last);
        table.showRow(last + 1 < rows ? last + 1 : 0);
        if (status.isFilled) {
            markRest(table, first, last, CodeStatus::NotFound);
            continue;
        }

        isComplete = false;
        const bool stops = status.code == 0 || status.code == RangeStatus::EmptyAnswer ||
                           status.code == RangeStatus::NoResults;
        if (stops) {
            table.untitleEmptyColumns();
            busy.reset();
            showError(window, failureText(table, status.code));
            return false;
        }
        markUnanswered(table, first, last);
        busy.reset(); // its hourglass and bar would stand over the question
        if (!status.message.isEmpty())
            showError(window, status.message);
        const bool goesOn = wantsToGoOn(window, status.code);
        busy.emplace(window);
        if (!goesOn) {
            markUnanswered(table, first, rows - 1);
            break;
        }
    }
    table.untitleEmptyColumns();
    return isComplete;
}
} // namespace

bool checkCodeStatus(QWidget *window, OperatorExchange &exchange)
{
    CodeTable &table = exchange.state().codeTable;
    if (table.isEmpty())
        return false;
    forgetStatuses(table);
    table.showRow(0);
    return table.rows() > batchSize ? checkInBatches(window, exchange, table)
                                    : checkAtOnce(window, exchange, table);
}
