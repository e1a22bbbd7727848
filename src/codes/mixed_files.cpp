#include "mixed_files.h"

#include "code_rows.h"

#include <QFileInfo>

namespace
{
/// Files that are read in one go.
struct Portion {
    CodeFileKind kind;
    bool isWorkbook = false;
    QStringList fileNames = {};
};

QList<Portion> portionsOf(const QStringList &fileNames, CodeFileKind kind)
{
    QList<Portion> portions;
    for (const QString &fileName : fileNames) {
        const QString suffix = QFileInfo(fileName).suffix().toLower();
        const bool isWorkbook = suffix == "xlsx";
        const CodeFileKind own = suffix == "xml"    ? CodeFileKind::Xml
                                 : suffix == "json" ? CodeFileKind::Json
                                                    : kind;
        if (portions.isEmpty() || isWorkbook || portions.last().isWorkbook ||
            portions.last().kind != own)
            portions << Portion{own, isWorkbook};
        portions.last().fileNames << fileName;
    }
    return portions;
}

/// Other columns may stand where codes have their check parts.
void keepCodesAlone(CodeImport &import)
{
    const CodeLayout layout = import.layout();
    for (QStringList &row : import.rows) {
        const CodeFacts facts = factsOf(layout, row);
        row = codeRow(facts.identifier, facts.checkPart);
    }
    import.titles = codeTitles();
    import.hiddenColumns.clear();
}

/// Adds the codes. What else the files tell fits together only when it has the same titles.
void join(CodeImport &all, CodeImport &more)
{
    if (all.ok() && all.titles != more.titles) {
        keepCodesAlone(all);
        keepCodesAlone(more);
    } else {
        all.titles = more.titles;
    }
    all.rows.insert(all.rows.end(), std::make_move_iterator(more.rows.begin()),
                    std::make_move_iterator(more.rows.end()));
    if (!more.warning.isEmpty())
        all.warning += (all.warning.isEmpty() ? QString() : u"\r\n\r\n"_qs) + more.warning;
}
} // namespace

CodeImport readMixedFiles(const QStringList &fileNames, CodeFileKind kind, CodeForms forms,
                          const CodeProgress &progress)
{
    const QList<Portion> portions = portionsOf(fileNames, kind);
    CodeImport all;
    for (const Portion &portion : portions) {
        CodeImport import = portion.isWorkbook
                                ? readCodeWorkbook(portion.fileNames.first())
                                : readCodeFiles(portion.fileNames, portion.kind, forms, progress);
        if (portions.size() == 1)
            return import;
        if (!import.ok()) { // half of the codes would look like all of them
            if (!import.error.isEmpty())
                import.error += "\r\n" + portion.fileNames.join("\r\n");
            return import;
        }
        join(all, import);
    }
    finishImport(all, fileNames);
    return all;
}
