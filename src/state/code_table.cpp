#include "code_table.h"

#include "code_files.h"
#include "ordering.h"
#include "text.h"

CodeTable::CodeTable(QObject *parent)
    : GridModel(parent)
{
    setColumns(int(codeTitles().size()));
    setTitles(codeTitles());
}

bool CodeTable::hasCodes() const
{
    return !trimmedText(cell(Identifier, 0)).isEmpty();
}

void CodeTable::load(std::vector<Row> rows, const QStringList &titles, TableSource kind,
                     const QString &description, const QString &fileName)
{
    m_sourceKind = kind;
    m_description = description;
    m_fileName = fileName;
    {
        const OneChange change(*this);
        setTitles(titles);
        replaceRows(std::move(rows), int(titles.size()));
        numberFrom(1);
    }
    emit sourceChanged();
}

void CodeTable::clearCodes()
{
    load({}, codeTitles(), m_sourceKind);
}

void CodeTable::numberFrom(int first)
{
    if (rows() == 1 && cell(Identifier, 0).isEmpty())
        setCell(Number, 0, {});
    else
        numberRows(first);
}

void CodeTable::deleteRows(int first, int last)
{
    if (first <= 0 && last >= rows() - 1) {
        clearCodes();
        return;
    }
    const OneChange change(*this);
    GridModel::deleteRows(first, last);
    numberFrom(1);
}

void CodeTable::deleteRows(const QSet<int> &toDelete)
{
    if (toDelete.size() >= rows()) {
        clearCodes();
        return;
    }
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
    numberFrom(1);
}

bool CodeTable::sortBy(int column)
{
    const bool ordered = m_sourceKind == TableSource::NABOR || m_sourceKind == TableSource::Agregat;
    if (ordered || column <= Number || column >= columns())
        return false;
    const std::vector<int> order = sortedOrder(
        rows(), [&](int r) { return cell(column, r); }, [&](int r) { return row(r).join("\r\n"); });
    const OneChange change(*this);
    reorderRows(order);
    numberFrom(1);
    return true;
}

QVariant CodeTable::data(const QModelIndex &index, int role) const
{
    if (role == Qt::TextAlignmentRole && index.column() == Number)
        return int(Qt::AlignRight | Qt::AlignVCenter);
    return GridModel::data(index, role);
}
