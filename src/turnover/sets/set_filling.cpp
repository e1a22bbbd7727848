/*
 * Matches the codes of goods to sets and keeps the two in step afterwards. A set's goods start as
 * GTINs, become identifiers when it is filled, and go back to GTINs where a code has gone, so
 * filling can be repeated on the same list. The state written here is what isSet() later reads.
 */
#include "set_filling.h"

#include <QHash>
#include <QSet>

#include <algorithm>
#include <utility>

FilledSets fillSets(QList<GoodsSet> &sets, const QList<MarkingCode> &goods)
{
    QSet<QString> known; // no code twice, and no set in another
    for (const GoodsSet &set : std::as_const(sets))
        known << set.code.identifier;
    QList<MarkingCode> pool;
    QHash<QString, QList<qsizetype>> free; // by GTIN, where they stand in the pool
    for (const MarkingCode &code : goods) {
        if (known.contains(code.identifier))
            continue;
        known << code.identifier;
        free[gtinOf(code.identifier)] << pool.size();
        pool << code;
    }

    FilledSets filled;
    // Earlier sets are served first. With three codes of one GTIN and two sets that need two each,
    // the first takes two, the second becomes a fault and one code is left unused.
    for (GoodsSet &set : sets) {
        // Goods of a set filled before are identifiers, so they are reduced to GTINs before
        // anything is counted.
        for (QString &part : set.goods)
            part = gtinOf(part);
        const bool isComplete =
            !set.goods.isEmpty() &&
            std::all_of(set.goods.cbegin(), set.goods.cend(), [&](const QString &gtin) {
                // A GTIN listed twice needs two free codes, not one.
                return free.value(gtin).size() >= set.goods.count(gtin);
            });
        set.state = (isComplete ? GoodsSet::Set : GoodsSet::Fault).toString();
        if (!isComplete)
            continue;
        ++filled.count;
        filled.toPrint << set.code;
        for (QString &part : set.goods) {
            // The check above guarantees that a code is there to take.
            MarkingCode &code = pool[free[part].takeFirst()];
            part = code.identifier;
            // The taken code leaves an empty entry instead of being removed, since the positions
            // in free must stay valid.
            filled.toPrint << std::exchange(code, {});
        }
    }
    for (const MarkingCode &code : std::as_const(pool)) {
        if (!code.identifier.isEmpty())
            filled.unused << code;
    }
    return filled;
}

QStringList takeOutMissing(QList<GoodsSet> &sets, const QStringList &present)
{
    const QSet<QString> known(present.begin(), present.end());
    QStringList broken;
    for (GoodsSet &set : sets) {
        if (!set.isSet() || (known.contains(set.code.identifier) &&
                             known.contains(QSet<QString>(set.goods.begin(), set.goods.end()))))
            continue;
        broken << set.code.identifier;
        set.state = GoodsSet::Fault.toString();
        for (QString &part : set.goods) {
            // Codes that are still present keep their identifiers; only the missing ones become
            // GTINs again.
            if (!known.contains(part))
                part = gtinOf(part);
        }
    }
    return broken;
}

QStringList setNumbers(const QStringList &packageTypes)
{
    QStringList numbers;
    int set = 0;
    int inSet = 0;
    for (const QString &type : packageTypes) {
        const bool isSet = type == SetPackageType;
        set += isSet;
        // Goods that stand before the first set get the number 0, as in "0/1".
        inSet = isSet ? 0 : inSet + 1;
        numbers << (isSet ? "Набор " + QString::number(set)
                          : QString::number(set) + "/" + QString::number(inSet));
    }
    return numbers;
}
