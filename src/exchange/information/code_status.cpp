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
            const QString identifier = trimmedText(table.text(row, CodeTable::Identifier));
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
            if (containsText(m_table.text(row, CodeTable::Identifier), code))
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

void readProduct(CodeFacts &facts, const Json &element)
{
    const Json &info = memberOf(element, "cisInfo");
    const auto text = [&info](const char *member) { return textOf(info, member); };
    const QString error = textOf(element, "errorMessage");
    const QString packageType = text("packageType");

    facts.productName = error.isEmpty() ? text("productName") : error;
    facts.brand = text("brand");
    facts.gtin = text("gtin");
    facts.emissionType = EmissionType(text("emissionType"));
    facts.turnoverType = text("turnoverType");
    facts.packageType = packageType.isEmpty() ? QString() : PackageTypeKM(packageType);
    facts.ownerName = text("ownerName");
    facts.ownerInn = text("ownerInn");
    facts.producerName = text("producerName");
    facts.producerInn = text("producerInn");
    facts.emissionDate = ApiDateToText(text("emissionDate"));
    facts.customsCode = text("tnVedEaes");
    const Json &permits = memberOf(info, "certDoc");
    if (permits.is_array() && !permits.empty()) {
        facts.permitKind = CertDocType(textOf(permits.front(), "type"));
        facts.permitNumber = textOf(permits.front(), "number");
        facts.permitDate = ApiDateToText(textOf(permits.front(), "date"));
    }
    facts.productGroup = text("productGroup");
    facts.expirationDate = ApiDateToText(text("expirationDate"));
    const Json &children = memberOf(info, "child");
    if (children.is_array() && !children.empty())
        facts.contentCount = QString::number(children.size());
}

/// What else there is would hide what the marketplace tells.
void readSoldProduct(CodeFacts &facts, const Json &info)
{
    if (!textOf(info, "parent").isEmpty())
        facts.extendedStatus = "УПАКОВАН";
    facts.ownerInn = textOf(info, "ownerInn");
    facts.productName = textOf(info, "productName");
    facts.productGroup = textOf(info, "productGroup");
    facts.agentInn = textOf(info, "agentInn");
}

void showStatuses(CodeTable &table, const AskedRows &asked, const Json &results)
{
    const GridModel::OneChange change(table);
    const bool marketplace = isMarketplace(table.SourceKind());
    table.setDetails(codeLayout(marketplace ? TableContent::CheckedSales : TableContent::Statuses));
    const CodeLayout layout = table.layout();
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (const Json &element : results) {
            const Json &info = memberOf(element, "cisInfo");
            const std::optional<int> found = asked.rowOf(info);
            if (!found)
                continue;
            GridModel::Row &row = rows[std::size_t(*found)];
            CodeFacts facts = factsOf(layout, row);
            facts.status = StatusKM(textOf(info, "status"));
            facts.extendedStatus = extendedStatus(info);
            if (marketplace)
                readSoldProduct(facts, info);
            else
                readProduct(facts, element);
            setFacts(row, layout, facts);
        }
    });
}

void showErrors(CodeTable &table, const AskedRows &asked, const Json &results)
{
    const GridModel::OneChange change(table);
    const int status = table.needColumn(&CodeFacts::status);
    const int explanation = table.needColumn(&CodeFacts::extendedStatus);
    table.setTitle(status, "Статус");
    table.setTitle(explanation, "Описание ошибки");
    for (const Json &element : results) {
        const Json &info = memberOf(element, "cisInfo");
        if (const std::optional<int> row = asked.rowOf(info)) {
            table.setText(*row, status, "ERROR");
            table.setText(*row, explanation,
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
        showErrors(table, asked, answer);
    return status;
}
