/*
 * Builds cash register export files byte by byte and checks how they are read, shown and taken
 * into the code table. little, record, document and exported nest into each other to make a file;
 * readCashExport turns it into documents, marked goods and an error text. The tests go from single
 * values over whole receipts to damaged files. The last one runs openCashExport with scripted
 * dialogs and a timer that plays the user in the viewer.
 */
#include "cash_export.h"
#include "crpt_form.h"
#include "fiscal_tags.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_registry.h"
#include "test_state.h"
#include "text.h"

#include <QApplication>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTimer>
#include <QTreeWidget>

namespace
{
// Writes the lowest byte first and drops what doesn't fit: 123456 in three bytes becomes 40 E2 01.
QByteArray little(quint64 number, int size)
{
    QByteArray bytes;
    for (int i = 0; i < size; ++i)
        bytes += char(number >> (8 * i));
    return bytes;
}

// Tag and length take two bytes each, then comes the value: tag 1021 with "abc" becomes FD 03 03
// 00 61 62 63. A value may itself be a row of records, which is how structures are made.
QByteArray record(int tag, const QByteArray &value)
{
    return little(quint64(tag), 2) + little(quint64(value.size()), 2) + value;
}

// The head is laid out as a record's, with the type in place of the tag.
QByteArray document(int type, const QByteArray &records)
{
    return little(quint64(type), 2) + little(quint64(records.size()), 2) + records;
}

/// The documents with the table of their places in front.
QByteArray exported(const QByteArrayList &documents)
{
    // The places are counted from the start of the data, not of the file, and each one is both the
    // end of a document and the start of the next. So there is one more place than documents: a
    // single document of 11 bytes gives the count 2 and the places 0 and 11.
    QByteArray table = little(0, 4);
    QByteArray data;
    for (const QByteArray &bytes : documents) {
        data += bytes;
        table += little(quint64(data.size()), 4);
    }
    return "CRPT" + little(quint64(documents.size()) + 1, 4) + table + data;
}

/// A line of the report: the label, blanks up to the value, the value.
QString line(const QString &label, const QString &value)
{
    // The value begins after 40 characters: "ИТОГ" is followed by 36 blanks. A label must not be
    // longer than that.
    return label + QString(40 - label.size(), ' ') + value;
}

// "Шина" in code page 866
const QByteArray tyre = "\x98\xA8\xAD\xA0";
// 04601234567890 as six bytes, the highest first, behind the type "GS1 Data Matrix"
const QByteArray productCode = QByteArray::fromHex("444D"
                                                   "042F4EF3B2D2") +
                               "ABCDEFGHIJKLM";
// The same code as the cash register's bytes above, written out: 01 and the 14 digits, then 21 and
// the 13 letters behind them.
const QString productIdentifier = "010460123456789021ABCDEFGHIJKLM";
} // namespace

class TestCashExport : public QObject
{
    Q_OBJECT

private slots:
    void valuesAreWrittenAsTheirTypesAsk_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QString>("shown");

        const auto row = [](const char *name, const QByteArray &bytes, const QString &shown) {
            QTest::newRow(name) << bytes << shown;
        };
        const auto hex = [](const char *digits) { return QByteArray::fromHex(digits); };
        // The lowest byte comes first: 10 27 00 is 0x2710, so 10000 kopecks.
        row("sum", record(1020, hex("102700")), line("ИТОГ", "100,00"));
        row("sum of some kopecks", record(1020, hex("07")), line("ИТОГ", "0,07"));
        // No bytes at all count as zero, while a sum of six bytes, in the next row, is left blank.
        row("empty sum", record(1020, {}), line("ИТОГ", "0,00"));
        row("sum too long", record(1020, hex("010000000000")), line("ИТОГ", ""));
        // The first byte tells the decimal places and the rest is the number: 03, then 0x05DC,
        // which is 1500, gives 1,500.
        row("quantity", record(1023, hex("03DC05")), line("Количество", "1,500"));
        row("quantity without places", record(1023, hex("0002")), line("Количество", "2"));
        row("quantity without a number", record(1023, hex("03")), line("Количество", ""));
        row("time zero", record(1012, hex("00000000")),
            line("Дата, время", "01.01.1970  00:00:00"));
        row("time too short", record(1012, hex("000000")), line("Дата, время", ""));
        row("number of three bytes", record(1038, hex("010000")), line("Номер смены", ""));
        row("text", record(1021, tyre), line("Кассир", "Шина"));
        // A line feed let through would split the value over two lines of the report.
        row("text with a control character", record(1021, "a\nb"), line("Кассир", "a?b"));
        // The length is given because a plain literal would end at its leading zero.
        row("text that begins with zero", record(1021, QByteArray("\0abc", 4)), line("Кассир", ""));
        // The number is in the last four bytes, highest first, unlike the sums: 00 00 00 2A is 42,
        // filled up to ten digits.
        row("fiscal sign", record(1077, hex("31040000002A")),
            line("Фискальный признак документа", "0000000042"));
        row("fiscal sign too short", record(1077, hex("3104")),
            line("Фискальный признак документа", ""));
        row("structure", record(1078, hex("0A1b")), line("Фискальный признак оператора", "0A 1B "));
        row("kind of payment", record(1054, hex("01")), line("Признак расчета:", "Приход"));
        row("kind of payment, empty", record(1054, {}), line("Признак расчета", ""));
        // Each bit stands for a system: 0x05 is bits 0 and 2, so two names are joined.
        row("taxation", record(1055, hex("05")),
            line("Системы налогообложения:", "0x05  Общая (ОСН), Упрощенная доход - расход (15%)"));
        // 0x12 is bits 1 and 4. Here each name brings its own blank, the last one too.
        row("agent", record(1057, hex("12")),
            line("Признак агента (субагента):", "Банковский субагент Поверенный "));
        row("unknown tag", record(9999, "x"), line("Неизвестный ТЕГ (9999)", "x"));
        // Can't use line(): this label has 18 letters and 20 blanks, so its value begins two
        // places earlier than the others.
        row("phone of the supplier", record(1171, "8"),
            "Телефон поставщика" + QString(20, ' ') + "8");
    }
    void valuesAreWrittenAsTheirTypesAsk()
    {
        QFETCH(QByteArray, bytes);
        const CashExport found = readCashExport(exported({document(3, bytes)}));
        QCOMPARE(found.error, QString());
        // The first line of the text is about the document itself, so the comparison begins at the
        // second.
        QTEST(CashExport::textOf(found.documents.at(0)).section('\n', 1), "shown");
    }

    void everyTagHasItsName()
    {
        // The odd ones: a Latin letter in front, quotes, and no blank behind.
        QCOMPARE(fiscalTag(1199).name, QString("Cтавка НДС "));
        QCOMPARE(fiscalTag(1129).name, QString("Счетчики операций \"приход\" "));
        QCOMPARE(fiscalTag(1084).name, QString("Доп. реквизит пользователя"));
        QCOMPARE(fiscalTag(2116).type, FiscalTag::Integer);
        int known = 0;
        // Walks through the tags that two bytes can hold. The counter is an int, as one of 16 bits
        // would never get past 0xFFFF.
        for (int tag = 0; tag <= 0xFFFF; ++tag)
            known += !fiscalTag(tag).name.startsWith("Неизвестный");
        // Has to be changed along with the table whenever a tag gets a name or loses it.
        QCOMPARE(known, 294);
        QCOMPARE(DocTypeCaption(141), QString(" Бланк строгой отчетности коррекции"));
        QCOMPARE(DocTypeCaption(100), QString());
    }

    void receiptGivesItsMarkedGoods()
    {
        // Name, price and code all lie inside the goods record; 123456 kopecks must come out as
        // 1234,56.
        const QByteArray first = record(1059, record(1030, tyre) + record(1079, little(123456, 3)) +
                                                  record(1162, productCode));
        // The code comes ready as text one structure deeper, with blanks around it that must go.
        // There is no name or price, so its row is expected to end after the number.
        const QByteArray second =
            record(1059, record(1163, record(1305, " 010460123456789021MLKJIHGFEDCBA ") +
                                          record(1301, "1")));
        const QByteArray unmarked = record(1059, record(1030, tyre));
        // The date stands behind the first goods and the number 77 at the very end, yet both rows
        // must have them: they can be filled in only once the whole receipt is read. 86400 seconds
        // make 02.01.1970.
        const QByteArray receipt = document(3, first + record(1012, little(86400, 4)) + second +
                                                   unmarked + record(1040, little(77, 4)));
        const QByteArray closing = document(5, record(1012, little(0, 4)) +
                                                   record(1157, record(1129, record(1135, "\1"))));
        const CashExport found = readCashExport(exported({receipt, closing}));

        // Two rows from three goods, as those without a code are left out.
        const std::vector<GridModel::Row> expected = {
            {"", productIdentifier, "02.01.1970", "77", "1234,56", "Шина"},
            {"", "010460123456789021MLKJIHGFEDCBA", "02.01.1970", "77"}};
        QCOMPARE(found.products, expected);

        const QString receiptText = CashExport::textOf(found.documents.at(0));
        // Each level of nesting adds a bar in front, and the label shrinks by as much, so that the
        // values stay in one column.
        QVERIFY2(receiptText.contains(
                     "\nПредмет расчета (тег 1059)                \n"
                     "   ----------------------\n"
                     "  | Наименование товара                     Шина\n"
                     "  | Цена за единицу                         1234,56\n"
                     "  | | Код товарной номенклатуры  (1162)    \n"
                     "  | | Код типа маркировки                   GS1 Data Matrix (44 4D)\n"
                     "  | | Идентификатор продукта GTIN           04601234567890\n"
                     "  | | Код идентификации экземпляра          ABCDEFGHIJKLM\n"
                     "   ----------------------\n"),
                 qPrintable(receiptText));
        QVERIFY(CashExport::textOf(found.documents.at(1))
                    .contains("\n  | | Счетчики операций \"приход\"  (1129)   "
                              "\n  | | Количество чеков по признаку расчетов   1\n"));
    }

    void damagedFileIsNotTrusted_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QString>("error");
        QTest::addColumn<int>("documents");

        const QString foreign =
            "Файл, который Вы пытаетесь открыть не является файлом выгрузки из ККТ";
        const QString broken = "При работе с потоком произошла ошибка";
        // A sound file of one document, to be cut short below.
        const QByteArray one = exported({document(3, record(1021, "abc"))});
        QTest::newRow("empty") << QByteArray() << foreign << 0;
        QTest::newRow("other letters") << QByteArray("CRPX\1\0\0\0\0\0\0\0", 12) << foreign << 0;
        QTest::newRow("letters alone") << QByteArray("CRPT\1") << broken << 0;
        QTest::newRow("no documents")
            << "CRPT" + little(0, 4) << "В файле нет документов для просмотра" << 0;
        // The count is 1 and the only place is 0: a file that ends before its first document,
        // which is no error, unlike a count of zero.
        QTest::newRow("end of documents alone") << exported({}) << QString() << 0;
        // The count promises far more places than the 64 bytes hold, so it must not be taken at
        // its word.
        QTest::newRow("more documents than bytes")
            << "CRPT" + little(0xFFFFFFFF, 4) + QByteArray(64, '\0') << broken << 0;
        // The last place says 11, but only 10 bytes of data are left.
        QTest::newRow("cut off") << one.chopped(1) << broken << 0;
        // The places 4, 8 and 0 run back, which would give the second document a negative length.
        QTest::newRow("documents backwards")
            << "CRPT" + little(3, 4) + little(4, 4) + little(8, 4) + little(0, 4) + little(0, 8)
            << broken << 0;
        QTest::newRow("document shorter than its head") << exported({"\3"}) << QString() << 1;
        // The document's own length is right; only the record inside claims three bytes and has
        // two. Such a file still opens, without an error.
        QTest::newRow("record longer than the document")
            << exported({document(3, record(1021, "abc").chopped(1))}) << QString() << 1;
        // Three kinds of inner damage: a name that claims 65535 bytes, the same for a code one
        // level deeper, and a product code with a single byte where six belong to the number.
        QTest::newRow("records longer than the structures")
            << exported({document(3, record(1059, little(1030, 2) + "\xFF\xFF") +
                                         record(1059, record(1163, "\x19\5\xFF\xFFx")) +
                                         record(1059, record(1162, "\x44\x4D\1")))})
            << QString() << 1;
    }
    void damagedFileIsNotTrusted()
    {
        QFETCH(QByteArray, bytes);
        QFETCH(QString, error);
        const CashExport found = readCashExport(bytes);
        // Only the beginning is compared, so the error may go on with details.
        QVERIFY2(error.isEmpty() ? found.error.isEmpty() : found.error.startsWith(error),
                 qPrintable(found.error));
        QTEST(int(found.documents.size()), "documents");
        QVERIFY(found.products.empty());
    }

    void tableChangesOnlyWhenGoodsAreFound()
    {
        TestState test;
        const auto state = test.start();
        const std::vector<GridModel::Row> before = {{"", "A", "B", "C"}};
        state->codeTable.load(before, codeLayout(TableContent::Statuses), TableSource::WB);

        // Gives an empty name when writing fails. The file is closed, and its bytes written out,
        // as the function returns.
        const auto write = [&](const QString &name, const QByteArray &bytes) {
            QFile file(test.folder.filePath(name));
            return file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size()
                       ? file.fileName()
                       : QString();
        };
        const QString withoutGoods =
            write("closing.crpt", exported({document(5, record(1021, tyre))}));
        const QString withGoods =
            write("receipt.crpt", exported({document(3, record(1059, record(1162, productCode)))}));
        const QString foreign = write("foreign.crpt", "PK");
        const QString report = test.folder.filePath("report.txt");
        // The answers serve the three calls below in turn: a foreign file is refused, a report for
        // the file without goods goes to a folder that doesn't exist, and the last report is
        // written.
        ScriptedDialogs dialogs({{"Файл выгрузки из ККТ", {foreign}},
                                 {"не является файлом выгрузки", QMessageBox::Ok},
                                 {"Файл выгрузки из ККТ", {withoutGoods}},
                                 {"Сохранить отчет", {test.folder.filePath("no/folder.txt")}},
                                 {"Ошибка создания файла", QMessageBox::Ok},
                                 {"Файл выгрузки из ККТ", {withGoods}},
                                 {"Сохранить отчет", {report}},
                                 {"Отчет успешно записан в файл  " + report, QMessageBox::Ok}});
        // Waits for the viewer, saves its report and closes it.
        QTimer user;
        // openCashExport doesn't return while the viewer is open, so the user has to act from a
        // timer. Ticks that find no viewer on top, or a message over it, do nothing. A QVERIFY
        // that fails here leaves only this function, and the viewer stays open until a later tick.
        connect(&user, &QTimer::timeout, this, [] {
            auto *viewer = qobject_cast<TCrpt_Form *>(QApplication::activeModalWidget());
            if (!viewer)
                return;
            QTreeWidgetItem *document = viewer->findChild<QTreeWidget *>()->topLevelItem(0);
            document->setExpanded(true);
            QVERIFY(document->childCount() > 1);
            QVERIFY(viewer->findChild<QPlainTextEdit *>()->toPlainText().contains("Документ:"));
            // Saving comes before closing, as the button belongs to the viewer.
            viewer->findChild<QPushButton *>("SpeedButton1")->click();
            viewer->reject();
        });
        user.start(10);

        openCashExport(nullptr, *state);
        openCashExport(nullptr, *state);
        // Neither the foreign file nor the one without goods may touch the table; the "1" in the
        // row below is a number that the table gave itself.
        QCOMPARE(state->codeTable.SourceKind(), TableSource::WB);
        QCOMPARE(state->codeTable.row(0), GridModel::Row({"1", "A", "B", "C"}));

        openCashExport(nullptr, *state);
        QCOMPARE(state->codeTable.SourceKind(), TableSource::CZ);
        QCOMPARE(state->codeTable.text(0, CodeTable::Identifier), productIdentifier);
        QFile saved(report);
        QVERIFY(saved.open(QIODevice::ReadOnly));
        // The report is in Windows-1251 with CR LF. Label, 30 blanks and the blank that begins the
        // caption make up the usual 40 characters.
        QVERIFY(fromWindows1251(saved.readAll())
                    .contains("Документ:" + QString(30, ' ') + " Кассовый чек\r\n"));
    }
};

REGISTER_TEST(TestCashExport)
#include "test_cash_export.moc"
