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

    /// Where the table has product names they take the place of `Vid` and `Prz`. A user's own
    /// template shows all three.
    bool nameTakesPlace = false;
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

    int count() const override { return int(m_rows.size()); }
    std::optional<QString> value(int record, const QString &variable) override;
    std::optional<QString> symbol(int record, const QString &picture) override;
    std::optional<QString> barcode(int record, const QString &name) override;
    bool isVisible(int record, const QString &name) override;
    QList<ReportVariable> variables() const override;
    QString code(int record) override;

    /// The records whose code no GS1 symbol can hold, as the user numbers them.
    QStringList unprintable() const;

    /// The first number that no label of this print bears; none when they took no new numbers.
    std::optional<QString> nextEan() const;

private:
    QString cell(int record, int column) const;
    QString printed(int record, int column) const;
    QString name(int record) const; ///< of the goods

    std::vector<GridModel::Row> m_rows;
    CodeLayout m_layout;
    int m_checkPart;    ///< the column
    QList<int> m_names; ///< the columns
    LabelOptions m_options;
    bool m_tookNumbers = false;
};
