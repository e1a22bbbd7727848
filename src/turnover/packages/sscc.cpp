#include "sscc.h"

#include "check_digits.h"
#include "code_table.h"
#include "ini_file.h"
#include "marking_code.h"
#include "package.h"
#include "text.h"

#include <algorithm>

namespace
{
const QString companySection = "Agregation ";
const QString countersSection = "SSCC";

QString sectionOf(const QString &inn)
{
    return companySection + inn;
}

QString counterOf(const QString &GCP, int extension)
{
    return GCP + "-" + QString::number(extension);
}

SsccNumbering storedNumbering(const IniFile &settings, const QString &section)
{
    SsccNumbering numbering;
    numbering.GCP = trimmedText(settings.ReadString(section, "GCP"));
    numbering.extension = std::clamp(settings.ReadInteger(section, "SRN"), 0, 9);
    numbering.next = std::max(settings.ReadInteger(section, "Namber", 1), 1);
    return numbering;
}

/// Older versions look for the number in the company's own section.
QList<IniFile::Change> changesFor(const QString &inn, const SsccNumbering &numbering)
{
    const QString next = QString::number(numbering.next);
    QList<IniFile::Change> changes = {
        {countersSection, counterOf(numbering.GCP, numbering.extension), next}};
    if (!inn.isEmpty())
        changes.append({sectionOf(inn), "Namber", next});
    return changes;
}
} // namespace

QString ssccCode(const QString &GCP, int extension, int number)
{
    const QString digits =
        QString::number(extension) + GCP + QString::number(number).rightJustified(7, u'0');
    return "00" + digits + CheckDigitGS1(digits);
}

QString withoutSsccPrefix(const QString &code)
{
    for (const QString &prefix : {u"00"_qs, u"(00)"_qs}) {
        if (code.size() == prefix.size() + SsccLength && code.startsWith(prefix))
            return code.sliced(prefix.size());
    }
    return code;
}

QStringList ssccLabels(const CodeTable &table)
{
    const bool hasContents = table.SourceKind() == TableSource::Agregat;
    QStringList labels;
    for (const QString &text : packageCodes(table)) {
        const QString code = trimmedText(text);
        if (isPackageCode(code))
            labels << withoutSsccPrefix(code);
    }
    if (hasContents)
        labels.removeDuplicates(); // a box may be written with "00" and without
    return labels;
}

bool isGCP(const QString &text)
{
    return text.size() == 9 && IsDigits(text);
}

int nextSsccNumber(const IniFile &settings, const QString &GCP, int extension)
{
    int next = std::max(settings.ReadInteger(countersSection, counterOf(GCP, extension), 1), 1);
    // Older versions only keep the number there.
    for (const QString &section : settings.ReadSections()) {
        if (!section.startsWith(companySection, Qt::CaseInsensitive))
            continue;
        const SsccNumbering stored = storedNumbering(settings, section);
        if (stored.GCP == GCP && stored.extension == extension)
            next = std::max(next, stored.next);
    }
    return next;
}

SsccNumbering readSsccNumbering(const IniFile &settings, const QString &inn)
{
    SsccNumbering numbering = storedNumbering(settings, sectionOf(inn));
    numbering.next =
        std::max(numbering.next, nextSsccNumber(settings, numbering.GCP, numbering.extension));
    return numbering;
}

bool writeSsccNumbering(IniFile &settings, const QString &inn, const SsccNumbering &numbering)
{
    return settings.Revise([&] {
        SsccNumbering kept = numbering;
        kept.next = std::max(kept.next, nextSsccNumber(settings, kept.GCP, kept.extension));
        return QList<IniFile::Change>{{sectionOf(inn), "GCP", kept.GCP},
                                      {sectionOf(inn), "SRN", QString::number(kept.extension)}} +
               changesFor(inn, kept);
    });
}

std::optional<int> takeSsccNumbers(IniFile &settings, const QString &inn,
                                   const SsccNumbering &wanted, int count, UsedNumbers used)
{
    int first = wanted.next;
    const bool isWritten = settings.Revise([&]() -> QList<IniFile::Change> {
        const int free = nextSsccNumber(settings, wanted.GCP, wanted.extension);
        if (used == UsedNumbers::Skip)
            first = std::max(first, free);
        if (first > lastSsccNumber - count + 1)
            return {};
        SsccNumbering kept = wanted;
        kept.next = std::max(first + count, free);
        const SsccNumbering own = storedNumbering(settings, sectionOf(inn));
        const bool isOwn = own.GCP == kept.GCP && own.extension == kept.extension;
        return changesFor(isOwn ? inn : QString(), kept);
    });
    return isWritten ? std::optional(first) : std::nullopt;
}
