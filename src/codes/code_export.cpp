/*
 * Saves the table either as a bare list of codes or as a workbook with titles and all cells. For
 * the list, exportCodes() joins the texts of each row, stops at a damaged code before a file is
 * touched, and then writes a sheet or lines of text. exportTable() passes the rows on as they are.
 * Both return the result together with the message for the user.
 */
#include "code_export.h"

#include "code_files.h"
#include "text.h"
#include "whole_file.h"
#include "xlsx.h"

#include <algorithm>

namespace
{
QStringList codeTexts(const CodeTable &table, bool withoutCheckParts)
{
    // -1 stands for no column. This relies on text() giving an empty text for it, so that the
    // codes end with the identifier.
    const int checkParts = withoutCheckParts ? -1 : table.column(&CodeFacts::checkPart);
    QStringList texts;
    texts.reserve(table.rows());
    for (int row = 0; row < table.rows(); ++row)
        texts << table.text(row, CodeTable::Identifier) + table.text(row, checkParts);
    return texts;
}

QString escapedForCsv(const QString &code)
{
    // The inner quotes are doubled before the outer ones are added, or these would be doubled too:
    // a"b becomes "a""b", a,b becomes "a,b" and ab stays as it is.
    const QString text = DoubleQuotesCsv(code);
    return text.contains(u',') || text.contains(u'"') ? "\"" + text + "\"" : text;
}

bool writeText(const QStringList &codes, const QString &fileName, CodeExportFormat format)
{
    QByteArray bytes;
    for (const QString &code : codes) {
        // Only EscapedCsv puts codes in quotes. Csv and Txt give the same bytes, with the commas
        // and quotes of a code left alone.
        bytes += toWindows1251(format == CodeExportFormat::EscapedCsv ? escapedForCsv(code) : code);
        bytes += "\r\n";
    }
    return writeWholeFile(fileName, bytes);
}

bool writeCodeSheet(const QStringList &codes, const QString &fileName)
{
    Xlsx::Sheet sheet;
    sheet.name = "Коды маркировки";
    sheet.rows.reserve(codes.size());
    for (const QString &code : codes)
        sheet.rows << QStringList(code);
    return Xlsx::write(fileName, {sheet});
}

double inCharacters(int pixels)
{
    constexpr double padding = 5;
    constexpr double digitWidth = 7; // of the workbook's default font
    // 75 pixels give (75 - 5) / 7 = 10 characters. 8 pixels would give 0.43 and are raised to 1,
    // so that a narrow column doesn't come near the 0 of a hidden one.
    return pixels <= 0 ? 0 : qMax(1.0, (pixels - padding) / digitWidth);
}
} // namespace

QString DoubleQuotesCsv(QString text)
{
    return text.replace("\"", "\"\"");
}

const QList<CodeExportFilter> &codeExportFilters()
{
    // Two entries share *.csv, so the format follows from the chosen entry and not from the file's
    // extension.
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
    const QStringList codes = codeTexts(table, withoutCheckParts);
    // Looks at the texts as they will be saved, so a zero character in a check part that is left
    // out does no harm.
    const auto damaged = std::find_if(codes.begin(), codes.end(),
                                      [](const QString &code) { return code.contains(QChar(0)); });
    // codeTexts() makes one text for each row in the same order, so the position in the list is
    // also the row whose number is shown.
    if (damaged != codes.end())
        return {false, "Коды не сохранены: файл с поврежденным кодом № " +
                           table.text(int(damaged - codes.begin()), CodeTable::Number) +
                           " потом не открылся бы. Удалите его из таблицы"};
    const bool written = format == CodeExportFormat::Xlsx ? writeCodeSheet(codes, fileName)
                                                          : writeText(codes, fileName, format);
    if (!written)
        return {false, "Ошибка создания файла"};
    return {true, "Коды маркировки сохранены в файл  " + fileName};
}

ExportOutcome exportTable(const CodeTable &table, const QString &fileName,
                          const QList<int> &columnWidths)
{
    Xlsx::Sheet sheet;
    sheet.name = table.SourceKind() == TableSource::OZ ? ozonSheet : u"Описания товаров"_qs;
    sheet.firstRowIsTitle = true;
    for (const int pixels : columnWidths)
        sheet.columnWidths << inCharacters(pixels);

    // The table is known by them when it is opened again.
    const QList<Fact> named = {&CodeFacts::checkPart, &CodeFacts::packageCheckPart,
                               &CodeFacts::mark};
    QStringList titles;
    // The three named columns get their title from columnFor(), even where the layout shows
    // another one. The others keep the title they have.
    for (const CodeColumn &column : table.layout())
        titles << (named.contains(column.fact) ? columnFor(column.fact).title : column.title);
    // One row more than the table has, for the titles, which must come first because of
    // firstRowIsTitle.
    sheet.rows.reserve(table.rows() + 1);
    sheet.rows << titles;
    for (int row = 0; row < table.rows(); ++row)
        sheet.rows << table.row(row);

    if (!Xlsx::write(fileName, {sheet}))
        return {false, "Не удалось сохранить таблицу в файл " + fileName};
    return {true, "Таблица сохранена в файл  " + fileName};
}
