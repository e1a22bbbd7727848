/*
 * Reads files with marking codes into a CodeImport and hands that over to the table.
 * readCodeFiles() turns the files into lines, importText() picks the importer by the content or
 * the chosen kind, and finishImport() completes the result with an error or a description. JSON
 * files go to their importer by name, without the step through lines. The caller then moves the
 * result into a table with loadInto(), which uses up its rows.
 */
#include "code_files.h"

#include "code_table.h"
#include "document_codes.h"
#include "saved_columns.h"
#include "text_codes.h"

#include <QFileInfo>

#include <algorithm>

namespace
{
void importText(CodeImport &import, const CodeLines &text, CodeFileKind kind, CodeForms forms,
                const CodeProgress &progress)
{
    // Tested before the kind, so an acceptance list is recognised whatever filter the user chose.
    if (isAcceptanceList(text.lines))
        return importAcceptance(import, text, progress);

    switch (kind) {
    case CodeFileKind::Station:
        // For this kind the content decides whose file it is, so files of other producers open
        // under the same filter.
        switch (producerOf(text.lines)) {
        case CodeProducer::Station:
            return importStation(import, text, forms, progress);
        case CodeProducer::Kontur:
            return importKontur(import, text, progress);
        case CodeProducer::Atol:
            return importAtol(import, text, progress);
        case CodeProducer::OneC:
            return importOneC(import, text, progress);
        }
        return;
    case CodeFileKind::Kontur:
        return importKontur(import, text, progress);
    case CodeFileKind::PlatformOfd:
        return importPlatformOfd(import, text, progress);
    case CodeFileKind::Xml:
        // Takes the texts and not the lines that the other importers get.
        return importXml(import, text.texts, progress);
    case CodeFileKind::Excel:
        return importExcel(import, text, progress);
    case CodeFileKind::OneCBracketed:
        return importOneCBracketed(import, text, progress);
    // Not reached from readCodeFiles(), which sends this kind to importJson() itself.
    case CodeFileKind::Json:
        return;
    }
}

void hideEmptyColumns(CodeImport &import)
{
    // Starts at 1, so the column of numbers is never hidden here. A row that is too short counts
    // as empty in the columns it lacks.
    for (int column = 1; column < import.titles.size(); ++column) {
        const bool isEmpty =
            std::all_of(import.rows.begin(), import.rows.end(),
                        [column](const QStringList &row) { return row.value(column).isEmpty(); });
        // An importer may have hidden the column already, and it should be listed once.
        if (isEmpty && !import.hiddenColumns.contains(column))
            import.hiddenColumns << column;
    }
}
} // namespace

void finishImport(CodeImport &import, const QStringList &fileNames)
{
    if (!import.ok()) {
        // The general message only fills a gap: an importer's own error stays, and a cancelled
        // import ends without one.
        if (import.error.isEmpty() && !import.cancelled)
            import.error = "Открываемые файлы не содержат кодов маркировки";
        return;
    }
    // Works on the complete rows, so it has to wait until the importer is done.
    hideEmptyColumns(import);
    if (fileNames.size() == 1) {
        import.description = "Загружен файл: ";
        import.fileName = fileNames.first();
    } else {
        import.description = "Загружено файлов: " + QString::number(fileNames.size());
    }
}

QStringList codeTitles()
{
    // The order is that of the cells in a row: number, identifier, check part. Both readers set
    // these titles before an importer runs.
    return {"№", "КИ (код идентификации)", "Ключ и код проверки"};
}

CodeLayout CodeImport::layout() const
{
    // The rows are searched for check parts, so this must be called while the import still has
    // them.
    CodeLayout layout = layoutWithTitles(titles);
    findCheckParts(layout, rows);
    // The hidden columns are indexes into the titles, and each must exist in the layout made from
    // them.
    for (const int column : hiddenColumns)
        layout[column].isHidden = true;
    return layout;
}

void CodeImport::loadInto(CodeTable &table) &&
{
    // Has to come before the rows are moved away, since layout() reads them.
    const CodeLayout columns = layout();
    const TableSource kind = sourceOf(columns);
    // isOzon counts only when the columns are those of a marketplace; otherwise the kind found
    // from the columns stands.
    table.load(std::move(rows), columns, isMarketplace(kind) && isOzon ? TableSource::OZ : kind,
               description, fileName);
    // Follows load(), as before it the call would concern the table that is being replaced.
    table.tableSaved();
}

QString CodeFileFilter::nameFilter() const
{
    // Qt takes the last brackets for the masks, and shows what stands before them.
    return description + " (" + masks.join(u' ') + ")";
}

const QList<CodeFileFilter> &codeFileFilters()
{
    // Several kinds share the same masks, so the kind has to come from the chosen filter and can't
    // be told from the extension.
    static const QList<CodeFileFilter> filters = {
        {CodeFileKind::Station, "Файлы полученные из СУЗ ЧЗ (*.csv, *.txt)", {"*.csv", "*.txt"}},
        {CodeFileKind::Kontur, "Файлы полученные из Контур.Маркировка (*.csv)", {"*.csv"}},
        {CodeFileKind::PlatformOfd, "Файлы полученные из Платформа.ОФД (*.csv)", {"*.csv"}},
        {CodeFileKind::Xml, "Коды из документов \"Честного знака\" или УПД (*.xml)", {"*.xml"}},
        {CodeFileKind::Excel, "Коды, сохраненные из Excel (*.csv, *.txt)", {"*.csv", "*.txt"}},
        {CodeFileKind::OneCBracketed,
         "Коды, сохраненные из 1С (со скобками)(*.csv, *.txt)",
         {"*.csv", "*.txt"}},
        {CodeFileKind::Json, "Коды, полученные по API(*.json)", {"*.json"}},
    };
    return filters;
}

CodeImport readCodeFiles(const QStringList &fileNames, CodeFileKind kind, CodeForms forms,
                         const CodeProgress &progress)
{
    CodeImport import;
    import.titles = codeTitles();
    if (kind == CodeFileKind::Json) {
        importJson(import, fileNames, progress);
    } else {
        const CodeLines text = readCodeLines(fileNames);
        import.error = text.error;
        // Without lines no importer runs, and finishImport() then supplies the message that there
        // are no codes.
        if (text.error.isEmpty() && !text.lines.empty()) {
            if (kind != CodeFileKind::Xml)
                import.warning = text.warning;
            importText(import, text, kind, forms, progress);
        }
    }
    finishImport(import, fileNames);
    return import;
}

CodeImport readTerminalFile(const QString &fileName)
{
    CodeImport import;
    import.titles = codeTitles();
    const CodeLines text = readCodeLines({fileName});
    // A file that can be read but gave an error keeps the reader's message. The other text is for
    // a file that can't be opened at all.
    if (!text.error.isEmpty()) {
        import.error = QFileInfo(fileName).isReadable() ? text.error
                                                        : "Не удалось открыть файл выгрузки из ТСД";
        return import;
    }
    importTerminal(import, text);
    finishImport(import, {fileName});
    return import;
}
