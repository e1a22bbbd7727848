#pragma once

#include <QList>
#include <QString>
#include <QStringList>

class CodeTable;

struct Package {
    QString code;
    QStringList contents; ///< codes of goods or of smaller packages
};

/// The packages of a table that lists each code with its package, in the order in which they first
/// appear there. Rows of one package may stand apart.
QList<Package> packagesOf(const CodeTable &table);

/// The packages that a table is about: those that its codes lie in, each once, or the codes
/// themselves where it is a bare list.
QStringList packageCodes(const CodeTable &table);

/// The kinds of packages, in the order in which the user chooses from them.
enum PackageKind { GroupPackage, SsccPackage, TransportPackage, SetPackage };

/// What is said of the packages of one kind.
struct PackageRule {
    bool (*accepts)(qsizetype codeLength);
    QString wrongCode;
    QString wrongRow; ///< before the number of the first wrong row of a table
    QString title;    ///< of the table's column
};
const PackageRule &packageRule(int kind);
