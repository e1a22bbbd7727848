#include "marketplace_files.h"

#include "code_table.h"
#include "marketplace_sheet.h"
#include "sales_report.h"
#include "scripted_dialogs.h"
#include "test_registry.h"
#include "test_state.h"
#include "whole_file.h"

#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

/// Workbooks that marketplaces give to a seller.
class TestSalesReport : public QObject
{
    Q_OBJECT

    static inline const QString code = "0104601234567893215a'b<&\"c45678";

    /// A row of the sheet from its cells: "3=code 7=receipt".
    static QStringList rowOf(int width, const QString &cells)
    {
        QStringList row(width, QString());
        for (const QString &cell : cells.split('|'))
            row[cell.section('=', 0, 0).toInt()] = cell.section('=', 1);
        return row;
    }

    static QString shown(const GridModel::Row &row)
    {
        const CodeFacts sale = factsOf(codeLayout(TableContent::Sales), row);
        return QStringList{sale.receiptNumber, sale.receiptDate, sale.cashRegister, sale.price,
                           sale.operation}
            .join('|');
    }

    static QList<QStringList> act(int rows = 20)
    {
        QList<QStringList> sheet(rows, QStringList(9, "x"));
        sheet[1][0] = "Акт приемки товара № 12";
        sheet[2][0] = "05.03.2026";
        sheet[3][2] = "ИНН 9714053621";
        sheet[9][6] = "КИЗ";
        sheet.last()[6] = code;
        return sheet;
    }

    static Xlsx::Sheet sheet(const QString &name, const QList<QStringList> &rows)
    {
        Xlsx::Sheet result;
        result.name = name;
        result.rows = rows;
        return result;
    }

private slots:
    void columns_data()
    {
        QTest::addColumn<TableSource>("marketplace");
        QTest::addColumn<int>("width");
        QTest::addColumn<QString>("title"); // of the first column
        QTest::addColumn<QString>("cells");
        QTest::addColumn<QString>("sale");

        const QString withdrawal = "Вывод из оборота";
        const auto add = [](const char *name, TableSource marketplace, int width,
                            const QString &cells, const QString &sale, const QString &title = {}) {
            QTest::newRow(name) << marketplace << width << title << cells << sale;
        };
        add("WB, 13 columns", TableSource::WB, 13, "3=%|7=77|8=2024-03-15|1=4500|6=" + withdrawal,
            "77|2024-03-15||4500,00|" + withdrawal);
        add("WB, tasks", TableSource::WB, 10, "2=%|3=77|7=10:20:30 15.03.2024|4=99.5|8=Продажа",
            "77|15.03.2024||99,5|" + withdrawal, "№ задания");
        add("WB, tasks, returned", TableSource::WB, 11, "2=%|3=77|8= Возврат ",
            "77||||Возврат в оборот", "№ задания");
        add("WB, 11 columns", TableSource::WB, 11, "3=%|6=77|7=d|1=7,25|5=o", "77|d||7,25|o");
        add("WB, 9 columns", TableSource::WB, 9, "6=%|2=77|3=d|4=k|7=1|0=o", "77|d|k|1,00|o");
        add("WB, 8 columns", TableSource::WB, 8, "5=%|1=77|2=d|3=k|6=1|0=o", "77|d|k|1,00|o");
        add("WB, 12 columns", TableSource::WB, 12, "1=%|5=77|6=d|7=k|8=1|9=o", "77|d|k|1,00|o");
        add("Ozon, 9 columns", TableSource::OZ, 9, "6=%|2=77|0=d|1=k|8=5",
            "77|d|k|0,00|" + withdrawal);
        add("Ozon, 12 columns", TableSource::OZ, 12, "8=%|3=77|0=d|4=k|2=Продажа",
            "77|d|k|0,00|" + withdrawal);
        add("Ozon, 10 columns", TableSource::OZ, 10, "0=1|1=%|5=77|6=d|7=k|9=Возврат",
            "77|d|k|0,00|Возврат в оборот");
    }

    void columns()
    {
        QFETCH(const TableSource, marketplace);
        QFETCH(const int, width);
        QFETCH(const QString, title);
        QFETCH(const QString, cells);
        QFETCH(const QString, sale);

        // As reports spell codes; what is behind the identifier is the check part.
        const QString written = "(01)04601234567893(21)5a&#39;b<&\\c45678{GS}91EE06";
        const QStringList row = rowOf(width, QString(cells).replace('%', written));
        QStringList titles(width, "x");
        titles[0] = title;
        QList<QStringList> sheet = {titles, row, rowOf(width, "0=Итого")};
        if (marketplace == TableSource::OZ) {
            sheet[0][0] = "Дата";
            sheet.prepend({"Период формирования отчета: март"});
            sheet.append({"", "1", code});
        }
        const std::vector<GridModel::Row> sales = salesOf(marketplace, sheet);
        QCOMPARE(sales.size(), 1);
        QCOMPARE(sales.front().value(CodeTable::Identifier), code);
        QCOMPARE(shown(sales.front()), sale);
    }

    /// The user's remark makes the sheet wider, and some sheets have no titles.
    void contentsTellTheColumns()
    {
        const auto row = [](int width, const QString &operation) {
            return rowOf(width, "0=" + operation + "|2=77|3=15.03.2024|4=k|6=" + code + "|7=99.5");
        };
        QList<QStringList> sheet = {row(9, "Продажа"), row(9, "Возврат")};
        QCOMPARE(salesOf(TableSource::WB, sheet).size(), 2);
        for (int width = 10; width < 16; ++width) {
            sheet[1] = row(width, "Возврат");
            sheet[1].last() = "позвонить покупателю";
            const auto sales = salesOf(TableSource::WB, sheet);
            QCOMPARE(sales.size(), 2);
            QCOMPARE(shown(sales.front()), "77|15.03.2024|k|99,5|Вывод из оборота");
        }
    }

    /// Of what stands above the codes only a sale with a damaged code belongs to the report.
    void headingsAboveTheTitles()
    {
        const QStringList titles = {"№ задания", "x", "Стикер", "№ чека", "Цена",
                                    "x",         "x", "Дата",   "x",      "x"};
        const auto row = [](const QString &written) {
            return rowOf(10, "2=" + written + "|3=77|4=99.5|7=15.03.2024|8=Продажа");
        };
        const QList<QStringList> sheet = {rowOf(10, "0=Отчет о продажах|2=ООО Ромашка"),
                                          rowOf(10, "0=за март|2=ИНН 7700000016"), titles,
                                          row("поврежден"), row(code)};
        const auto sales = salesOf(TableSource::WB, sheet);
        QCOMPARE(sales.size(), 2);
        QCOMPARE(sales.back().value(CodeTable::Identifier), code);
        QCOMPARE(shown(sales.back()), "77|15.03.2024||99,5|Вывод из оборота");
    }

    void codesSpelledAsInXml()
    {
        QCOMPARE(codeInCell("5a&lt;&gt;&amp;&#39;&#34;&amp;lt;"), "5a<>&'\"&lt;");
    }

    /// Reports may name an act or notice, but only those have its table.
    void sheetsThatLookLikeActs()
    {
        QCOMPARE(marketplaceSheet(act()).kind, MarketplaceSheet::Kind::AcceptanceAct);
        QCOMPARE(marketplaceSheet(act(12)).kind, MarketplaceSheet::Kind::Sales);
        QList<QStringList> notice(20, QStringList(9, "x"));
        notice[0][3] = "УВЕДОМЛЕНИЕ О ВЫКУПЕ № 77 от 2024-05-17";
        notice[4][4] = "Сумма выкупа, руб.";
        QCOMPARE(marketplaceSheet(notice).kind, MarketplaceSheet::Kind::Sales);
    }

    void workbooks()
    {
        TestState test;
        const std::unique_ptr<ProgramState> state = test.start();
        const CodeTable &table = state->codeTable;
        const QTemporaryDir folder;
        const QString file = folder.filePath("отчет.xlsx");
        const QList<QStringList> sales = {QStringList(9, "x"), rowOf(9, "6=" + code + "|2=77")};
        QList<QStringList> more = sales + QList<QStringList>{rowOf(9, "6=" + code + "|2=78")};
        more.resize(13);
        more.last() = {"Покупатель ИНН 9714053621"};
        QVERIFY(
            Xlsx::write(file, {sheet("Итог", more), sheet("Продажи", sales), sheet("Акт", act())}));

        MarketplaceFiles files(nullptr, *state);
        const QSignalSpy loaded(&files, &MarketplaceFiles::salesLoaded);
        const QSignalSpy buyers(&files, &MarketplaceFiles::buyerFound);
        const QSignalSpy sheets(&files, &MarketplaceFiles::sheetsOpened);
        const QSignalSpy acts(&files, &MarketplaceFiles::actLoaded);
        const QSignalSpy invoices(&files, &MarketplaceFiles::invoiceOpened);
        const QString invoice = folder.filePath("упд.XML");
        const QString broken = folder.filePath("отчет.txt");
        const QString foreign = folder.filePath("не УПД.xml");
        QVERIFY(writeWholeFile(invoice, "<Файл ВерсФорм='5.03'/>") &&
                writeWholeFile(foreign, "<Файл/>") && writeWholeFile(broken, "текст"));
        const ScriptedDialogs dialogs({{"от Wildberries", QStringList(file)},
                                       {"от OZON", QStringList(invoice)},
                                       {"от OZON", QStringList(foreign)},
                                       {"не корректный xml для УПД", QMessageBox::Ok},
                                       {"от OZON", QStringList(broken)},
                                       {"разобрать отчет от Ozon", QMessageBox::Ok}});
        files.openWildberries();
        QCOMPARE(table.rows(), 2);
        QCOMPARE(table.SourceKind(), TableSource::WB);
        QCOMPARE(table.fileName(), file);
        QCOMPARE(sheets.last().at(0).toStringList(), (QStringList{"Итог", "Продажи", "Акт"}));

        files.takeSheet(1);
        QCOMPARE(table.rows(), 1);
        QCOMPARE(loaded.size(), 2);
        QCOMPARE(buyers.size(), 1); // only the first sheet names one
        QCOMPARE(buyers.first(), (QVariantList{"9714053621", "ООО \"РВБ\""}));
        files.takeSheet(2);
        QCOMPARE(acts.size(), 1);
        QCOMPARE(table.SourceKind(), TableSource::CZ);

        files.openOzon();
        files.openOzon();
        QCOMPARE(invoices.size(), 1); // what can't be read opens no editor
        files.openOzon();
        QCOMPARE(table.rows(), 1);
    }
};

REGISTER_TEST(TestSalesReport)
#include "test_sales_report.moc"
