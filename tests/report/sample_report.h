#pragma once

#include "report_source.h"

#include <QHash>
#include <QStringList>

/// Answers from lists, and writes down what it is asked.
class SampleSource : public ReportSource
{
public:
    explicit SampleSource(int recordCount)
        : m_count(recordCount)
    {
    }

    int count() const override { return m_count; }
    std::optional<QString> value(int record, const QString &variable) override
    {
        asked << QString::number(record) + " " + variable;
        if (!values.contains(variable))
            return {};
        return QString(values.value(variable)).replace("#", QString::number(record));
    }
    std::optional<QString> symbol(int record, const QString &picture) override
    {
        asked << QString::number(record) + " " + picture;
        if (picture != "Picture1")
            return {};
        return QString(symbolText).replace("#", QString::number(record));
    }
    std::optional<QString> barcode(int record, const QString &name) override
    {
        asked << QString::number(record) + " " + name;
        return barcodeText;
    }
    bool isVisible(int, const QString &name) override { return !hidden.contains(name); }
    QString code(int record) override { return "code " + QString::number(record); }

    QHash<QString, QString> values = {{"GTIN", "04601234567893"}, {"KM", "5a&<>\"'Код#"}};
    QString symbolText = "symbol #";
    std::optional<QString> barcodeText;
    QStringList hidden;
    QStringList asked;

private:
    int m_count;
};
