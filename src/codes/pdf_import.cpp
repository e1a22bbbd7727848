#include "pdf_import.h"

#include "code_checks.h"
#include "code_export.h"
#include "code_rows.h"
#include "pdf_codes.h"
#include "short_list.h"

namespace
{
/// Other symbols on labels and what the search takes for symbols are shorter than any code.
constexpr qsizetype longestCaption = 12;

MarkingCode splitPdfCode(QStringView text)
{
    const QStringView code = withoutPdfPrefix(text);
    // Of this length it is a code without separators, and stays in one piece.
    constexpr qsizetype lostSeparators = 83;
    if (code.size() == lostSeparators && !code.contains(GS))
        return {code.toString(), {}};
    return splitStationCode(code);
}

std::vector<QStringList> rowsOf(const QStringList &texts)
{
    std::vector<QStringList> rows;
    for (const QString &text : texts) {
        if (text.size() > longestCaption)
            rows.push_back(rowOf(splitPdfCode(text)));
    }
    return rows;
}

bool writeCsv(const std::vector<QStringList> &rows, const QString &pdfName, bool withoutCheckParts)
{
    CodeTable table;
    table.load(rows, codeLayout(TableContent::Codes), TableSource::CZ);
    return exportCodes(table, pdfName + ".csv", CodeExportFormat::Csv, withoutCheckParts).ok;
}

/// Marks the rows with wrong check parts and says which they are.
QString examineRows(CodeImport &import)
{
    CodeTable table;
    table.load(import.rows, codeLayout(TableContent::Codes), TableSource::CZ);
    const QString faulty = CheckCryptoTail(table);
    if (faulty.isEmpty())
        return {};
    for (int row = 0; row < table.rows(); ++row)
        import.rows[size_t(row)] = table.row(row);
    import.titles.clear();
    for (int column = 0; column < table.columns(); ++column)
        import.titles << table.title(column);
    return "В кодах маркировки " + faulty +
           " обнаружены ошибки\r\nУдалите эти коды или устраните ошибки";
}

QString numberList(const QList<int> &numbers)
{
    QStringList texts;
    for (const int number : numbers)
        texts << QString::number(number);
    return shortList(texts, ", ");
}
} // namespace

CodeImport importPdfFiles(const QStringList &fileNames, const PdfImportOptions &options,
                          const CodeProgress &progress)
{
    constexpr int stepsPerFile = 1000;
    CodeImport import;
    import.titles = codeTitles();
    QStringList warnings;
    QList<std::vector<QStringList>> rowsOfFiles;
    for (const QString &fileName : fileNames) {
        const int before = int(rowsOfFiles.size()) * stepsPerFile;
        const PdfCodes codes = readPdfCodes(fileName, [&](int done, int pages) {
            return !progress || progress(before + int(qint64(done) * stepsPerFile / pages),
                                         int(fileNames.size()) * stepsPerFile);
        });
        import.cancelled = codes.cancelled;
        if (!codes.error.isEmpty()) {
            import.error = fileNames.size() == 1
                               ? "Не удалось прочитать pdf-файл: " + codes.error
                               : "Не удалось открыть файл с кодами маркировки\r\n" + fileName +
                                     "\r\n" + codes.error;
        }
        if (codes.cancelled || !codes.error.isEmpty())
            return import;
        rowsOfFiles << rowsOf(codes.texts);
        if (rowsOfFiles.last().empty())
            warnings << "В файле " + fileName + " не найдены коды маркировки";
        else if (!codes.emptyPages.isEmpty())
            warnings << "В файле " + fileName + " не найдены коды маркировки на страницах " +
                            numberList(codes.emptyPages);
        if (!codes.unreadPages.isEmpty())
            warnings << "В файле " + fileName + " прочитаны не все коды маркировки на страницах " +
                            numberList(codes.unreadPages);
    }

    for (int i = 0; i < fileNames.size(); ++i) {
        const std::vector<QStringList> &rows = rowsOfFiles.at(i);
        import.rows.insert(import.rows.end(), rows.begin(), rows.end());
        if (!rows.empty() && !writeCsv(rows, fileNames.at(i), options.csvWithoutCheckParts))
            warnings << "Ошибка создания файла csv\r\n" + fileNames.at(i) + ".csv";
    }
    finishImport(import, fileNames);
    if (!import.ok())
        return import;
    if (options.examine) {
        if (const QString faults = examineRows(import); !faults.isEmpty())
            warnings.prepend(faults);
    }
    import.warning = warnings.join("\r\n\r\n");
    return import;
}
