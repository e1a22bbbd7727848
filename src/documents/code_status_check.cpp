#include "code_status_check.h"

#include "busy.h"
#include "code_checks.h"
#include "code_status.h"
#include "code_table.h"
#include "dialogs.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "string_grid.h"

#include <algorithm>
#include <optional>

namespace
{
constexpr int batchSize = 1000;

/// Old answers must not pass for new ones. A marketplace's own columns stay.
void forgetStatuses(CodeTable &table)
{
    const GridModel::OneChange change(table);
    if (!isMarketplace(table.SourceKind()))
        table.setColumns(CodeTable::Status + 1);
    table.editRows([](std::vector<GridModel::Row> &rows) {
        for (GridModel::Row &row : rows) {
            for (int column : {CodeTable::Status, CodeTable::ExtendedStatus}) {
                if (column < row.size())
                    row[column].clear();
            }
        }
    });
}

/// Says something in the rows that still have no status.
void markRest(CodeTable &table, int first, int last, const QString &status,
              const QString &explanation = {})
{
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (int i = first; i <= last; ++i) {
            GridModel::Row &row = rows[std::size_t(i)];
            if (!row.value(CodeTable::Status).isEmpty())
                continue;
            row.resize(std::max<qsizetype>(row.size(), CodeTable::ExtendedStatus + 1));
            row[CodeTable::Status] = status;
            if (!explanation.isEmpty())
                row[CodeTable::ExtendedStatus] = explanation;
        }
    });
}

/// The service has said nothing of these rows, not even that it does not know them.
void markUnanswered(CodeTable &table, int first, int last)
{
    const GridModel::OneChange change(table);
    table.setColumns(std::max(table.columns(), CodeTable::ExtendedStatus + 1));
    markRest(table, first, last, "ERROR", "Статус не получен");
}

void showTitles(StringGrid &sgKod)
{
    static const QStringList titles = {"№",
                                       "КИ (код идентификации)",
                                       "Ключ и код проверки",
                                       "Статус",
                                       "Расширинный статус",
                                       "Наименование (Pr3)",
                                       "Брэнд (4)",
                                       "ГТИН (5)",
                                       "Тип эмиссии",
                                       "Вид оборота",
                                       "Упаковка",
                                       "Владелец (9)",
                                       "ИНН владельца (10)",
                                       "Производитель (11)",
                                       "ИНН производителя (12)",
                                       "Дата эмиссии",
                                       "ТН ВЭД 10 (14)",
                                       "Разрешительный документ",
                                       "№ разрешительного документа",
                                       "Дата РД",
                                       "ТГ",
                                       "Срок годности",
                                       "Вложения"};
    static const QStringList marketplaceTitles = {"ИНН владельца", "Наименование", "ТГ",
                                                  "ИНН агента"};
    auto &table = static_cast<CodeTable &>(sgKod.grid());
    const bool marketplace = isMarketplace(table.SourceKind());
    const int first = marketplace ? 10 : 0;
    const QStringList &shown = marketplace ? marketplaceTitles : titles;

    sgKod.CorrektColumn(); // hides the columns without a text, which get no title
    for (int i = 0; i < shown.size(); ++i) {
        if (sgKod.columnWidth(first + i) != -1)
            table.setTitle(first + i, shown[i]);
    }
    sgKod.CorrektColumn();
}

QString failureText(CodeTable &table, int code)
{
    switch (code) {
    case 0:
        return "Сервер Честного знака не доступен или отсутствует интернет";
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

bool checkAtOnce(QWidget *window, StringGrid &sgKod, OperatorExchange &exchange, CodeTable &table)
{
    RangeStatus status;
    QString failure;
    {
        const Busy busy(window);
        status = InfoRangeCISTrueApi(exchange, table, 0, table.rows() - 1);
        if (status.isFilled) {
            markRest(table, 0, table.rows() - 1, "НЕ НАЙДЕН");
            showTitles(sgKod);
            return true;
        }
        failure = failureText(table, status.code);
        sgKod.CorrektColumn();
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

bool checkInBatches(QWidget *window, StringGrid &sgKod, OperatorExchange &exchange,
                    CodeTable &table)
{
    const int rows = table.rows();
    bool isComplete = true;
    auto busy = std::make_optional<Busy>(window);
    for (int first = 0; first < rows; first += batchSize) {
        busy->progress("Проверка статуса кодов", first, rows);
        const int last = std::min(first + batchSize, rows) - 1;
        const RangeStatus status = InfoRangeCISTrueApi(exchange, table, first, last);
        sgKod.setCurrentRow(last + 1 < rows ? last + 1 : 0);
        if (status.isFilled) {
            markRest(table, first, last, "НЕ НАЙДЕН");
            continue;
        }

        isComplete = false;
        const bool stops = status.code == 0 || status.code == RangeStatus::EmptyAnswer ||
                           status.code == RangeStatus::NoResults;
        if (stops) {
            showTitles(sgKod);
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
    showTitles(sgKod);
    return isComplete;
}
} // namespace

bool checkCodeStatus(QWidget *window, StringGrid &sgKod, OperatorExchange &exchange)
{
    CodeTable &table = exchange.state().codeTable;
    if (!table.hasCodes())
        return false;
    forgetStatuses(table);
    sgKod.setCurrentRow(0);
    return table.rows() > batchSize ? checkInBatches(window, sgKod, exchange, table)
                                    : checkAtOnce(window, sgKod, exchange, table);
}
