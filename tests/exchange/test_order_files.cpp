/*
 * Writes small order files, reads them back through readOrderWorkbook and readOrderText, and
 * compares the lines flattened by texts(). Both readers bring GTINs to fourteen digits and report
 * failure through the error of the OrderFile. They differ on a missing quantity: the workbook
 * reader drops such a row, the text reader keeps it.
 */
#include "test_registry.h"

#include "order_files.h"
#include "order_group.h"
#include "xlsx.h"

#include <QTemporaryDir>
#include <QTemporaryFile>

namespace
{
QStringList texts(const OrderFile &file)
{
    QStringList lines;
    for (const OrderLine &line : file.lines)
        lines << line.gtin + '|' + line.quantity + '|' + line.name + '|' + line.details.join('|');
    return lines;
}
} // namespace

class TestOrderFiles : public QObject
{
    Q_OBJECT

private slots:
    void workbook()
    {
        const QTemporaryDir folder;
        const QString name = folder.filePath("order.xlsx");
        // Covers a missing quantity, spaces around a number, a thirteen-digit GTIN, and two
        // spellings of a quote, the entity and the curly mark, that must both become a plain one.
        const QList<QStringList> rows = {
            {"Количество", "GTIN", "Описание"},
            {"5", "4600000000001", "Шина &quot;Зима”"},
            {"", "04600000000002", "не заказана"},
            {" 12 ", "04600000000003", "Молоко", "", "", "Пакет", "", "1 л", "", "", "", "", "",
             "3,2%"},
        };
        QVERIFY(Xlsx::write(name, {{.name = "Заказ", .rows = rows, .columnWidths = {}}}));

        QCOMPARE(texts(readOrderWorkbook(name, orderGroup(productGroups().at(4)))),
                 (QStringList{"04600000000001|5|Шина \"Зима\"|", "04600000000003|12|Молоко|"}));
        const ProductGroup milk{.key = "milk"};
        // The same file gives more for this group: the cells at indexes 5, 7 and 13, counted from
        // 0, become the details, without the blanks between them.
        QCOMPARE(texts(readOrderWorkbook(name, orderGroup(milk))).last(),
                 "04600000000003|12|Молоко|Пакет|1 л|3,2%");
        QVERIFY(!readOrderWorkbook(folder.filePath("none.xlsx"), orderGroup(milk)).error.isEmpty());
    }

    void text_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QStringList>("lines");
        QTest::newRow("GTIN and EAN-13")
            << QByteArray("04600000000001;5\r\n4600000000002;7;x\r\n\r\n")
            << QStringList{"04600000000001|5||", "04600000000002|7||"};
        // Lines that can't be ordered are kept for the user to see.
        QTest::newRow("incomplete")
            << QByteArray("4600000000001; 5\n4600000000002;;9\n46000\n")
            << QStringList{"04600000000001|5||", "04600000000002|||", "46000|||"};
        // A title in the first line makes the whole file yield nothing, even though its second
        // line could be ordered.
        QTest::newRow("title row")
            << QByteArray("GTIN;Количество\n4600000000001;5") << QStringList();
        QTest::newRow("empty") << QByteArray() << QStringList();
    }
    void text()
    {
        QFETCH(QByteArray, bytes);
        QTemporaryFile file;
        QVERIFY(file.open());
        file.write(bytes);
        // Closing flushes the bytes before the reader opens the file by name; the file itself
        // lasts as long as the object.
        file.close();
        const OrderFile order = readOrderText(file.fileName());
        QTEST(texts(order), "lines");
        // The error is set exactly when no line was read, so incomplete lines alone don't count as
        // an error.
        QCOMPARE(order.error.isEmpty(), !order.lines.isEmpty());
    }
};

REGISTER_TEST(TestOrderFiles)
#include "test_order_files.moc"
