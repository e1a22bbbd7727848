#include "marketplace_sales.h"

#include "code_table.h"
#include "dates.h"
#include "file_faults.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "test_registry.h"
#include "text.h"
#include "whole_file.h"

#include <QSignalSpy>
#include <QTest>

#include <algorithm>

/// A report of sales on its way out of circulation, with the operator played by the practice
/// server.
class TestMarketplaceSales : public QObject
{
    Q_OBJECT

    struct World : PracticeCompany {
        World()
        {
            signIn();
            connect(&sales, &MarketplaceSales::protocolChanged, &sales,
                    [this](const QString &text) { protocol = text; });
            connect(&sales, &MarketplaceSales::stepsOffered, &sales,
                    [this](bool check, bool withdrawal) {
                        steps = QString(check, u'К') + QString(withdrawal, u'В');
                    });
        }
        /// A code that the operator has in this state.
        QString sold(const QString &status, const QString &owner = {})
        {
            const QString code = stand.books.emitCode("04601234567893", inn).cis;
            stand.books.change(code, [&](MarkedUnit &unit) {
                unit.status = status;
                if (!owner.isEmpty())
                    unit.ownerInn = owner;
            });
            return code;
        }
        void load(const QList<CodeFacts> &facts, TableSource source = TableSource::WB)
        {
            std::vector<GridModel::Row> rows;
            for (const CodeFacts &sale : facts) {
                rows.emplace_back();
                setFacts(rows.back(), codeLayout(TableContent::Sales), sale);
            }
            state.codeTable.load(std::move(rows), codeLayout(TableContent::Sales), source,
                                 "Загружен файл: ", "/отчет.xlsx");
        }

        MarketplaceSales sales{nullptr, exchange};
        QString protocol;
        QString steps; ///< those offered: "К" check, "В" withdrawal
    };

    static CodeFacts sale(const QString &code, const QString &receipt = "77",
                          const QString &operation = "Вывод из оборота")
    {
        CodeFacts facts;
        facts.identifier = code;
        facts.receiptNumber = receipt;
        facts.receiptDate = "01.03.2026";
        facts.price = "7,25";
        facts.operation = operation;
        return facts;
    }

    static CodeFacts on(const QString &day, CodeFacts facts)
    {
        facts.receiptDate = day;
        return facts;
    }

    /// Of the sales that are left.
    static QString receipts(const World &world)
    {
        QStringList numbers;
        for (int row = 0; row < world.state.codeTable.rows(); ++row)
            numbers << factsOf(world.state.codeTable, row).receiptNumber;
        return numbers.join(' ');
    }

private slots:
    void checkLeavesWhatCanBeWithdrawn()
    {
        World world;
        setClock([] { return QDateTime({2026, 3, 5}, {10, 20, 30}); });
        const QString good = world.sold("INTRODUCED");
        const QString withoutReceipt = world.sold("INTRODUCED");
        const QString foreign = world.sold("INTRODUCED", "7707083893");
        const QString gone = world.sold("RETIRED");
        const QString returned = world.sold("INTRODUCED");
        const QString unknown = "0104601234567893215aBcDeF890123";
        const QString cyrillic = "010460123456789321СaBcDeF890123";
        world.load({sale(good), sale(withoutReceipt, " "), sale(foreign), sale(gone), sale(good),
                    sale(returned, "78", "Возврат в оборот"), sale(unknown), sale(cyrillic)});
        QCOMPARE(world.steps, "К");

        world.sales.check();
        setClock({});
        const QString line(31, '=');
        const QStringList expected = {
            "",
            "ПРОТОКОЛ ПРОВЕРКИ И ВЫГРУЗКИ ФАЙЛА ОТ WILDBERRIES",
            "Проверяем файл:           /отчет.xlsx",
            "Количество кодов в файле: 8",
            "",
            "Проверка дублей в таблице...",
            good,
            line,
            "Обнаружено 1 повторов. Все дубли были удалены",
            "",
            "Проверка заполнения номера кассового чека...",
            withoutReceipt,
            line,
            "Не заполнен номер кассового чека для 1 кодов.Они были удалены",
            "",
            "Проверка кодов на наличие кириллицы...",
            line,
            cyrillic,
            line,
            "Обнаружено  1 кодов с кириллицей. Они были удалены",
            "",
            "Проверка статуса кодов...",
            unknown,
            line,
            "Не найдены в ГИС МТ 1 кодов.Они были удалены",
            "",
            "Проверка владельца кодов...",
            foreign,
            line,
            "Не принадлежат владельцу 1 кодов.Они были удалены",
            "",
            "Проверка выбывших кодов...",
            gone,
            returned,
            line,
            "Уже выведены из оборота, списаны или с неверной операцией2 кодов.Они были удалены",
            "",
            "Проверка кодов для вывода...",
            good,
            line,
            "Осталось вывести из оборота 1 кодов",
            ""};
        const QString file = world.folder.filePath("Proverka_WB_05.03.2026_10.20.30.txt");
        QCOMPARE(world.protocol.split('\n'),
                 expected + QStringList("Протокол проверки успешно сохранен в файл " + file));
        QCOMPARE(fromWindows1251(*readWholeFile(file)), expected.join("\r\n") + "\r\n");
        QCOMPARE(world.state.codeTable.rows(), 1);
        QCOMPARE(world.steps, "В");
    }

    /// Codes that the operator was not asked about must not be taken for unknown ones.
    void brokenCheckKeepsTheTable()
    {
        World world;
        world.load({sale(world.sold("INTRODUCED")), sale(world.sold("INTRODUCED"))},
                   TableSource::OZ);
        world.stand.server.answerNext("/api/v3/true-api/cises/info", {500, "{}"});
        const ScriptedDialogs dialogs({{"Ошибка 500", QMessageBox::Ok}});
        world.sales.check();
        QCOMPARE(world.state.codeTable.rows(), 2);
        QCOMPARE(world.steps, "К");
        QVERIFY(world.protocol.contains("Проверка статуса не завершена"));
    }

    /// One receipt is refused, and the line breaks at another: what is missing goes with the next
    /// run, after another check where nobody knows.
    void withdrawalGoesOnWhereItStopped()
    {
        const QString create = "/api/v3/true-api/lk/documents/create";
        World world;
        world.load({sale(world.sold("INTRODUCED"), "1"), sale(world.sold("INTRODUCED"), "2"),
                    sale(world.sold("INTRODUCED"), "3")});
        world.sales.check();
        QCOMPARE(world.steps, "В");

        world.stand.server.answerNext(create, {400, "{\"error_message\":\"Нет чека\"}"});
        world.stand.server.disturbNext(create, PracticeServer::Trouble::None);
        world.stand.server.disturbNext(create, PracticeServer::Trouble::HangUp);
        {
            const ScriptedDialogs dialogs(
                {{"вывести коды из оборота?", QMessageBox::Ok}, {"", QMessageBox::Ok}});
            world.sales.withdraw();
        }
        QCOMPARE(world.steps, "К");
        QVERIFY(world.protocol.contains("Нет чека"));
        QVERIFY(world.protocol.contains("Протокол отправки успешно сохранен"));
        const auto showsResults = [&world] {
            const CodeLayout layout = world.state.codeTable.layout();
            return std::any_of(layout.begin(), layout.end(), [](const CodeColumn &column) {
                return column.title == "Результат";
            });
        };
        QVERIFY(showsResults());

        world.sales.check();
        QVERIFY(!showsResults()); // they would stand beside what has still to be sent
        const int sent = int(world.stand.server.requests(create).size());
        const ScriptedDialogs dialogs(
            {{"1 код, Дистанционная продажа, 01.03.2026, чеков: 1, сумма 7,25", QMessageBox::Ok},
             {"Отправлено документов: 1. Обработано: 1.\r\nПодробности в протоколе.",
              QMessageBox::Ok}});
        const int left = world.state.codeTable.rows();
        world.sales.withdraw();
        QCOMPARE(int(world.stand.server.requests(create).size()), sent + left);
        QCOMPARE(left, 1);
    }

    /// The user signs for what goes out, not for what has gone.
    void onlyWhatGoesOutIsCounted()
    {
        World world;
        const CodeFacts first = sale(world.sold("INTRODUCED"), "1");
        const auto withdraw = [&](const QString &told, const QList<CodeFacts> &sales) {
            world.load(sales);
            world.sales.check();
            const ScriptedDialogs dialogs({{told, QMessageBox::Ok}, {"", QMessageBox::Ok}});
            world.sales.withdraw();
        };
        withdraw("1 код, Дистанционная продажа, 01.03.2026, чеков: 1, сумма 7,25", {first});
        world.stand.books.setStatus(first.identifier, "INTRODUCED"); // he tells it late
        withdraw("2 кода, Дистанционная продажа, 01.03.2026, чеков: 1, сумма 14,50",
                 {first, sale(world.sold("INTRODUCED"), "2"), sale(world.sold("INTRODUCED"), "2")});
    }

    /// Whatever the order of the report, what happened to the goods last counts.
    void returnedGoodsAreNotWithdrawn()
    {
        World world;
        const QString returned = world.sold("INTRODUCED");
        const QString soldAgain = world.sold("INTRODUCED");
        const QString back = "Возврат в оборот";
        world.load({on("01.03.2026", sale(returned)), on("01.03.2026", sale(returned, "78", back)),
                    on("2026-03-03", sale(soldAgain, "80")),
                    on("02.03.2026", sale(soldAgain, "79", back)),
                    on("01.03.2026", sale(soldAgain, "77"))});
        world.sales.check();
        const CodeTable &table = world.state.codeTable;
        QCOMPARE(table.rows(), 1);
        QCOMPARE(factsOf(table, 0).receiptNumber, "80");
        QVERIFY(world.protocol.contains(returned + '\n' + QString(31, '=') +
                                        "\nПроданы и затем возвращены, кодов: 1."));
    }

    /// What a report tells of returns holds for older ones that are loaded later, but not for sales
    /// after it.
    void returnsOfOtherReportsCount()
    {
        World world;
        const QString code = world.sold("INTRODUCED");
        const auto left = [&](const QList<CodeFacts> &report) {
            world.load(report);
            world.sales.check();
            return receipts(world);
        };
        const CodeFacts first = on("01.03.2026", sale(code));
        const CodeFacts back = on("03.03.2026", sale(code, "78", "Возврат в оборот"));
        QCOMPARE(left({first}), "77");
        QCOMPARE(left({back}), "");
        QCOMPARE(left({first}), "");
        QVERIFY2(world.protocol.contains(code + '\n' + QString(31, '=') +
                                         "\nВозвращены по другому отчету, кодов: 1."),
                 qPrintable(world.protocol));
        QCOMPARE(left({on("03.03.2026", sale(code, "76"))}), "");
        QCOMPARE(left({on("2026-03-04", sale(code, "79"))}), "79");
    }

    void returnsCountWhicheverCompanyWorksThen()
    {
        World world;
        const CodeFacts sold = sale(world.sold("INTRODUCED"));
        world.state.participant.setInn("7707083893");
        world.state.session.accept(world.stand.signIn.giveBearerToken("7707083893"));
        world.load({on("03.03.2026", sale(sold.identifier, "78", "Возврат в оборот"))});
        world.sales.check();
        QVERIFY2(world.protocol.contains("Не принадлежат владельцу 1 "),
                 qPrintable(world.protocol));
        world.signIn();
        world.load({sold});
        world.sales.check();
        QCOMPARE(receipts(world), "");

        // An older version has written down for whom it was checked.
        const QString file = world.folder.filePath("Reported_sales.txt");
        QByteArray notes = *readWholeFile(file);
        QVERIFY(writeWholeFile(file, notes.replace("\t.", "\tinn=7707083893\t.")));
        world.load({sold});
        world.sales.check();
        QCOMPARE(receipts(world), "");
    }

    void aReturnThatCantBeNotedStopsTheCheck()
    {
        World world;
        const QString code = world.sold("INTRODUCED");
        world.load({sale(code), sale(code, "78", "Возврат в оборот")});
        FileFaults::begin(FileFaults::Kind::DiskFull, 1);
        {
            const ScriptedDialogs dialogs(
                {{"не хватает места на диске. Контроль остановлен", QMessageBox::Ok}});
            world.sales.check();
        }
        FileFaults::end();
        QCOMPARE(world.state.codeTable.rows(), 2);
        QCOMPARE(world.steps, "К");
    }

    /// Reports tell the day alone, and sales and returns take turns.
    void soldAndReturnedOnOneDay_data()
    {
        QTest::addColumn<QString>("operations"); // the day, and "+" for a sale or "-" for a return
        QTest::addColumn<QString>("withdrawn");  // the number of the operation, or nothing
        QTest::addColumn<QString>("told");
        const QString returned = "Проданы и затем возвращены, кодов: 1.";
        QTest::newRow("returned") << "1+ 1-"
                                  << "" << returned;
        QTest::newRow("in the other order") << "1- 1+"
                                            << "" << returned;
        QTest::newRow("sold again") << "1+ 3- 3+"
                                    << "3"
                                    << "2 повторов";
        QTest::newRow("sold again at once") << "1+ 1- 1+"
                                            << "3"
                                            << "2 повторов";
        QTest::newRow("and returned again") << "1+ 3- 3+ 3-"
                                            << "" << returned;
        QTest::newRow("returned the next day") << "1+ 3- 3+ 4-"
                                               << "" << returned;
    }

    void soldAndReturnedOnOneDay()
    {
        QFETCH(const QString, operations);
        QFETCH(const QString, withdrawn);
        QFETCH(const QString, told);
        World world;
        const QString code = world.sold("INTRODUCED");
        QList<CodeFacts> report;
        for (const QString &operation : operations.split(' '))
            report << on('0' + operation.first(1) + ".03.2026",
                         sale(code, QString::number(report.size() + 1),
                              operation.endsWith('+') ? "Вывод из оборота" : "Возврат в оборот"));
        world.load(report);
        world.sales.check();
        QCOMPARE(receipts(world), withdrawn);
        std::reverse(report.begin(), report.end());
        world.load(report);
        world.sales.check();
        QCOMPARE(receipts(world), withdrawn);
        QVERIFY2(world.protocol.contains(told), qPrintable(world.protocol));
        world.sales.check(); // the returns no longer stand in the table
        QCOMPARE(receipts(world), withdrawn);
    }

    /// Nobody knows then whether the piece was returned from the earlier sale or from this one.
    void aSaleThatOnlyAnotherReportToldMakesItsDayUnclear()
    {
        World world;
        const QString code = world.sold("INTRODUCED");
        world.load({sale(code)});
        world.sales.check();
        {
            const ScriptedDialogs dialogs({{"", QMessageBox::Ok}, {"", QMessageBox::Ok}});
            world.sales.withdraw();
        }
        world.stand.books.setStatus(code, "INTRODUCED");
        world.load({on("03.03.2026", sale(code, "78", "Возврат в оборот")),
                    on("03.03.2026", sale(code, "79"))});
        world.sales.check();
        QCOMPARE(receipts(world), "");
        QVERIFY2(world.protocol.contains(code + '\n' + QString(31, '=') +
                                         "\nПроданы и возвращены в один день после другой"),
                 qPrintable(world.protocol));
    }

    /// Goods that came back after their sale was reported are the user's to return to circulation.
    void whatHasToBeReturnedToCirculationIsNamed()
    {
        World world;
        const QString code = world.sold("INTRODUCED");
        const QString other = world.sold("RETIRED");
        const auto told = [&](const QList<CodeFacts> &report) {
            world.load(report);
            world.sales.check();
            return world.protocol;
        };
        const QString line = '\n' + QString(31, '=') + '\n';
        const CodeFacts back = on("03.03.2026", sale(code, "78", "Возврат в оборот"));
        const CodeFacts again = on("04.03.2026", sale(code, "79"));
        told({sale(code), sale(other)});
        QVERIFY2(world.protocol.contains(other + line + "Уже выведены"),
                 qPrintable(world.protocol));
        const auto withdraw = [&world] {
            const ScriptedDialogs dialogs({{"", QMessageBox::Ok}, {"", QMessageBox::Ok}});
            world.sales.withdraw();
        };
        withdraw();

        const QString toReturn =
            "Возвращены покупателем, верните их в оборот: 1 код. Удалены из таблицы";
        QVERIFY2(told({back}).contains(code + line + toReturn), qPrintable(world.protocol));
        world.stand.monitoring.setProcessing(600'000);
        world.stand.books.setStatus(code, "INTRODUCED"); // the sale's document is not through yet
        QVERIFY2(told({back}).contains("Проверяется" + line + toReturn),
                 qPrintable(world.protocol));
        world.stand.monitoring.setProcessing(0);
        {
            world.stand.server.answerNext("/api/v4/true-api/doc/", {500, "{}"});
            const ScriptedDialogs dialogs({{"возвращенных товаров не завершена", QMessageBox::Ok}});
            told({back});
            QCOMPARE(world.steps, "К");
        }
        QVERIFY2(!told({back}).contains(toReturn), qPrintable(world.protocol));

        world.stand.books.setStatus(code, "RETIRED");
        QVERIFY2(told({again}).contains(code + line +
                                        "Проданы снова по чеку 79, но не возвращены в оборот: 1 "),
                 qPrintable(world.protocol));
        world.stand.books.setStatus(code, "INTRODUCED");
        told({again});
        withdraw();
        QVERIFY2(told({again}).contains(code + line + "Уже выведены"), qPrintable(world.protocol));

        // The return is told once more, after the next sale was reported.
        QVERIFY2(!told({back}).contains("верните"), qPrintable(world.protocol));
        QCOMPARE(receipts(world), "");
        for (const QString &unclear : {code, other}) { // sold on that day, and nobody knows when
            QVERIFY2(told({on("04.03.2026", sale(unclear, "80", "Возврат в оборот"))})
                         .contains("верните их в оборот, если они не проданы снова: 1 "),
                     qPrintable(world.protocol));
        }
    }

    /// The operator may call a status otherwise one day. After a day the user decides.
    void aDocumentWithAnUnknownStatusIsAskedAbout()
    {
        World world;
        const CodeFacts sold = sale(world.sold("INTRODUCED"));
        const auto withdraw = [&](const QList<ScriptedDialogs::Answer> &answers) {
            world.stand.books.setStatus(sold.identifier, "INTRODUCED");
            world.load({sold});
            world.sales.check();
            world.stand.server.answerNext("/api/v4/true-api/doc/", {200, "[{\"status\":\"NEW\"}]"});
            const ScriptedDialogs dialogs(answers);
            world.sales.withdraw();
            return world.stand.server.requests("/api/v3/true-api/lk/documents/create").size();
        };
        const auto yesterday = [] { return QDateTime::currentDateTime().addDays(-1).addSecs(-60); };
        setClock(yesterday);
        world.load({sold});
        world.sales.check();
        {
            const ScriptedDialogs dialogs({{"", QMessageBox::Ok}, {"", QMessageBox::Ok}});
            world.sales.withdraw();
        }
        QCOMPARE(withdraw({{"Уже отправлено ранее: 1", QMessageBox::Ok}}), 1);
        setClock({});
        QCOMPARE(withdraw({{"Отправить их снова?", QMessageBox::Cancel},
                           {"Не отправлено: 1", QMessageBox::Ok}}),
                 1);
        QCOMPARE(withdraw({{"Отправить их снова?", QMessageBox::Ok},
                           {"1 код, Дистанционная продажа", QMessageBox::Ok},
                           {"Отправлено документов: 1", QMessageBox::Ok}}),
                 2);
    }

    void unreadableDatesAndPricesStopTheCheck()
    {
        World world;
        CodeFacts free = sale(world.sold("INTRODUCED"));
        free.price.clear();
        CodeFacts undated = sale(world.sold("INTRODUCED"));
        undated.receiptDate = "45356";
        world.load({sale(world.sold("INTRODUCED")), free, undated});
        const ScriptedDialogs dialogs({{"дату или цену. Кодов: 2.", QMessageBox::Ok}});
        world.sales.check();
        QCOMPARE(world.state.codeTable.rows(), 3);
        QCOMPARE(world.steps, "К");
        QVERIFY(world.protocol.contains(undated.identifier + "   дата \"45356\""));
    }

    void nothingToWithdraw()
    {
        World world;
        world.load({sale(world.sold("INTRODUCED"), "")});
        world.sales.check();
        QVERIFY(world.state.codeTable.isEmpty());
        QCOMPARE(world.steps, "");
        QVERIFY(world.protocol.contains("Кодов для вывода не найдено!!!"));
    }
};

REGISTER_TEST(TestMarketplaceSales)
#include "test_marketplace_sales.moc"
