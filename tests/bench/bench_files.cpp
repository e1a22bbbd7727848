/*
 * Times how long codes in each supported file format take to get into a CodeTable, and how long a
 * table takes to be saved as a workbook. Every case pairs the program's work with a bare piece of
 * work on the same file, and compare() sets the two times against each other. benchFiles() makes
 * one list of codes, writes it out once per format, then goes on to the terminal file and the
 * workbook. The workbook must be saved before its sheet can be packed or read. Files that can't be
 * written and loads with a wrong number of codes end the program instead of counting as a broken
 * limit.
 */
#include "bench_files.h"

#include "code_export.h"
#include "code_files.h"
#include "code_table.h"
#include "json.h"
#include "marking_code.h"
#include "measure.h"
#include "text.h"

#include <quazip.h>
#include <quazipfile.h>
#include <quazipnewinfo.h>

#include <QFile>
#include <QRandomGenerator>
#include <QXmlStreamReader>

namespace
{
const QString gtin = "04601234567890";
const QString product = "Шина летняя 205/55 R16 91V";

/// The same codes at every call.
QStringList makeCodes(int count)
{
    // The fixed seed gives the same sequence on every run, so times from different runs are about
    // the same texts.
    QRandomGenerator random(1);
    // The alphabet has no quotation mark, backslash, comma or tab, so the formats below can wrap
    // codes without escaping those. It does have an ampersand, which the XML format has to escape.
    const auto characters = [&random](int length) {
        static const QString alphabet =
            "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/!%&'*";
        QString text;
        while (text.size() < length)
            text += alphabet.at(random.bounded(int(alphabet.size())));
        return text;
    };
    QStringList codes;
    codes.reserve(count);
    // Up to the first GS a code has 2 + 14 + 2 + 13 = 31 characters. The cuts at 18 and 31 further
    // down rely on these lengths.
    for (int i = 0; i < count; ++i)
        codes << "01" + gtin + "21" + characters(13) + GS + "91" + characters(4) + GS + "92" +
                     characters(44);
    return codes;
}

// A file that can't be opened gives the same empty array as an empty file.
QByteArray read(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

void write(const QString &fileName, const QByteArray &bytes)
{
    QFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size())
        qFatal("%s can't be written", qPrintable(fileName));
}

// Takes the import by value, so that its rows can be moved into the table instead of copied. The
// count is checked because a reader that lost codes would otherwise look fast.
void takeIntoTable(CodeImport import)
{
    CodeTable table;
    table.load(std::move(import.rows), import.layout(), TableSource::CZ, import.description,
               import.fileName);
    if (table.rows() != codeCount)
        qFatal("%d codes were loaded", table.rows());
}

using Bare = std::function<void(const QString &fileName)>;

/// The least that a table needs: the lines, each cut into cells.
void cutLines(const QString &fileName)
{
    std::vector<QStringList> rows;
    const QString text = QString::fromUtf8(read(fileName));
    // The views point into the text, which must outlive the loop. The cut at 31 is right for a
    // bare code only; with a quotation mark in front it falls one character early, which doesn't
    // matter, since only the effort counts. Shorter lines give an empty last cell.
    for (const QStringView line : QStringView(text).split(u'\n'))
        rows.push_back({QString(), line.left(31).toString(), line.mid(31).toString()});
}

void parse(const QString &fileName)
{
    const Json tree = Json::parse(read(fileName).toStdString());
}

const QString sheet = "xl/worksheets/sheet1.xml";

// Goes through all XML tokens and keeps nothing, so the time is that of unpacking and parsing.
void readSheet(const QString &fileName)
{
    QuaZipFile part(fileName, sheet);
    if (!part.open(QIODevice::ReadOnly))
        qFatal("The workbook has no sheet");
    QXmlStreamReader xml(&part);
    while (!xml.atEnd())
        xml.readNext();
}

double packSheet(const QString &workbook, const QString &target)
{
    QuaZipFile source(workbook, sheet);
    if (!source.open(QIODevice::ReadOnly))
        qFatal("The workbook has no sheet");
    // The sheet is unpacked before the clock starts, so only packing it again is measured.
    const QByteArray bytes = source.readAll();
    return milliseconds([&] {
        QuaZip archive(target);
        archive.open(QuaZip::mdCreate);
        QuaZipFile part(&archive);
        part.open(QIODevice::WriteOnly, QuaZipNewInfo(sheet));
        part.write(bytes);
        part.close();
        archive.close();
    });
}

// A file is begin, then the lines joined by the separator, then end. With the JSON entry, codes a
// and b become {"sntins":["a","b"]}.
struct Format {
    QString what;
    CodeFileKind kind;
    Bare bareWork;
    std::function<QString(const QString &code)> line;
    QString begin = {};
    QString end = {};
    QString separator = "\n";
};
} // namespace

QString writeStationFile(const QString &folder, int count)
{
    // The count is the file name, so files of different sizes can lie in one folder.
    const QString fileName = folder + "/" + QString::number(count) + ".csv";
    write(fileName, toWindows1251(makeCodes(count).join("\r\n")));
    return fileName;
}

int benchFiles(const QString &folder)
{
    const QString fields = "\t" + gtin + "\t" + product;
    const auto quoted = [](const QString &code) { return "\"" + code + "\""; };
    // The lambdas hold references to fields and quoted, so the list must not outlive this
    // function. Those that replace GS take the code by value, because replace() changes it in
    // place.
    const QList<Format> formats = {
        {"Station file / cutting up its lines", CodeFileKind::Station, cutLines,
         [](const QString &code) { return code; }},
        {"Атол file / cutting up its lines", CodeFileKind::Station, cutLines,
         [](const QString &code) { return gtin + "," + code; }},
        {"1С file / cutting up its lines", CodeFileKind::Station, cutLines,
         [&](QString code) { return code.replace(GS, "\\u001d") + fields; }},
        {"Контур file / cutting up its lines", CodeFileKind::Kontur, cutLines,
         [&](const QString &code) { return quoted(code) + fields; }},
        {"Платформа.ОФД file / cutting up its lines", CodeFileKind::PlatformOfd, cutLines, quoted,
         "Code\n"},
        {"Excel's csv file / cutting up its lines", CodeFileKind::Excel, cutLines, quoted},
        {"Bracketed codes / cutting up their lines", CodeFileKind::OneCBracketed, cutLines,
         [](const QString &code) { return "(01)" + gtin + "(21)" + code.sliced(18); }},
        {"УПД file / cutting up its lines", CodeFileKind::Xml, cutLines,
         [](const QString &code) { return "<КИЗ>" + code.first(31).toHtmlEscaped() + "</КИЗ>"; },
         "<Документ КНД=\"1115131\">\n", "</Документ>"},
        {"JSON file / parsing it", CodeFileKind::Json, parse,
         [&](QString code) { return quoted(code.replace(GS, "\\u001d")); }, "{\"sntins\":[", "]}",
         ","},
    };
    const QStringList codes = makeCodes(codeCount);
    int broken = 0;
    for (const Format &format : formats) {
        // Each format overwrites the file of the one before. The name has no extension; the kind
        // is passed to the reader explicitly.
        const QString fileName = folder + "/format";
        QStringList lines;
        for (const QString &code : codes)
            lines << format.line(code);
        write(fileName, (format.begin + lines.join(format.separator) + format.end).toUtf8());
        const auto load = [&] {
            return freshMilliseconds(
                [&] { takeIntoTable(readCodeFiles({fileName}, format.kind, CodeForms::Usual)); });
        };
        // A broken limit adds one and the loop goes on, so the remaining formats are still
        // measured.
        broken += !compare(format.what, 4, load,
                           [&] { return freshMilliseconds([&] { format.bareWork(fileName); }); });
    }

    const QString terminalFile = folder + "/terminal.txt";
    // The separator stands between codes only, so the last line is a code alone.
    write(terminalFile, codes.join("\t1\n").toUtf8());
    broken += !compare(
        "Data terminal's file / cutting up its lines", 4,
        [&] { return freshMilliseconds([&] { takeIntoTable(readTerminalFile(terminalFile)); }); },
        [&] { return freshMilliseconds([&] { cutLines(terminalFile); }); });

    CodeTable table;
    CodeImport import = readCodeFiles({writeStationFile(folder, codeCount)}, CodeFileKind::Station,
                                      CodeForms::Usual);
    // Loading is outside the clock here; the table only serves as the source for saving.
    table.load(std::move(import.rows), import.layout(), TableSource::CZ);
    const QString workbook = folder + "/table.xlsx";
    const auto save = [&] {
        return milliseconds([&] {
            if (!exportTable(table, workbook, {62, 260, 790}).ok)
                qFatal("The workbook can't be written");
        });
    };
    // One save that isn't timed: packSheet() needs a workbook to take the sheet from, whichever
    // side is measured first.
    save();
    broken += !compare("Saving a workbook / packing its sheet", 4, save,
                       [&] { return packSheet(workbook, folder + "/packed.zip"); });
    broken += !compare(
        "Loading a workbook / reading its XML", 4,
        [&] { return freshMilliseconds([&] { takeIntoTable(readCodeWorkbook(workbook)); }); },
        [&] { return freshMilliseconds([&] { readSheet(workbook); }); });
    return broken;
}
