#include "sales_report.h"

#include "marking_code.h"
#include "text.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace
{
const QString sale = "Вывод из оборота";
constexpr int shortestCode = 5; ///< what is shorter is a note or a total

/// Where a report has what; -1 is nowhere.
struct ReportColumns {
    TableSource marketplace;
    int fewest; ///< columns that the sheet has
    int most;
    QString firstTitle; ///< when it matters
    int code;
    int receipt;
    int date;
    int cashRegister;
    int price;
    int operation;
    int country;
    int currency;
};
constexpr int any = std::numeric_limits<int>::max();

/// The first one that fits counts.
const QList<ReportColumns> reports = {
    {TableSource::WB, 13, any, {}, 3, 7, 8, -1, 1, 6, 0, 2},
    {TableSource::WB, 10, 11, "№ задания", 2, 3, 7, -1, 4, 8, 10, -1},
    {TableSource::WB, 10, 11, {}, 3, 6, 7, -1, 1, 5, 0, 2},
    {TableSource::WB, 9, 9, {}, 6, 2, 3, 4, 7, 0, -1, -1},
    {TableSource::WB, 8, 8, {}, 5, 1, 2, 3, 6, 0, -1, -1},
    // As this program saves its table.
    {TableSource::WB, 0, any, {}, 1, 5, 6, 7, 8, 9, 10, 11},
    // Ozon's reports tell no prices.
    {TableSource::OZ, 9, 9, {}, 6, 2, 0, 1, -1, -1, -1, -1},
    {TableSource::OZ, 12, 12, {}, 8, 3, 0, 4, -1, 2, -1, -1},
    {TableSource::OZ, 0, any, {}, 1, 5, 6, 7, -1, 9, -1, -1},
};

const ReportColumns &columnsOf(TableSource marketplace, const QList<QStringList> &sheet)
{
    qsizetype width = 0;
    for (const QStringList &row : sheet)
        width = std::max(width, row.size());
    const QString title = sheet.value(0).value(0);
    return *std::find_if(reports.begin(), reports.end(), [&](const ReportColumns &report) {
        return report.marketplace == marketplace && width >= report.fewest &&
               width <= report.most && (report.firstTitle.isEmpty() || report.firstTitle == title);
    });
}

/// Ozon's reports begin and end with lines of their own.
bool isNote(const QStringList &row)
{
    return trimmedView(row.value(0)).isEmpty() ||
           (row.value(0).contains("Период формирования отчета") && row.value(1).isEmpty());
}

MarkingCode codeIn(QString cell)
{
    static const std::pair<QString, QString> spellings[] = {
        {"{GS}", {}}, {"{FNC1}", {}}, {"_x001D_", {}},
        {"\\", "\""}, {"&#39;", "'"}, {"&#34;", "\""},
    };
    for (const auto &[written, meant] : spellings)
        cell.replace(written, meant);
    if (cell.startsWith("(01)"))
        cell.replace(0, 4, "01");
    if (cell.sliced(std::min<qsizetype>(cell.size(), 16)).startsWith("(21)"))
        cell.replace(16, 4, "21");
    if (!cell.startsWith("01"))
        cell.prepend("01");
    return splitAfterIdentifier(cell);
}

/// Some reports put the time before the date: "10:20:30 15.03.2024".
QString dateIn(const QString &cell)
{
    return cell.size() == 19 && cell.at(2) == ':' ? cell.sliced(9) : cell;
}

QString operationIn(const QString &cell)
{
    const QString operation = trimmedText(cell);
    if (operation == "Продажа")
        return sale;
    return operation == "Возврат" ? QString("Возврат в оборот") : cell;
}

QString priceIn(QString cell)
{
    if (cell.isEmpty())
        return "0,00";
    cell.replace('.', ',');
    return cell.contains(',') ? cell : cell + ",00";
}
} // namespace

std::vector<GridModel::Row> salesOf(TableSource marketplace, const QList<QStringList> &sheet)
{
    const bool isOzon = marketplace == TableSource::OZ;
    const ReportColumns &columns = columnsOf(marketplace, sheet);
    const CodeLayout &layout = codeLayout(TableContent::Sales);
    const int country = int(layout.size()) - 2;
    std::vector<GridModel::Row> sales;
    bool isTitle = true;
    for (const QStringList &row : sheet) {
        if (isOzon && isNote(row))
            continue;
        if (std::exchange(isTitle, false) || row.value(columns.code).size() < shortestCode)
            continue;
        const MarkingCode code = codeIn(row.value(columns.code));
        CodeFacts facts;
        facts.identifier = code.identifier;
        facts.checkPart = isOzon ? QString() : code.checkPart;
        facts.receiptNumber = row.value(columns.receipt);
        facts.receiptDate = dateIn(row.value(columns.date));
        facts.cashRegister = row.value(columns.cashRegister);
        facts.price = isOzon ? QString("0,00") : priceIn(row.value(columns.price));
        facts.operation = operationIn(row.value(columns.operation));
        if (isOzon && facts.operation.isEmpty())
            facts.operation = sale;
        GridModel::Row shown;
        setFacts(shown, layout, facts);
        GridModel::put(shown, country, row.value(columns.country));
        GridModel::put(shown, country + 1, row.value(columns.currency));
        sales.push_back(std::move(shown));
    }
    return sales;
}
