#include "entry_value.h"

#include "countries.h"
#include "customs_codes.h"

#include <algorithm>

QString valueOfEntry(EntryValue kind, const QString &entry)
{
    constexpr int longCode = 12;
    const QString text = entry.trimmed();
    switch (kind) {
    case EntryValue::UpToColon:
        return text.section(u':', 0, 0).trimmed();
    case EntryValue::TenDigits:
        return text.left(CustomsCodeLength);
    case EntryValue::FirstTwelve:
        return text.left(longCode).trimmed();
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
    // One that only begins so is another model, speed or size.
    const auto found = std::find_if(entries.begin(), entries.end(), [&](const QString &entry) {
        return valueOfEntry(kind, entry) == value;
    });
    return found == entries.end() ? value : *found;
}
