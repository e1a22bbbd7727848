#include "workbench_settings.h"

#include "dates.h"
#include "settings.h"

#include <algorithm>

namespace
{
const QString FromKey = "dateStartGS";
const QString ToKey = "dateStopGS";
const QString ApiKeyKey = "apikeyGS";
const QString BatchKey = "CountNK";
const QString PrefixKey = "PrefixNK";
const QString EndingKey = "EndNK";
const QString TechnicalKey = "techgtin";

QString namingSection(const WorkbenchGroup &group, const QString &inn)
{
    return group.namingPerGroup ? group.key : inn;
}
} // namespace

WorkbenchSettings presetSettings(const WorkbenchGroup &group)
{
    WorkbenchSettings values;
    values.from = group.markedSince;
    values.to = now().date();
    for (const NamingOption &option : group.naming)
        values.naming.options.insert(option.key, option.preset);
    values.naming.prefix = group.prefix;
    return values;
}

WorkbenchSettings standardSettings(const WorkbenchGroup &group)
{
    WorkbenchSettings values = presetSettings(group);
    if (group.standardSince.isValid())
        values.from = group.standardSince;
    for (const NamingOption &option : group.naming)
        values.naming.options[option.key] = option.standard.value_or(option.preset);
    return values;
}

WorkbenchSettings readSettings(const Settings &settings, const QString &inn,
                               const WorkbenchGroup &group)
{
    WorkbenchSettings values = presetSettings(group);
    const QString section = namingSection(group, inn);
    if (!section.isEmpty()) {
        for (const NamingOption &option : group.naming)
            values.naming.options[option.key] =
                settings.ReadBool(section, option.key, option.preset);
        values.naming.prefix = settings.ReadString(section, PrefixKey, group.prefix);
        values.naming.ending = settings.ReadString(section, EndingKey);
    }
    if (inn.isEmpty())
        return values;
    values.from = settings.ReadDate(inn, FromKey, values.from);
    values.to = settings.ReadDate(inn, ToKey, values.to);
    values.apiKey = settings.ReadSecret(inn, ApiKeyKey);
    if (group.choosesBatch)
        values.batch = std::clamp(settings.ReadInteger(inn, BatchKey, LargestAttributeBatch), 1,
                                  LargestAttributeBatch);
    return values;
}

QString unreadableDate(const Settings &settings, const QString &inn)
{
    for (const QString &key : {FromKey, ToKey}) {
        const QString text = settings.ReadString(inn, key).trimmed();
        if (!inn.isEmpty() && !text.isEmpty() && !toDate(text))
            return text;
    }
    return {};
}

bool writeSettings(Settings &settings, const QString &inn, const WorkbenchGroup &group,
                   const WorkbenchSettings &values)
{
    const auto text = [](bool value) { return value ? QString("1") : QString("0"); };
    const QString section = namingSection(group, inn);
    // All groups read the date: the usual one of a late group would hide older cards of the others.
    const bool isUsual = values.from == group.markedSince;
    QList<IniFile::Change> changes = {{inn, FromKey, isUsual ? QString() : dateText(values.from)}};
    if (group.choosesBatch)
        changes << IniFile::Change{inn, BatchKey, QString::number(values.batch)};
    for (const NamingOption &option : group.naming)
        changes << IniFile::Change{section, option.key,
                                   text(values.naming.options.value(option.key))};
    // Emptied ones too: names that begin with nothing are what the user wants then.
    if (!group.prefix.isEmpty())
        changes << IniFile::Change{section, PrefixKey, values.naming.prefix};
    if (group.hasEnding)
        changes << IniFile::Change{section, EndingKey, values.naming.ending};
    return settings.WriteAll(changes) && settings.WriteSecret(inn, ApiKeyKey, values.apiKey);
}

bool readTechnicalOnly(const Settings &settings, const QString &inn)
{
    return !inn.isEmpty() && settings.ReadBool(inn, TechnicalKey);
}

void writeTechnicalOnly(Settings &settings, const QString &inn, bool technicalOnly)
{
    if (!inn.isEmpty())
        settings.WriteBool(inn, TechnicalKey, technicalOnly);
}
