#pragma once

#include "label_ean.h"

#include <QObject>

#include <optional>

class QLineEdit;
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
    /// Prints have used up the numbers before this one, if they took any.
    void keep(const std::optional<QString> &next);

private:
    void participantChanged();

    ProgramState &m_state;
    QLineEdit *m_field;
    LabelEan m_ean; ///< its number is the one that was offered last
    QString m_section;
};
