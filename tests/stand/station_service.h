#pragma once

#include "json.h"
#include "operator_books.h"
#include "practice_server.h"

#include <QDateTime>
#include <QMutex>

class SignInService;

/// An order as the code-order station keeps it.
struct StationOrder {
    struct Block {
        QString id;
        QStringList codes;
    };
    /// A sub-order: what was ordered of one GTIN.
    struct Buffer {
        QString gtin;
        int total = 0;
        int passed = 0;               ///< handed out
        QString rejectionReason = {}; ///< rejected when there is one
        bool closed = false;
        QList<Block> blocks = {};
    };
    QString id = {}; ///< made up when empty
    QString inn;
    QString productGroup = "tires";
    QString productionOrderId = {};
    QList<Buffer> buffers;
    QDateTime created = QDateTime::currentDateTimeUtc();
    int preparation = 0; ///< milliseconds from then until the codes are ready
};

/// The code-order station: connection, orders and their codes.
class StationService
{
public:
    StationService(PracticeServer &server, const SignInService &signIn, OperatorBooks &books);

    /// The station's id of a participant, the same in every run.
    static QString omsId(const QString &inn);

    /// Lets orders and closings pass that have no signature at all. A wrong one never passes.
    void acceptUnsigned();
    /// How long new orders are pending; they are ready at once when this isn't called.
    void setPreparation(int milliseconds);
    /// The next order is accepted and then rejected for this reason.
    void rejectNextOrder(const QString &reason);
    /// The participant's places of activity, as elements of "manufactureInfo".
    void setPlaces(const Json &places);

    /// Enters an order as if it had come in; returns its id.
    QString addOrder(StationOrder order);
    QList<StationOrder> orders() const; ///< oldest first

private:
    using Answer = PracticeReply (StationService::*)(const PracticeRequest &, const QString &inn);
    void handle(const QByteArray &method, const QString &path, Answer answer,
                bool isSigned = false);

    PracticeReply profile(const PracticeRequest &request) const;
    PracticeReply createOrder(const PracticeRequest &request, const QString &inn);
    PracticeReply listOrders(const PracticeRequest &request, const QString &inn);
    PracticeReply orderStatus(const PracticeRequest &request, const QString &inn);
    PracticeReply orderProducts(const PracticeRequest &request, const QString &inn);
    PracticeReply handOutCodes(const PracticeRequest &request, const QString &inn);
    PracticeReply listBlocks(const PracticeRequest &request, const QString &inn);
    PracticeReply repeatBlock(const PracticeRequest &request, const QString &inn);
    PracticeReply closeOrder(const PracticeRequest &request, const QString &inn);
    PracticeReply deleteOrder(const PracticeRequest &request, const QString &inn);
    PracticeReply places(const PracticeRequest &request, const QString &inn);
    PracticeReply ping(const PracticeRequest &request, const QString &inn);

    StationOrder *find(const QString &id, const QString &inn);

    PracticeServer &m_server;
    const SignInService &m_signIn;
    OperatorBooks &m_books;

    mutable QMutex m_mutex;
    QList<StationOrder> m_orders;
    bool m_unsignedPasses = false;
    int m_preparation = 0;
    QString m_nextRejection;
    Json m_places = Json::array();
};
