#pragma once

#include "invoice_shipment.h"
#include "upd_document.h"

/// What the invoice editor is opened with.
struct OutgoingUpd {
    enum class Source {
        Codes,       ///< made from the code table; needs `shipment`
        Wildberries, ///< the marketplace's own `file`, which goes out as it came; needs `document`
        Ozon,        ///< the same
        Buyout,      ///< `lines` of a notice of goods bought out; needs `shipment` and `basis`
        Stored,      ///< a document that EDO Lite holds; needs `document`, `id` and `status`
    };
    Source source = Source::Codes;
    InvoiceShipment shipment = {};
    QByteArray file = {};
    UpdDocument document = {}; ///< as it was read: what can't be read opens no editor
    QVector<UpdLine> lines = {};
    UpdBasis basis = {};
    QString id = {};
    QString status = {}; ///< as the journal shows it; a "Черновик" may still be sent
};

/// Whether the document goes out as a marketplace has made it: nothing in it is the user's own.
inline bool isSupplied(OutgoingUpd::Source source)
{
    return source == OutgoingUpd::Source::Wildberries || source == OutgoingUpd::Source::Ozon;
}
