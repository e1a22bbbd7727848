#pragma once

#include <QByteArray>
#include <QObject>
#include <QString>

/// A document for the monitoring API, with what the service is to take it for.
struct TurnoverDocument {
    Q_GADGET

public:
    /// All that the program sends, each under the service's own code. A new one also needs its
    /// name, a row in the journal's filter and a viewer.
    enum Type {
        AGGREGATION_DOCUMENT,
        ATK_AGGREGATION,
        ATK_DISAGGREGATION,
        ATK_TRANSFORMATION,
        CIS_INFORMATION_CHANGE,
        CROSSBORDER,
        DISAGGREGATION_DOCUMENT,
        EAS_CROSSBORDER_EXPORT,
        LK_APPLIED_KM_CANCELLATION,
        LK_CONTRACT_COMMISSIONING,
        LK_GTIN_RECEIPT_CANCEL,
        LK_INDI_COMMISSIONING,
        LK_KM_CANCELLATION,
        LK_RECEIPT,
        LK_RECEIPT_CANCEL,
        LK_REMARK,
        LP_ACCEPT_GOODS,
        LP_FTS_INTRODUCE,
        LP_GOODS_IMPORT,
        LP_INTRODUCE_GOODS,
        LP_INTRODUCE_OST,
        LP_RETURN,
        REAGGREGATION_DOCUMENT,
        SETS_AGGREGATION,
        WRITE_OFF,
    };
    Q_ENUM(Type)

    Type type;
    QByteArray bytes; ///< UTF-8; exactly these are signed and sent
    /// The service's code of the goods' group, where that isn't the one that the user has chosen.
    QString productGroup = {};
};

/// The service's own code: "LK_RECEIPT".
QString typeCode(TurnoverDocument::Type type);
