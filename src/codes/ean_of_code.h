#pragma once

#include <QString>

/// What catalogues know the goods by: the GTIN without its leading zero, the 13 digits under a
/// barcode. A shorter number that stands by itself stays as it is; "" for packages and the like.
QString eanOf(QStringView identifier);
