#include "marketplace_sheet.h"

#include "marketplace_buyers.h"

#include <functional>
#include <utility>

namespace
{
constexpr int headRows = 13; ///< a sheet without more rows is a short report of sales

struct Place {
    int row = -1;
    int column = -1;

    explicit operator bool() const { return row >= 0; }
};

Place findInHead(const QList<QStringList> &rows, const std::function<bool(const QString &)> &fits)
{
    for (int row = 0; row < std::min<qsizetype>(rows.size(), headRows); ++row) {
        for (int column = 0; column < rows.at(row).size(); ++column) {
            if (fits(rows.at(row).at(column)))
                return {row, column};
        }
    }
    return {};
}

Place findText(const QList<QStringList> &rows, const QString &text)
{
    return findInHead(rows, [&](const QString &cell) { return cell.contains(text); });
}
} // namespace

MarketplaceSheet marketplaceSheet(const QList<QStringList> &rows)
{
    MarketplaceSheet sheet;
    if (rows.size() < headRows)
        return sheet;
    for (const QString &inn : {QString("7721546864"), QString("9714053621")}) {
        if (findText(rows, inn))
            sheet.buyerInn = inn;
    }
    const Place act = findText(rows, "Акт приемки товара");
    const Place codes =
        findInHead(rows, [](const QString &cell) { return cell.startsWith("КИЗ"); });
    if (act && codes && !sheet.buyerInn.isEmpty()) {
        sheet.kind = MarketplaceSheet::Kind::AcceptanceAct;
        sheet.titleRow = act.row;
        sheet.titleColumn = act.column;
        sheet.codeRow = codes.row;
        sheet.codeColumn = codes.column;
        return sheet;
    }
    const Place notice = findText(rows, "УВЕДОМЛЕНИЕ О ВЫКУПЕ");
    const Place header = findText(rows, "Сумма выкупа");
    const bool hasTotal = std::any_of(rows.begin(), rows.end(), [](const QStringList &row) {
        return row.value(0).contains("Итого:");
    });
    if (notice && header && hasTotal) {
        sheet.kind = MarketplaceSheet::Kind::BuyoutNotice;
        sheet.titleRow = notice.row;
        sheet.titleColumn = notice.column;
        sheet.headerRow = header.row;
    }
    return sheet;
}

QString codeInCell(QString cell)
{
    // The ampersand comes last, or what it gives would be taken for another of them.
    static const std::pair<QString, QString> spellings[] = {
        {"&lt;", "<"},   {"&#60;", "<"},  {"&gt;", ">"},    {"&#62;", ">"}, {"&#39;", "'"},
        {"&apos;", "'"}, {"&#34;", "\""}, {"&quot;", "\""}, {"&#38;", "&"}, {"&amp;", "&"},
    };
    for (const auto &[written, meant] : spellings)
        cell.replace(written, meant);
    return cell;
}
