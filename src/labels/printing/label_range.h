#pragma once

#include "code_table.h"

#include <optional>

class QLineEdit;

/// Which codes of the table get labels, chosen by the numbers that the table shows.
class LabelRange : public QObject
{
    Q_OBJECT

public:
    struct Fields {
        QLineEdit *tableStart; ///< the number of the table's first code
        QLineEdit *first;
        QLineEdit *last;
    };
    LabelRange(CodeTable &table, const Fields &fields, QWidget *parent);

    /// Numbers the table from what stands in the field.
    void numberTable();

    CodeTable::RowRange all() const { return {0, m_table.rows() - 1}; }
    /// Nothing, after a message, when there is nothing to print.
    std::optional<CodeTable::RowRange> chosen();
    /// "12-40"
    QString numbersOf(CodeTable::RowRange rows) const;

    /// Labels went out: from now on the user knows these numbers.
    void printed();

private:
    void tableLoaded();
    void offerAll();

    CodeTable &m_table;
    Fields m_fields;
    QWidget *m_widget;
    bool m_isOffering = false;   ///< and nobody types
    bool m_isTyped = false;      ///< since the codes were loaded
    bool m_wasPrinted = false;   ///< the same
    bool m_isRenumbered = false; ///< since the user printed, or typed the range
};
