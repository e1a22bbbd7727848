#include "upd_codes.h"

#include "marking_code.h"
#include "text.h"

#include <QHash>

namespace
{
constexpr int GroupPackageLength = 25;

/// Codes that the operator hasn't shown yet.
bool isMasked(const QString &identifier)
{
    return identifier.contains("xxxxxxxx");
}

/// Acts and product cards write quotes in several ways.
QString comparable(QString name)
{
    return trimmedText(name.replace("&quot;", "\"").replace(u'”', u'"'));
}

QString keyOf(const ShippedCode &code, CodesBy by)
{
    if (by != CodesBy::Gtin)
        return comparable(code.name);
    return isPackageCode(code.identifier) ? code.identifier : gtinOf(code.identifier);
}

QString keyOf(const UpdLine &line, CodesBy by)
{
    if (by != CodesBy::Gtin)
        return comparable(line.name);
    const QString gtin = trimmedText(line.gtin);
    return isPackageCode(gtin) ? gtin : gtinOf(gtin);
}

UpdCode::Kind kindOf(const QString &identifier, CodesBy by)
{
    if (by == CodesBy::PackageName)
        return UpdCode::TransportPackage;
    const bool isGroup = identifier.size() == GroupPackageLength ||
                         (by == CodesBy::Gtin && isPackageCode(identifier));
    return isGroup ? UpdCode::GroupPackage : UpdCode::Item;
}
} // namespace

void assignCodes(QVector<UpdLine> &lines, const QVector<ShippedCode> &codes, CodesBy by)
{
    QHash<QString, QVector<UpdCode>> codesOfKey;
    QSet<QString> known;
    for (const ShippedCode &code : codes) {
        const QString &identifier = code.identifier;
        const bool fits = by != CodesBy::PackageName || isPackageCode(identifier);
        if (!fits || isMasked(identifier) || known.contains(identifier))
            continue;
        known << identifier;
        codesOfKey[keyOf(code, by)] << UpdCode{kindOf(identifier, by), identifier};
    }
    // A line without GTIN or name asks for no codes.
    codesOfKey.remove({});

    for (UpdLine &line : lines) {
        const auto found = codesOfKey.find(keyOf(line, by));
        if (found == codesOfKey.end())
            line.codes.clear();
        else if (by == CodesBy::PackageName)
            line.codes = {found->takeFirst()};
        else
            line.codes = std::exchange(*found, {});
        if (found != codesOfKey.end() && found->isEmpty())
            codesOfKey.erase(found);
    }
}
