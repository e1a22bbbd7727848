#pragma once

#include "workbench_group.h"

// Between what a list of the editor shows and what the card keeps of it.

/// "95" of "95: (690 кг)". A text that no list has counts as well.
QString valueOfEntry(EntryValue kind, const QString &entry);

/// The entry that a value came from; the value itself when the list has none.
QString entryOfValue(EntryValue kind, const QString &value, const QStringList &entries);
