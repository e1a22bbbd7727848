#pragma once

#include "primary_document.h"

#include <QStringList>

/// Goods that a buyer has brought back.
struct GoodsReturn {
    enum class Sale { Retail, Remote };

    QString inn; ///< of the participant
    Sale sale = Sale::Retail;
    bool isPaid = true; ///< what was sold in a shop always was
    PrimaryDocument document = {};
    QStringList codes = {};
};

/// The document "LP_RETURN".
QByteArray body(const GoodsReturn &goods);
/// The file for the operator's upload page.
QByteArray uploadFile(const GoodsReturn &goods);
