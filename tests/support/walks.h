#pragma once

#include <QTest>

#include <algorithm>

/// A row for each random walk, with its "seed" and the "count" of its steps: at least so many. More
/// of both are walked by hand: GONDAVEL_WALK="seeds steps first".
inline void addWalks(int seeds, int steps)
{
    QTest::addColumn<int>("seed");
    QTest::addColumn<int>("count");
    const QStringList wanted = qEnvironmentVariable("GONDAVEL_WALK").split(' ');
    const int first = std::max(1, wanted.value(2).toInt());
    for (int seed = first; seed < first + std::max(seeds, wanted.value(0).toInt()); ++seed)
        QTest::addRow("%d", seed) << seed << std::max(steps, wanted.value(1).toInt());
}
