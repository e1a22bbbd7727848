#pragma once

#include "upd_lines.h"

#include <QAbstractTableModel>

#include <deque>
#include <functional>

/// The lines of an invoice as a sheet: whatever is typed, the amounts that depend on it follow.
class UpdLineModel : public QAbstractTableModel
{
    Q_OBJECT

public:
    enum Column {
        Number,
        Gtin,
        Name,
        Quantity,
        Unit,
        Price,
        Cost,
        VatRate,
        Vat,
        Sum,
        Codes,
        OzonId,
        ProductCode,
        Article,
        ColumnCount
    };

    explicit UpdLineModel(QObject *parent = nullptr);

    const QVector<UpdLine> &lines() const { return m_lines; }
    void setLines(const QVector<UpdLine> &lines);
    /// Changes many lines as one step that can be undone.
    void edit(const std::function<void(QVector<UpdLine> &lines)> &change);

    const UpdTotals &totals() const { return m_totals; }
    qsizetype codeCount() const { return m_codeCount; }

    /// What the column of prices shows and takes; its title says so.
    void setPriceKind(PriceKind kind) { m_priceKind = kind; }
    PriceKind priceKind() const { return m_priceKind; }

    /// Whether it is told which lines have codes; in a new invoice all do, as many as there are
    /// pieces.
    void setShowsCodes(bool shows) { m_showsCodes = shows; }
    void setLocked(bool locked) { m_isLocked = locked; }
    bool isLocked() const { return m_isLocked; }

    /// Lines of equal names keep their order. Their numbers go with them.
    void sortByName(Qt::SortOrder order);
    /// Numbers them as they stand.
    void renumber();

    /// Shows what a text would make of its line while it is still being typed.
    void preview(const QModelIndex &index, const QString &text);
    void endPreview();
    bool isPreviewed() const { return m_previewedRow >= 0; }

    /// What is changed from here on is one step for undo().
    void beginStep();
    bool canUndo() const { return !m_steps.empty(); }
    void undo();

    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    QVariant headerData(int section, Qt::Orientation orientation,
                        int role = Qt::DisplayRole) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

signals:
    /// Also while a cell is being typed.
    void totalsChanged();

private:
    void replaceLine(int row, const UpdLine &line);
    void replaceLines(QVector<UpdLine> lines);
    void countAnew();

    QVector<UpdLine> m_lines;
    qsizetype m_codeCount = 0;
    UpdTotals m_totals; ///< kept up with every change, since each key asks for them
    PriceKind m_priceKind = PriceKind::WithoutVat;
    bool m_isLocked = false;
    bool m_showsCodes = true;
    int m_previewedRow = -1;
    UpdLine m_lineBefore; ///< the preview
    std::deque<QVector<UpdLine>> m_steps;
};

/// Puts a typed text into its place in the line and computes what follows from it. False when it is
/// no value for this column; the line is as it was.
bool setCell(UpdLine &line, UpdLineModel::Column column, const QString &text, PriceKind kind);

/// "5,000": quantities have three decimals.
QString quantityText(qint64 thousandths);
std::optional<qint64> toThousandths(const QString &text);
