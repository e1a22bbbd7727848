#pragma once

#include "code_layout.h"

#include <QSet>

/// The table of marking codes, the centre of the program. It remembers what each of its columns
/// tells, since that depends on where the codes come from: ask factsOf(), or column() for a whole
/// column. Everything that depends on whether it holds codes listens to contentChanged().
class CodeTable : public GridModel
{
    Q_OBJECT

public:
    enum Column { Number, Identifier }; ///< the same in every layout

    explicit CodeTable(QObject *parent = nullptr);

    TableSource SourceKind() const { return m_sourceKind; }

    /// Replaces the whole table, whose rows are numbered from 1 again.
    void load(std::vector<Row> rows, const CodeLayout &layout, TableSource kind,
              const QString &description = {}, const QString &fileName = {});

    // What has neither been saved nor sent would be lost with the table.

    /// A code that a scanner has read stands in no file yet.
    void markScanned(const QString &identifier) { m_scanned << identifier; }
    /// Nor does the package that each code has just been put into.
    void markPacked();
    void markPacked(const QString &identifier) { m_packed << identifier; }
    /// The rows that would be lost.
    QSet<int> unsavedRows() const;
    /// All codes of the table have been written to a file, but not what their packages are.
    void codesSaved() { m_scanned.clear(); }
    /// All that the table tells stands in a file.
    void tableSaved();
    /// The operator has been told which package these codes lie in.
    void packagesSent(const QStringList &identifiers);

    /// Empties the table and gives it its three columns back. The source kind stays.
    void clearCodes();

    /// The columns with their present titles.
    CodeLayout layout() const;
    /// The column with the fact; -1 when the present layout has none. cell() is empty there.
    int column(Fact fact) const { return columnOf(m_layout, fact); }
    bool isColumnHidden(int column) const { return m_layout.value(column).isHidden; }
    void setColumnHidden(int column, bool hidden);

    /// The column with the fact, which is added when there is none. Both statuses come together.
    int needColumn(Fact fact);
    /// Adds columns behind the others. Marks always stand last, so that they move no column away
    /// from the label variable that prints it.
    /// Returns the first one.
    int addColumns(const CodeLayout &columns);
    /// Puts what the layout has behind the code in place of what earlier checks and fillings have
    /// told. Facts that both tell stay. So does everything that they haven't told, where it stands.
    /// Returns the column where the new ones begin.
    int setDetails(const CodeLayout &layout);
    /// Empty columns are not shown; nor does a list of titles need them. A check is known by its
    /// statuses, so these keep theirs.
    void untitleEmptyColumns();

    // A row's number is what the user calls it by, whatever place it has.

    /// Rows that stand together, the last one included.
    struct RowRange {
        int first = 0;
        int last = -1;
        bool isEmpty() const { return last < first; }
        int count() const { return last - first + 1; }
    };
    /// The number of the first row; the others follow.
    int firstNumber() const { return m_firstNumber; }
    void setFirstNumber(int first);
    /// After rows have come, gone or changed places by editRows().
    void numberRows();
    /// The rows that bear these numbers; some of them may be none's.
    RowRange rowsWithNumbers(int first, int last) const;

    /// Asks whoever shows the table to go to this row.
    void showRow(int row) { emit rowWanted(row); }

    /// Numbers the remaining rows anew. Without any row left it is clearCodes().
    void deleteRows(int first, int last) override;
    void deleteRows(const QSet<int> &rows);

    /// Sorts the rows by a column and numbers them anew; sets and packages keep their order.
    /// False when nothing was sorted.
    bool sortBy(int column);

    // What the status bar shows of the table's origin: "Загружен файл: " and the file's name.
    const QString &description() const { return m_description; }
    const QString &fileName() const { return m_fileName; }

    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;

signals:
    void sourceChanged(); ///< source kind, description or file name
    void codesReplaced(); ///< what belongs to the codes before goes with them
    void rowWanted(int row);
    void firstNumberChanged(int first);
    void renumbered(); ///< a code bears another number since rows came, went or were sorted

private:
    // Columns come and go with the layout.
    using GridModel::replaceRows;
    using GridModel::setColumns;
    using GridModel::setTitles;

    void setLayout(const CodeLayout &layout);

    CodeLayout m_layout;
    TableSource m_sourceKind = TableSource::CZ;
    QString m_description;
    QString m_fileName;
    int m_firstNumber = 1;
    QSet<QString> m_scanned; ///< identifiers; some may have left the table since
    QSet<QString> m_packed;  ///< the same; counts while the table is one of packages
};

/// What the table tells of one code. A fact that it has no column for is empty.
inline CodeFacts factsOf(const CodeTable &table, int row)
{
    return factsOf(table.layout(), table.row(row));
}
