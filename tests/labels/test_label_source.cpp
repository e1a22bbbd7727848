/*
 * Checks what a LabelSource makes of table rows, a column layout and the label options: texts of
 * variables, symbols, barcodes and the visibility of lines. A test builds a source from sample
 * rows and asks it by row index and by the name of a variable or a template object. Two calls
 * depend on earlier ones: isVisible needs setLayout, because it compares places on the label, and
 * eanFault reports only what a former barcode call met. Answers are optional, so an unknown name
 * differs from an empty text. Column keys and eanColumnFault are tested without a source.
 */
#include "label_source.h"

#include "column_key.h"
#include "label_samples.h"
#include "marking_code.h"
#include "report_template.h"
#include "saved_columns.h"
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

    /// A label whose name of the goods begins so far from the top, as do kind and origin at 10 mm.
    static ReportTemplate label(double nameTop)
    {
        // All three objects are 30 wide and 10 high at the same left edge, so only the top decides
        // whether they overlap. Memo3 covers 10 to 20 and Memo5 covers 15 to 25. A name at 10
        // crosses both, while one at 25 merely touches the lower edge of Memo5.
        ReportBand band;
        const auto add = [&band](const QString &name, const QString &text, double top) {
            ReportObject object;
            object.name = name;
            object.text = text;
            object.place = QRectF(26, top, 30, 10);
            band.objects << object;
        };
        add("Memo3", "[Vid]", 10);
        add("Memo5", "[Prz]", 15);
        add("Memo6", "[Pr3]", nameTop);
        ReportPage page;
        page.bands = {band};
        return {{page}, {}};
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
        // The three parts cut the 27 characters of GTIN and serial number into 16, 9 and 2. The
        // first is therefore the 14 digits of the GTIN with "5A", the next nine characters follow
        // in KMW, and "07" is left for KW.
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
        // In this layout without names, Pr and a number N stand for the cell with index N + 2: Pr3
        // reads cell 5 and Pr55 reads cell 57, the last one filled. Pr56 would be cell 58, which
        // gives an empty text and not an unanswered variable.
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
        // The sample row ends with cell 2, so counting from 3 makes the text of an added cell
        // equal to its index.
        for (int column = 3; column <= 57; ++column)
            row << "col " + QString::number(column);
        LabelSource source({row}, codeLayout(TableContent::Goods), options());
        // The fallback text keeps a missing answer apart from an empty one, as several data rows
        // expect "".
        QTEST(source.value(0, variable).value_or("unanswered"), "value");
        // Page is no variable of the source, so it must come back without a value and not as an
        // empty text.
        QVERIFY(!source.value(0, "Page"));
    }

    void everyVariableOfTheDesignerIsAnswered()
    {
        // The row is shorter than the layout on purpose: a variable whose cell is absent must
        // still get an answer.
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
        // A column without a fact, known by its title alone.
        const CodeLayout text = {{nullptr, "Партия"}};
        const auto &of = codeLayout;
        QTest::newRow("status check") << of(TableContent::Statuses) << 5;
        QTest::newRow("accounting program") << of(TableContent::ProducerCodes) << 3;
        QTest::newRow("acceptance") << layoutWithTitles({"№", "КИ (код идентификации)", "", "",
                                                         "Описание товаров", "EAN-13"})
                                    << 4;
        QTest::newRow("checked sales") << of(TableContent::CheckedSales) << 11;
        QTest::newRow("marketplace's act") << of(TableContent::ShippedCodes) << 5;
        // No column here is known to hold names, so Pr3 falls back to cell 5, the third of the
        // added texts. That is enough to hide the kind as well.
        QTest::newRow("the user's own text") << of(TableContent::Codes) + text + text + text << 5;
        // The name is column 5 of the status layout. Slicing off the first three columns makes it
        // the third of the rest, and these begin at 5 behind three code columns and two texts,
        // hence 7.
        QTest::newRow("behind the file's own")
            << of(TableContent::Codes) + text + text + of(TableContent::Statuses).sliced(3) << 7;
        QTest::newRow("sales") << of(TableContent::Sales) << -1; // a receipt's number is no name
    }
    void namesAreFoundWhereverTheyStand()
    {
        QFETCH(CodeLayout, layout);
        QFETCH(int, column);
        GridModel::Row row = labelRow(7);
        // An added cell holds its own index as text, so the value of Pr3 tells directly which
        // column was chosen.
        while (row.size() < layout.size())
            row << QString::number(row.size());
        LabelSource source({row}, layout, options());
        source.setLayout(label(10));
        QCOMPARE(*source.value(0, "Pr3"), column < 0 ? "" : QString::number(column));
        // With label(10) the name overlaps Memo3, so the kind gives way if a name column was found
        // and stays if there is none.
        QCOMPARE(source.isVisible(0, "Memo3"), column < 0);
    }

    void aCodeThatNoActListsHasTheOperatorsName()
    {
        const CodeLayout &layout = codeLayout(TableContent::ShippedCodes);
        GridModel::Row row = labelRow(7);
        // Resizing adds blank cells up to the width of the layout, so the product name set below
        // is the only name in the row. Its place is looked up by fact, so the test doesn't depend
        // on the order of columns.
        row.resize(layout.size());
        row[columnOf(layout, &CodeFacts::productName)] = "Шина";
        QCOMPARE(*LabelSource({row}, layout, options()).value(0, "Pr3"), "Шина");
    }

    void theNameTakesThePlaceOfOtherLines_data()
    {
        QTest::addColumn<int>("columns");
        QTest::addColumn<double>("nameTop");
        QTest::addColumn<bool>("visible");
        // The name is the sixth column of the status layout, so keeping five cuts it off and
        // keeping six retains it.
        QTest::newRow("no names") << 5 << 10.0 << true;
        QTest::newRow("names") << 6 << 10.0 << false;
        QTest::newRow("names elsewhere on the label") << 6 << 25.0 << true;
    }
    void theNameTakesThePlaceOfOtherLines()
    {
        QFETCH(int, columns);
        QFETCH(double, nameTop);
        // The row has no cell for the name even when the layout has the column. Hiding thus
        // follows from the layout and the places on the label, not from the text of the cell.
        LabelSource source({labelRow(1)}, codeLayout(TableContent::Statuses).first(columns),
                           options());
        source.setLayout(label(nameTop));
        QTEST(source.isVisible(0, "Memo3"), "visible");
        QTEST(source.isVisible(0, "Memo5"), "visible");
    }

    void symbols()
    {
        LabelOptions labels = options();
        const QString code = labelRow(1).at(1);
        // A symbol starts with FNC1, then comes the code and, as long as hasCheckParts is set, the
        // check part from cell 2.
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
        QTest::addColumn<QString>("column");
        QTest::addColumn<QStringList>("texts");
        // The 14-digit GTIN 04601234567893 loses its leading zero to become an EAN-13. Both rows
        // share the GTIN and therefore the barcode.
        QTest::newRow("GTIN") << int(LabelEan::Gtin) << ""
                              << QStringList{"4601234567893", "4601234567893"};
        QTest::newRow("same") << int(LabelEan::SameNumber) << ""
                              << QStringList{"2900000000018", "2900000000018"};
        // New numbers count up in the twelve digits before the check digit. For 290000000002 the
        // weighted sum is 2 + 9*3 + 2*3 = 35, which needs 5 to reach 40, so the second row gets
        // 2900000000025.
        QTest::newRow("new") << int(LabelEan::NewNumbers) << ""
                             << QStringList{"2900000000018", "2900000000025"};
        QTest::newRow("column") << int(LabelEan::TableColumn) << "fact:status"
                                << QStringList{"price 1", "price 2"};
        // A key that matches no column yields empty barcodes, and the fault checked at the end of
        // the test must be reported for it too.
        QTest::newRow("missing column")
            << int(LabelEan::TableColumn) << "fact:barcode" << QStringList{"", ""};
    }
    void barcodes()
    {
        QFETCH(int, source);
        QFETCH(QString, column);
        LabelOptions labels = options();
        labels.ean.source = LabelEan::Source(source);
        labels.ean.column = column;
        // The prices are appended as cell 3, where this layout has the status, so "fact:status"
        // finds them.
        LabelSource two({labelRow(1) << "price 1", labelRow(2) << "price 2"},
                        codeLayout(TableContent::Statuses), labels);
        QTEST((QStringList{*two.barcode(0, "BarCode1"), *two.barcode(1, "BarCode1")}), "texts");
        // Two rows use up the numbers 1 and 2, so 3 is the next free one. The other sources take
        // no numbers and have no next one to offer.
        const QString next = source == LabelEan::NewNumbers ? QString("2900000000032") : "none";
        QCOMPARE(two.nextEan().value_or("none"), next);
        QVERIFY(!two.barcode(0, "BarCode2"));
        // Both data rows with a table column end in a fault: "price 1" is no EAN, and the other
        // column doesn't exist.
        QCOMPARE(two.eanFault().isEmpty(), source != LabelEan::TableColumn);
    }

    void onlyTheColumnThatIsPrintedIsChecked()
    {
        LabelOptions labels = options();
        labels.ean.source = LabelEan::TableColumn;
        labels.ean.column = "title:Штрих-код";
        // A blank column stands between the codes and the barcodes, which is why the rows below
        // get an empty cell before the text.
        const CodeLayout layout =
            codeLayout(TableContent::Codes) + CodeLayout{{}, {nullptr, "Штрих-код"}};
        // The options are captured by reference, so the change of isAnyText further down applies
        // to the calls after it.
        const auto fault = [&](const QString &text, bool isAsked = true) {
            LabelSource source({labelRow(1) << "" << text}, layout, labels);
            if (isAsked)
                source.barcode(0, "BarCode1");
            return source.eanFault();
        };
        QCOMPARE(fault("4601234567893"), "");
        QVERIFY(!fault("7707083893").isEmpty());
        // The right check digit is 7, as 4 + 6*3 + 7 + 8*3 = 53 lacks 7 to 60. The length alone is
        // therefore not enough to pass.
        QVERIFY(fault("4670000000081").contains("4670000000081")); // …087 would be printed
        QCOMPARE(fault("7707083893", false), ""); // the template has no barcode
        labels.ean.isAnyText = true;
        QCOMPARE(fault("7707083893"), "");
    }

    void columnsAreFoundInOtherTables()
    {
        for (int content = 0; content <= int(TableContent::SoldCodes); ++content) {
            const CodeLayout &layout = codeLayout(TableContent(content));
            for (int column = 0; column < layout.size(); ++column) {
                const QString key = columnKey(layout, column);
                // This round trip also demands that keys be unique within a layout: of two columns
                // with one key, only one could be found again.
                QCOMPARE(columnWithKey(layout, key), column);
                QVERIFY2(!layout.at(column).fact || key.startsWith("fact:"),
                         qPrintable(layout.at(column).title)); // else its name is missing
            }
        }
        // A key taken from one table must find the same fact elsewhere, here at 12 in one layout
        // and at 7 in another, or give -1 where the table lacks it.
        const QString inn = columnKey(codeLayout(TableContent::Statuses), 12);
        QCOMPARE(columnWithKey(codeLayout(TableContent::FoundCodes), inn), 7);
        QCOMPARE(columnWithKey(codeLayout(TableContent::Codes), inn), -1);
    }

    void packages_data()
    {
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("barcode");
        // An 18-digit SSCC gets the prefix 00, while a 20-digit one has it already and must not
        // get it twice. Anything that is no SSCC becomes "0".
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
        // The variable shows the code as it stands in the table, whatever was done to it for the
        // barcode.
        QCOMPARE(source.value(0, "SSCC"), code);
    }

    void codesThatNoSymbolHoldsAreNamed()
    {
        GridModel::Row cyrillic = labelRow(12);
        // The two strings look alike, but the second begins with a Cyrillic letter. Retyping it in
        // Latin would leave the code printable and the test without a subject.
        cyrillic[1].replace("Ab", "Аb");
        const LabelSource source({labelRow(11), cyrillic}, codeLayout(TableContent::Codes),
                                 options());
        // The code is named by its number on the label, not by its index in the rows, which would
        // be 1.
        QCOMPARE(source.unprintable(), QStringList("12"));
    }

    void columnForBarcodes_data()
    {
        QTest::addColumn<QStringList>("cells");
        QTest::addColumn<QString>("fault");
        QTest::newRow("13 digits") << QStringList{"4601234567893", "2900000000018"} << "";
        // The text "2" is numeric but too short, and "460123456789X" has 13 characters but a
        // letter, so the two faults are told apart.
        QTest::newRow("row numbers") << QStringList{"4601234567893", "2"} << "не все данные";
        QTest::newRow("letters") << QStringList{"4601234567893", "460123456789X"} << "не числовые";
    }
    void columnForBarcodes()
    {
        QFETCH(QStringList, cells);
        QFETCH(QString, fault);
        const QString found = eanColumnFault(cells);
        // This comparison is needed besides the next one, because any text contains an empty one
        // and an unexpected fault would pass.
        QCOMPARE(found.isEmpty(), fault.isEmpty());
        QVERIFY(found.contains(fault, Qt::CaseInsensitive));
    }
};

// The class with Q_OBJECT is declared in this source and not in a header, so the generated moc
// code has to be included below.
REGISTER_TEST(TestLabelSource)

#include "test_label_source.moc"
