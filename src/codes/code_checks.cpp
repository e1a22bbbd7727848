/*
 * Finds faults in marking codes, writes them into the table's rows, and answers questions that
 * printing and searching ask of the codes. The checks that mark rows work in two passes: they walk
 * the rows and collect Fault entries, then hand these to markRows(), which fills the columns and
 * returns the row numbers for the message. The functions that take a const table only read it.
 * Rows are counted from 0 in the code, while messages show the number that stands in the row.
 */
#include "code_checks.h"

#include "code_field.h"
#include "code_statuses.h"
#include "marking_code.h"
#include "money.h"
#include "text.h"

#include <QHash>

#include <algorithm>

namespace
{

/// The numbers of the rows with faults, as messages name them.
class RowList
{
public:
    void add(const QStringList &row, std::size_t index)
    {
        // A row without a number is named by its position counted from 1, so index 4 gives "5, ".
        const QString shown = row.value(CodeTable::Number);
        m_text += (shown.isEmpty() ? QString::number(index + 1) : shown) + ", ";
        ++m_count;
    }

    const QString &text() const { return m_text; }

    QString shortened() const
    {
        // Rows 1 to 14 make 47 characters and are shown whole. Rows 1 to 20 make 71, so the text
        // is cut behind "15" and the total of 20 follows. With longer numbers the cut can fall
        // within one.
        if (m_text.size() <= 50)
            return m_text;
        return m_text.first(49) + " ... и других (всего " + QString::number(m_count) + ")";
    }

private:
    QString m_text;
    // Counted apart, since a shortened text no longer tells how many rows it had.
    int m_count = 0;
};

struct Fault {
    std::size_t row;
    QString status;
    QString explanation;
};

/// Writes the faults into their rows and lists these. Without any the table gets no column for
/// them.
RowList markRows(CodeTable &table, const std::vector<Fault> &faults)
{
    RowList faulty;
    if (faults.empty())
        return faulty;
    const GridModel::OneChange change(table);
    // The columns are settled before the edit begins, because the lambda below writes by their
    // indexes.
    const int status = table.needColumn(&CodeFacts::status);
    // The first fault speaks for the whole list: a check gives either all of its faults an
    // explanation or none of them.
    const bool areExplained = !faults.front().explanation.isEmpty();
    const int explanation = areExplained ? table.needColumn(&CodeFacts::extendedStatus) : -1;
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (const Fault &fault : faults) {
            GridModel::put(rows[fault.row], status, fault.status);
            GridModel::put(rows[fault.row], explanation, fault.explanation);
            faulty.add(rows[fault.row], fault.row);
        }
    });
    return faulty;
}
} // namespace

bool isWholeCheckPart(QStringView checkPart)
{
    // The size is tested first, so that the indexes 0 and 7 exist. Six characters stand between
    // the two separators.
    return (checkPart.size() == 54 || checkPart.size() == 98) && checkPart[0] == GS &&
           checkPart[7] == GS;
}

bool fitsSymbol(QStringView identifier)
{
    // True for an empty identifier too, so a row without one is not reported for bad characters.
    return std::all_of(identifier.begin(), identifier.end(), isGs1Character);
}

QString CheckKodSymbols(CodeTable &table)
{
    std::vector<Fault> faults;
    for (int row = 0; row < table.rows(); ++row) {
        if (!fitsSymbol(table.text(row, CodeTable::Identifier)))
            faults.push_back({std::size_t(row), CodeStatus::Error, {}});
    }
    // Rows that pass keep the status they had, since markRows() writes only into rows with a
    // fault.
    return markRows(table, faults).text();
}

QString CheckCryptoTail(CodeTable &table)
{
    std::vector<Fault> faults;
    const int checkParts = table.column(&CodeFacts::checkPart);
    for (int row = 0; row < table.rows(); ++row) {
        const QString checkPart = table.text(row, checkParts);
        // The order of the tests matters: the empty text goes first because checkPart[0] needs a
        // character, and index 7 is read only when there are more than 8.
        QString fault;
        if (checkPart.isEmpty())
            fault = "Отсутствует \"криптохвост\"";
        else if (checkPart.size() > 8 && checkPart[7] != GS)
            fault = "Отсутствуют разделители GS";
        else if (checkPart[0] != GS)
            fault = "Отсутствует разделитель GS";
        else
            continue;
        faults.push_back({std::size_t(row), CodeStatus::Error, fault});
    }
    return markRows(table, faults).text();
}

// Both ends of the range are included. The range {0, -1} of an empty table runs no loop and gives
// an empty text.
QString checkForPrint(CodeTable &table, CodeTable::RowRange range)
{
    const int checkParts = table.column(&CodeFacts::checkPart);
    const int status = table.column(&CodeFacts::status);
    const int product = table.column(&CodeFacts::productName);
    std::vector<Fault> faults;
    // Lives until the return, so that it also spans what markRows() writes.
    const GridModel::OneChange change(table);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (int i = range.first; i <= range.last; ++i) {
            GridModel::Row &row = rows[std::size_t(i)];
            // Takes away the mark of an earlier check, as the row may have been put right since.
            GridModel::put(row, status, {});
            if (trimmedText(row.value(product)) == "КМ/КИ не найден")
                GridModel::put(row, product, {});
            // Package codes are not held to the lengths and separators below.
            if (isPackageCode(row.value(CodeTable::Identifier)))
                continue;
            const QString checkPart = row.value(checkParts);
            // A separator of columns may have stuck to it.
            const bool isTooLong = row.value(CodeTable::Identifier).size() > IdentifierLength;
            if (!isTooLong && isWholeCheckPart(checkPart))
                continue;
            // A check part of 54 characters without a separator at index 7 gives WrongSeparator,
            // one of 60 gives WrongLength. An identifier that is too long gives WrongLength
            // whatever its check part is.
            const bool hasLength = !isTooLong && (checkPart.size() == 54 || checkPart.size() == 98);
            // Faults are only collected here, because markRows() may have to add a column and
            // opens an edit of its own. It runs after this edit is over.
            faults.push_back({std::size_t(i),
                              hasLength ? CodeStatus::WrongSeparator : CodeStatus::WrongLength,
                              {}});
        }
    });
    if (faults.empty())
        return {};
    return "ПЕЧАТЬ НЕ ВОЗМОЖНА!\r\n\r\nВ кодах  " + markRows(table, faults).shortened() +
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
        // operator[] inserts a missing text, so a hash that has grown means a new one. The value
        // can't tell, as a fresh 0 looks like row 0. The texts A, B, A, A give {2, 0} and {3, 0}.
        const auto known = firstRows.size();
        int &first = firstRows[table.text(row, column)];
        if (firstRows.size() > known)
            first = row;
        else
            repeated.push_back({row, first});
    }
    return repeated;
}

bool hasPrices(const CodeTable &table)
{
    const CodeLayout layout = table.layout();
    for (int column = 0; column < layout.size(); ++column) {
        const CodeColumn &own = layout.at(column);
        // A column without a fact is known by its title alone, in capitals or not.
        const bool isUsers = !own.fact && own.title.startsWith("цена", Qt::CaseInsensitive);
        if (own.fact != &CodeFacts::price && !isUsers)
            continue;
        for (int row = 0; row < table.rows(); ++row) {
            // A cell that can't be read as an amount counts as 0, and 0 is no price.
            if (toKopecks(table.text(row, column)).value_or(0) > 0)
                return true;
        }
    }
    return false;
}

QString faultSummary(const GridModel &table)
{
    int wrong = 0;
    for (int row = 0; row < table.rows(); ++row)
        wrong += !fitsSymbol(table.text(row, CodeTable::Identifier));
    QStringList faults;
    if (wrong > 0)
        faults << "Кодов с недопустимыми символами: " + QString::number(wrong);
    // Counts the repetitions, not the texts: three equal codes give 2.
    if (const auto repeated = repeatedRows(table, CodeTable::Identifier); !repeated.empty())
        faults << "Повторяющихся кодов: " + QString::number(repeated.size());
    return faults.join("    ");
}

int findRow(const GridModel &table, const QString &text, int fromRow)
{
    for (int row = fromRow; row < table.rows(); ++row) {
        const GridModel::Row &cells = table.row(row);
        // Starts behind the number, or a search for "12" would stop at the row numbered 12.
        for (qsizetype column = CodeTable::Identifier; column < cells.size(); ++column) {
            if (containsText(cells.at(column), text))
                return row;
        }
    }
    return -1;
}

int findScannedCode(const GridModel &table, const QString &scanned)
{
    constexpr qsizetype gtinPart = 18; // with the sign of the serial number
    QString text = withWrittenSeparators(trimmedText(scanned));
    if (text.startsWith(u'('))
        text = withoutBrackets(text);
    // A view, so the text must not change from here on.
    const QStringView code = withoutMarker(text);
    if (const QString sscc = toSscc20(code); !sscc.isEmpty())
        return findRow(table, sscc.last(SsccLength), 0); // listed with its "00" or without
    for (int row = 0; row < table.rows(); ++row) {
        const QString &identifier = table.row(row).value(CodeTable::Identifier);
        // A scan goes on with its check part, so the listed identifier has to be its beginning. An
        // empty identifier would begin any scan, and a bare GTIN part any code of that product,
        // hence the minimum length.
        if (identifier.size() > gtinPart && code.startsWith(identifier))
            return row;
    }
    return -1;
}
