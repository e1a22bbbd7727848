#pragma once

#include "marking_code.h"

#include <vector>

class CodeTable;

/// How far the codes and the packages go when each package is to get the same number of codes.
struct PackageDivision {
    int packages = 0; ///< that are filled
    int contents = 0; ///< codes in them
};
PackageDivision divisionOf(int contents, int packages, int perPackage);

/// Makes the code table one of packages: the first codes go into the first package, and so on. The
/// last package may stay part empty; codes that no package is left for are dropped.
void putIntoPackages(CodeTable &table, const std::vector<MarkingCode> &packages, int perPackage,
                     const QString &packageTitle);

/// The codes from this row on, with their check parts.
QStringList wholeCodesFrom(const CodeTable &table, int firstRow);
