#pragma once

#include <QString>

/// A name made of typed or received parts (an INN, an order id) as one file name: separators and
/// control characters become "_", "." and ".." are no names, and what is longer than the system
/// takes is shortened before its extension. Names that need none of this stay the same.
QString checkedFileName(const QString &name);
