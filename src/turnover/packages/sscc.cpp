#include "sscc.h"

#include "check_digits.h"
#include "code_table.h"
#include "ini_file.h"
#include "marking_code.h"
#include "text.h"

#include <algorithm>

namespace
{
QString sectionOf(const QString &inn)
{
    return "Agregation " + inn;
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
    return code.size() == 20 && code.startsWith("00") ? code.sliced(2) : code;
}

QStringList ssccLabels(const CodeTable &table)
{
    const bool hasContents = table.SourceKind() == TableSource::Agregat;
    const int column = hasContents ? table.column(&CodeFacts::package) : CodeTable::Identifier;
    QStringList labels;
    for (int row = 0; row < table.rows(); ++row) {
        const QString code = trimmedText(table.text(row, column));
        if (!isPackageCode(code))
            continue;
        const QString sscc = withoutSsccPrefix(code);
        if (!hasContents || labels.isEmpty() || labels.last() != sscc)
            labels << sscc;
    }
    return labels;
}

bool isGCP(const QString &text)
{
    return text.size() == 9 && IsDigits(text);
}

SsccNumbering readSsccNumbering(const IniFile &settings, const QString &inn)
{
    const QString section = sectionOf(inn);
    SsccNumbering numbering;
    numbering.GCP = trimmedText(settings.ReadString(section, "GCP"));
    numbering.extension = std::clamp(settings.ReadInteger(section, "SRN"), 0, 9);
    numbering.next = std::max(settings.ReadInteger(section, "Namber", 1), 1);
    return numbering;
}

bool writeSsccNumbering(IniFile &settings, const QString &inn, const SsccNumbering &numbering)
{
    const QString section = sectionOf(inn);
    return settings.WriteString(section, "GCP", numbering.GCP) &&
           settings.WriteInteger(section, "SRN", numbering.extension) &&
           writeNextSscc(settings, inn, numbering.next);
}

bool writeNextSscc(IniFile &settings, const QString &inn, int next)
{
    return settings.WriteInteger(sectionOf(inn), "Namber", next);
}
