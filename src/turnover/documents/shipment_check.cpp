#include "shipment_check.h"

#include "busy.h"
#include "code_checks.h"
#include "code_information.h"
#include "code_statuses.h"
#include "code_table.h"
#include "dialogs.h"
#include "known_codes.h"
#include "marking_code.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "turnover_group.h"

#include <QHash>

namespace
{
constexpr int codesInQuestion = 1000;

/// Marks rows of the code table; each keeps the first fault that is found in it.
class ShipmentCheck
{
public:
    ShipmentCheck(QWidget *window, OperatorExchange &exchange)
        : m_window(window)
        , m_exchange(exchange)
        , m_table(exchange.state().codeTable)
    {
    }

    void prepareColumns();
    void checkCodes();
    bool askOperator();
    void checkAnswers();
    bool deleteFaulty();

private:
    /// Every faultless row goes through the check, which returns a description of the fault, if
    /// any.
    template <typename Check>
    int markRows(Check check);
    /// The rows are those of the codes.
    bool ApplyCisInfo(const HttpReply &reply, const AskedCodes &asked, const QList<int> &rows);

    QWidget *m_window;
    OperatorExchange &m_exchange;
    CodeTable &m_table;
    QSet<int> m_faulty;
    QString m_summary; ///< a line for each kind of fault
};

/// What an earlier check has found must not pass for an answer to this one.
void ShipmentCheck::prepareColumns()
{
    const GridModel::OneChange change(m_table);
    m_table.setDetails(codeLayout(TableContent::Codes));
    m_table.setDetails(codeLayout(TableContent::ShippedCodes));
}

template <typename Check>
int ShipmentCheck::markRows(Check check)
{
    int count = 0;
    const CodeLayout layout = m_table.layout();
    const int status = m_table.column(&CodeFacts::status);
    const int explanation = m_table.column(&CodeFacts::extendedStatus);
    m_table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (int i = 0; i < int(rows.size()); ++i) {
            if (m_faulty.contains(i))
                continue;
            GridModel::Row &row = rows[std::size_t(i)];
            const QString fault = check(i, factsOf(layout, row));
            if (fault.isEmpty())
                continue;
            GridModel::put(row, explanation, fault);
            GridModel::put(row, status, CodeStatus::Error);
            m_faulty << i;
            ++count;
        }
    });
    return count;
}

void ShipmentCheck::checkCodes()
{
    const GridModel::OneChange change(m_table);
    QHash<int, int> firstRows;
    for (const RepeatedRow &repeat : repeatedRows(m_table, CodeTable::Identifier))
        firstRows.insert(repeat.row, repeat.first);
    markRows([&](int row, const CodeFacts &) {
        const auto first = firstRows.constFind(row);
        return first == firstRows.constEnd()
                   ? QString()
                   : "Повторяющийся код из строки " + QString::number(*first + 1);
    });
    if (const QSet<int> repeated(firstRows.cbegin(), firstRows.cend()); !repeated.isEmpty())
        m_summary += "Дубликаты " + QString::number(repeated.size()) + " кодов;\r\n";

    if (const int count = markRows([](int, const CodeFacts &code) {
            return fitsSymbol(code.identifier) ? QString() : u"Русские символы в коде"_qs;
        }))
        m_summary += "Русские символы в кодах. Всего " + QString::number(count) + " шт.;\r\n";

    constexpr int packageLength = 18;
    if (const int count = markRows([](int, const CodeFacts &code) {
            const qsizetype length = code.identifier.size();
            return length >= IdentifierLength || length == packageLength
                       ? QString()
                       : u"Длина кода меньше минимального (31)"_qs;
        }))
        m_summary +=
            "Длина кода меньше минимальной (31). Всего " + QString::number(count) + " шт.;\r\n";
}

bool ShipmentCheck::askOperator()
{
    QList<int> rows;
    QStringList codes;
    for (int row = 0; row < m_table.rows(); ++row) {
        if (m_faulty.contains(row))
            continue;
        codes << m_table.text(row, CodeTable::Identifier);
        rows << row;
    }
    for (qsizetype first = 0; first < codes.size(); first += codesInQuestion) {
        HttpReply reply;
        bool isRead = false;
        {
            Busy busy(m_window);
            busy.progress("Проверка кодов", int(first), int(codes.size()));
            const QStringList asked = codes.mid(first, codesInQuestion);
            reply = GetInfoCIS(m_exchange, asked);
            isRead = reply.code == 200 &&
                     ApplyCisInfo(reply, AskedCodes(asked), rows.mid(first, codesInQuestion));
        }
        if (isRead)
            continue;
        if (reply.code == 200) {
            showError(m_window, "ОШИБКА!\r\nНе удалось получить информацию по кодам\r\n"
                                "Попробуйте проверить позже");
            showError(m_window, "Не удалось получить данные из ГИС МТ");
        } else {
            showError(m_window, "ОШИБКА (" + QString::number(reply.code) +
                                    ") при получении информации о кодах\r\n"
                                    "Попробуйте сформировать УПД позже");
        }
        return false;
    }
    return true;
}

bool ShipmentCheck::ApplyCisInfo(const HttpReply &reply, const AskedCodes &asked,
                                 const QList<int> &rows)
{
    const QList<KnownCode> known = readKnownCodes(readAnswer(reply));
    if (known.isEmpty())
        return false;
    const CodeLayout layout = m_table.layout();
    m_table.editRows([&](std::vector<GridModel::Row> &table) {
        for (const KnownCode &code : known) {
            const std::optional<int> found = asked.find(code);
            if (!found)
                continue;
            GridModel::Row &row = table[std::size_t(rows.at(*found))];
            CodeFacts facts;
            facts.status = StatusKM(code.status);
            facts.ownerInn = code.ownerInn;
            facts.ownerName = code.ownerName;
            facts.productName = code.error.isEmpty() ? code.productName : code.error;
            setAnswers(row, layout, facts);
        }
    });
    return true;
}

void ShipmentCheck::checkAnswers()
{
    const GridModel::OneChange change(m_table);
    QList<int> unknown;
    const int wrongStatus = markRows([&](int row, const CodeFacts &code) {
        if (code.status == CodeStatus::Introduced)
            return QString();
        if (code.status.isEmpty())
            unknown << row;
        return "Не допустимый статус кода (" + code.status + ")";
    });
    const int status = m_table.column(&CodeFacts::status);
    m_table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (const int row : std::as_const(unknown))
            GridModel::put(rows[std::size_t(row)], status, CodeStatus::NotFound);
    });
    if (wrongStatus)
        m_summary += "Не допустимый статус кода для отгрузки. Всего " +
                     QString::number(wrongStatus) + " шт.;\r\n";

    const ProgramState &state = m_exchange.state();
    if (turnoverGroup(state.group.group()).shipsOwnCodesOnly) {
        const int foreign = markRows([&](int, const CodeFacts &code) {
            return code.ownerInn == state.participant.inn() ? QString()
                                                            : "Собственник кода " + code.ownerName;
        });
        if (foreign)
            m_summary += "Вам не принадлежат " + QString::number(foreign) + " кодов\r\n";
    }
    m_table.untitleEmptyColumns();
}

/// True when nothing was wrong, or the faulty rows are gone and codes are left.
bool ShipmentCheck::deleteFaulty()
{
    if (m_faulty.isEmpty())
        return true;
    if (MessageDlgPosition("ВНИМАНИЕ! Обнаружены ошибки и УПД будет отклонен:\r\n" + m_summary +
                               "\r\n        УДАЛИТЬ ОШИБОЧНЫЕ КОДЫ?",
                           QMessageBox::Critical, QMessageBox::Ok | QMessageBox::Cancel,
                           m_window) != QMessageBox::Ok)
        return false;
    m_table.deleteRows(m_faulty);
    if (!m_table.isEmpty())
        return true;
    showMessage(m_window, "Не осталось ни одного кода для отгрузки");
    return false;
}
} // namespace

bool CheckKodsForUPD(QWidget *window, OperatorExchange &exchange)
{
    ShipmentCheck check(window, exchange);
    {
        const Busy busy(window);
        check.prepareColumns();
        check.checkCodes();
    }
    if (!exchange.state().session.TokenValid()) {
        showError(window, "Для отгрузки по ЭДО необходимо настроить прямой обмен с ГИС МТ");
        return false;
    }
    if (!check.askOperator())
        return false;
    check.checkAnswers();
    return check.deleteFaulty();
}
