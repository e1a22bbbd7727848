#pragma once

#include "report_source.h"

#include <QHash>

struct ReportObject;

/// The one label that the designer shows: the first record, or the names of the variables. Each
/// value is asked for once, however often the label is drawn.
class DesignerSample : public ReportSource
{
public:
    explicit DesignerSample(ReportSource &records);

    bool hasRecord() const { return m_hasRecord; }
    void showNames(bool names) { m_showsNames = names || !m_hasRecord; }
    /// What the record has for a variable, whatever the label shows; empty when it has none.
    QString recordValue(const QString &variable);

    /// The parts of a text that nothing answers, with their brackets.
    QStringList unanswered(const QString &text);

    /// Whether anything of the object can be seen on this label.
    bool shows(const ReportObject &object);

    void setLayout(const ReportTemplate &layout) override;
    int count() const override { return 1; }
    int firstNumber() const override { return m_records.firstNumber(); }
    std::optional<QString> value(int record, const QString &variable) override;
    std::optional<QString> symbol(int record, const QString &picture) override;
    std::optional<QString> barcode(int record, const QString &name) override;
    bool isVisible(int record, const QString &name) override;
    QList<ReportVariable> variables() const override { return m_records.variables(); }
    QString code(int record) override;

private:
    ReportSource &m_records;
    bool m_hasRecord;
    bool m_showsNames;
    QHash<QString, std::optional<QString>> m_values;
    QHash<QString, std::optional<QString>> m_symbols;
    QHash<QString, std::optional<QString>> m_barcodes;
    QHash<QString, bool> m_visibilities;
};
