#include "label_source.h"

#include "label_samples.h"
#include "marking_code.h"
#include "test_registry.h"

class TestLabelSource : public QObject
{
    Q_OBJECT

    static LabelOptions options()
    {
        LabelOptions options;
        options.kind = "Шины";
        options.origin = "Произведена в РФ";
        options.inn = "7707083893";
        options.userName = "ООО \"Колесо\"";
        return options;
    }

private slots:
    void variables_data()
    {
        QTest::addColumn<QString>("variable");
        QTest::addColumn<QString>("value");
        QTest::newRow("GTIN") << "GTIN"
                              << "04601234567893";
        QTest::newRow("serial number") << "KM"
                                       << "5Ab/%=&?00007";
        QTest::newRow("three parts, 1") << "GTINW"
                                        << "046012345678935A";
        QTest::newRow("three parts, 2") << "KMW"
                                        << "b/%=&?000";
        QTest::newRow("three parts, 3") << "KW"
                                        << "07";
        QTest::newRow("number") << "Nm"
                                << "7";
        QTest::newRow("kind") << "Vid"
                              << "Шины";
        QTest::newRow("origin, no column") << "Prz"
                                           << "Произведена в РФ";
        QTest::newRow("INN") << "INN"
                             << "7707083893";
        QTest::newRow("user") << "User"
                              << "ООО \"Колесо\"";
        QTest::newRow("no remainder") << "Ost"
                                      << "";
        QTest::newRow("product name") << "Pr3"
                                      << "col 5";
        QTest::newRow("a late column") << "Pr55"
                                       << "col 57";
        QTest::newRow("column that is missing") << "Pr56"
                                                << "";
        QTest::newRow("no column number") << "Pr" << labelRow(7).at(2);
    }
    void variables()
    {
        QFETCH(QString, variable);
        GridModel::Row row = labelRow(7);
        for (int column = 3; column <= 57; ++column)
            row << "col " + QString::number(column);
        LabelSource source({row}, codeLayout(TableContent::Goods), options());
        QTEST(source.value(0, variable).value_or("unanswered"), "value");
        QVERIFY(!source.value(0, "Page"));
    }

    void everyVariableOfTheDesignerIsAnswered()
    {
        LabelSource source({labelRow(7) << "В обороте"}, codeLayout(TableContent::Statuses),
                           options());
        QVERIFY(source.variables().size() > 13); // the status too
        for (const ReportVariable &variable : source.variables())
            QVERIFY2(source.value(0, variable.name), qPrintable(variable.name));
    }

    void namesAreFoundWhereverTheyStand_data()
    {
        QTest::addColumn<CodeLayout>("layout");
        QTest::addColumn<int>("column");
        const CodeLayout text = {{nullptr, "Партия"}};
        const auto &of = codeLayout;
        QTest::newRow("status check") << of(TableContent::Statuses) << 5;
        QTest::newRow("accounting program") << of(TableContent::ProducerCodes) << 3;
        QTest::newRow("acceptance") << layoutWithTitles({"№", "КИ (код идентификации)", "", "",
                                                         "Описание товаров", "EAN-13"},
                                                        TableSource::CZ)
                                    << 4;
        QTest::newRow("checked sales") << of(TableContent::CheckedSales) << 11;
        QTest::newRow("marketplace's act") << of(TableContent::ShippedCodes) << 5;
        QTest::newRow("the user's own text") << of(TableContent::ProducerCodes) + text << 5;
        QTest::newRow("sales") << of(TableContent::Sales) << -1; // a receipt's number is no name
    }
    void namesAreFoundWhereverTheyStand()
    {
        QFETCH(CodeLayout, layout);
        QFETCH(int, column);
        GridModel::Row row = labelRow(7);
        while (row.size() < layout.size())
            row << QString::number(row.size());
        LabelOptions labels = options();
        labels.nameTakesPlace = true;
        LabelSource source({row}, layout, labels);
        QCOMPARE(*source.value(0, "Pr3"), column < 0 ? "" : QString::number(column));
        QCOMPARE(source.isVisible(0, "Memo3"), column < 0);
    }

    void aCodeThatNoActListsHasTheOperatorsName()
    {
        const CodeLayout &layout = codeLayout(TableContent::ShippedCodes);
        GridModel::Row row = labelRow(7);
        row.resize(layout.size());
        row[columnOf(layout, &CodeFacts::productName)] = "Шина";
        QCOMPARE(*LabelSource({row}, layout, options()).value(0, "Pr3"), "Шина");
    }

    void theNameTakesThePlaceOfOtherLines_data()
    {
        QTest::addColumn<int>("columns");
        QTest::addColumn<bool>("isTemplate");
        QTest::addColumn<bool>("visible");
        QTest::newRow("no names") << 5 << false << true;
        QTest::newRow("names") << 6 << false << false;
        QTest::newRow("names in a template") << 6 << true << true;
    }
    void theNameTakesThePlaceOfOtherLines()
    {
        QFETCH(bool, isTemplate);
        QFETCH(int, columns);
        LabelOptions labels = options();
        labels.nameTakesPlace = !isTemplate;
        LabelSource source({labelRow(1)}, codeLayout(TableContent::Statuses).first(columns),
                           labels);
        QTEST(source.isVisible(0, "Memo3"), "visible");
        QTEST(source.isVisible(0, "Memo5"), "visible");
    }

    void symbols()
    {
        LabelOptions labels = options();
        const QString code = labelRow(1).at(1);
        QCOMPARE(LabelSource({labelRow(1)}, codeLayout(TableContent::Codes), labels)
                     .symbol(0, "Picture1"),
                 FNC1 + code + labelRow(1).at(2));
        labels.hasCheckParts = false;
        QCOMPARE(LabelSource({labelRow(1)}, codeLayout(TableContent::Codes), labels)
                     .symbol(0, "Picture1"),
                 FNC1 + code);
        QVERIFY(!LabelSource({labelRow(1)}, codeLayout(TableContent::Codes), labels)
                     .symbol(0, "Picture2"));
    }

    void barcodes_data()
    {
        QTest::addColumn<int>("source");
        QTest::addColumn<int>("column");
        QTest::addColumn<QStringList>("texts");
        QTest::newRow("GTIN") << int(LabelEan::Gtin) << 0
                              << QStringList{"4601234567893", "4601234567893"};
        QTest::newRow("same") << int(LabelEan::SameNumber) << 0
                              << QStringList{"2900000000018", "2900000000018"};
        QTest::newRow("new") << int(LabelEan::NewNumbers) << 0
                             << QStringList{"2900000000018", "2900000000025"};
        QTest::newRow("column") << int(LabelEan::TableColumn) << 3
                                << QStringList{"price 1", "price 2"};
        QTest::newRow("missing column") << int(LabelEan::TableColumn) << 9 << QStringList{"", ""};
        QTest::newRow("no column") << int(LabelEan::TableColumn) << -1 << QStringList{"", ""};
    }
    void barcodes()
    {
        QFETCH(int, source);
        QFETCH(int, column);
        LabelOptions labels = options();
        labels.ean.source = LabelEan::Source(source);
        labels.ean.column = column;
        LabelSource two({labelRow(1) << "price 1", labelRow(2) << "price 2"},
                        codeLayout(TableContent::Statuses), labels);
        QTEST((QStringList{*two.barcode(0, "BarCode1"), *two.barcode(1, "BarCode1")}), "texts");
        const QString next = source == LabelEan::NewNumbers ? QString("2900000000032") : "none";
        QCOMPARE(two.nextEan().value_or("none"), next);
        QVERIFY(!two.barcode(0, "BarCode2"));
    }

    void packages_data()
    {
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("barcode");
        QTest::newRow("18 digits") << "146012345600000013"
                                   << "00146012345600000013";
        QTest::newRow("20 digits") << "00146012345600000013"
                                   << "00146012345600000013";
        QTest::newRow("no SSCC") << "123"
                                 << "0";
    }
    void packages()
    {
        QFETCH(QString, code);
        LabelOptions labels = options();
        labels.ean.source = LabelEan::Sscc;
        LabelSource source({{"1", code, ""}}, codeLayout(TableContent::Codes), labels);
        QTEST(*source.barcode(0, "BarCode1"), "barcode");
        QCOMPARE(source.value(0, "SSCC"), code);
    }

    void codesThatNoSymbolHoldsAreNamed()
    {
        GridModel::Row cyrillic = labelRow(12);
        cyrillic[1].replace("Ab", "Аb");
        const LabelSource source({labelRow(11), cyrillic}, codeLayout(TableContent::Codes),
                                 options());
        QCOMPARE(source.unprintable(), QStringList("12"));
    }

    void columnForBarcodes_data()
    {
        QTest::addColumn<QStringList>("cells");
        QTest::addColumn<QString>("fault");
        QTest::newRow("13 digits") << QStringList{"4601234567893", "2900000000018"} << "";
        QTest::newRow("row numbers") << QStringList{"4601234567893", "2"} << "не все данные";
        QTest::newRow("letters") << QStringList{"4601234567893", "460123456789X"} << "не числовые";
    }
    void columnForBarcodes()
    {
        QFETCH(QStringList, cells);
        QFETCH(QString, fault);
        GridModel table;
        table.replaceRows({{"1", cells.at(0)}, {"2", cells.at(1)}}, 2);
        const QString found = eanColumnFault(table, 1);
        QCOMPARE(found.isEmpty(), fault.isEmpty());
        QVERIFY(found.contains(fault, Qt::CaseInsensitive));
    }
};

REGISTER_TEST(TestLabelSource)

#include "test_label_source.moc"
