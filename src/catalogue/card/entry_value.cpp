#include "entry_value.h"

#include "countries.h"

#include <algorithm>

QString valueOfEntry(EntryValue kind, const QString &entry)
{
    const QString text = entry.trimmed();
    switch (kind) {
    case EntryValue::UpToColon:
        return text.section(u':', 0, 0).trimmed();
    case EntryValue::TenDigits:
        return text.left(10);
    case EntryValue::CountryCode: {
        const qsizetype bar = text.indexOf(u'|');
        return bar >= 2 ? text.mid(bar - 2, 2) : countryCode(text);
    }
    case EntryValue::Whole:
        break;
    }
    return text;
}

QString entryOfValue(EntryValue kind, const QString &value, const QStringList &entries)
{
    if (value.isEmpty())
        return {};
    if (kind == EntryValue::CountryCode)
        return countryEntry(value);
    // An entry that is the value goes before one that only begins so.
    if (entries.contains(value))
        return value;
    const auto found = std::find_if(entries.begin(), entries.end(), [&](const QString &entry) {
        return entry.startsWith(value, Qt::CaseInsensitive);
    });
    return found == entries.end() ? value : *found;
}
