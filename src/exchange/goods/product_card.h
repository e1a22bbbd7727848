#pragma once

#include "code_report.h"
#include "http_client.h"
#include "json.h"

#include <QImage>

#include <optional>

class OperatorExchange;

// The national catalogue's card of any goods, by GTIN or EAN-13. Only their producer may read them
// as often as he likes.

/// The status of a card, in the catalogue and in the monitoring API.
QString CardStatusText(const QString &status);
/// The same for a text with several of them; one without any stays as it is.
QString StatusListText(const QString &statuses);

/// Of "inner-pack", for people.
QString PackageLevelText(const QString &level);

/// A product card as people read it.
struct ProductReport {
    TextReport text = {};
    QString name = {};
    QString page = {};    ///< the card's address on the catalogue's site; may be empty
    QString picture = {}; ///< its address; may be empty
};
/// Whether the catalogue answers that it does not know the GTIN: with no card and no error.
bool isUnknownProduct(const Json &answer);

ProductReport PrintProductCard(const QByteArray &answer, const QString &gtin);

/// The card as the catalogue gives it.
HttpReply GetProductNK(OperatorExchange &exchange, const QString &gtin);

/// A card with what belongs to it, ready to be shown.
struct ProductInformation {
    ProductReport report = {}; ///< without a page that doesn't exist
    QImage picture = {};
    QString failure = {}; ///< why there is no card, for the user
};
/// The picture that a card names; none when it doesn't come or is none.
QImage ProductPicture(OperatorExchange &exchange, const QString &address);
ProductInformation InfoOneTovarGS1(OperatorExchange &exchange, const QString &gtin);
