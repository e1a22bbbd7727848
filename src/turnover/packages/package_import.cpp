#include "package_import.h"

#include "code_field.h"
#include "code_layout.h"
#include "code_lines.h"
#include "marking_code.h"
#include "text.h"
#include "xlsx.h"

namespace
{
/// An SSCC gets its "00", goods are told apart from their check part.
MarkingCode codeInCell(const QString &cell)
{
    const QString code = trimmedText(withWrittenSeparators(cell));
    if (code.size() == 18)
        return {"00" + code, {}};
    // The code of a transport package may be longer than an identifier by itself.
    return gtinOf(code).isEmpty() ? MarkingCode{code, {}} : splitAfterIdentifier(code);
}

GridModel::Row packedRow(const MarkingCode &code, const MarkingCode &package)
{
    CodeFacts facts;
    facts.identifier = code.identifier;
    facts.checkPart = code.checkPart;
    facts.package = package.identifier;
    facts.packageCheckPart = package.checkPart;
    GridModel::Row row;
    setFacts(row, codeLayout(TableContent::Packages), facts);
    return row;
}

/// Without the further fields of a terminal's line.
QStringView scannedCode(QStringView line)
{
    QStringView code = withoutMarker(line);
    if (const qsizetype tab = code.indexOf(u'\t'); tab >= 0)
        code.truncate(tab);
    for (const qsizetype ssccLength : {18, 20}) {
        if (code.size() > ssccLength && code.at(ssccLength) == u';')
            code.truncate(ssccLength);
    }
    return code;
}
} // namespace

std::vector<GridModel::Row> packagesOfWorkbook(const QString &fileName)
{
    std::vector<GridModel::Row> rows;
    const std::optional<QList<Xlsx::Sheet>> sheets = Xlsx::read(fileName);
    if (!sheets || sheets->isEmpty())
        return rows;
    enum Column { Code, Package, CheckPart };
    for (const QStringList &cells : sheets->first().rows) {
        MarkingCode code = codeInCell(cells.value(Code));
        const MarkingCode package = codeInCell(cells.value(Package));
        const qsizetype length = code.identifier.size();
        if ((length != 20 && length < IdentifierLength) || package.identifier.size() < 20)
            continue;
        // The program's own workbooks have it in a column of its own. Labels need it.
        const QString further = withWrittenSeparators(cells.value(CheckPart));
        if (code.checkPart.isEmpty() && further.startsWith(GS))
            code.checkPart = further;
        rows.push_back(packedRow(code, package));
    }
    return rows;
}

std::vector<GridModel::Row> packagesOfTerminal(const QString &fileName)
{
    constexpr qsizetype shortestCode = 18;
    std::vector<GridModel::Row> rows;
    QString package;
    const CodeLines text = readCodeLines({fileName}); // the lines are views into it
    for (const QStringView line : text.lines) {
        if (line.size() < shortestCode)
            continue;
        const QStringView code = scannedCode(line);
        if (const QString sscc = toSscc20(code); !sscc.isEmpty())
            package = sscc;
        else
            rows.push_back(packedRow({packedIdentifier(code), {}}, {package, {}}));
    }
    return rows;
}
