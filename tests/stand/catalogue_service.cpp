/*
 * Answers lookups of product cards from the operator's books over HTTP, along with a page and a
 * picture to which the cards link. The constructor registers the handlers; a lookup goes through
 * tell, which checks the token and finds the card, then through describe, which turns it into
 * JSON. The handlers keep a pointer to the service, and it keeps references to server, sign-in and
 * books, so all of them have to outlive the requests.
 */
#include "catalogue_service.h"

#include "sign_in_service.h"

#include <cmath>

namespace
{
/// As a PGM file, which is nothing but a header and grey bytes.
QByteArray pictureOfTyre()
{
    constexpr int side = 600;
    QByteArray file = "P5\n600 600\n255\n";
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            // Distance from the centre: below 150 and above 270 the picture is white, which leaves
            // a ring. In it three steps of every 22 are lighter: radius 154 gives 154 % 22 = 0, a
            // groove, and 157 gives 3, which is dark.
            const double radius = std::hypot(x - side / 2, y - side / 2);
            const bool isGroove = int(radius) % 22 < 3;
            file += radius < 150 || radius > 270 ? '\xFF' : isGroove ? '\x70' : '\x30';
        }
    }
    return file;
}

PracticeReply answerWith(const Json &card)
{
    return {200, toBytes({{"apiversion", 3}, {"result", Json::array({card})}})};
}
} // namespace

CatalogueService::CatalogueService(PracticeServer &server, const SignInService &signIn,
                                   const OperatorBooks &books)
    : m_server(server)
    , m_signIn(signIn)
    , m_books(books)
{
    server.handle("GET", "/v3/product",
                  [this](const PracticeRequest &request) { return tell(request, Cards::All); });
    server.handle("GET", "/site/product", [](const PracticeRequest &) {
        return PracticeReply{200, "<h1>Национальный каталог</h1>", {"Content-Type: text/html"}};
    });
    server.handle("GET", "/site/picture", [](const PracticeRequest &) {
        return PracticeReply{200, pictureOfTyre(), {"Content-Type: image/x-portable-graymap"}};
    });
}

PracticeReply CatalogueService::tell(const PracticeRequest &request, Cards cards) const
{
    const QString inn = m_signIn.bearerInn(request);
    if (inn.isEmpty())
        return {401, toBytes(Json{{"error_message", "Токен не найден"}})};
    // Shorter GTINs are padded to 14 digits for the search in the books: 4601234567893 becomes
    // 04601234567893.
    const auto card = m_books.card(request.parameter("gtin").rightJustified(14, '0'));
    // An unknown GTIN is no error: the answer is 200 with an empty object, without result.
    if (!card)
        return {200, "{}"};
    if (cards == Cards::Own && !card->belongsTo(inn))
        return {403, toBytes(Json{{"error_message", "Чужая карточка"}})};
    return answerWith(describe(*card));
}

Json CatalogueService::describe(const ProductCard &card) const
{
    // The last nine digits always fit an int: 04601234567893 gets the id 234567893.
    Json json = {{"good_id", card.gtin.right(9).toInt()},
                 {"good_name", card.name},
                 {"brand_name", card.brand},
                 {"good_status", card.status},
                 {"good_detailed_status", card.status},
                 {"create_date", "2024-02-01 10:00:00"},
                 {"good_url", m_server.url("/site/product/" + card.gtin)},
                 {"good_img", m_server.url("/site/picture/" + card.gtin)},
                 {"identified_by", Json::array({{{"type", "gtin"},
                                                 {"value", card.gtin},
                                                 {"level", "trade-unit"},
                                                 {"multiplier", 1}}})},
                 {"good_attrs", Json::array()},
                 {"is_set", !card.attachments.isEmpty()},
                 {"set_gtins", Json::array()}};
    for (const auto &[name, value] : card.attributes)
        json["good_attrs"].push_back(
            {{"attr_name", name}, {"attr_value", value}, {"attr_value_type", ""}});
    for (const ProductCard::Attachment &attachment : card.attachments) {
        // The catalogue leaves leading zeros out here.
        const qint64 gtin = attachment.gtin.toLongLong();
        json["set_gtins"].push_back(
            {{"gtin", QString::number(gtin)}, {"quantity", attachment.quantity}});
    }
    return json;
}
