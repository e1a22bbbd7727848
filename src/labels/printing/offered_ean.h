#pragma once

#include "claimed_setting.h"
#include "label_ean.h"

#include <QObject>

class QLineEdit;
struct LabelOptions;
struct ProgramState;

/// The barcode that labels get, with the number that its field offers. Each participant has a
/// series of numbers of his own.
class OfferedEan : public QObject
{
    Q_OBJECT

public:
    OfferedEan(ProgramState &state, QLineEdit *field, QObject *parent);

    /// With the number that stands in the field.
    LabelEan ean() const;
    void setEan(const LabelEan &ean);

    /// Another copy of the program may have printed the number that was shown. What was typed
    /// stays.
    void offer();
    /// Labels have the numbers before this one.
    void goOn(const QString &next);

private:
    void participantChanged();

    ProgramState &m_state;
    QLineEdit *m_field;
    LabelEan m_ean; ///< its number is the one that was offered last
    QString m_section;
};

/// New barcodes for labels that are to be printed. No other copy of the program gives them out
/// while the user looks at the labels, and they are free again when none was printed.
class ClaimedEans
{
public:
    /// So many from the number on that is offered, or was typed; the options get it. Labels with
    /// other barcodes claim none.
    ClaimedEans(ProgramState &state, OfferedEan &offered, LabelOptions &options, int labels);
    ~ClaimedEans();
    Q_DISABLE_COPY_MOVE(ClaimedEans)

    /// Why they must not be printed, for the user; empty when they may.
    const QString &fault() const { return m_fault; }
    /// Labels have gone out. Their source tells the next number, if they bear new ones.
    void keep(const std::optional<QString> &next);

private:
    OfferedEan &m_offered;
    ClaimedSetting m_next;
    QString m_fault;
};
