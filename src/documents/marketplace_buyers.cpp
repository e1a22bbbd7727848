#include "marketplace_buyers.h"

#include <algorithm>
#include <array>

const MarketplaceBuyer *marketplaceBuyer(const QString &inn)
{
    using Place = MarketplaceBuyer::Place;
    static const std::array<MarketplaceBuyer, 3> buyers = {{
        {"7721546864", Place::Wildberries, "2BM-7721546864-2012052808220682662630000000000",
         "2BEbf2ec21789784fe5a65402444b1e41bc"},
        {"9714053621", Place::Wildberries, "2BM-9714053621-771401001-202407220901086561013",
         "2BEbf200150d4d042b99cdc5391e0601592"},
        {"7704217370", Place::Ozon, "2BM-7704217370-774301001-201407110916237240124",
         "2BE8b83cecee42a459ca6b1015be648d366"},
    }};
    const auto found =
        std::find_if(buyers.begin(), buyers.end(),
                     [&](const MarketplaceBuyer &buyer) { return buyer.inn == inn; });
    return found == buyers.end() ? nullptr : &*found;
}

bool isWildberries(const QString &inn)
{
    const MarketplaceBuyer *buyer = marketplaceBuyer(inn);
    return buyer && buyer->place == MarketplaceBuyer::Place::Wildberries;
}

bool isOzon(const QString &inn)
{
    const MarketplaceBuyer *buyer = marketplaceBuyer(inn);
    return buyer && buyer->place == MarketplaceBuyer::Place::Ozon;
}
