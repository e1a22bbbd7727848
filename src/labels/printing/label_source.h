#pragma once

#include "code_table.h"
#include "label_ean.h"
#include "report_source.h"

/// What the labels of one print show besides the codes.
struct LabelOptions {
    QString kind;     ///< `Vid`
    QString origin;   ///< `Prz`
    QString inn;      ///< `INN`
    QString userName; ///< `User`
    bool isNumbered = true;
    bool hasLogo = true;
    bool isRemainder = false; ///< "МАРКИРОВКА ОСТАТКОВ"
    bool hasCheckParts = true;
    bool hasBarcode = true;
    LabelEan ean;

    /// Lists of packages have always been printed as plain symbols; a single one is a GS1 symbol.
    bool hasPlainSymbols = false;
};

/// Labels for rows as the code table has them: number, identifier, check part, and what status
/// checks and look-ups have found.
class LabelSource : public ReportSource
{
public:
    LabelSource(std::vector<GridModel::Row> rows, CodeLayout layout, LabelOptions options);
    LabelSource(const CodeTable &table, LabelOptions options);
    LabelSource(const CodeTable &table, CodeTable::RowRange rows, LabelOptions options);

    void setLayout(const ReportTemplate &layout) override;
    int count() const override { return int(m_rows.size()); }
    int firstNumber() const override;
    std::optional<QString> value(int record, const QString &variable) override;
    std::optional<QString> symbol(int record, const QString &picture) override;
    std::optional<QString> barcode(int record, const QString &name) override;
    bool isVisible(int record, const QString &name) override;
    QList<ReportVariable> variables() const override;
    QString code(int record) override;

    /// The records whose code no GS1 symbol can hold, as the user numbers them.
    QStringList unprintable() const;

    /// Why the barcodes can't be printed, for the user; empty when they can or aren't wanted.
    QString eanFault() const;

    /// The first number that no label of this print bears; none when they took no new numbers.
    std::optional<QString> nextEan() const;

private:
    /// That the variable "Pr" with this number prints.
    int columnOf(int variable) const;
    QString cell(int record, int column) const;
    QString printed(int record, int column) const;
    QString name(int record) const; ///< of the goods

    std::vector<GridModel::Row> m_rows;
    CodeLayout m_layout;
    int m_checkPart;          ///< the column
    QHash<int, int> m_titled; ///< columns by the variable that their titles name
    QList<int> m_names;       ///< the columns
    LabelOptions m_options;
    int m_eanColumn;
    QStringList m_underName; ///< texts that give way to the name of the goods
    bool m_tookBarcodes = false;
};
