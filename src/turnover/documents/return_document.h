#pragma once

#include "document_summary.h"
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

TurnoverDocument turnoverDocument(const GoodsReturn &goods);
DocumentSummary summary(const GoodsReturn &goods);
/// The file for the operator's upload page.
QByteArray uploadFile(const GoodsReturn &goods);
