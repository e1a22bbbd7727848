#pragma once

#include "workbench_group.h"

class QComboBox;
class QWidget;

/// The control of a described field. It shows entries of a list, of which the card has only the
/// value.
class FieldInput
{
public:
    /// `changed` is called whoever changes it.
    FieldInput(const EditorField &field, const std::function<void()> &changed);

    QWidget *widget() const { return m_widget; } ///< for a layout to take over

    QString value() const;
    void setValue(const QString &value);

    /// Fills the list with what fits the card; the value stays where it still can.
    void offer(const CatalogueCard &card);

private:
    const EditorField *m_field;
    QWidget *m_widget;
    QStringList m_entries; ///< as they are offered now
};

/// A long entry shows its code, not its end.
void showFromStart(QComboBox *box, const QString &text);
