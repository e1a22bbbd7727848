#include "catalogue_service.h"

#include "json.h"
#include "sign_in_service.h"

namespace
{
PracticeReply describe(const std::optional<ProductCard> &card)
{
    Json result = Json::array();
    if (card) {
        Json json = {{"good_name", card->name},
                     {"brand_name", card->brand},
                     {"good_status", "published"},
                     {"is_set", !card->attachments.isEmpty()},
                     {"set_gtins", Json::array()}};
        for (const ProductCard::Attachment &attachment : card->attachments) {
            // The catalogue leaves leading zeros out here.
            const qint64 gtin = attachment.gtin.toLongLong();
            json["set_gtins"].push_back(
                {{"gtin", QString::number(gtin)}, {"quantity", attachment.quantity}});
        }
        result.push_back(json);
    }
    return {200, toBytes({{"apiversion", 3}, {"result", result}})};
}
} // namespace

CatalogueService::CatalogueService(PracticeServer &server, const SignInService &signIn,
                                   const OperatorBooks &books)
{
    server.handle("GET", "/v3/product", [&signIn, &books](const PracticeRequest &request) {
        if (signIn.bearerInn(request).isEmpty())
            return PracticeReply{401, toBytes(Json{{"error_message", "Токен не найден"}})};
        return describe(books.card(request.parameter("gtin")));
    });
}
