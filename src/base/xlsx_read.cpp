/*
 * Unpacks a workbook and turns its worksheets into rows of the texts that a reader would see.
 * Xlsx::read follows relations from the archive's root to the main part, loads shared texts and
 * cell formats, lists the sheets and reads the cells last, since they need all of these. Parts
 * pass through readPart, which hands over a reader inside the root element and then checks the
 * unpacked bytes. Workbook carries what the steps share, with one allowance of bytes and one of
 * cells for the whole file.
 */
#include "xlsx.h"

#include "check_digits.h"
#include "xlsx_long_numbers.h"
#include "xlsx_number.h"

#include <quazip.h>
#include <quazipfile.h>

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QXmlStreamReader>

#include <algorithm>

namespace
{
// A small file can unpack into something that no computer holds. Real workbooks stay far below.
const qint64 MB = 1024 * 1024;
const qint64 mostBytes = 512 * MB;
const qint64 mostCells = 10'000'000;

struct Relation {
    QString type; // "worksheet", "styles", ...
    QString part; // its path in the archive
};

struct Workbook {
    // The allowance grows with the packed size: a file of 1 MB may unpack to 32 + 100 = 132 MB,
    // and from 4.8 MB on the fixed limit of 512 MB holds.
    explicit Workbook(const QString &fileName)
        : archive(fileName)
        , bytesLeft(qMin(32 * MB + 100 * QFileInfo(fileName).size(), mostBytes))
    {
    }

    QuaZip archive;
    qint64 bytesLeft;
    qint64 cellsLeft = mostCells;

    QStringList sharedTexts;
    QList<XlsxNumberFormat> formats; // by style number
    bool from1904 = false;
};

/// An unpacked part of the archive that ends when the workbook has had its share of bytes.
class Part : public QIODevice
{
public:
    // Opens itself only if the part exists and can be unpacked, so isOpen() tells the caller both.
    // The archive has one current file, so a Part must be gone before the next one is made.
    Part(Workbook &workbook, const QString &path)
        : m_file(&workbook.archive)
        , m_bytesLeft(workbook.bytesLeft)
    {
        if (workbook.archive.setCurrentFile(path, QuaZip::csInsensitive) &&
            m_file.open(QIODevice::ReadOnly))
            open(QIODevice::ReadOnly | QIODevice::Unbuffered);
    }

    bool isSequential() const override { return true; }

    /// Whether everything arrived as it was packed. A digit that changed on the way would be a
    /// wrong GTIN.
    bool isSound()
    {
        // The XML reader stops at the end of the root element, but the checksum can be judged only
        // when all bytes were unpacked and the file is closed. So the rest is read and dropped
        // first. A part that takes the last byte of the allowance fails, as it looks the same as
        // one cut off there.
        while (!read(MB).isEmpty()) {
        }
        m_file.close();
        return m_bytesLeft > 0 && m_file.getZipError() == UNZ_OK;
    }

protected:
    qint64 readData(char *data, qint64 size) override
    {
        // With nothing left this reads 0 bytes, which looks like the end of the part. A failed
        // read gives -1, which must not add to the allowance.
        const qint64 count = m_file.read(data, qMin(size, m_bytesLeft));
        m_bytesLeft -= qMax<qint64>(count, 0);
        return count;
    }
    qint64 writeData(const char *, qint64) override { return -1; }

private:
    QuaZipFile m_file;
    qint64 &m_bytesLeft;
};

/// Lets the function read a part's XML from within its root element.
template <typename Read>
bool readPart(Workbook &workbook, const QString &path, Read readRoot)
{
    Part part(workbook, path);
    if (!part.isOpen())
        return false;
    QXmlStreamReader xml(&part);
    if (xml.readNextStartElement())
        readRoot(xml);
    return !xml.hasError() && part.isSound();
}

/// Calls the function for each element below the present one. What it does not read is skipped.
template <typename Read>
void eachChild(QXmlStreamReader &xml, Read readChild)
{
    // The function answers true only if it has read the element up to its end tag. A wrong answer
    // would leave the loop on another level of the XML.
    while (xml.readNextStartElement()) {
        if (!readChild(xml.name()))
            xml.skipCurrentElement();
    }
}

/// An attribute whatever its prefix is: generators differ in the namespace of "r:id".
QString attribute(const QXmlStreamReader &xml, QStringView name)
{
    const QXmlStreamAttributes attributes = xml.attributes();
    for (const QXmlStreamAttribute &candidate : attributes) {
        if (candidate.name() == name)
            return candidate.value().toString();
    }
    return {};
}

bool isTrue(const QString &value)
{
    return value == "1" || value == "true";
}

/// The relations of a part, by their ids.
QHash<QString, Relation> relations(Workbook &workbook, const QString &ofPart)
{
    // The list for "xl/workbook.xml" is "xl/_rels/workbook.xml.rels"; an empty name asks for the
    // list of the archive itself. A part without a list gives an empty hash.
    const QString folder = ofPart.section('/', 0, -2);
    const QString file = folder + "/_rels/" + ofPart.section('/', -1) + ".rels";
    QHash<QString, Relation> found;
    readPart(workbook, QDir::cleanPath('/' + file).sliced(1), [&](QXmlStreamReader &xml) {
        eachChild(xml, [&](QStringView) {
            const QString target = attribute(xml, u"Target");
            // Targets count from the folder of the part unless they begin with a slash:
            // "worksheets/sheet1.xml" of "xl/workbook.xml" is "xl/worksheets/sheet1.xml". The
            // slash in front is cut off again, since paths in the archive have none.
            const QString path = target.startsWith('/') ? target : '/' + folder + '/' + target;
            found.insert(attribute(xml, u"Id"), {attribute(xml, u"Type").section('/', -1),
                                                 QDir::cleanPath(path).sliced(1)});
            return false;
        });
    });
    return found;
}

/// The text of a cell whose parts may each have a font. Reading aids for Asian scripts are no part
/// of the text.
QString richText(QXmlStreamReader &xml)
{
    QString text;
    const auto addText = [&](QStringView name) {
        if (name == u"t")
            text += xml.readElementText(QXmlStreamReader::SkipChildElements);
        return name == u"t";
    };
    // Plain text is a "t" right below; text with fonts comes in runs "r", each with its own "t".
    // Runs of "AB" and "12" give "AB12".
    eachChild(xml, [&](QStringView name) {
        if (name != u"r")
            return addText(name);
        eachChild(xml, addText);
        return true;
    });
    return text;
}

bool readSharedTexts(Workbook &workbook, const QString &part)
{
    return readPart(workbook, part, [&](QXmlStreamReader &xml) {
        eachChild(xml, [&](QStringView name) {
            // Cells name their text by its position, so even an empty one must be appended.
            if (name == u"si")
                workbook.sharedTexts.append(richText(xml));
            return name == u"si";
        });
    });
}

bool readFormats(Workbook &workbook, const QString &part)
{
    // Filled from numFmts and looked up for cellXfs, which relies on numFmts standing first, as
    // the schema of the format has it.
    QHash<int, XlsxNumberFormat> ownFormats;
    return readPart(workbook, part, [&](QXmlStreamReader &xml) {
        eachChild(xml, [&](QStringView list) {
            const bool isOfFormats = list == u"numFmts";
            if (!isOfFormats && list != u"cellXfs")
                return false;
            eachChild(xml, [&](QStringView) {
                const int id = attribute(xml, u"numFmtId").toInt();
                // An entry of numFmts defines an id, one of cellXfs uses it. The position of the
                // latter is the style number: if the third entry has id 164, a cell with s="2"
                // gets the format defined for 164.
                if (isOfFormats)
                    ownFormats.insert(id,
                                      XlsxNumberFormat::fromCode(attribute(xml, u"formatCode")));
                else
                    workbook.formats.append(ownFormats.value(id, XlsxNumberFormat::fromId(id)));
                return false;
            });
            return true;
        });
    });
}

/// The column of a cell "AB12", counted from 0; a number too big when there is none such.
int columnOf(QStringView cell)
{
    // Letters are digits from 1 to 26: "AB12" gives 1, then 1 * 26 + 2 = 28, stops at the "1" and
    // returns 27. The limit within the loop keeps a long run of letters from overflowing.
    int column = 0;
    for (const QChar letter : cell) {
        if (letter < 'A' || letter > 'Z' || column > Xlsx::MostColumns)
            break;
        column = column * 26 + letter.unicode() - 'A' + 1;
    }
    return column > 0 ? column - 1 : Xlsx::MostColumns;
}

QString cellText(const Workbook &workbook, QXmlStreamReader &xml,
                 const QXmlStreamAttributes &attributes)
{
    const QString type = attributes.value(QLatin1String("t")).toString();
    const int style = attributes.value(QLatin1String("s")).toInt();
    QString value;
    QString ownText;
    eachChild(xml, [&](QStringView name) {
        if (name == u"v")
            value = xml.readElementText(QXmlStreamReader::SkipChildElements);
        else if (name == u"is")
            ownText = richText(xml);
        else
            return false;
        return true;
    });

    if (type == u"s")
        return workbook.sharedTexts.value(value.toInt());
    if (type == u"inlineStr")
        return ownText;
    if (type == u"b" && !value.isEmpty())
        return isTrue(value) ? QString("TRUE") : "FALSE";
    if (type == u"d") {
        // "2024-03-05T14:30:00" becomes "2024-03-05 14:30:00"; what can't be read as a time stays
        // as it is.
        const QDateTime time = QDateTime::fromString(value, Qt::ISODate);
        return time.isValid() ? time.toString("yyyy-MM-dd HH:mm:ss") : value;
    }
    if (type.isEmpty() || type == u"n")
        return xlsxNumberText(value, workbook.formats.value(style), workbook.from1904);
    return value; // the result of a formula, or an error such as "#N/A"
}

/// Whether a spreadsheet can't have kept all digits of the cell, whose text is known.
bool isLongNumber(const QXmlStreamAttributes &attributes, const QString &text)
{
    constexpr qsizetype mostKept = 15;
    const QStringView type = attributes.value(QLatin1String("t"));
    if ((!type.isEmpty() && type != u"n") || text.size() <= mostKept || !IsDigits(text))
        return false;
    const auto isZero = [](QChar digit) { return digit == '0'; };
    // Leading zeros cost no precision, so digits count from the first other one:
    // "0000123456789012345" has 15 and isn't long, "1234567890123456" has 16 and is. The check of
    // the size above keeps end() - 15 within the text.
    return std::find_if_not(text.begin(), text.end(), isZero) < text.end() - mostKept;
}

/// Rows and columns grow only for cells with a text: many files have formats down to the last row.
bool putCell(Workbook &workbook, QList<QStringList> &rows, int row, int column, const QString &text)
{
    if (row < 0 || row >= Xlsx::MostRows || column >= Xlsx::MostColumns)
        return false;
    if (text.isEmpty())
        return true;
    if (row >= rows.size()) {
        workbook.cellsLeft -= row + 1 - rows.size(); // a row takes memory without cells, too
        if (workbook.cellsLeft < 0)
            return false;
        rows.resize(row + 1);
    }
    QStringList &cells = rows[row];
    if (column >= cells.size()) {
        workbook.cellsLeft -= column + 1 - cells.size();
        if (workbook.cellsLeft < 0)
            return false;
        cells.resize(column + 1);
    }
    cells[column] = text;
    return true;
}

bool readRows(Workbook &workbook, const QString &part, QList<QStringList> &rows,
              QList<Xlsx::Cell> &longNumbers, qsizetype sheet)
{
    return readPart(workbook, part, [&](QXmlStreamReader &xml) {
        // Numbers of rows and places of cells may be missing; each then follows the one before.
        // After a row with r="5", which is index 4, a row without a number gets index 5.
        int row = -1;
        const auto readRow = [&](QStringView rowName) {
            if (rowName != u"row")
                return false;
            const QString number = attribute(xml, u"r");
            row = number.isEmpty() ? row + 1 : number.toInt() - 1;
            int column = -1;
            eachChild(xml, [&](QStringView name) {
                if (name != u"c")
                    return false;
                // Taken before cellText() moves the reader on, as the reader has attributes only
                // at a start element.
                const QXmlStreamAttributes attributes = xml.attributes();
                const QStringView place = attributes.value(QLatin1String("r"));
                column = place.isEmpty() ? column + 1 : columnOf(place);
                const QString text = cellText(workbook, xml, attributes);
                // The raised error ends all loops around this one, as readNextStartElement() then
                // finds nothing more, and makes readPart() return false.
                if (!putCell(workbook, rows, row, column, text))
                    xml.raiseError("A cell outside of any sheet");
                else if (isLongNumber(attributes, text))
                    longNumbers.append({sheet, row, column});
                return true;
            });
            return true;
        };
        eachChild(xml, [&](QStringView name) {
            if (name == u"sheetData")
                eachChild(xml, readRow);
            return name == u"sheetData";
        });
    });
}
} // namespace

std::optional<QList<Xlsx::Sheet>> Xlsx::read(const QString &fileName)
{
    QList<Cell> longNumbers;
    return read(fileName, longNumbers);
}

// Long numbers are added without clearing the list, and some may stand there even when there is no
// result. Their sheet number is the index in the returned list.
std::optional<QList<Xlsx::Sheet>> Xlsx::read(const QString &fileName, QList<Cell> &longNumbers)
{
    Workbook workbook(fileName);
    if (!workbook.archive.open(QuaZip::mdUnzip))
        return std::nullopt;

    QString mainPart;
    for (const Relation &relation : relations(workbook, "")) {
        if (relation.type == "officeDocument")
            mainPart = relation.part;
    }
    if (mainPart.isEmpty())
        return std::nullopt;

    const QHash<QString, Relation> parts = relations(workbook, mainPart);
    for (const Relation &relation : parts) {
        if (relation.type == "sharedStrings" && !readSharedTexts(workbook, relation.part))
            return std::nullopt;
        if (relation.type == "styles" && !readFormats(workbook, relation.part))
            return std::nullopt;
    }

    QList<Sheet> sheets;
    // Parallel to sheets. The parts are only noted here, as they can't be opened until the main
    // part is closed.
    QStringList sheetParts;
    const bool isRead = readPart(workbook, mainPart, [&](QXmlStreamReader &xml) {
        const auto readSheet = [&](QStringView) {
            const Relation relation = parts.value(attribute(xml, u"id"));
            if (relation.type == "worksheet") { // not a chart with a tab of its own
                sheets.append({attribute(xml, u"name"), {}, {}});
                sheetParts.append(relation.part);
            }
            return false;
        };
        eachChild(xml, [&](QStringView name) {
            if (name == u"workbookPr")
                workbook.from1904 = isTrue(attribute(xml, u"date1904"));
            if (name == u"sheets")
                eachChild(xml, readSheet);
            return name == u"sheets";
        });
    });
    if (!isRead)
        return std::nullopt;

    for (qsizetype i = 0; i < sheets.size(); ++i) {
        if (!readRows(workbook, sheetParts.at(i), sheets[i].rows, longNumbers, i))
            return std::nullopt;
    }
    return sheets;
}
