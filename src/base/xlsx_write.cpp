/*
 * Writes sheets of texts as a workbook, a zip archive of XML parts put together from strings.
 * Xlsx::write sends each sheet through addSheet into a Package and meanwhile collects its entries
 * for the workbook, the relations and the content types, so these parts come after the sheets. A
 * Package takes one part at a time, in the order begin, add, end. After a failure it writes
 * nothing more, and close() reports it. The target file changes only at the last step.
 */
#include "check_digits.h"
#include "escaping.h"
#include "whole_file.h"
#include "xlsx.h"

#include <quazip.h>
#include <quazipfile.h>
#include <quazipnewinfo.h>

#include <QSaveFile>

#include <algorithm>
#include <memory>

// Written by hand, as libxlsxwriter can't live in one process with QuaZip: both bring functions of
// the same names that don't fit each other.

namespace
{
const qsizetype longestText = 32'767;
const double widestColumn = 255;
const qsizetype widestFittedColumn = 60;

const QString declaration = R"(<?xml version="1.0" encoding="UTF-8" standalone="yes"?>)";
const QString schemas = "http://schemas.openxmlformats.org/";
// Ends with a slash, so that relation() can put a type behind it; for the namespace in the
// workbook it is chopped off.
const QString relationTypes = schemas + "officeDocument/2006/relationships/";

// Cell styles by their number. Cells are of the format "text" ("@", number 49), so that a GTIN
// keeps its zeros when somebody types it anew.
enum Style { Usual, Title, Data };
// The entries of cellXfs stand in the order of Style, as cells refer to them by position: Title is
// the second, bold and centred, Data the third, with thin borders. A new style needs the same
// place in both, and the counts have to follow.
const QString styles = R"(
<fonts count="2"><font><sz val="11"/><name val="Calibri"/></font>
<font><b/><sz val="11"/><name val="Calibri"/></font></fonts>
<fills count="2"><fill><patternFill patternType="none"/></fill>
<fill><patternFill patternType="gray125"/></fill></fills>
<borders count="2"><border><left/><right/><top/><bottom/><diagonal/></border>
<border><left style="thin"/><right style="thin"/><top style="thin"/><bottom style="thin"/>
<diagonal/></border></borders>
<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>
<cellXfs count="3"><xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0"/>
<xf numFmtId="49" fontId="1" fillId="0" borderId="0" xfId="0" applyNumberFormat="1" applyFont="1"
 applyAlignment="1"><alignment horizontal="center"/></xf>
<xf numFmtId="49" fontId="0" fillId="0" borderId="1" xfId="0" applyNumberFormat="1"
 applyBorder="1"/></cellXfs>
<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles>)";

/// Text as a workbook stores it: characters that XML lacks become "_x001D_" and the like.
QString storedText(const QString &text)
{
    QString stored;
    stored.reserve(text.size());
    for (const QChar c : text) {
        // Surrogates pass, so characters beyond U+FFFF stay whole. A carriage return doesn't, as
        // an XML reader would make a line feed of it. Adding 0x10000 and cutting the first digit
        // leaves four digits: 0x1D becomes "1001d", then "001D".
        if ((c >= u' ' && c < QChar(0xFFFE)) || c == u'\t' || c == u'\n')
            stored += c;
        else
            stored += "_x" + QString::number(0x10000 + c.unicode(), 16).sliced(1).toUpper() + '_';
    }
    return escapedForXml(stored);
}

QString columnName(qsizetype column)
{
    QString name;
    // Letters are digits from 1 to 26 without a zero, hence the 1 taken off at each step: column
    // 27 becomes 28, gives "B" and leaves 1, which gives "A", so "AB".
    for (++column; column > 0; column = (column - 1) / 26)
        name.prepend(QChar('A' + int((column - 1) % 26)));
    return name;
}

/// One part of the workbook after the other.
class Package
{
public:
    explicit Package(QIODevice *file)
        : m_archive(file)
    {
        m_archive.setAutoClose(false); // closing is the save file's own last step
        m_isSound = m_archive.open(QuaZip::mdCreate);
    }

    void begin(const QString &part)
    {
        m_part = std::make_unique<QuaZipFile>(&m_archive);
        m_isSound = m_isSound && m_part->open(QIODevice::WriteOnly, QuaZipNewInfo(part));
        add(declaration);
    }
    void add(const QString &text)
    {
        const QByteArray bytes = text.toUtf8();
        // Once something has failed, the first operand keeps this and later calls from writing.
        // The size is that of the UTF-8 bytes, not of the characters.
        m_isSound = m_isSound && m_part->write(bytes) == bytes.size();
    }
    void end()
    {
        if (m_part->isOpen()) // it isn't when the disk is full
            m_part->close();
        // Closing writes the rest of the packed data and can fail itself, so the error is asked
        // for after it.
        m_isSound = m_isSound && m_part->getZipError() == ZIP_OK;
    }
    void addPart(const QString &part, const QString &text)
    {
        begin(part);
        add(text);
        end();
    }
    bool close()
    {
        m_archive.close();
        return m_isSound && m_archive.getZipError() == ZIP_OK;
    }

private:
    QuaZip m_archive;
    std::unique_ptr<QuaZipFile> m_part;
    bool m_isSound = false;
};

QString columnWidths(const Xlsx::Sheet &sheet, qsizetype columns)
{
    QList<qsizetype> longest(columns);
    for (const QStringList &row : sheet.rows) {
        for (qsizetype column = 0; column < row.size(); ++column)
            longest[column] = std::max(longest[column], row.at(column).size());
    }
    QString xml;
    for (qsizetype column = 0; column < columns; ++column) {
        // A text of 14 characters gets 14 + 2 = 16, one of 80 gets 60 + 2 = 62. A width set for
        // the column goes before this, and hidden columns get 0. Any width of 0 or less marks its
        // column as hidden.
        const double fitted = double(std::min(longest.at(column), widestFittedColumn) + 2);
        const double width = sheet.hiddenColumns.contains(column)
                                 ? 0
                                 : std::min(sheet.columnWidths.value(column, fitted), widestColumn);
        const QString place = QString::number(column + 1);
        xml += "<col min=\"" + place + "\" max=\"" + place + "\" customWidth=\"1\" width=\"" +
               QString::number(std::max(width, 0.0)) + "\" hidden=\"" + (width > 0 ? '0' : '1') +
               "\"/>";
    }
    // The schema allows no empty list of columns, so a sheet without cells has none.
    return xml.isEmpty() ? xml : "<cols>" + xml + "</cols>";
}

// False means that the sheet breaks a limit; errors of writing stay with the package. A text that
// is too long leaves the part begun, so the caller has to give up the whole file.
bool addSheet(Package &package, const QString &part, const Xlsx::Sheet &sheet)
{
    // Shorter rows are filled up to the widest one, so that the borders make a full table.
    qsizetype columns = 0;
    for (const QStringList &row : sheet.rows)
        columns = std::max(columns, row.size());
    if (sheet.rows.size() > Xlsx::MostRows || columns > Xlsx::MostColumns)
        return false;

    QStringList columnNames;
    for (qsizetype column = 0; column < columns; ++column)
        columnNames += columnName(column);

    package.begin(part);
    package.add("<worksheet xmlns=\"" + schemas + "spreadsheetml/2006/main\">" +
                columnWidths(sheet, columns) + "<sheetData>");
    for (qsizetype row = 0; row < sheet.rows.size(); ++row) {
        const QString number = QString::number(row + 1);
        const QString style = QString::number(row == 0 && sheet.firstRowIsTitle ? Title : Data);
        QString xml = "<row r=\"" + number + "\">";
        for (qsizetype column = 0; column < columns; ++column) {
            const QString text = sheet.rows.at(row).value(column);
            if (text.size() > longestText)
                return false;
            xml += "<c r=\"" + columnNames.at(column) + number + "\" s=\"" + style + '"';
            // An empty cell is written for its style alone. In the number column only texts of
            // digits become numbers, so a heading in words stays a text. For other texts,
            // xml:space keeps blanks at their ends.
            if (text.isEmpty())
                xml += "/>";
            else if (column == sheet.numberColumn && IsDigits(text))
                xml += "><v>" + text + "</v></c>";
            else
                xml += " t=\"inlineStr\"><is><t xml:space=\"preserve\">" + storedText(text) +
                       "</t></is></c>";
        }
        package.add(xml + "</row>");
    }
    // The schema fixes the order: column widths, cells, merged cells, page setup. It also wants at
    // least one merged cell in their list, so an empty one is left out.
    QString merged;
    for (const QString &cells : sheet.merged)
        merged += "<mergeCell ref=\"" + cells + "\"/>";
    if (!merged.isEmpty())
        merged = "<mergeCells>" + merged + "</mergeCells>";
    package.add("</sheetData>" + merged +
                "<pageSetup paperSize=\"9\" orientation=\"landscape\"/></worksheet>");
    package.end();
    return true;
}

QString relation(const QString &id, const QString &type, const QString &target)
{
    // The target counts from the folder of the part that owns the list: "styles.xml" in the
    // workbook's list is "xl/styles.xml".
    return "<Relationship Id=\"" + id + "\" Type=\"" + relationTypes + type + "\" Target=\"" +
           target + "\"/>";
}

QString relations(const QString &list)
{
    return "<Relationships xmlns=\"" + schemas + "package/2006/relationships\">" + list +
           "</Relationships>";
}

QString contentType(const QString &part, const QString &type)
{
    return "<Override PartName=\"/" + part +
           "\" ContentType=\"application/vnd.openxmlformats-officedocument." + type + "+xml\"/>";
}
} // namespace

bool Xlsx::write(const QString &fileName, const QList<Sheet> &sheets, const Origin &origin)
{
    // Collects everything in a temporary file. Returning before the commit throws it away and
    // leaves an earlier workbook as it was.
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        return false;
    Package package(&file);

    QString list;
    QString types = contentType("xl/workbook.xml", "spreadsheetml.sheet.main") +
                    contentType("xl/styles.xml", "spreadsheetml.styles") +
                    contentType("docProps/app.xml", "extended-properties");
    QString parts = relation("styles", "styles", "styles.xml");
    for (qsizetype i = 0; i < sheets.size(); ++i) {
        // The number ties a sheet's entries together: the first one is "xl/worksheets/sheet1.xml"
        // with sheetId 1, and r:id names its relation "sheet1".
        const QString number = QString::number(i + 1);
        const QString part = "worksheets/sheet" + number + ".xml";
        if (!addSheet(package, "xl/" + part, sheets.at(i)))
            return false;
        list += "<sheet name=\"" + storedText(sheets.at(i).name) + "\" sheetId=\"" + number +
                "\" r:id=\"sheet" + number + "\"/>";
        types += contentType("xl/" + part, "spreadsheetml.worksheet");
        parts += relation("sheet" + number, "worksheet", part);
    }

    package.addPart("xl/workbook.xml",
                    "<workbook xmlns=\"" + schemas + "spreadsheetml/2006/main\" xmlns:r=\"" +
                        relationTypes.chopped(1) + "\"><sheets>" + list + "</sheets></workbook>");
    package.addPart("xl/_rels/workbook.xml.rels", relations(parts));
    package.addPart("xl/styles.xml", "<styleSheet xmlns=\"" + schemas +
                                         "spreadsheetml/2006/main\">" + styles + "</styleSheet>");
    package.addPart("docProps/app.xml",
                    "<Properties xmlns=\"" + schemas +
                        "officeDocument/2006/extended-properties\"><Application>" +
                        storedText(origin.application) + "</Application><Company>" +
                        storedText(origin.company) + "</Company></Properties>");
    package.addPart("_rels/.rels",
                    relations(relation("workbook", "officeDocument", "xl/workbook.xml") +
                              relation("description", "extended-properties", "docProps/app.xml")));
    package.addPart("[Content_Types].xml",
                    "<Types xmlns=\"" + schemas +
                        "package/2006/content-types\"><Default Extension=\"rels\" "
                        "ContentType=\"application/vnd.openxmlformats-package.relationships+xml\"/>"
                        "<Default Extension=\"xml\" ContentType=\"application/xml\"/>" +
                        types + "</Types>");
    // Closing writes the archive's directory, so it has to come before the commit, and a package
    // that failed is not committed.
    return package.close() && commitWhole(file);
}
