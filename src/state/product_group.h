#pragma once

#include <QList>
#include <QObject>
#include <QString>

/// A product group of the marking system. Whatever depends on the group reads its row here; nobody
/// compares group names.
struct ProductGroup {
    QString name; ///< as the selector shows it, "ШИНЫ И ПОКРЫШКИ"
    QString code; ///< as requests, file names and settings use it, "tires"
    bool isInSelector = true;
};

/// All groups, in the selector's order; the one that it doesn't offer is the last.
const QList<ProductGroup> &productGroups();

/// The group that the program works with at the moment.
class CurrentGroup : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    const ProductGroup &group() const { return productGroups().at(m_index); }
    const QString &GruppKod() const { return group().code; }
    /// Takes the group with that name; the present one stays when there is none.
    void select(const QString &name);

signals:
    void changed();

private:
    int m_index = 4; // tyres
};
