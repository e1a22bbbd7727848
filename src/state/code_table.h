#pragma once

#include "grid_model.h"

#include <QSet>

/// What the code table holds.
enum class TableSource {
    CZ,      ///< marking codes
    WB,      ///< a marketplace report of Wildberries
    OZ,      ///< a marketplace report of Ozon
    NABOR,   ///< sets
    Agregat, ///< packages
};

/// Reports of marketplaces have columns of their own where codes have those of their products.
constexpr bool isMarketplace(TableSource source)
{
    return source == TableSource::WB || source == TableSource::OZ;
}

/// The table of marking codes, the centre of the program: column 0 the row number, 1 the
/// identifier, 2 the check part, from 3 on what status checks and catalogue look-ups fill in.
/// Everything that depends on whether it holds codes listens to contentChanged().
class CodeTable : public GridModel
{
    Q_OBJECT

public:
    enum Column { Number, Identifier, CheckPart, Status, ExtendedStatus, FirstProductColumn };

    explicit CodeTable(QObject *parent = nullptr);

    bool hasCodes() const;
    /// Rows with codes; 0 for the empty table.
    int codeCount() const { return hasCodes() ? rows() : 0; }

    TableSource SourceKind() const { return m_sourceKind; }

    /// Replaces the whole table, which gets a column for each title. Column 0 is numbered here,
    /// from 1.
    void load(std::vector<Row> rows, const QStringList &titles, TableSource kind,
              const QString &description = {}, const QString &fileName = {});

    /// Empties the table and gives it its three columns back. The source kind stays.
    void clearCodes();

    /// Numbers column 0.
    void numberFrom(int first);

    /// Numbers the remaining rows from 1. Without any row left it is clearCodes().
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

private:
    TableSource m_sourceKind = TableSource::CZ;
    QString m_description;
    QString m_fileName;
};
