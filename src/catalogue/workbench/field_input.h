#pragma once

#include "workbench_group.h"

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
    /// The text that gives the value already stays as it was typed.
    void show(const QString &value);
    void clear();

    const QStringList &entries() const { return m_entries; }
    void offer(const QStringList &entries);

private:
    void showChoice(const QString &value);

    const EditorField *m_field;
    QWidget *m_widget;
    QStringList m_entries; ///< as they are offered now
};
