#pragma once

#include <QString>

// Prices as people type them and workbooks hold them: "7", "7,5", "250.40".

/// The price with both kopeck digits, "7,5" as "7,50"; "" for a text that is no price.
QString fullPrice(const QString &price);

/// The price in kopecks, as documents carry it: "750", and "000" for nothing; "" for no price.
QString priceInKopecks(const QString &price);
