#include "code_checks.h"

#include "marking_code.h"
#include "text.h"

#include <QHash>

#include <algorithm>

namespace
{
enum Column { Number, Identifier, CheckPart, Status, ExtendedStatus, Product };

bool isSscc(const QString &identifier)
{
    const qsizetype length = trimmedText(identifier).size();
    return length == 18 || length == 20;
}

/// The numbers of the rows with faults, as messages name them.
class RowList
{
public:
    void add(const QStringList &row, std::size_t index)
    {
        const QString shown = row.value(Number);
        m_text += (shown.isEmpty() ? QString::number(index + 1) : shown) + ", ";
        ++m_count;
    }

    const QString &text() const { return m_text; }

    QString shortened() const
    {
        if (m_text.size() <= 50)
            return m_text;
        return m_text.first(49) + " ... и других (всего " + QString::number(m_count) + ")";
    }

private:
    QString m_text;
    int m_count = 0;
};

void widen(GridModel &table, int columns)
{
    if (table.columns() < columns)
        table.setColumns(columns);
}
} // namespace

bool isWholeCheckPart(QStringView checkPart)
{
    return (checkPart.size() == 54 || checkPart.size() == 98) && checkPart[0] == GS &&
           checkPart[7] == GS;
}

bool fitsSymbol(QStringView identifier)
{
    return std::all_of(identifier.begin(), identifier.end(), isGs1Character);
}

QString CheckKodSymbols(GridModel &table)
{
    RowList faulty;
    widen(table, Status + 1);
    table.editRows([&faulty](std::vector<GridModel::Row> &rows) {
        for (std::size_t i = 0; i < rows.size(); ++i) {
            if (fitsSymbol(rows[i].value(Identifier)))
                continue;
            rows[i].resize(qMax<qsizetype>(rows[i].size(), Status + 1));
            rows[i][Status] = "ERROR";
            faulty.add(rows[i], i);
        }
    });
    return faulty.text();
}

QString CheckCryptoTail(GridModel &table)
{
    RowList faulty;
    widen(table, ExtendedStatus + 1);
    table.editRows([&faulty](std::vector<GridModel::Row> &rows) {
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const QString checkPart = rows[i].value(CheckPart);
            QString fault;
            if (checkPart.isEmpty())
                fault = "Отсутствует \"криптохвост\"";
            else if (checkPart.size() > 8 && checkPart[7] != GS)
                fault = "Отсутствуют разделители GS";
            else if (checkPart[0] != GS)
                fault = "Отсутствует разделитель GS";
            else
                continue;
            rows[i].resize(qMax<qsizetype>(rows[i].size(), ExtendedStatus + 1));
            rows[i][Status] = "ERROR";
            rows[i][ExtendedStatus] = fault;
            faulty.add(rows[i], i);
        }
    });
    return faulty.text();
}

QString checkForPrint(GridModel &table)
{
    RowList faulty;
    widen(table, Status + 1);
    // Some producers' files bring product names in this column; the labels need them.
    const bool holdsNames = table.title(Status).startsWith("Наименование");
    table.editRows([&faulty, holdsNames](std::vector<GridModel::Row> &rows) {
        for (std::size_t i = 0; i < rows.size(); ++i) {
            GridModel::Row &row = rows[i];
            row.resize(qMax<qsizetype>(row.size(), Status + 1));
            if (!holdsNames)
                row[Status].clear();
            if (isSscc(row[Identifier])) {
                if (trimmedText(row.value(Product)) == "КМ/КИ не найден")
                    row[Product].clear();
                continue;
            }
            if (isWholeCheckPart(row[CheckPart]))
                continue;
            const qsizetype length = row[CheckPart].size();
            row[Status] = length == 54 || length == 98 ? u"ОШИБКА GS"_qs : u"ОШИБКА ДЛИНЫ КОДА"_qs;
            faulty.add(row, i);
        }
    });
    if (faulty.text().isEmpty())
        return {};
    return "ПЕЧАТЬ НЕ ВОЗМОЖНА!\r\n\r\nВ кодах  " + faulty.shortened() +
           " обнаружены ошибки\r\n"
           "Такие этикетки не будут соответствовать стандартам GS1 Data Matrix\r\n"
           "Удалите ошибочные коды (выделены красным цветом в таблице) и попробуйте рапечатать "
           "этикетки еще раз\r\n\r\n";
}

std::vector<RepeatedRow> repeatedRows(const GridModel &table, int column)
{
    std::vector<RepeatedRow> repeated;
    QHash<QString, int> firstRows;
    firstRows.reserve(table.rows());
    for (int row = 0; row < table.rows(); ++row) {
        const auto known = firstRows.size();
        int &first = firstRows[table.cell(column, row)];
        if (firstRows.size() > known)
            first = row;
        else
            repeated.push_back({row, first});
    }
    return repeated;
}

QString faultSummary(const GridModel &table)
{
    int wrong = 0;
    for (int row = 0; row < table.rows(); ++row)
        wrong += !fitsSymbol(table.cell(Identifier, row));
    QStringList faults;
    if (wrong > 0)
        faults << "Кодов с недопустимыми символами: " + QString::number(wrong);
    if (const auto repeated = repeatedRows(table, Identifier); !repeated.empty())
        faults << "Повторяющихся кодов: " + QString::number(repeated.size());
    return faults.join("    ");
}

int findRow(const GridModel &table, const QString &text, int fromRow)
{
    for (int row = fromRow; row < table.rows(); ++row) {
        const GridModel::Row &cells = table.row(row);
        for (qsizetype column = Identifier; column < cells.size(); ++column) {
            if (containsText(cells.at(column), text))
                return row;
        }
    }
    return -1;
}
