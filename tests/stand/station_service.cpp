/*
 * Plays a station that takes orders for codes and hands the codes out in blocks. handle wraps the
 * answering methods in one lock and in the admission of the sender, who is known by INN from there
 * on; find and findBuffer lead from the request to the sub-order. An order goes from createOrder
 * or addOrder through a waiting time to handOutCodes, and ends with closeOrder or, while it still
 * waits, with deleteOrder. Statuses are not stored but worked out at each question from the clock,
 * the rejection, the closed flag and the counts.
 */
#include "station_service.h"

#include "sign_in_service.h"
#include "station_gate.h"
#include "station_order_check.h"

#include <QMutexLocker>
#include <QUuid>

#include <algorithm>

namespace
{
constexpr qint64 codePrice = 61; // kopecks

QString newId()
{
    return QUuid::createUuid().toString(QUuid::WithoutBraces);
}

// No timer runs: the order becomes ready by the clock passing its creation plus the preparation.
// With a preparation of 0 it is ready at once.
bool isReady(const StationOrder &order)
{
    return order.created.addMSecs(order.preparation) <= QDateTime::currentDateTimeUtc();
}

// Pending, closed and rejected sub-orders give 0, which is how handOutCodes refuses them without
// asking for the reason. Otherwise a total of 100 with 30 passed gives 70.
int availableCodes(const StationOrder &order, const StationOrder::Buffer &buffer)
{
    const bool gives = isReady(order) && !buffer.closed && buffer.rejectionReason.isEmpty();
    return gives ? buffer.total - buffer.passed : 0;
}

// The order of the tests decides when several hold: a rejection hides everything else, and a
// closed sub-order is CLOSED even if it is exhausted or its order still pending.
QString bufferStatus(const StationOrder &order, const StationOrder::Buffer &buffer)
{
    if (!buffer.rejectionReason.isEmpty())
        return "REJECTED";
    if (buffer.closed)
        return "CLOSED";
    if (!isReady(order))
        return "PENDING";
    if (buffer.passed == buffer.total)
        return "EXHAUSTED";
    return "ACTIVE";
}

// DECLINED and CLOSED need every sub-order to be so: with one of two closed, a ready order stays
// READY. It also stays READY when all its codes are handed out. An order without sub-orders, which
// addOrder lets in, counts as DECLINED, since all_of is true for an empty list.
QString orderStatus(const StationOrder &order)
{
    const auto all = [&](auto has) {
        return std::all_of(order.buffers.begin(), order.buffers.end(), has);
    };
    if (all([](const auto &buffer) { return !buffer.rejectionReason.isEmpty(); }))
        return "DECLINED";
    if (all([](const auto &buffer) { return buffer.closed; }))
        return "CLOSED";
    if (isReady(order))
        return "READY";
    return "PENDING";
}

Json describe(const StationOrder &order, const StationOrder::Buffer &buffer)
{
    Json json = {{"gtin", buffer.gtin},
                 {"totalCodes", buffer.total},
                 {"totalPassed", buffer.passed},
                 {"availableCodes", availableCodes(order, buffer)},
                 {"leftInBuffer", availableCodes(order, buffer)},
                 {"bufferStatus", bufferStatus(order, buffer)},
                 {"orderId", order.id},
                 {"rejectionReason", buffer.rejectionReason}};
    // The key is left out, not sent empty, when the order has no such number.
    if (!order.productionOrderId.isEmpty())
        json["productionOrderId"] = order.productionOrderId;
    return json;
}

// Passes a null order through, so callers can chain it after find and test one pointer. The result
// points into the order and holds only until its buffers change.
StationOrder::Buffer *findBuffer(StationOrder *order, const QString &gtin)
{
    if (!order)
        return nullptr;
    const auto found = std::find_if(order->buffers.begin(), order->buffers.end(),
                                    [&](const auto &buffer) { return buffer.gtin == gtin; });
    return found == order->buffers.end() ? nullptr : &*found;
}

PracticeReply unknownOrder(const QString &id)
{
    return stationRefusalInTexts(400, "Идентификатор заказа " + id + " не найден");
}

Json codesJson(const StationOrder::Block &block)
{
    Json codes = Json::array();
    for (const QString &code : block.codes)
        codes.push_back(code);
    return codes;
}
} // namespace

StationService::StationService(PracticeServer &server, const SignInService &signIn,
                               OperatorBooks &books)
    : m_server(server)
    , m_signIn(signIn)
    , m_books(books)
{
    // The profile is what tells a client its omsId, so it is registered directly, without the
    // admission by omsId that handle adds.
    server.handle("GET", "/api/v3/integration/profile",
                  [this](const PracticeRequest &request) { return profile(request); });
    handle("GET", "/api/v3/ping", &StationService::ping);
    handle("GET", "/api/v3/mod", &StationService::places);
    // The last argument marks requests that need a signature: creating and closing orders.
    handle("POST", "/api/v3/order", &StationService::createOrder, true);
    handle("GET", "/api/v3/order/list", &StationService::listOrders);
    handle("GET", "/api/v3/order/status", &StationService::orderStatus);
    handle("GET", "/api/v3/order/product", &StationService::orderProducts);
    handle("GET", "/api/v3/codes", &StationService::handOutCodes);
    handle("GET", "/api/v3/order/codes/blocks", &StationService::listBlocks);
    handle("GET", "/api/v3/order/codes/retry", &StationService::repeatBlock);
    handle("POST", "/api/v3/order/close", &StationService::closeOrder, true);
    handle("DELETE", "/api/v3/documents/delete", &StationService::deleteOrder);
}

QString StationService::omsId(const QString &inn)
{
    return stationId(inn);
}

void StationService::acceptUnsigned()
{
    const QMutexLocker lock(&m_mutex);
    m_unsignedPasses = true;
}

// createOrder copies the value into each order, so orders already taken keep their own waiting
// time.
void StationService::setPreparation(int milliseconds)
{
    const QMutexLocker lock(&m_mutex);
    m_preparation = milliseconds;
}

void StationService::rejectNextOrder(const QString &reason)
{
    const QMutexLocker lock(&m_mutex);
    m_nextRejection = reason;
}

void StationService::setPlaces(const Json &places)
{
    const QMutexLocker lock(&m_mutex);
    m_places = places;
}

// Skips what createOrder does on the way: no check of the content, no search for product cards, no
// payment, and a waiting rejection is left for the next real order.
QString StationService::addOrder(StationOrder order)
{
    const QMutexLocker lock(&m_mutex);
    if (order.id.isEmpty())
        order.id = newId();
    m_orders.append(order);
    return order.id;
}

// Returns a copy, so the caller can go through it without the lock while requests change the
// station's own list.
QList<StationOrder> StationService::orders() const
{
    const QMutexLocker lock(&m_mutex);
    return m_orders;
}

// Registers an answering method behind the lock and the gate. The lock is held while the method
// runs, so these methods must not lock m_mutex again, for instance by calling orders(): a QMutex
// locked twice by one thread blocks for good.
void StationService::handle(const QByteArray &method, const QString &path, Answer answer,
                            bool isSigned)
{
    m_server.handle(method, path, [this, answer, isSigned](const PracticeRequest &request) {
        const QMutexLocker lock(&m_mutex);
        // Worked out at each request, not at registration, so acceptUnsigned also takes effect
        // after the constructor has registered everything.
        const SignatureRule rule = !isSigned          ? SignatureRule::None
                                   : m_unsignedPasses ? SignatureRule::IfAny
                                                      : SignatureRule::Must;
        PracticeReply refusal;
        const QString inn = admitToStation(m_signIn, request, rule, refusal);
        return inn.isEmpty() ? refusal : (this->*answer)(request, inn);
    });
}

// Another participant's order is treated as not found. The pointer leads into m_orders: use it
// under the lock and not after orders are added or removed.
StationOrder *StationService::find(const QString &id, const QString &inn)
{
    const auto found = std::find_if(m_orders.begin(), m_orders.end(), [&](const auto &order) {
        return order.id == id && order.inn == inn;
    });
    return found == m_orders.end() ? nullptr : &*found;
}

// Knows the sender by token alone. It takes no lock because it touches none of the members that
// the mutex covers.
PracticeReply StationService::profile(const PracticeRequest &request) const
{
    const QString inn = m_signIn.bearerInn(request);
    if (inn.isEmpty())
        return stationRefusal(401, "Токен не найден или просрочен");
    return {200, toBytes({{"omsId", omsId(inn)}, {"inn", inn}})};
}

PracticeReply StationService::ping(const PracticeRequest &, const QString &inn)
{
    return {200, toBytes(Json{{"omsId", omsId(inn)}})};
}

PracticeReply StationService::places(const PracticeRequest &request, const QString &)
{
    // The group must be named but doesn't select anything: the same places are returned for each
    // group.
    if (request.parameter("productGroup").isEmpty())
        return stationFieldRefusal("productGroup", "Не указана товарная группа");
    return {200, toBytes(Json{{"manufactureInfo", m_places}})};
}

// Nothing lasting happens until the whole order is checked: a bad body or an unknown GTIN returns
// before the waiting rejection is used, money is taken or the order is stored. A rejection doesn't
// change the reply. The client gets 200 and an order id, and learns of the rejection when it asks
// for the status.
PracticeReply StationService::createOrder(const PracticeRequest &request, const QString &inn)
{
    if (request.path != "/api/v3/order")
        return {404, {}};
    const std::optional<Json> body = parseJson(request.body);
    if (!body || !body->is_object())
        return stationRefusal(400, "Тело запроса не является объектом JSON");
    const QString fault = orderFault(*body);
    if (!fault.isEmpty())
        return stationFieldRefusal("order", fault);

    StationOrder order;
    order.id = newId();
    order.inn = inn;
    order.productGroup = textOf(*body, "productGroup");
    order.productionOrderId = textOf(memberOf(*body, "attributes"), "productionOrderId");
    order.preparation = m_preparation;
    qint64 cost = 0;
    for (const Json &product : memberOf(*body, "products")) {
        StationOrder::Buffer buffer;
        buffer.gtin = textOf(product, "gtin");
        // get<int> needs no check here, because orderFault has let through only whole numbers from
        // 1 to 150000.
        buffer.total = memberOf(product, "quantity").get<int>();
        if (!m_books.card(buffer.gtin))
            return stationFieldRefusal("gtin", "Товар с GTIN " + buffer.gtin + " не найден");
        // Summed over all products and paid in one go: 1000 codes of one GTIN and 500 of another
        // cost 1500 * 61 = 91500 kopecks.
        cost += buffer.total * codePrice;
        order.buffers.append(buffer);
    }
    // The exchange empties m_nextRejection, so it strikes one order. pay is called only when there
    // is no rejection yet; an order rejected on request is therefore not charged.
    QString rejection = std::exchange(m_nextRejection, {});
    if (rejection.isEmpty() && !m_books.pay(inn, cost))
        rejection = "Недостаточно средств на лицевом счете";
    // Every sub-order gets the same reason, even an empty one, so the order as a whole is either
    // DECLINED or not rejected at all.
    for (StationOrder::Buffer &buffer : order.buffers)
        buffer.rejectionReason = rejection;
    m_orders.append(order);
    return {200, toBytes({{"omsId", omsId(inn)},
                          {"orderId", order.id},
                          {"expectedCompleteTimestamp", QString::number(m_preparation)}})};
}

PracticeReply StationService::listOrders(const PracticeRequest &, const QString &inn)
{
    Json infos = Json::array();
    // as_const keeps the loop from detaching the list, which would copy it while a result of
    // orders() still shares the data.
    for (const StationOrder &order : std::as_const(m_orders)) {
        if (order.inn != inn)
            continue;
        Json buffers = Json::array();
        for (const StationOrder::Buffer &buffer : order.buffers)
            buffers.push_back(describe(order, buffer));
        // The leading :: is needed: inside the class, orderStatus means the answering method and
        // hides the free function.
        infos.push_back({{"orderId", order.id},
                         {"productGroup", order.productGroup},
                         {"orderStatus", ::orderStatus(order)},
                         {"createdTimestamp", order.created.toMSecsSinceEpoch()},
                         {"buffers", buffers}});
    }
    return {200, toBytes({{"omsId", omsId(inn)}, {"orderInfos", infos}})};
}

PracticeReply StationService::orderStatus(const PracticeRequest &request, const QString &inn)
{
    StationOrder *order = find(request.parameter("orderId"), inn);
    const StationOrder::Buffer *buffer = findBuffer(order, request.parameter("gtin"));
    if (!buffer)
        return unknownOrder(request.parameter("orderId"));
    return {200, toBytes(Json::array({describe(*order, *buffer)}))};
}

PracticeReply StationService::orderProducts(const PracticeRequest &request, const QString &inn)
{
    const StationOrder *order = find(request.parameter("orderId"), inn);
    if (!order)
        return unknownOrder(request.parameter("orderId"));
    Json products = Json::object();
    for (const StationOrder::Buffer &buffer : order->buffers) {
        // An order entered by addOrder may have a GTIN without a card; it is then listed with the
        // empty fields of a default card.
        const ProductCard card = m_books.card(buffer.gtin).value_or(ProductCard{});
        products[buffer.gtin.toStdString()] = {
            {"name", card.name}, {"color", card.color},
            {"size", card.size}, {"isSet", !card.attachments.isEmpty()},
            {"isKit", false},    {"isTechGtin", buffer.gtin.startsWith("029")}};
    }
    return {200, toBytes(products)};
}

// Codes come into being here, not when the order is made. Each call emits new ones and keeps them
// as a block, so that repeatBlock can give the same codes again.
PracticeReply StationService::handOutCodes(const PracticeRequest &request, const QString &inn)
{
    StationOrder *order = find(request.parameter("orderId"), inn);
    StationOrder::Buffer *buffer = findBuffer(order, request.parameter("gtin"));
    // A found buffer implies a found order, so order may be dereferenced below.
    if (!buffer)
        return stationRefusal(400, "Заказ не найден");
    // toInt gives 0 for a missing or unreadable number, which the next test refuses. With 70 codes
    // available, 70 pass and 71 are refused as a whole, not cut down.
    const int quantity = request.parameter("quantity").toInt();
    if (quantity < 1 || quantity > availableCodes(*order, *buffer))
        return stationRefusal(400, "Запрошено кодов больше, чем доступно");

    StationOrder::Block block{newId(), {}};
    for (int i = 0; i < quantity; ++i)
        block.codes << m_books.emitCode(buffer->gtin, inn, order->productGroup).wholeCode();
    // Counting the codes as passed lowers what is available; once passed reaches the total, the
    // status turns to EXHAUSTED.
    buffer->passed += quantity;
    buffer->blocks.append(block);
    return {200,
            toBytes({{"omsId", omsId(inn)}, {"codes", codesJson(block)}, {"blockId", block.id}})};
}

PracticeReply StationService::listBlocks(const PracticeRequest &request, const QString &inn)
{
    StationOrder *order = find(request.parameter("orderId"), inn);
    const StationOrder::Buffer *buffer = findBuffer(order, request.parameter("gtin"));
    if (!buffer)
        return unknownOrder(request.parameter("orderId"));
    Json answer = {{"omsId", omsId(inn)}, {"gtin", buffer->gtin}, {"orderId", order->id}};
    // The first push_back turns the new null member into an array, so the answer has no "blocks"
    // key as long as nothing was handed out.
    for (const StationOrder::Block &block : buffer->blocks)
        answer["blocks"].push_back({{"blockId", block.id}, {"quantity", block.codes.size()}});
    return {200, toBytes(answer)};
}

// Reads the stored block and leaves the passed count alone, so repeating costs no codes and also
// works for an exhausted sub-order. Closing ends it.
PracticeReply StationService::repeatBlock(const PracticeRequest &request, const QString &inn)
{
    StationOrder *order = find(request.parameter("orderId"), inn);
    const StationOrder::Buffer *buffer = findBuffer(order, request.parameter("gtin"));
    if (!buffer)
        return unknownOrder(request.parameter("orderId"));
    if (buffer->closed)
        return stationRefusalInTexts(400, "Заказ закрыт, повторное получение кодов невозможно");
    for (const StationOrder::Block &block : buffer->blocks) {
        if (block.id == request.parameter("blockId"))
            return {200, toBytes({{"omsId", omsId(inn)},
                                  {"codes", codesJson(block)},
                                  {"blockId", block.id}})};
    }
    return stationRefusalInTexts(400, "Блок кодов не найден");
}

PracticeReply StationService::closeOrder(const PracticeRequest &request, const QString &inn)
{
    const std::optional<Json> body = parseJson(request.body);
    if (!body || !body->is_object())
        return stationRefusal(400, "Тело запроса не является объектом JSON");
    StationOrder *order = find(textOf(*body, "orderId"), inn);
    if (!order)
        return stationRefusal(400, "Заказ не найден");
    const QString gtin = textOf(*body, "gtin");
    // A GTIN is optional, but one that is given must be in the order; otherwise the loop below
    // would close nothing and still report success.
    if (!gtin.isEmpty() && !findBuffer(order, gtin))
        return stationRefusal(400, "В заказе нет такого GTIN");
    // Without a GTIN all sub-orders are closed. Codes not handed out by then can no longer be had;
    // closing again changes nothing.
    for (StationOrder::Buffer &buffer : order->buffers) {
        if (gtin.isEmpty() || buffer.gtin == gtin)
            buffer.closed = true;
    }
    return {200, toBytes(Json{{"omsId", omsId(inn)}})};
}

PracticeReply StationService::deleteOrder(const PracticeRequest &request, const QString &inn)
{
    StationOrder *order = find(request.parameter("docId"), inn);
    if (!order)
        return stationRefusal(400, "Заказ не найден");
    // Only a waiting order can be deleted. With a preparation of 0 that moment is already over
    // when the order is made.
    if (isReady(*order))
        return stationRefusal(400, "Заказ уже обработан");
    m_orders.removeIf([&](const StationOrder &other) { return other.id == order->id; });
    return {200, toBytes(Json{{"omsId", omsId(inn)}})};
}
