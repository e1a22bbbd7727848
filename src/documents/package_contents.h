#pragma once

#include <QStringList>

class OperatorExchange;
class QWidget;
class CodeTable;

/// What is in a package, as the operator knows it.
struct PackageContents {
    QStringList codes = {};
    QString failure = {}; ///< why there is nothing, for the user
};
PackageContents GetPackageChildren(OperatorExchange &exchange, const QString &package);

/// "Просмотр КМ в упаковках": puts the codes that packages hold in the place of the packages.
void openPackages(QWidget *asking, OperatorExchange &exchange, CodeTable &table);

/// The same for one package that is in no table yet: the table's codes make room for its contents.
void openPackage(QWidget *asking, OperatorExchange &exchange, const QString &package);
