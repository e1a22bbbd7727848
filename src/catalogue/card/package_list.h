#pragma once

#include "catalogue_card.h"

#include <QTableWidget>

/// The packages that the catalogue knows for a card. Users only look at them.
class PackageList : public QTableWidget
{
    Q_OBJECT

public:
    explicit PackageList(QWidget *parent = nullptr);

    void setPackages(const QVector<CardPackage> &packages);
};
