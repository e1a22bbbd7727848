#pragma once

#include "upd_document.h"

/// "12 345,60"
QString sumText(qint64 kopecks);

/// What the user signs, in one line: "УПД № 105 от 25.12.2026, ООО "Парк", 12 позиций,
/// 23 182 402,22 ₽, НДС 4 180 433,19 ₽".
QString updSummary(const UpdDocument &document, const UpdParty &partner);

/// Whether a document that came back from the service can be the one that was sent there.
bool isSameUpd(const UpdDocument &document, const UpdDocument &other);
