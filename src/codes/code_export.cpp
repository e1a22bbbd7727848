#include "code_export.h"

#include "text.h"
#include "whole_file.h"
#include "xlsx.h"

namespace
{
QStringList codeTexts(const CodeTable &table, bool withoutCheckParts)
{
    const int checkParts = withoutCheckParts ? -1 : table.column(&CodeFacts::checkPart);
    QStringList texts;
    texts.reserve(table.rows());
    for (int row = 0; row < table.rows(); ++row)
        texts << table.text(row, CodeTable::Identifier) + table.text(row, checkParts);
    return texts;
}

QString escapedForCsv(const QString &code)
{
    const QString text = DoubleQuotesCsv(code);
    return text.contains(u',') || text.contains(u'"') ? "\"" + text + "\"" : text;
}

bool writeText(const CodeTable &table, const QString &fileName, CodeExportFormat format,
               bool withoutCheckParts)
{
    QByteArray bytes;
    for (const QString &code : codeTexts(table, withoutCheckParts)) {
        bytes += toWindows1251(format == CodeExportFormat::EscapedCsv ? escapedForCsv(code) : code);
        bytes += "\r\n";
    }
    return writeWholeFile(fileName, bytes);
}

bool writeCodeSheet(const CodeTable &table, const QString &fileName, bool withoutCheckParts)
{
    Xlsx::Sheet sheet;
    sheet.name = "Коды маркировки";
    sheet.rows.reserve(table.rows());
    for (const QString &code : codeTexts(table, withoutCheckParts))
        sheet.rows << QStringList(code);
    return Xlsx::write(fileName, {sheet});
}

double inCharacters(int pixels)
{
    constexpr double padding = 5;
    constexpr double digitWidth = 7; // of the workbook's default font
    return pixels <= 0 ? 0 : qMax(1.0, (pixels - padding) / digitWidth);
}
} // namespace

QString DoubleQuotesCsv(QString text)
{
    return text.replace("\"", "\"\"");
}

const QList<CodeExportFilter> &codeExportFilters()
{
    static const QList<CodeExportFilter> filters = {
        {CodeExportFormat::Csv, "CSV ( разделители запятые ) (*.csv)", "*.csv"},
        {CodeExportFormat::Txt, "Текстовый файл (*.txt)", "*.txt"},
        {CodeExportFormat::Xlsx, "Таблица в формате Exсel (*.xlsx)", "*.xlsx"},
        {CodeExportFormat::EscapedCsv, "Экранированный файл для киргизии (*.csv)", "*.csv"},
    };
    return filters;
}

ExportOutcome exportCodes(const CodeTable &table, const QString &fileName, CodeExportFormat format,
                          bool withoutCheckParts)
{
    const bool written = format == CodeExportFormat::Xlsx
                             ? writeCodeSheet(table, fileName, withoutCheckParts)
                             : writeText(table, fileName, format, withoutCheckParts);
    if (!written)
        return {false, "Ошибка создания файла"};
    return {true, "Коды маркировки сохранены в файл  " + fileName};
}

ExportOutcome exportTable(const CodeTable &table, const QString &fileName,
                          const QList<int> &columnWidths)
{
    Xlsx::Sheet sheet;
    sheet.name = "Описания товаров";
    sheet.firstRowIsTitle = true;
    for (const int pixels : columnWidths)
        sheet.columnWidths << inCharacters(pixels);

    QStringList titles;
    for (int column = 0; column < table.columns(); ++column)
        titles << table.title(column);
    sheet.rows.reserve(table.rows() + 1);
    sheet.rows << titles;
    for (int row = 0; row < table.rows(); ++row)
        sheet.rows << table.row(row);

    if (!Xlsx::write(fileName, {sheet}))
        return {false, "Не удалось сохранить таблицу в файл " + fileName};
    return {true, "Таблица сохранена в файл  " + fileName};
}
