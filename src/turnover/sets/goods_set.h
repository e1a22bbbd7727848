#pragma once

#include "marking_code.h"

#include <QStringList>

/// Several goods that are sold as one, under a code of their own.
struct GoodsSet {
    /// What is known of the set, as the table shows it. Nothing at first.
    static constexpr QStringView Set = u"НАБОР";
    static constexpr QStringView Fault = u"ОШИБКА"; ///< no set, or not all of its goods are there

    MarkingCode code;
    QString state = {};
    QString name = {};
    QStringList goods = {}; ///< their GTINs, as often as the set has them; later their identifiers

    /// Whether it can be formed: an empty package is no set.
    bool isSet() const { return state == Set && !goods.isEmpty(); }
};
