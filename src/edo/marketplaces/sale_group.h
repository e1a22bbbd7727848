#pragma once

#include "product_group.h"

/// As long as one lives, requests are about goods of this product group, by the operator's code; an
/// empty one is the user's own. No window is told, since his choice comes back at once: only a
/// single request may stand in between.
class SaleGroup
{
public:
    SaleGroup(CurrentGroup &current, const QString &code);
    ~SaleGroup();
    SaleGroup(const SaleGroup &) = delete;
    SaleGroup &operator=(const SaleGroup &) = delete;

    /// Whether the program can send documents with such goods.
    static bool isKnown(const QString &code);

private:
    CurrentGroup &m_current;
    QString m_chosen; ///< the name of the user's group
};
