#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>

/// What EDO Lite reads out of a УПД (windows-1251). Shares no code with the program's reader.
struct PracticeInvoice {
    QString fault; ///< why it is none; empty when it is

    QString fileId;
    QString buyerEdoId; ///< as the file's id says
    QString sellerEdoId;
    QString number;
    QString date; ///< "25.12.2026"
    QString type; ///< the service's code
    struct Party {
        QString inn;
        QString name;
    };
    Party seller;
    Party buyer;
    qint64 sum = 0; ///< kopecks
    qint64 vat = 0;
    QStringList codes;
};

PracticeInvoice readPracticeInvoice(const QByteArray &xml);

/// Tyres of one kind, sold for so many roubles each, VAT of 20% not yet added.
struct PracticeGoods {
    QString name;
    int price;
    QStringList codes;
};

/// An invoice as another company's program writes it.
QByteArray makePracticeInvoice(const QString &number, const PracticeInvoice::Party &seller,
                               const PracticeInvoice::Party &buyer,
                               const QList<PracticeGoods> &goods);
