#pragma once

#include "turnover_document.h"

#include <QList>
#include <QString>

// The documents with which a participant answers one that he sees.

/// A delivery from another country of the union that waits for its acceptance.
struct Delivery {
    struct Product {
        QString code;
        QString customsCode;
        QString cost; ///< as it came; empty when the sender tells none
        QString tax;
    };

    QString documentId;
    QString senderInn;
    QString senderName;
    QString recipientInn;
    QString recipientName;
    QString exporterId;
    QString exporterName;
    QString documentNumber;
    QString documentDate;
    QString transferDate;
    QList<Product> products;
};

/// Takes the whole delivery. Its time is the present one.
TurnoverDocument acceptance(const Delivery &delivery);

/// Takes a withdrawal back.
TurnoverDocument withdrawalCancellation(const QString &inn, const QString &documentId);
