#include "receipt_withdrawal.h"

#include "code_table.h"
#include "file_faults.h"
#include "practice_company.h"
#include "quoted.h"
#include "reported_sales.h"
#include "sold_receipt.h"
#include "test_registry.h"

#include <QTemporaryDir>
#include <QTest>

class TestReceiptWithdrawal : public QObject
{
    Q_OBJECT

    struct World : PracticeCompany {
        /// Codes of the operator's books, sold with the receipts.
        explicit World(const QStringList &receipts)
        {
            signIn();
            std::vector<GridModel::Row> rows;
            for (const QString &receipt : receipts) {
                MarkedUnit unit = stand.books.emitCode("04601234567893", inn);
                stand.books.setStatus(unit.cis, "INTRODUCED");
                codes << unit.cis;
                rows.push_back({"", unit.cis, "", "", "", receipt, "15.03.2024", "777", "7,25",
                                "Вывод из оборота", inn, "", "tires", ""});
            }
            load(rows);
        }
        void load(const std::vector<GridModel::Row> &rows)
        {
            state.codeTable.load(rows, codeLayout(TableContent::CheckedSales), TableSource::WB);
        }
        ReceiptWithdrawal run()
        {
            return withdrawReceipts(exchange, state.codeTable, folder.filePath("reported.txt"),
                                    [](int, int) { return true; });
        }
        int sent() { return int(stand.server.requests(Create).size()); }

        QStringList codes;
    };
    inline static const QString Create = "/api/v3/true-api/lk/documents/create";

private slots:
    void aReceiptIsOneDocument()
    {
        SoldReceipt receipt{"12", QDate(2024, 3, 15), "777", {{0, "a\"b", 725}, {1, "c", 0}}};
        QCOMPARE(turnoverDocument(receipt, "7700000016").bytes,
                 quoted("{'action':'DISTANCE','action_date':'2024-03-15','document_date':"
                        "'2024-03-15','document_number':'12','document_type':'RECEIPT','inn':"
                        "'7700000016','products':[{'cis':'a\\'b','product_cost':'725'},"
                        "{'cis':'c','product_cost':'000'}]}"));
    }

    /// One receipt refused, the line broken at another: a second run sends only what is missing.
    void nothingIsReportedTwice()
    {
        World world({"1", "2", "1", "3", "4"});
        world.stand.server.answerNext(Create, {400, "{\"error_message\":\"Нет чека\"}"});
        const ReceiptWithdrawal refused = world.run();
        QVERIFY(refused.stopped.isEmpty());
        QCOMPARE(world.sent(), 4);
        const CodeTable &table = world.state.codeTable;
        const int result = table.columns() - 1;
        QVERIFY(table.text(0, result).endsWith("Нет чека"));
        QCOMPARE(table.text(2, result), "+");
        QVERIFY(table.text(1, result).endsWith("успешно создан в системе"));

        world.stand.server.disturbNext(Create, PracticeServer::Trouble::HangUp);
        const ReceiptWithdrawal broken = world.run();
        QVERIFY(broken.isUncertain && !broken.stopped.isEmpty());
        QCOMPARE(world.sent(), 5);
        QCOMPARE(world.stand.books.unit(world.codes.at(0))->status, "RETIRED");

        // The document had arrived. The check, which comes first now, takes its codes away.
        world.load({table.row(1), table.row(3), table.row(4)});
        QVERIFY(world.run().stopped.isEmpty());
        QCOMPARE(world.sent(), 5);
    }

    void aFullDiskIsToldWhenASaleIsNoted()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath("reported.txt");
        const SoldReceipt receipt{"12", QDate(2024, 3, 15), "777", {{0, "a", 725}}};
        FileFaults::begin(FileFaults::Kind::None, 0);
        QVERIFY(ReportedSales(fileName).add(receipt, "1"));
        const int all = FileFaults::end();
        QVERIFY(all > 1);
        for (int operation = 1; operation <= all; ++operation) {
            ReportedSales sales(fileName);
            FileFaults::begin(FileFaults::Kind::DiskFull, operation);
            const bool isNoted = sales.add(receipt, "2");
            FileFaults::end();
            QVERIFY2(!isNoted, qPrintable(QString::number(operation)));
        }
    }

    void nothingIsSentWhileTheEarlierSalesAreUnknown()
    {
        World world({"1"});
        QVERIFY(QDir().mkpath(world.folder.filePath("reported.txt"))); // no file to be read
        QVERIFY(world.run().stopped.contains("Ничего не отправлено"));
        QCOMPARE(world.sent(), 0);
    }
};

REGISTER_TEST(TestReceiptWithdrawal)
#include "test_receipt_withdrawal.moc"
