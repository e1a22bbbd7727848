#pragma once

#include <QList>
#include <QString>

#include <optional>

struct ReportTemplate;

/// What a text can show between square brackets.
struct ReportVariable {
    QString name;
    QString title; ///< for the user
};

/// Where a report's records come from. It is asked once, in the order of the records, while the
/// report is being prepared; nothing reads it afterwards.
class ReportSource
{
public:
    virtual ~ReportSource() = default;

    /// Told before anything is asked, and again with the next layout.
    virtual void setLayout(const ReportTemplate & /*layout*/) {}

    virtual int count() const = 0;
    /// What the user calls the first record by; the others follow.
    virtual int firstNumber() const { return 1; }
    /// The value of a variable in square brackets; none when it is not known here. The designer
    /// also asks record 0 of an empty source, to learn which names are known.
    virtual std::optional<QString> value(int record, const QString &variable) = 0;
    /// The text whose Data Matrix takes the place of the picture of this name, as
    /// encodeDataMatrix() wants it; none when the picture prints as it is.
    virtual std::optional<QString> symbol(int record, const QString &picture) = 0;
    /// The text of the barcode of this name; none when it keeps that of the template.
    virtual std::optional<QString> barcode(int record, const QString &name) = 0;
    virtual bool isVisible(int record, const QString &name) = 0;
    /// What the designer offers.
    virtual QList<ReportVariable> variables() const { return {}; }
    /// What a print journal names the record by.
    virtual QString code(int record) = 0;
};
