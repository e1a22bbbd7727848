#pragma once

#include <QString>

/// A marketplace that buys goods or sells them as an agent. Its invoices have rules of their own.
struct MarketplaceBuyer {
    enum class Place { Wildberries, Ozon };
    QString inn;
    Place place;
    // Its ids at the operators of electronic documents that it uses.
    QString konturId;
    QString tensorId;
};

/// Null for every other buyer.
const MarketplaceBuyer *marketplaceBuyer(const QString &inn);

bool isWildberries(const QString &inn);
bool isOzon(const QString &inn);
