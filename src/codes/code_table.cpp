#include "code_table.h"

#include "ordering.h"
#include "text.h"

namespace
{
constexpr int firstDetail = 3; ///< behind number, code and check part

QStringList titlesOf(const CodeLayout &layout)
{
    QStringList titles;
    for (const CodeColumn &column : layout)
        titles << column.title;
    return titles;
}

/// Labels find it by its place, unless it is hidden or stands behind everything.
bool hasPlace(const CodeColumn &column)
{
    return !column.isAnswer && column.fact != &CodeFacts::checkPart &&
           column.fact != &CodeFacts::packageCheckPart && column.fact != &CodeFacts::mark;
}

/// The codes that stay in a package when these rows go: it is no longer the one that was saved.
QSet<QString> leftInPackages(const CodeTable &table, const QSet<int> &rows)
{
    QSet<QString> left;
    const int packages = table.column(&CodeFacts::package);
    if (packages < 0)
        return left;
    QSet<QString> touched;
    for (const int row : rows)
        touched << table.text(row, packages);
    for (int row = 0; row < table.rows(); ++row) {
        if (!rows.contains(row) && touched.contains(table.text(row, packages)))
            left << table.text(row, CodeTable::Identifier);
    }
    return left;
}
} // namespace

CodeTable::CodeTable(QObject *parent)
    : GridModel(parent)
{
    setLayout(codeLayout(TableContent::Codes));
    setColumns(int(m_layout.size()));
    setTitles(titlesOf(m_layout));
}

void CodeTable::load(std::vector<Row> rows, const CodeLayout &layout, TableSource kind,
                     const QString &description, const QString &fileName)
{
    // Lines without a code keep their places among others, but alone they are no table of codes.
    if (std::all_of(rows.begin(), rows.end(),
                    [](const Row &row) { return trimmedView(row.value(Identifier)).isEmpty(); }))
        rows.clear();
    m_sourceKind = kind;
    m_description = description;
    m_fileName = fileName;
    {
        const OneChange change(*this);
        setLayout(layout);
        setTitles(titlesOf(layout));
        replaceRows(std::move(rows), int(layout.size()));
        setFirstNumber(1);
    }
    emit sourceChanged();
    emit codesReplaced();
}

void CodeTable::markPacked()
{
    for (int row = 0; row < rows(); ++row)
        m_packed << text(row, Identifier);
}

QSet<int> CodeTable::unsavedRows() const
{
    const bool hasPackages = m_sourceKind == TableSource::Agregat;
    QSet<int> unsaved;
    if (m_scanned.isEmpty() && (m_packed.isEmpty() || !hasPackages))
        return unsaved;
    for (int row = 0; row < rows(); ++row) {
        const QString identifier = text(row, Identifier);
        if (m_scanned.contains(identifier) || (hasPackages && m_packed.contains(identifier)))
            unsaved << row;
    }
    return unsaved;
}

void CodeTable::tableSaved()
{
    m_scanned.clear();
    m_packed.clear();
}

void CodeTable::packagesSent(const QStringList &identifiers)
{
    for (const QString &identifier : identifiers) {
        m_scanned.remove(identifier);
        m_packed.remove(identifier);
    }
}

void CodeTable::clearCodes()
{
    load({}, codeLayout(TableContent::Codes), m_sourceKind);
}

/// What status checks and look-ups have filled in may be typed over, the codes may not.
void CodeTable::setLayout(const CodeLayout &layout)
{
    static const QList<Fact> fixed = {&CodeFacts::number, &CodeFacts::identifier,
                                      &CodeFacts::checkPart, &CodeFacts::package,
                                      &CodeFacts::packageCheckPart};
    m_layout = layout;
    QList<int> editable;
    for (int column = 0; column < layout.size(); ++column) {
        if (!layout.at(column).fact || !fixed.contains(layout.at(column).fact))
            editable << column;
    }
    setEditableColumns(editable);
}

CodeLayout CodeTable::layout() const
{
    CodeLayout layout = m_layout;
    for (int i = 0; i < layout.size(); ++i)
        layout[i].title = title(i);
    return layout;
}

void CodeTable::setColumnHidden(int column, bool hidden)
{
    if (column < 0 || m_layout.at(column).isHidden == hidden)
        return;
    m_layout[column].isHidden = hidden;
    emit headerDataChanged(Qt::Horizontal, column, column);
}

int CodeTable::needColumn(Fact fact)
{
    const bool isStatus = fact == &CodeFacts::status || fact == &CodeFacts::extendedStatus;
    if (isStatus && column(&CodeFacts::status) < 0 && column(&CodeFacts::extendedStatus) < 0)
        addColumns({columnFor(&CodeFacts::status), columnFor(&CodeFacts::extendedStatus)});
    else if (column(fact) < 0)
        addColumns({columnFor(fact)});
    return column(fact);
}

int CodeTable::addColumns(const CodeLayout &added)
{
    const int marks = column(&CodeFacts::mark);
    const int first = marks < 0 ? columns() : marks;
    const OneChange change(*this);
    CodeLayout layout = this->layout();
    for (qsizetype i = 0; i < added.size(); ++i)
        layout.insert(first + i, added.at(i));
    setLayout(layout);
    setColumns(int(layout.size()));
    setTitles(titlesOf(layout));
    if (marks < 0)
        return first;
    editRows([&](std::vector<Row> &rows) {
        for (Row &row : rows) {
            if (row.size() > first)
                row.insert(first, added.size(), QString());
        }
    });
    return first;
}

int CodeTable::setDetails(const CodeLayout &details)
{
    const CodeLayout present = layout();
    const qsizetype placed =
        std::find_if(present.rbegin(), present.rend(), hasPlace) - present.rbegin();
    const qsizetype lastPlace = present.size() - 1 - placed;

    CodeLayout next;
    QList<int> from; // where the texts of each column stand now
    const auto add = [&](const CodeColumn &column, int source) {
        next << column;
        from << source;
    };
    int marks = -1;
    for (int column = 0; column < present.size(); ++column) {
        if (present.at(column).isAnswer && column < lastPlace)
            add({}, -1);
        else if (present.at(column).fact == &CodeFacts::mark && column > lastPlace)
            marks = column;
        else if (!present.at(column).isAnswer)
            add(present.at(column), column);
    }
    while (next.size() < firstDetail)
        add(codeLayout(TableContent::Codes).at(next.size()), -1);
    const int first = int(next.size());
    for (qsizetype i = 0; i < details.size(); ++i) {
        const Fact fact = details.at(i).fact;
        if (i < firstDetail) {
            if (next.at(i).fact == fact)
                next[i].isHidden = details.at(i).isHidden;
            continue;
        }
        if (!details.at(i).isAnswer)
            continue; // what a document tells, which has its place already
        const auto known = std::find_if(present.begin(), present.end(), [fact](const auto &column) {
            return fact && column.isAnswer && column.fact == fact;
        });
        add(details.at(i), known == present.end() ? -1 : int(known - present.begin()));
    }
    if (marks >= 0)
        add(present.at(marks), marks);

    bool isSame = next.size() == present.size();
    for (int i = 0; i < from.size(); ++i)
        isSame = isSame && from.at(i) == i;
    const OneChange change(*this);
    setLayout(next);
    if (!isSame) {
        setColumns(std::max(columns(), int(next.size())));
        editRows([&](std::vector<Row> &rows) {
            for (Row &row : rows) {
                Row moved;
                for (int i = 0; i < from.size(); ++i)
                    put(moved, i, row.value(from.at(i)));
                row = std::move(moved);
            }
        });
        setColumns(int(next.size()));
    }
    setTitles(titlesOf(next));
    return first;
}

void CodeTable::untitleEmptyColumns()
{
    const QList<Fact> always = {&CodeFacts::status, &CodeFacts::extendedStatus,
                                &CodeFacts::catalogueStatus};
    for (int column = 0; column < columns(); ++column) {
        if (const CodeColumn own = m_layout.value(column);
            own.isAnswer && always.contains(own.fact))
            continue;
        const auto isFilled = [&] {
            for (int row = 0; row < rows(); ++row) {
                if (!this->row(row).value(column).isEmpty())
                    return true;
            }
            return false;
        };
        if (!title(column).isEmpty() && !isFilled())
            setTitle(column, {});
    }
}

void CodeTable::setFirstNumber(int first)
{
    const bool isChanged = m_firstNumber != first;
    m_firstNumber = first;
    GridModel::numberRows(first);
    if (isChanged)
        emit firstNumberChanged(first);
}

void CodeTable::numberRows()
{
    bool isChanged = false;
    for (int row = 0; row < rows() && !isChanged; ++row) {
        const QString &number = this->row(row).value(Number);
        isChanged = !number.isEmpty() && number != QString::number(m_firstNumber + row);
    }
    GridModel::numberRows(m_firstNumber);
    if (isChanged)
        emit renumbered();
}

CodeTable::RowRange CodeTable::rowsWithNumbers(int first, int last) const
{
    const auto rowWith = [this](int number) { return qint64(number) - m_firstNumber; };
    return {int(std::clamp<qint64>(rowWith(first), 0, rows())),
            int(std::clamp<qint64>(rowWith(last), -1, rows() - 1))};
}

void CodeTable::deleteRows(int first, int last)
{
    if (first <= 0 && last >= rows() - 1) {
        clearCodes();
        return;
    }
    QSet<int> toDelete;
    for (int row = std::max(first, 0); row <= std::min(last, rows() - 1); ++row)
        toDelete << row;
    m_packed += leftInPackages(*this, toDelete);
    const OneChange change(*this);
    GridModel::deleteRows(first, last);
    numberRows();
}

void CodeTable::deleteRows(const QSet<int> &toDelete)
{
    if (toDelete.size() >= rows()) {
        clearCodes();
        return;
    }
    m_packed += leftInPackages(*this, toDelete);
    const OneChange change(*this);
    editRows([&toDelete](std::vector<Row> &all) {
        std::vector<Row> kept;
        kept.reserve(all.size() - size_t(toDelete.size()));
        for (size_t i = 0; i < all.size(); ++i) {
            if (!toDelete.contains(int(i)))
                kept.push_back(std::move(all[i]));
        }
        all = std::move(kept);
    });
    numberRows();
}

bool CodeTable::sortBy(int column)
{
    const bool ordered = m_sourceKind == TableSource::NABOR || m_sourceKind == TableSource::Agregat;
    if (ordered || column <= Number || column >= columns())
        return false;
    const std::vector<int> order = sortedOrder(
        rows(), [&](int r) { return text(r, column); }, [](int) { return QString(); });
    const OneChange change(*this);
    reorderRows(order);
    numberRows();
    return true;
}

QVariant CodeTable::data(const QModelIndex &index, int role) const
{
    if (role == Qt::TextAlignmentRole && index.column() == Number)
        return int(Qt::AlignRight | Qt::AlignVCenter);
    return GridModel::data(index, role);
}
