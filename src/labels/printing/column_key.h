#pragma once

#include "code_layout.h"

/// A column as the settings remember it: by what it tells, else by its title, else by its place.
/// Other tables have the same content elsewhere.
QString columnKey(const CodeLayout &layout, int column);

/// The column that the key means in this table; -1 when there is none.
int columnWithKey(const CodeLayout &layout, const QString &key);
