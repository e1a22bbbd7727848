#pragma once

#include "goods_set.h"

#include <QList>

/// What becomes of the codes of goods when sets are filled with them.
struct FilledSets {
    int count = 0;              ///< sets that have all their goods
    QList<MarkingCode> toPrint; ///< each of these sets, followed by its goods
    QList<MarkingCode> unused;  ///< goods that no set has taken, in their order
};

/// Gives each set the first free codes of its goods. A set that doesn't get all of them takes none,
/// and is marked as a fault. Sets that were filled before are filled anew, since codes may have
/// been taken out of the table since.
FilledSets fillSets(QList<GoodsSet> &sets, const QList<MarkingCode> &goods);

/// Takes codes out of formed sets that are no longer among the present ones, and so each of these
/// sets apart: it can't be formed without them, or without its own. Returns their codes.
QStringList takeOutMissing(QList<GoodsSet> &sets, const QStringList &present);

/// The package type of a set, as a status check words it.
inline const QString SetPackageType = "Набор (SET)";

/// For labels, by the package type of each code: "Набор 1", "1/1", "1/2", "Набор 2", "2/1".
QStringList setNumbers(const QStringList &packageTypes);
