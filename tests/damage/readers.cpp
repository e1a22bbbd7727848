/*
 * Gathers the readers of outside data, each as a name, some good samples and a function that reads
 * whatever bytes it is given. Samples are written by hand, made by the program's own writers or
 * taken from its resources, so that damage starts from something a reader gets far into. Readers
 * that need a file write the bytes into the given folder first; the others take them from memory.
 * Where parsing gives nothing the function just returns, and otherwise the result goes on to the
 * code that works with it. Results are mostly thrown away: what counts is that the call comes
 * back.
 */
#include "readers.h"

#include "acceptance_act.h"
#include "batch_files.h"
#include "buyout_notice.h"
#include "card_workbooks.h"
#include "cash_export.h"
#include "code_files.h"
#include "code_lines.h"
#include "code_pdf.h"
#include "eps_conversion.h"
#include "goods_list.h"
#include "gtin_cards.h"
#include "gtin_list.h"
#include "ini_file.h"
#include "json.h"
#include "line_changes.h"
#include "marketplace_sheet.h"
#include "marking_code.h"
#include "order_files.h"
#include "pdf_codes.h"
#include "prepared_report.h"
#include "product_group.h"
#include "report_source.h"
#include "report_template.h"
#include "sales_report.h"
#include "text.h"
#include "upd_reader.h"
#include "upd_supplied.h"
#include "upd_writer.h"
#include "xlsx.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QImage>
#include <QPainter>

#include <quazip.h>
#include <quazipfile.h>

namespace
{
// The first 18 characters are 01, the GTIN and 21; the 13 of the serial number end at 31, and the
// check part follows. The samples below cut the code at these places. The serial ends in a quote,
// which quoted text has to double.
const QString code = "010460000000001521aBcDeF%GhIjK\"\x1D"
                     "91EE06\x1D"
                     "92dGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGU=";

// A write that fails or falls short ends the program, or the reader would be tried on other bytes
// than those kept for repeating.
void write(const QString &fileName, const QByteArray &bytes)
{
    QFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size())
        qFatal("The damaged file can't be written");
}

QByteArray contentOf(const QString &fileName)
{
    // A missing sample is fatal too: damage to empty bytes would hardly try the reader.
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        qFatal("A sample is missing");
    return file.readAll();
}

Reader codeFiles(const QString &folder)
{
    // The form of a quoted CSV field: the quote inside the code is doubled and the whole is put in
    // quotes.
    const QString quoted = "\"" + QString(code).replace("\"", "\"\"") + "\"";
    const QString product = "\t04600000000015\tШина 205/55 R16\r\n";
    // The separator is spelled out here as six characters, the way JSON escapes it, and not as the
    // byte 1D.
    const QString escaped = QString(code).replace("\x1D", "\\u001d");
    const QString list = "Acceptance_Gondavel;1\r\n" + code.left(31) + ";Шина;4600000000015\r\n";
    const QString invoice = "<?xml version=\"1.0\" encoding=\"windows-1251\"?>\n<Документ"
                            " КНД=\"1115131\"><НомСредИдентТов ИдентТрансУпак=\""
                            "146000000000000012\"><КИЗ>" +
                            code.left(30) + "</КИЗ></НомСредИдентТов></Документ>";
    // The samples are the same few codes in different dress: plain lines, CSV, quoted and escaped
    // text, windows-1251, XML, a code with brackets and JSON.
    return {
        "code files",
        {(code + "\r\n" + code + "\r\n").toUtf8(), ("04600000000015;" + code).toUtf8(),
         (quoted + product + quoted + product).toUtf8(), (escaped + product).toUtf8(),
         toWindows1251(list), toWindows1251(invoice),
         ("<doc><ki>" + code.left(30) + "</ki><cis><![CDATA[" + code + "]]></cis></doc>").toUtf8(),
         ("(01)04600000000015(21)" + code.mid(18)).toUtf8(),
         "{\"sntins\":[\"010460000000001521aBcDeF%GhIjKl\\u001d93Ab1/\"],\"omsId\":null}"},
        [file = folder + "/codes.csv"](const QByteArray &bytes) {
            // The file name stays the same whatever the bytes are, and each filter kind is tried
            // on them, so a reader also meets content meant for another.
            write(file, bytes);
            for (const CodeFileFilter &filter : codeFileFilters())
                readCodeFiles({file}, filter.kind, CodeForms::WithShort);
            readTerminalFile(file);
            readOrderText(file);
        }};
}

// Shared by both workbook readers, so damage to the archive and damage to its parts go through the
// same code. The calls are independent: each opens the file by itself.
void readWorkbook(const QString &fileName)
{
    readCodeWorkbook(fileName);
    readGtinDescriptions(fileName);
    for (const WorkbenchGroup &group : workbenchGroups())
        readCardWorkbook(fileName, group);
    QVector<UpdLine> lines(1);
    readPriceWorkbook(fileName, lines, PriceKind::WithVat);
}

QString sampleWorkbook(const QString &folder)
{
    Xlsx::Sheet sheet;
    sheet.name = "Лист1";
    // The first row of data has the code split at 31 into its two columns; the second has the
    // whole code in one and a GTIN where the check part belongs.
    sheet.rows = {{"№", "КИ (код идентификации)", "Ключ и код проверки"},
                  {"1", code.left(31), code.mid(31)},
                  {"2", code, "04600000000015"}};
    // Only the titles and the first row of data get these two cells, so the rows differ in length:
    // 5, 5 and 3 cells.
    sheet.rows[0] << "Наименование товара"
                  << "Дата ДС";
    sheet.rows[1] << "Шина"
                  << "2024-03-05 00:00:00";
    const QString fileName = folder + "/sample.xlsx";
    if (!Xlsx::write(fileName, {sheet}))
        qFatal("The sample workbook can't be written");
    return fileName;
}

Reader workbooks(const QString &folder)
{
    // The sample is read into memory once. The lambda holds its own file name, since it is called
    // long after this function and its folder parameter are gone.
    return {"workbooks",
            {contentOf(sampleWorkbook(folder))},
            [file = folder + "/damaged.xlsx"](const QByteArray &bytes) {
                write(file, bytes);
                readWorkbook(file);
            }};
}

/// Damage to the archive itself is noticed by its check sums; what is in it is damaged here.
Reader partsOfWorkbooks(const QString &folder)
{
    Reader reader = {"parts of workbooks", {}, {}};
    QStringList names;
    QuaZip archive(sampleWorkbook(folder));
    archive.open(QuaZip::mdUnzip);
    // Each entry of the archive becomes one sample, so a fault falls upon a single part while the
    // others stay whole.
    for (bool more = archive.goToFirstFile(); more; more = archive.goToNextFile()) {
        QuaZipFile part(&archive);
        part.open(QIODevice::ReadOnly);
        // The part's name goes along, so that a kept input is whole.
        names << archive.getCurrentFileName();
        reader.samples << names.last().toUtf8() + "\n" + part.readAll();
    }
    // The lambda keeps a copy of the whole samples, from which it rebuilds the other parts each
    // time.
    reader.read = [samples = reader.samples,
                   file = folder + "/parts.xlsx"](const QByteArray &bytes) {
        // The first line tells which part the bytes replace. If the damage has changed the name so
        // that it matches no entry, the workbook is built from whole parts.
        const QByteArray damagedName = bytes.left(bytes.indexOf('\n'));
        {
            // The block ends before the workbook is read, so the archive is finished and closed by
            // then.
            QuaZip made(file);
            made.open(QuaZip::mdCreate);
            for (const QByteArray &sample : samples) {
                const QByteArray name = sample.left(sample.indexOf('\n'));
                const QByteArray &content = name == damagedName ? bytes : sample;
                QuaZipFile part(&made);
                part.open(QIODevice::WriteOnly, QuaZipNewInfo(QString::fromUtf8(name)));
                // Skips the line with the name. The part is packed anew, so its check sum fits the
                // damaged content and the damage reaches the XML reader.
                part.write(content.mid(content.indexOf('\n') + 1));
                part.close();
            }
            made.close();
        }
        readWorkbook(file);
    };
    return reader;
}

/// Their tables without the workbook around them; a line is a row.
Reader marketplaceSheets()
{
    // The empty lines keep the table away from the top, so its title row has to be looked for
    // below the head.
    const QString head = "\tУВЕДОМЛЕНИЕ О ВЫКУПЕ № 77 от 2024-05-17\n\"5\" 03 2026 г.\n"
                         "\tООО \"РВБ\", ИНН 9714053621\n\n\n\n\n\n\n\n";
    const QString notice = head + "№\tАртикул\tНаименование\tКол-во\tСумма выкупа\tНДС\n"
                                  "1\tА-1\tШина\t3\t1 220,00\t22%\nИтого: 1\t\t\t3\n";
    // Only the heading differs from the notice's. One row has a code and the other a package with
    // a quantity of 4, so both kinds of goods are read.
    const QString act = QString(head).replace("УВЕДОМЛЕНИЕ О ВЫКУПЕ", "Акт приемки товара") +
                        "№\tНаименование\t\tБаркод\tАртикул\tРазмер\tКИЗ\tКороб\tКоличество\n"
                        "1\tШина\t\t460\tА-1\tR16\t" +
                        code.left(31) +
                        "\t\t1\n2\tШина\t\t460\tА-1\t0\t\t(00)146012345678900007\t4\n";
    const QString sales = "Страна\tЦена\tВалюта\tКИЗ\t5\t6\t7\tЧек\tДата\t10\t11\t12\t13\n"
                          "RU\t10.5\tRUB\t(01)04600000000015(21)aBcDeF%GhIjK\t\t\tПродажа\t12\t"
                          "10:20:30 15.03.2024\t\t\t\t\n";
    return {"marketplace sheets",
            {notice.toUtf8(), act.toUtf8(), sales.toUtf8()},
            [](const QByteArray &bytes) {
                QList<QStringList> rows;
                for (const QString &line : QString::fromUtf8(bytes).split('\n'))
                    rows << line.split('\t');
                // Sales are read from every input by both marketplaces' rules, whatever the sheet
                // is. The act and the notice are read only if the sheet is recognised as one,
                // since their readers need what was found there.
                for (const TableSource marketplace : {TableSource::WB, TableSource::OZ})
                    salesOf(marketplace, rows);
                const MarketplaceSheet sheet = marketplaceSheet(rows);
                if (sheet.kind == MarketplaceSheet::Kind::AcceptanceAct)
                    acceptedGoods(sheet, rows);
                else if (sheet.kind == MarketplaceSheet::Kind::BuyoutNotice)
                    boughtOut(sheet, rows, {});
            }};
}

Reader pdfFiles(const QString &folder)
{
    const QString sample = folder + "/sample.pdf";
    // The program's own writer makes the sample, so the reader starts from a PDF with a code that
    // it can find.
    writeCodePdf(sample, {{FNC1 + code}, 1, 1, 12, 30, 20});
    return {"PDF files",
            {contentOf(sample)},
            [file = folder + "/damaged.pdf"](const QByteArray &bytes) {
                write(file, bytes);
                readPdfCodes(file);
            }};
}

Reader epsFiles()
{
    // The box begins left of zero: from -40 to 62 it is 102 wide, so the origin has to be moved
    // and not only the size taken.
    return {"EPS files",
            {"%!PS-Adobe-3.0 EPSF-3.0\n%%BoundingBox: -40 20 62 122\n%%EndComments\n"
             "-40 20 3 3 rectfill\nshowpage\n%%EOF\n"},
            [](const QByteArray &bytes) {
                QString error;
                epsAsPage(bytes, error);
            }};
}

Reader answers()
{
    // The second sample is valid JSON but no answer about goods: a list where an object is
    // expected, with a number in exponent form and an escaped letter.
    return {"JSON answers",
            {"{\"results\":[{\"good_id\":1,\"good_name\":\"Tyre\",\"identified_by\":[{\"value\":"
             "\"04600000000015\",\"type\":\"gtin\",\"level\":\"trade-unit\"}],\"good_attrs\":[{"
             "\"attr_id\":2478,\"attr_value\":\"x\"}],\"categories\":[{\"cat_id\":1}]}]}",
             "[[[1,2.5e3,true,null],\"\\u0416\\n\"]]"},
            [](const QByteArray &bytes) {
                const std::optional<Json> answer = parseJson(bytes);
                if (!answer)
                    return;
                // What was parsed is written again and also turned into rows for every product
                // group, so a strange but valid answer must pass through both.
                toBytes(*answer);
                for (const ProductGroup &group : productGroups())
                    goodsRows(*answer, group, Cards::All);
            }};
}

/// A label for a code that tells something of everything.
class AnyCode : public ReportSource
{
public:
    int count() const override { return 2; }
    // Gives the variable's own name back, so whatever name the damage leaves in a template still
    // has a value to draw.
    std::optional<QString> value(int, const QString &variable) override { return variable; }
    // The :: is needed: inside the class, code means the member function below and not the sample
    // code.
    std::optional<QString> symbol(int, const QString &) override { return FNC1 + ::code; }
    std::optional<QString> barcode(int, const QString &) override { return "4600000000015"; }
    bool isVisible(int, const QString &) override { return true; }
    QString code(int) override { return ::code; }
};

Reader templates()
{
    QByteArrayList samples;
    // The labels come from the resources, which main initialises before it calls allReaders. The
    // list must not be empty, as damageFor divides by the number of samples.
    for (const QString &name : QDir(":/labels").entryList())
        samples << contentOf(":/labels/" + name);
    return {"templates", samples, [](const QByteArray &bytes) {
                const std::optional<ReportTemplate> layout = readTemplate(bytes);
                if (!layout)
                    return;
                // A template that could be read must also be writable, and then fit for a report
                // and its drawing.
                writeTemplate(*layout);
                AnyCode source;
                const PreparedReport report(*layout, source);
                QImage image(400, 400, QImage::Format_RGB32);
                QPainter painter(&image);
                // Four pixels to a unit: the image shows the first 100 by 100 units of the page.
                painter.scale(4, 4);
                // A damaged template may lay out no page at all, and then there is no page 0 to
                // paint.
                if (report.pageCount() > 0)
                    report.paint(painter, 0);
            }};
}

Reader settings(const QString &folder)
{
    return {"settings",
            {toWindows1251(u"; Настройки\r\n[Application]\r\nPathCIS=C:\\Коды\r\nLeft=10\r\n"
                           "[04600000000015]\r\nPrice=5500,00\r\nEan=4600000000015\r\n"_qs)},
            [file = folder + "/settings.ini"](const QByteArray &bytes) {
                write(file, bytes);
                IniFile ini(file);
                for (const QString &section : ini.ReadSections()) {
                    // Each value is read as every type in turn, so text such as C:\Коды also goes
                    // through the conversions to number, date and bytes.
                    for (const QString &key : ini.ReadSection(section)) {
                        ini.ReadInteger(section, key);
                        ini.ReadFloat(section, key);
                        ini.ReadDateTime(section, key);
                        ini.ReadBinaryStream(section, key);
                    }
                }
                ini.WriteString("Application", "Left", "11");
                // A second object reads the file while the first still exists, so the setting must
                // already be on the disk, however damaged the rest of the file is.
                if (IniFile(file).ReadString("Application", "Left") != "11")
                    qFatal("A setting that was written is not there");
                GtinCards cards(file);
                for (const QString &gtin : cards.gtins()) {
                    // The row gets all its cells beforehand, because read is given a row to fill.
                    GridModel::Row row(GtinColumn::Count);
                    cards.read(gtin, row);
                }
            }};
}

Reader cashExports()
{
    // Two receipts of a cash register: a table of their places, then their records.
    const QByteArray records = QByteArray::fromHex("FC0304006400000020040900"
                                                   "98A8ADA098A8ADA041"
                                                   "8A041500444D042F4EF3B2D2"
                                                   "4142434445464748494A4B4C4D");
    // The number's lowest byte comes first: little(258, 2) gives 02 01.
    const auto little = [](qsizetype number, int size) {
        QByteArray bytes;
        for (int i = 0; i < size; ++i)
            bytes += char(quint64(number) >> (8 * i));
        return bytes;
    };
    const QByteArray document = little(3, 2) + little(records.size(), 2) + records;
    // Of the numbers after the letters, the last three are places counted from the end of this
    // head: the first document begins at 0, the second at one document's size, and twice that size
    // is the end.
    return {"cash register exports",
            {"CRPT" + little(3, 4) + little(0, 4) + little(document.size(), 4) +
             little(2 * document.size(), 4) + document + document},
            [](const QByteArray &bytes) {
                const CashExport read = readCashExport(bytes);
                for (const CashDocument &found : read.documents)
                    CashExport::reportOf(found);
            }};
}

Reader gtinLists(const QString &folder)
{
    return {
        "GTIN lists",
        {toWindows1251(u"№\tGTIN\tНаименование\r\n1\t04600000000015\tШина\r\n"_qs)},
        [file = folder + "/gtin.txt"](const QByteArray &bytes) {
            write(file, bytes);
            readGtinList(file);
            // Values are looked up in the decoded lines and not through the file. The GTIN asked
            // for is the sample's own, so a line that escaped the damage can be found.
            const QStringList lines = decodeCodeText(bytes).split('\n');
            for (const CardImport kind : {CardImport::Price, CardImport::Ean, CardImport::OzonId})
                importedValue(lines, "04600000000015", kind);
        }};
}

Reader invoices()
{
    UpdDocument document;
    // Only the first of the two lines gets a code, so lines with and without codes are both in the
    // samples.
    document.lines.resize(2);
    document.lines.first().codes = {{UpdCode::Item, code.left(31)}};
    QByteArrayList samples;
    for (const UpdFormat format : {UpdFormat::V503, UpdFormat::V501}) {
        document.format = format;
        // One document is written in both formats. The date is fixed, so the samples don't change
        // with the day.
        samples << writeUpd(document, "guid", QDateTime({2026, 3, 5}, {})).xml;
    }
    return {"invoices", samples, [](const QByteArray &bytes) {
                const std::optional<UpdDocument> read = readUpd(bytes);
                if (!read)
                    return;
                // These take the raw bytes beside the parsed document, so they must cope with
                // damage that readUpd let pass.
                ozonUpd(bytes, *read, "guid");
                wildberriesUpd(bytes, *read, "guid");
                // The same code that the sample holds, so there is something to take out if the
                // damage missed it.
                withoutCodes(bytes, {code.left(31)});
            }};
}
} // namespace

// The folder must outlive the readers, as they write into it at each call. The names must differ
// from one another, because main picks a reader by its name, and inputs are kept under it.
std::vector<Reader> allReaders(const QString &folder)
{
    return {codeFiles(folder), workbooks(folder), partsOfWorkbooks(folder),
            pdfFiles(folder),  epsFiles(),        answers(),
            templates(),       settings(folder),  cashExports(),
            gtinLists(folder), invoices(),        marketplaceSheets()};
}
