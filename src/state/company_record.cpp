#include "company_record.h"

#include "check_digits.h"
#include "settings.h"
#include "text.h"

#include <algorithm>
#include <array>

namespace
{
const QString ownerSection = "Ovner";
const QString signInSection = "CRPT";
const QString innKey = "INN";
const QString dividedKey = "ByINN"; ///< all that stands in both sections has its company
const QString severalKey = "Several";
const QString uncheckedKey = "OldSignIn"; ///< in a company's section

struct Row {
    CompanyFact fact;
    QString key;
    CompanyPlace older;
};

const std::array<Row, 6> &rows()
{
    static const std::array<Row, 6> all = {{
        {CompanyFact::Name, "short_name", {ownerSection, "User"}},
        {CompanyFact::Signer, "Person", {ownerSection, "Person"}},
        {CompanyFact::Certificate, "ThumbPrint", {signInSection, "ThumbPrint"}},
        {CompanyFact::Organisation, "MCHdINN", {signInSection, "MCHdINN"}},
        {CompanyFact::Token, "TokenCRPT", {signInSection, "TokenCRPT"}},
        {CompanyFact::TokenEnd, "TokenDate", {signInSection, "TokenDate"}},
    }};
    return all;
}

const Row &rowOf(CompanyFact fact)
{
    return *std::find_if(rows().begin(), rows().end(),
                         [&](const Row &row) { return row.fact == fact; });
}

using Changes = QList<IniFile::Change>;

/// Without a value the key goes: an older version takes an empty name for a name.
void put(Changes &changes, const CompanyPlace &place, const QString &value)
{
    changes << IniFile::Change{place.section, place.key,
                               value.isEmpty() ? std::nullopt : std::optional(value)};
}

void repeatForOlderVersions(const Settings &settings, const QString &inn, Changes &changes)
{
    for (const Row &row : rows())
        put(changes, row.older, settings.ReadString(inn, row.key));
}

/// What nobody's INN stands beside yet goes to its company.
void divide(Settings &settings, const QString &inn)
{
    settings.Revise([&] {
        Changes changes;
        if (settings.ReadBool(ownerSection, dividedKey))
            return changes;
        changes << IniFile::Change{ownerSection, dividedKey, "1"};
        const QString granted = readCompany(settings, {}, CompanyFact::Organisation);
        const QString &owner = granted.isEmpty() ? inn : granted;
        for (const Row &row : rows()) {
            const QString value = settings.ReadString(row.older.section, row.older.key);
            if (!value.isEmpty() && (owner == inn || row.fact != CompanyFact::Name))
                put(changes, {owner, row.key}, value);
        }
        if (granted.isEmpty() && !readCompany(settings, {}, CompanyFact::Certificate).isEmpty())
            changes << IniFile::Change{owner, uncheckedKey, "1"};
        return changes;
    });
}
} // namespace

CompanyPlace placeOf(const Settings &settings, const QString &inn, CompanyFact fact)
{
    const Row &row = rowOf(fact);
    const bool isDivided = !inn.isEmpty() && settings.ReadBool(ownerSection, dividedKey);
    return isDivided ? CompanyPlace{inn, row.key} : row.older;
}

QString readCompany(const Settings &settings, const QString &inn, CompanyFact fact)
{
    const CompanyPlace place = placeOf(settings, inn, fact);
    return settings.ReadString(place.section, place.key);
}

bool writeCompany(Settings &settings, const QString &inn, CompanyFact fact, const QString &value)
{
    const CompanyPlace place = placeOf(settings, inn, fact);
    if (!settings.WriteString(place.section, place.key, value))
        return false;
    tellOlderVersions(settings, inn);
    return true;
}

void tellOlderVersions(Settings &settings, const QString &inn)
{
    settings.Revise([&] {
        Changes changes;
        if (settings.ReadBool(ownerSection, dividedKey) && lastCompany(settings) == inn)
            repeatForOlderVersions(settings, inn, changes);
        return changes;
    });
}

void enterCompany(Settings &settings, const QString &inn)
{
    divide(settings, inn);
    settings.Revise([&] {
        Changes changes = {{ownerSection, innKey, inn}};
        if (const QString last = lastCompany(settings); last != inn && CheckINN(last))
            changes << IniFile::Change{ownerSection, severalKey, "1"};
        if (settings.ReadBool(ownerSection, dividedKey))
            repeatForOlderVersions(settings, inn, changes);
        return changes;
    });
}

QString lastCompany(const Settings &settings)
{
    return trimmedText(settings.ReadString(ownerSection, innKey));
}

bool haveSeveralWorked(const Settings &settings)
{
    return settings.ReadBool(ownerSection, severalKey);
}

bool isSignInUnchecked(const Settings &settings, const QString &inn)
{
    return !inn.isEmpty() && settings.ReadBool(inn, uncheckedKey);
}

bool settleOldSignIn(Settings &settings, const QString &inn, const QString &certificateInn)
{
    bool moved = false;
    settings.Revise([&] {
        Changes changes;
        if (!isSignInUnchecked(settings, inn))
            return changes;
        changes << IniFile::Change{inn, uncheckedKey, std::nullopt};
        moved = !certificateInn.isEmpty() && certificateInn != inn;
        // It may have signed in since.
        const bool isNeeded =
            readCompany(settings, certificateInn, CompanyFact::Certificate).isEmpty();
        for (const Row &row : rows()) {
            if (!moved || row.fact == CompanyFact::Name)
                continue;
            if (isNeeded)
                put(changes, {certificateInn, row.key}, settings.ReadString(inn, row.key));
            put(changes, {inn, row.key}, {});
        }
        return changes;
    });
    if (moved)
        tellOlderVersions(settings, inn);
    return moved;
}
