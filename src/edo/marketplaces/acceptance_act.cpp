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

QString codeInAct(const QString &cell)
{
    const QString code = codeInCell(trimmedText(cell));
    return code.first(std::min(code.size(), IdentifierLength));
}

/// Where the boxes stand: acts differ in what lies between them and the codes. -1 when there are
/// none.
int boxColumn(const MarketplaceSheet &sheet, const QList<QStringList> &rows)
{
    qsizetype width = 0;
    for (const QStringList &row : rows)
        width = std::max(width, row.size());
    const auto hasBoxes = [&](int column) {
        return std::any_of(
            rows.begin() + sheet.codeRow + 1, rows.end(),
            [column](const QStringList &row) { return !boxIn(row.value(column)).isEmpty(); });
    };
    // Behind the codes first; the last that is asked about stands right before them.
    for (int i = 1; i < width; ++i) {
        const int column = int((sheet.codeColumn + i) % width);
        if (hasBoxes(column))
            return column;
    }
    return -1;
}

/// Neither the line of column numbers below the titles, nor sums and signatures at the end.
bool tellsGoods(const QStringList &row)
{
    const QString &name = row.value(ActColumn::Name);
    return toInteger(trimmedText(row.value(ActColumn::Number))) &&
           std::any_of(name.begin(), name.end(), [](QChar sign) { return sign.isLetter(); });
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
    const int box = boxColumn(sheet, rows);
    const CodeLayout &layout = codeLayout(TableContent::Act);

    for (const QStringList &row : rows.sliced(sheet.codeRow + 1)) {
        CodeFacts facts;
        facts.identifier = codeInAct(row.value(sheet.codeColumn));
        if (trimmedView(row.value(ActColumn::Number)).isEmpty())
            continue;
        if (facts.identifier.contains("#wi01;")) {
            ++goods.unmarked;
            continue;
        }
        if (facts.identifier.size() < SsccLength)
            facts.identifier = boxIn(row.value(box));
        if (facts.identifier.isEmpty()) {
            if (tellsGoods(row))
                goods.withoutCode << *toInteger(trimmedText(row.value(ActColumn::Number)));
            continue;
        }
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
