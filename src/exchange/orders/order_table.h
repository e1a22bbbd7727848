#pragma once

#include "grid_model.h"

struct OrderGroup;

/// What is ordered of one GTIN.
struct OrderLine {
    QString gtin = {};
    QString releaseMethod = {}; ///< its caption
    QString quantity = {};
    QString codeType = {}; ///< its caption
    QString name = {};
    QStringList details = {}; ///< as the group's order table shows them
    QString setId = {};       ///< the same for a set and all its contents
};

/// The order that is being prepared (`sgNew`): one row for each GTIN, filled by hand or from a
/// file. No rows, and the table is not shown.
class OrderTable : public GridModel
{
    Q_OBJECT

public:
    enum Column { Number, Gtin, Method, Quantity, Type, Name, FirstDetail, SetId = 9, ColumnCount };

    static constexpr int MostLines = 1000;
    static constexpr int MostCodes = 150000; ///< of one GTIN

    explicit OrderTable(QObject *parent = nullptr);

    OrderLine line(int row) const;
    void append(const OrderLine &line);
    void replaceLines(const QList<OrderLine> &lines);

    /// Adds the line's quantity to the row that orders the same already. Sets and their contents
    /// belong together and are left alone.
    enum class Merged { No, Yes, TooMany /**< the row has the line's own quantity now */ };
    Merged merge(const OrderLine &line);

    /// A set goes with all its contents.
    void deleteLine(int row);
    void deleteLines(const QList<int> &rows);
    void clearLines() { deleteRows(0, rows() - 1); }

    void setReleaseMethod(const QString &caption); ///< of all lines
    void showTitles(const OrderGroup &group);

    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    /// A typed quantity has to be one that can be ordered. The contents of a set grow with it.
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
};

/// Joins lines of a file that order the same, as merge() does with a typed one. Returns how many
/// have gone into others. A line without a quantity that can be read stays, or it would be
/// forgotten.
int joinLines(QList<OrderLine> &lines);

/// The number of codes that a text orders: 0 when it isn't made of decimal digits, and above
/// OrderTable::MostCodes for whatever is too large.
int orderedQuantity(const QString &text);

/// 14 digits also for an EAN-13.
QString wholeGtin(const QString &text);
