#pragma once

#include "catalogue_card.h"

#include <QTableWidget>

/// What a set consists of. Users type into it, or take cards of the catalogue over.
class SetComposition : public QTableWidget
{
    Q_OBJECT

public:
    explicit SetComposition(QWidget *parent = nullptr);

    /// Those that have a GTIN.
    QVector<SetComponent> components() const;
    /// What is being typed counts too: the window's buttons take no focus, which would end it.
    void endTyping();
    void setComponents(const QVector<SetComponent> &components);

    void add(const SetComponent &component);
    /// Counts up what is there already; takes an empty line before it makes one.
    void addOneOf(const SetComponent &component);

private:
    class CellInput;
    enum Column { Gtin, Quantity, Name, ColumnCount };

    QString cell(int row, Column column) const;
};
