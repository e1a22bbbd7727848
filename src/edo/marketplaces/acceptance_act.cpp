#include "acceptance_act.h"

#include "marketplace_sheet.h"
#include "marking_code.h"
#include "text.h"

#include <QRegularExpression>

namespace
{
/// What stands in all acts alike; the codes follow.
struct ActColumn {
    enum { Number, Name, Barcode = 3, Article, Size };
};

/// The title reads "Акт приемки товара № 12".
QString numberIn(const QString &title)
{
    const qsizetype sign = title.indexOf(u'№');
    return sign < 0 ? QString("1") : trimmedText(title.sliced(sign + 1));
}

/// The date stands in the row below the title, as 15.03.2024 or with the day in quotes. Invalid
/// when it can't be read.
QDate dateIn(const QStringList &row)
{
    static const QRegularExpression pattern(R"((\d{1,2})\D+(\d{1,2})\D+(\d{4}))");
    QDate date;
    for (QString cell : row) {
        const QRegularExpressionMatch match = pattern.match(cell.remove("&#34;"));
        if (match.hasMatch())
            date = QDate(match.captured(3).toInt(), match.captured(2).toInt(),
                         match.captured(1).toInt());
    }
    return date;
}

/// A box in place of a code: "(00)" or "00" and the 18 digits.
QString boxIn(const QString &cell)
{
    QString box = trimmedText(cell);
    if (box.startsWith("(00)"))
        box.replace(0, 4, "00");
    if (box.size() == SsccLength + 2 && box.startsWith("00"))
        box.remove(0, 2);
    return box.size() == SsccLength ? box : QString();
}

QString codeIn(const QString &cell)
{
    const QString code = codeInCell(trimmedText(cell));
    return code.first(std::min(code.size(), IdentifierLength));
}
/// Where the title is missing the width tells: wider acts have the box and the quantity apart.
int quantityColumn(const MarketplaceSheet &sheet, const QList<QStringList> &rows)
{
    const QStringList &titles = rows.at(sheet.codeRow);
    for (int column = sheet.codeColumn + 1; column < titles.size(); ++column) {
        if (trimmedView(titles.at(column)).startsWith(u"Кол"))
            return column;
    }
    qsizetype width = 0;
    for (const QStringList &row : rows)
        width = std::max(width, row.size());
    return sheet.codeColumn + (width == 9 ? 1 : 2);
}
} // namespace

AcceptedGoods acceptedGoods(const MarketplaceSheet &sheet, const QList<QStringList> &rows)
{
    AcceptedGoods goods;
    goods.act = {.number = numberIn(rows.at(sheet.titleRow).at(sheet.titleColumn)),
                 .date = dateIn(rows.value(sheet.titleRow + 1))};
    const int quantity = quantityColumn(sheet, rows);
    const CodeLayout &layout = codeLayout(TableContent::Act);

    for (const QStringList &row : rows.sliced(sheet.codeRow + 1)) {
        CodeFacts facts;
        facts.identifier = codeIn(row.value(sheet.codeColumn));
        if (facts.identifier.isEmpty())
            facts.identifier = boxIn(row.value(sheet.codeColumn + 1));
        if (trimmedView(row.value(ActColumn::Number)).isEmpty())
            continue;
        if (facts.identifier.contains("#wi01;")) {
            ++goods.unmarked;
            continue;
        }
        // A line of column numbers may follow the titles.
        if (facts.identifier.size() < SsccLength)
            continue;
        goods.act.listsBoxes = goods.act.listsBoxes || facts.identifier.size() == SsccLength;
        facts.actName = row.value(ActColumn::Name);
        facts.barcode = row.value(ActColumn::Barcode);
        facts.article = row.value(ActColumn::Article);
        facts.size = row.value(ActColumn::Size);
        facts.contentCount = row.value(quantity);
        goods.rows.emplace_back();
        setFacts(goods.rows.back(), layout, facts);
    }
    return goods;
}
