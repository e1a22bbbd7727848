#pragma once

#include "edo_lite.h"
#include "outgoing_upd.h"
#include "upd_supplied.h"

class OperatorExchange;
struct SentDocument;

// From the finished invoice to the buyer, without a window.

/// The file that goes out; of a marketplace's `supplied` one, with the user's company in it.
SuppliedUpd makeUpd(const UpdDocument &document, OutgoingUpd::Source source,
                    const QByteArray &supplied);

/// A document as EDO Lite holds it: the bytes that are signed, and what they say.
struct StoredUpd {
    QByteArray xml;
    std::optional<UpdDocument> document; ///< nothing when it can't be had
};
StoredUpd storedUpd(OperatorExchange &exchange, const QString &id);

/// Why what EDO Lite holds must not be signed in the expected document's place; empty when it may.
QString foreignUpd(const UpdDocument &stored, const UpdDocument &expected);

/// Signs what the service holds, and so sends it to the buyer. Remembered by then is which codes
/// go, and afterwards what became of it.
UpdSending sendUpd(OperatorExchange &exchange, const QString &id, const StoredUpd &stored);

/// Signs a document that has just been uploaded, and so sends it, if the service holds the same.
UpdSending signUploadedUpd(OperatorExchange &exchange, const QString &id,
                           const UpdDocument &uploaded);

/// An invoice as it is remembered once it was sent.
SentDocument sentInvoice(const UpdDocument &document);

/// The number, or the next one that no invoice had which was sent this year. Settings that came
/// back from a copy may know less of that than the notes.
QString unsentNumber(OperatorExchange &exchange, QString number);

/// Why storedUpd() has no document.
inline const QString NoStoredUpd = "Не удалось получить документ для подписания";
