/*
 * Turns a marketplace's sheet into rows of the sales table. The layout is chosen first, by the
 * width of the sheet and then by what its titles and cells show. After that each row that seems to
 * hold a sale is read through this layout, and its code, date, price and operation are brought to
 * the spelling the table uses. Rows of titles, notes and totals are left out.
 */
#include "sales_report.h"

#include "marketplace_sheet.h"
#include "marking_code.h"
#include "money.h"
#include "sale_date.h"
#include "text.h"

#include <QHash>
#include <QRegularExpression>

#include <algorithm>
#include <limits>
#include <utility>

namespace
{
const QString sale = "Вывод из оборота";
constexpr int shortestCode = 5; ///< what is shorter is a note or a total

/// What a column of a report tells.
enum class Told { Other, Code, Receipt, Date, CashRegister, Price, Operation, Country, Currency };

// The position in the list of columns is the column of the sheet.
struct ReportLayout {
    TableSource marketplace;
    int fewest; ///< columns that the sheet has
    int most;
    QString firstTitle; ///< when it matters
    QList<Told> columns;

    // A column that the layout lacks has the index -1, for which value() gives an empty text. So
    // callers may ask any layout for anything.
    QString cell(const QStringList &row, Told told) const
    {
        return row.value(columns.indexOf(told));
    }
};

// The order matters: the layout with a first title must stand before the one of equal width
// without, which would fit its sheets too. The last entry of each marketplace takes any width and
// title, so that the search by width finds something.
const QList<ReportLayout> &reportLayouts()
{
    using enum Told;
    constexpr int any = std::numeric_limits<int>::max();
    constexpr TableSource WB = TableSource::WB;
    constexpr TableSource OZ = TableSource::OZ;
    // The first one that fits counts.
    static const QList<ReportLayout> layouts = {
        {WB, 13, any, {}, {Country, Price, Currency, Code, Other, Other, Operation, Receipt, Date}},
        {WB,
         10,
         11,
         "№ задания",
         {Other, Other, Code, Receipt, Price, Other, Other, Date, Operation, Other, Country}},
        {WB, 10, 11, {}, {Country, Price, Currency, Code, Other, Operation, Receipt, Date}},
        {WB, 9, 9, {}, {Operation, Other, Receipt, Date, CashRegister, Other, Code, Price}},
        {WB, 8, 8, {}, {Operation, Receipt, Date, CashRegister, Other, Code, Price}},
        // As this program saves its table.
        {WB,
         0,
         any,
         {},
         {Other, Code, Other, Other, Other, Receipt, Date, CashRegister, Price, Operation, Country,
          Currency}},
        // Ozon's reports tell no prices.
        {OZ, 9, 9, {}, {Date, CashRegister, Receipt, Other, Other, Other, Code}},
        {OZ,
         12,
         12,
         {},
         {Date, Other, Operation, Receipt, CashRegister, Other, Other, Other, Code}},
        {OZ,
         0,
         any,
         {},
         {Other, Code, Other, Other, Other, Receipt, Date, CashRegister, Other, Operation}},
    };
    return layouts;
}

/// Ozon's reports begin and end with lines of their own.
bool isNote(const QStringList &row)
{
    return trimmedView(row.value(0)).isEmpty() ||
           (row.value(0).contains("Период формирования отчета") && row.value(1).isEmpty());
}

// Brings the spellings of a code to one form. "(01)04601234567890(21)abc" first becomes
// "0104601234567890(21)abc"; the second bracket is then at position 16, after 2 + 14 characters,
// and becomes "21". So the first bracket has to go before the second is looked for.
MarkingCode codeIn(QString cell)
{
    static const std::pair<QString, QString> spellings[] = {
        {"{GS}", {}}, {"{FNC1}", {}}, {"_x001D_", {}}, {"\\", "\""}};
    for (const auto &[written, meant] : spellings)
        cell.replace(written, meant);
    cell = codeInCell(cell);
    if (cell.startsWith("(01)"))
        cell.replace(0, 4, "01");
    // sliced() must not start beyond the end, hence the limit for short cells.
    if (cell.sliced(std::min<qsizetype>(cell.size(), 16)).startsWith("(21)"))
        cell.replace(16, 4, "21");
    if (!cell.startsWith("01"))
        cell.prepend("01");
    return splitAfterIdentifier(cell);
}

/// Some reports put the time before the date: "10:20:30 15.03.2024".
QString dateIn(const QString &cell)
{
    // Cutting 9 characters off "10:20:30 15.03.2024" leaves "15.03.2024": the time is lost and the
    // sale is known by its day alone. "15.03.2024 10:20:30" has a dot in third place and stays
    // whole.
    return cell.size() == 19 && cell.at(2) == ':' ? cell.sliced(9) : cell;
}

// Other words than these two are kept as they were written.
QString operationIn(const QString &cell)
{
    const QString operation = trimmedText(cell);
    if (operation == "Продажа")
        return sale;
    return operation == "Возврат" ? QString("Возврат в оборот") : cell;
}

/// A missing price stays unknown: it is not 0.
QString priceIn(QString cell)
{
    if (trimmedView(cell).isEmpty())
        return {};
    // "100.5" becomes "100,5" and "100" becomes "100,00". Text that is no amount stays as it is,
    // so that the user can see it.
    cell.replace('.', ',');
    return cell.contains(',') || !toKopecks(cell) ? cell : cell + ",00";
}
/// Whether a cell has a whole code, rather than a title or a number.
bool isCode(const QString &cell)
{
    // Needs 01, 14 digits and 21 at the start. As codeIn() adds a missing 01, a cell that begins
    // with the 14 digits passes too.
    static const QRegularExpression pattern("^01\\d{14}21");
    return pattern.match(codeIn(cell).identifier).hasMatch();
}

/// What titles say that marketplaces and this program have used all along; the others change every
/// few months.
Told toldBelow(const QString &title)
{
    static const QHash<QString, Told> titles = {
        {"КИЗ", Told::Code},           {"КИ (код идентификации)", Told::Code},
        {"№ чека", Told::Receipt},     {"Дата чека", Told::Date},
        {"№ ККТ", Told::CashRegister}, {"Цена", Told::Price},
        {"Операция", Told::Operation}, {"Страна", Told::Country},
        {"Валюта", Told::Currency},
    };
    return titles.value(trimmedText(title), Told::Other);
}

/// Whether titles and contents are those of the layout: no known title stands elsewhere, and some
/// row has a code, a date and a price where they belong.
bool isConfirmed(const ReportLayout &report, const QList<QStringList> &sheet)
{
    const QStringList titles = sheet.value(0);
    for (qsizetype i = 0; i < titles.size(); ++i) {
        const Told told = toldBelow(titles.at(i));
        // A known title only speaks against a layout that has this column in another place. One
        // that doesn't have the column at all may still fit.
        if (told != Told::Other && report.columns.contains(told) && report.columns.value(i) != told)
            return false;
    }
    return std::any_of(sheet.begin(), sheet.end(), [&](const QStringList &row) {
        const QString price = report.cell(row, Told::Price);
        return isCode(report.cell(row, Told::Code)) &&
               saleTime(dateIn(report.cell(row, Told::Date))) &&
               (price.isEmpty() || toKopecks(price));
    });
}

/// Reports may have a heading above the titles.
qsizetype titleRow(const QList<QStringList> &sheet)
{
    const auto isTitle = [](const QString &cell) {
        return toldBelow(cell) != Told::Other ||
               std::any_of(reportLayouts().begin(), reportLayouts().end(),
                           [&](const ReportLayout &report) {
                               return !cell.isEmpty() && report.firstTitle == cell;
                           });
    };
    for (qsizetype row = 0; row < sheet.size(); ++row) {
        const QStringList &cells = sheet.at(row);
        if (std::any_of(cells.begin(), cells.end(), isCode))
            break;
        if (std::any_of(cells.begin(), cells.end(), isTitle))
            return row;
    }
    return 0;
}

// The widest row decides first, then the contents. A WB sheet of 8 columns with one of remarks is
// 9 wide and gets the layout for 9, which looks for codes in column 6, counted from 0, and finds
// prices. The second search ignores the width and can reach the layout for 8, with its codes in
// column 5. If none is confirmed, the one by width stays.
const ReportLayout &layoutOf(TableSource marketplace, const QList<QStringList> &sheet)
{
    qsizetype width = 0;
    for (const QStringList &row : sheet)
        width = std::max(width, row.size());
    const QString title = sheet.value(0).value(0);
    const QList<ReportLayout> &reports = reportLayouts();
    const auto mayBe = [&](const ReportLayout &report) {
        return report.marketplace == marketplace &&
               (report.firstTitle.isEmpty() || report.firstTitle == title);
    };
    // The result is used without a check, so the marketplace must be one that has layouts.
    const ReportLayout &usual =
        *std::find_if(reports.begin(), reports.end(), [&](const ReportLayout &report) {
            return mayBe(report) && width >= report.fewest && width <= report.most;
        });
    if (isConfirmed(usual, sheet))
        return usual;
    // Users write remarks into further columns.
    const auto other =
        std::find_if(reports.begin(), reports.end(), [&](const ReportLayout &report) {
            return mayBe(report) && isConfirmed(report, sheet);
        });
    return other == reports.end() ? usual : *other;
}
} // namespace

std::vector<GridModel::Row> salesOf(TableSource marketplace, const QList<QStringList> &sheet)
{
    const bool isOzon = marketplace == TableSource::OZ;
    // Rows above the titles are cut off only to choose the layout; the loop below goes through the
    // whole sheet.
    const ReportLayout &report = layoutOf(marketplace, sheet.mid(titleRow(sheet)));
    const CodeLayout &layout = codeLayout(TableContent::Sales);
    std::vector<GridModel::Row> sales;
    bool isTitle = true;
    bool isHead = true; // until the first code
    for (const QStringList &row : sheet) {
        if (isOzon && isNote(row))
            continue;
        const QString written = report.cell(row, Told::Code);
        // Once a whole code has been seen this stays false, and later rows need neither a whole
        // code nor a date to be taken, so damaged codes further down aren't lost.
        isHead = isHead && !isCode(written);
        // The first row is dropped as a title unless it has a whole code already, as in a sheet
        // without titles.
        if ((std::exchange(isTitle, false) && isHead) || written.size() < shortestCode)
            continue;
        // A damaged code stands beside the date of its sale.
        if (isHead && !saleTime(dateIn(report.cell(row, Told::Date))))
            continue;
        const MarkingCode code = codeIn(written);
        CodeFacts facts;
        facts.identifier = code.identifier;
        // For Ozon the check part is dropped and the price is a fixed 0,00, while a missing price
        // from WB stays empty.
        facts.checkPart = isOzon ? QString() : code.checkPart;
        facts.receiptNumber = report.cell(row, Told::Receipt);
        facts.receiptDate = dateIn(report.cell(row, Told::Date));
        facts.cashRegister = report.cell(row, Told::CashRegister);
        facts.price = isOzon ? QString("0,00") : priceIn(report.cell(row, Told::Price));
        facts.operation = operationIn(report.cell(row, Told::Operation));
        // Some layouts of Ozon have no column for the operation; their rows count as sales.
        if (isOzon && facts.operation.isEmpty())
            facts.operation = sale;
        facts.country = report.cell(row, Told::Country);
        facts.currency = report.cell(row, Told::Currency);
        setFacts(sales.emplace_back(), layout, facts);
    }
    return sales;
}
