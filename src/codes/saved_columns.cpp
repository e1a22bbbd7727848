#include "saved_columns.h"

#include "marking_code.h"

#include <QSet>

#include <algorithm>

namespace
{
constexpr qsizetype firstDetail = 3;
constexpr int identifierColumn = 1;

/// Columns that may stand anywhere: nobody else has titles like these.
const CodeColumn *unmistakable(const QString &title)
{
    for (const Fact fact : {&CodeFacts::mark, &CodeFacts::checkPart, &CodeFacts::packageCheckPart,
                            &CodeFacts::extendedStatus}) {
        if (const CodeColumn &column = columnFor(fact); column.title == title)
            return &column;
    }
    return nullptr;
}

/// They come between other columns, and speak neither for a group nor against it.
bool isInserted(const QString &title)
{
    const CodeColumn *column = unmistakable(title);
    return column && column->fact != &CodeFacts::extendedStatus;
}

CodeLayout firstColumns(const QStringList &titles)
{
    const QString &code = titles.value(identifierColumn);
    const QString &third = titles.value(identifierColumn + 1);
    const auto has = [&](TableContent content) {
        const CodeLayout &own = codeLayout(content);
        return code == own.at(identifierColumn).title &&
               third == own.value(identifierColumn + 1).title;
    };
    // Each kind of package has a title of its own.
    const TableContent content =
        third.contains("упаковк", Qt::CaseInsensitive) ? TableContent::Packages
        : has(TableContent::Receipts)                  ? TableContent::Receipts
        : code == codeLayout(TableContent::Gtins).at(identifierColumn).title ? TableContent::Gtins
                                                                             : TableContent::Codes;
    CodeLayout layout = codeLayout(content).first(firstDetail);
    if (const CodeColumn *own = unmistakable(third); own && content == TableContent::Codes)
        layout.last() = *own; // a list of packages has no check parts
    return layout.first(std::min(firstDetail, titles.size()));
}

bool hasTitle(const CodeColumn &column, const QString &title)
{
    return column.title == title || (column.fact == &CodeFacts::extendedStatus &&
                                     (title == ErrorsTitle || title == ProcessingTitle));
}

/// How many titles stand where the group has them; 0 when one speaks against it.
int titlesInPlace(const CodeLayout &group, const QStringList &titles)
{
    int count = 0;
    for (qsizetype i = 0; i < std::min(group.size(), titles.size()); ++i) {
        const CodeColumn &own = group.at(i);
        const bool isOpen = own.title.isEmpty() && own.isAnswer; // a list's titles stand there
        // Columns that had nothing to show were saved without a title.
        if (titles.at(i).isEmpty() || isInserted(titles.at(i)) || isOpen)
            continue;
        if (!hasTitle(own, titles.at(i)))
            return 0;
        ++count;
    }
    return count;
}

struct Group {
    CodeLayout columns = {};
    int titles = 0;
    bool hasAttributes = false; ///< of the catalogue, as many as the cards have
};

Group groupWith(const QStringList &titles, const CodeLayout &firstColumns, bool isFirst)
{
    Group best;
    const auto consider = [&](const CodeLayout &details, bool hasAttributes) {
        if (const int count = titlesInPlace(details, titles); count > best.titles)
            best = {details, count, hasAttributes};
    };
    for (int i = 0; i < tableContents; ++i) {
        const auto content = TableContent(i);
        const CodeLayout &layout = codeLayout(content);
        if (layout.size() <= firstDetail)
            continue;
        const CodeLayout details = layout.sliced(firstDetail);
        if (isFirst && layout.at(firstDetail - 1).fact == firstColumns.last().fact)
            consider(details, hasCatalogueAttributes(content));
        CodeLayout answers;
        std::copy_if(details.begin(), details.end(), std::back_inserter(answers),
                     [](const CodeColumn &column) { return column.isAnswer; });
        consider(answers, hasCatalogueAttributes(content));
    }
    // One title alone may be anybody's.
    return best.titles >= (isFirst ? 1 : 2) ? best : Group();
}

CodeColumn withTitle(CodeColumn column, const QString &title)
{
    if (isInserted(title))
        column = *unmistakable(title);
    else if (title.isEmpty())
        column.fact = nullptr; // this program had nothing to write there
    column.title = title;
    return column;
}
} // namespace

bool isTitleOfCodes(const QString &title)
{
    static const QSet<QString> titles = [] {
        QSet<QString> all = {"Вложения"};
        for (int content = 0; content < tableContents; ++content)
            all << codeLayout(TableContent(content)).at(identifierColumn).title;
        return all;
    }();
    return titles.contains(title);
}

CodeLayout layoutWithTitles(const QStringList &titles)
{
    const CodeLayout first = firstColumns(titles);
    CodeLayout layout = first;
    for (qsizetype i = 0; i < layout.size(); ++i)
        layout[i].title = titles.at(i);
    const bool isOurs = isTitleOfCodes(titles.value(identifierColumn));
    while (layout.size() < titles.size()) {
        const QStringList rest = titles.sliced(layout.size());
        const CodeColumn *single = unmistakable(rest.first());
        const Group group = isOurs ? groupWith(rest, first, layout.size() == firstDetail) : Group();
        if (group.titles == 0) {
            layout << (isOurs && single ? *single : CodeColumn{nullptr, rest.first()});
            continue;
        }
        const qsizetype length = std::min(group.columns.size(), rest.size());
        for (qsizetype i = 0; i < length; ++i)
            layout << withTitle(group.columns.at(i), rest.at(i));
        for (qsizetype i = length; group.hasAttributes && i < rest.size(); ++i) {
            if (!isCatalogueAttribute(rest.at(i)))
                break;
            layout << CodeColumn{.title = rest.at(i), .isAnswer = true};
        }
    }
    // Where codes lie in packages, labels and clerks want neither.
    for (CodeColumn &column : layout) {
        if (columnOf(first, &CodeFacts::package) >= 0 &&
            (column.fact == &CodeFacts::checkPart || column.fact == &CodeFacts::packageCheckPart))
            column.isHidden = true;
    }
    return layout;
}

void findCheckParts(CodeLayout &layout, const std::vector<GridModel::Row> &rows)
{
    const auto isCheckPart = [](QStringView text) {
        constexpr qsizetype shortest = 6;
        const QStringView key = text.startsWith(GS) ? text.sliced(1) : text;
        return key.size() >= shortest && (key.startsWith(u"91") || key.startsWith(u"93"));
    };
    const auto hasCheckParts = [&](qsizetype column) {
        bool isFilled = false;
        for (const GridModel::Row &row : rows) {
            const QString text = row.value(column);
            if (!text.isEmpty() && !isCheckPart(text))
                return false;
            isFilled = isFilled || !text.isEmpty();
        }
        return isFilled;
    };
    const qsizetype third = firstDetail - 1;
    if (const CodeColumn own = layout.value(third);
        own.fact == &CodeFacts::checkPart && !own.title.isEmpty() && !unmistakable(own.title) &&
        std::none_of(rows.begin(), rows.end(),
                     [&](const GridModel::Row &row) { return isCheckPart(row.value(third)); }))
        layout[third].fact = nullptr;

    QList<qsizetype> found;
    for (qsizetype column = firstDetail; column < layout.size(); ++column) {
        if (layout.at(column).title.isEmpty() && hasCheckParts(column))
            found << column;
    }
    const auto different = [&rows](qsizetype column) {
        QSet<QString> texts;
        for (const GridModel::Row &row : rows)
            texts << row.value(column);
        return texts.size();
    };
    QList<Fact> facts = {&CodeFacts::checkPart, &CodeFacts::packageCheckPart};
    // No two codes share one, but the codes of a package have that of their package.
    if (found.size() == 1 && different(found.first()) < different(identifierColumn))
        facts.removeFirst();
    for (qsizetype i = 0; i < std::min(found.size(), facts.size()); ++i) {
        if (columnOf(layout, facts.at(i)) >= 0)
            continue;
        layout[found.at(i)] = columnFor(facts.at(i));
        layout[found.at(i)].isHidden = true;
    }
}

TableSource sourceOf(const CodeLayout &layout)
{
    if (columnOf(layout, &CodeFacts::package) >= 0)
        return TableSource::Agregat;
    return columnOf(layout, &CodeFacts::operation) >= 0 ? TableSource::WB : TableSource::CZ;
}
