#pragma once

#include <QString>

// Regions of the Russian Federation by the code in addresses.

/// The name that is written into documents; empty for a code that is not known.
QString NameRegion(int code);

/// The name that is shown of a document that was read; "Не известный регион" for a code that is not
/// known.
QString KodRegion(int code);
