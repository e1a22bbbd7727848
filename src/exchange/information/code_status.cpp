#include "code_status.h"

#include "code_information.h"
#include "code_table.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "text.h"

#include <QHash>

#include <optional>

namespace
{
void put(GridModel::Row &row, int column, const QString &text)
{
    if (row.size() <= column)
        row.resize(column + 1);
    row[column] = text;
}

/// Finds the rows that the answer speaks of.
class AskedRows
{
public:
    AskedRows(const CodeTable &table, int first, int last)
        : m_table(table)
        , m_first(first)
        , m_last(last)
    {
        for (int row = first; row <= last; ++row) {
            const QString identifier = trimmedText(table.cell(CodeTable::Identifier, row));
            if (identifier.isEmpty())
                continue;
            m_identifiers << identifier;
            if (!m_rows.contains(identifier))
                m_rows.insert(identifier, row);
        }
    }

    const QStringList &identifiers() const { return m_identifiers; }

    /// The first row with the element's code. The service may have left off the end of a longer
    /// one.
    std::optional<int> rowOf(const Json &cisInfo) const
    {
        QString code = textOf(cisInfo, "cis");
        if (code.isEmpty())
            code = textOf(cisInfo, "requestedCis");
        if (const auto found = m_rows.constFind(code); found != m_rows.constEnd())
            return *found;
        for (int row = m_first; row <= m_last; ++row) {
            if (containsText(m_table.cell(CodeTable::Identifier, row), code))
                return row;
        }
        return {};
    }

private:
    const CodeTable &m_table;
    int m_first;
    int m_last;
    QStringList m_identifiers;
    QHash<QString, int> m_rows;
};

QString extendedStatus(const Json &info)
{
    const QString status = textOf(info, "status");
    const QString reason = textOf(info, "withdrawReason");
    if (!reason.isEmpty() && (status == "RETIRED" || status == "WRITTEN_OFF"))
        return LK_Prichina(reason);
    const QString parent = textOf(info, "parent");
    if (parent.size() == 25)
        return "УПАКОВАН! ATK=" + parent;
    if (!parent.isEmpty())
        return "УПАКОВАН! КИТУ=" + parent;
    return StatusExKM(textOf(info, "statusEx"));
}

void fillRow(GridModel::Row &row, const Json &element)
{
    const Json &info = memberOf(element, "cisInfo");
    const auto text = [&info](const char *member) { return textOf(info, member); };
    const QString error = textOf(element, "errorMessage");
    const QString packageType = text("packageType");

    put(row, 5, error.isEmpty() ? text("productName") : error);
    put(row, 6, text("brand"));
    put(row, 7, text("gtin"));
    put(row, 8, EmissionType(text("emissionType")));
    put(row, 9, text("turnoverType"));
    put(row, 10, packageType.isEmpty() ? QString() : PackageTypeKM(packageType));
    put(row, 11, text("ownerName"));
    put(row, 12, text("ownerInn"));
    put(row, 13, text("producerName"));
    put(row, 14, text("producerInn"));
    put(row, 15, ApiDateToText(text("emissionDate")));
    put(row, 16, text("tnVedEaes"));
    const Json &permits = memberOf(info, "certDoc");
    if (permits.is_array() && !permits.empty()) {
        put(row, 17, CertDocType(textOf(permits.front(), "type")));
        put(row, 18, textOf(permits.front(), "number"));
        put(row, 19, ApiDateToText(textOf(permits.front(), "date")));
    }
    put(row, 20, text("productGroup"));
    put(row, 21, ApiDateToText(text("expirationDate")));
    const Json &children = memberOf(info, "child");
    if (children.is_array() && !children.empty())
        put(row, 22, QString::number(children.size()));
}

/// The columns from 5 to 9 are the marketplace's own.
void fillMarketplaceRow(GridModel::Row &row, const Json &info)
{
    if (!textOf(info, "parent").isEmpty())
        put(row, CodeTable::ExtendedStatus, "УПАКОВАН");
    put(row, 10, textOf(info, "ownerInn"));
    put(row, 11, textOf(info, "productName"));
    put(row, 12, textOf(info, "productGroup"));
    put(row, 13, textOf(info, "agentInn"));
}

void showStatuses(CodeTable &table, const AskedRows &asked, const Json &results)
{
    const GridModel::OneChange change(table);
    const bool marketplace = isMarketplace(table.SourceKind());
    table.setColumns(marketplace ? 14 : 23);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (const Json &element : results) {
            const Json &info = memberOf(element, "cisInfo");
            const std::optional<int> found = asked.rowOf(info);
            if (!found)
                continue;
            GridModel::Row &row = rows[std::size_t(*found)];
            put(row, CodeTable::Status, StatusKM(textOf(info, "status")));
            put(row, CodeTable::ExtendedStatus, extendedStatus(info));
            if (marketplace)
                fillMarketplaceRow(row, info);
            else
                fillRow(row, element);
        }
    });
}

void showErrors(CodeTable &table, const AskedRows &asked, const Json &results, bool isWholeTable)
{
    const GridModel::OneChange change(table);
    // What was learned of other rows stays, and so do a marketplace's own columns.
    const int columns = CodeTable::ExtendedStatus + 1;
    table.setColumns(isWholeTable && !isMarketplace(table.SourceKind())
                         ? columns
                         : std::max(table.columns(), columns));
    table.setTitle(CodeTable::Status, "Статус");
    table.setTitle(CodeTable::ExtendedStatus, "Описание ошибки");
    for (const Json &element : results) {
        const Json &info = memberOf(element, "cisInfo");
        if (const std::optional<int> row = asked.rowOf(info)) {
            table.setCell(CodeTable::Status, *row, "ERROR");
            table.setCell(CodeTable::ExtendedStatus, *row,
                          textOf(element, "errorMessage") + " " + textOf(info, "productGroup"));
        }
    }
}
} // namespace

RangeStatus InfoRangeCISTrueApi(OperatorExchange &exchange, CodeTable &table, int firstRow,
                                int lastRow)
{
    const AskedRows asked(table, firstRow, lastRow);
    const HttpReply reply = GetInfoCIS(exchange, asked.identifiers());
    RangeStatus status;
    status.code = reply.code;
    if (reply.code == 0)
        return status;
    if (reply.code == 200 && reply.body.isEmpty()) {
        status.code = RangeStatus::EmptyAnswer;
        return status;
    }

    const Json answer = readAnswer(reply);
    const bool hasResults = answer.is_array() && !answer.empty();
    if (reply.code == 200) {
        status.isFilled = hasResults;
        if (hasResults)
            showStatuses(table, asked, answer);
        else
            status.code = RangeStatus::NoResults;
        return status;
    }

    const QString reason = textOf(answer, "error_message");
    if (!reason.isEmpty())
        status.message = "Ошибка (" + QString::number(reply.code) + "): " + reason;
    else if (hasResults)
        showErrors(table, asked, answer, firstRow == 0 && lastRow == table.rows() - 1);
    return status;
}
