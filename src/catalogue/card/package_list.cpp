#include "package_list.h"

#include "product_card.h"

#include <QHeaderView>

PackageList::PackageList(QWidget *parent)
    : QTableWidget(parent)
{
    const QStringList titles{"ГТИН", "Кол-во", "Уровень", "Название"};
    setColumnCount(int(titles.size()));
    setHorizontalHeaderLabels(titles);
    horizontalHeader()->setStretchLastSection(true);
    verticalHeader()->hide();
    setEditTriggers(NoEditTriggers);
    setWordWrap(false);
}

void PackageList::setPackages(const QVector<CardPackage> &packages)
{
    setRowCount(int(packages.size()));
    for (int row = 0; row < rowCount(); ++row) {
        const CardPackage &package = packages.at(row);
        const QStringList texts{package.gtin, package.multiplier, PackageLevelText(package.level),
                                package.name};
        for (int column = 0; column < columnCount(); ++column)
            setItem(row, column, new QTableWidgetItem(texts.at(column)));
    }
    resizeColumnsToContents();
}
