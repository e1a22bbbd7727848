#include "code_table.h"
#include "scanned_code.h"
#include "test_registry.h"
#include "typed_codes.h"

class TestScannedCode : public QObject
{
    Q_OBJECT

    static inline const QString first = "0104601234567893215Abcdefghijkl";
    static inline const QString second = "0104601234567893215abcdefghijkl";
    static inline const QString rest = "91EE1092dGVzdA==";
    static inline const QString formatted = "\x1D" + QString("91EE10\x1D") + "92dGVzdA==";
    static inline const QString sscc = "046012345600000015";

    static QString dump(const CodeTable &table)
    {
        QStringList rows;
        for (int row = 0; row < table.rows(); ++row) {
            GridModel::Row cells = table.row(row);
            while (!cells.isEmpty() && cells.last().isEmpty())
                cells.removeLast();
            rows << cells.join('|');
        }
        return rows.join('\n').replace(GS, '^');
    }

private slots:
    void codeIsTakenByTheMode_data()
    {
        QTest::addColumn<QString>("before"); // identifiers
        QTest::addColumn<QString>("scanned");
        QTest::addColumn<ScanRules>("rules");
        QTest::addColumn<QString>("after");
        QTest::addColumn<QString>("notice");

        const QString wrong = "Вы отсканировали EAN, вместо DataMatrix";
        const QString tooShort =
            "Длина кода меньше минимальной (31). Попробуйте отсканировать снова";
        const QString repeated = "Код уже присутствует в таблице, по этому не добавлен";
        const QString firstRow = "1|" + first + "|";
        const ScanRules add;
        const ScanRules task{.taskActive = true};
        const ScanRules ean{.eanAllowed = true};
        const ScanRules serial{.serialScanner = true};
        const ScanRules verify{.mode = ScanMode::Verify};
        const ScanRules remove{.mode = ScanMode::Delete};

        QTest::newRow("into the empty table")
            << ""
            << "\u00E8" + first + rest << add << firstRow + "^91EE10^92dGVzdA=="
            << "";
        QTest::newRow("separators kept")
            << "" << first + formatted << add << firstRow + "^91EE10^92dGVzdA=="
            << "";
        QTest::newRow("short check part") << "" << first + "91EE1" << add << firstRow + "91EE1"
                                          << "";
        QTest::newRow("appended; letter case counts")
            << first << second << add << "1|" + first + "\n2|" + second << "";
        QTest::newRow("repeated") << first << first + rest << add << "1|" + first << repeated;
        QTest::newRow("repeated in a task")
            << first << first << task << "1|" + first + "\n2|" + first << "";
        QTest::newRow("package code") << ""
                                      << "00" + sscc << add << "1|" + sscc << "";
        QTest::newRow("package repeated in a task")
            << sscc << sscc << task << "1|" + sscc << repeated;
        QTest::newRow("package listed with its 00")
            << "00" + sscc << sscc << verify << "1|00" + sscc + "||НАЙДЕН"
            << "";
        QTest::newRow("only markers") << ""
                                      << "\u00E8\x1D" << add << ""
                                      << "";
        QTest::newRow("EAN") << ""
                             << "4601234567893" << add << "" << wrong;
        QTest::newRow("EAN allowed") << ""
                                     << "4601234567893" << ean << "1|4601234567893" << wrong;
        QTest::newRow("short") << "" << first.left(29) << add << "" << tooShort;
        QTest::newRow("short in a task") << ""
                                         << "4601234567893" << task << ""
                                         << "";
        QTest::newRow("29 characters, serial")
            << "" << first.left(29) << serial << "1|" + first.left(29) << "";
        QTest::newRow("phone's greeting") << ""
                                          << "_ACS_CFG_ 7778,warehouse,192.168.1.5" << add << ""
                                          << "К программе подключен Android сканер";
        QTest::newRow("found") << first + "," + second << second + rest << verify
                               << "1|" + first + "\n2|" + second + "||НАЙДЕН"
                               << "";
        QTest::newRow("not found")
            << first << second << verify << "1|" + first
            << "Считанный код не найден в таблице. Попробуйте отсканировать его снова";
        QTest::newRow("deleted") << first + "," + second << first + rest << remove << "1|" + second
                                 << "Код " + first + " удален из таблицы";
        QTest::newRow("nothing to delete") << first << second << remove << "1|" + first
                                           << "Отсканированный код не найден в таблице";
    }
    void codeIsTakenByTheMode()
    {
        QFETCH(QString, before);
        QFETCH(QString, scanned);
        QFETCH(ScanRules, rules);
        QFETCH(QString, after);
        QFETCH(QString, notice);

        CodeTable table;
        for (const QString &identifier : before.split(u',', Qt::SkipEmptyParts))
            table.addRow({QString::number(table.rows() + 1), identifier});
        const ScanOutcome outcome = takeScannedCode(table, scanned, rules);
        QCOMPARE(dump(table), after);
        QCOMPARE(outcome.notices.isEmpty() ? QString() : outcome.notices.first().text, notice);
    }

    /// Column 2 of a package table holds package codes, and column 3 check parts.
    void packageTableLosesNothing()
    {
        CodeTable table;
        table.load({{"1", first, "00" + sscc, rest}}, codeLayout(TableContent::Packages),
                   TableSource::Agregat);
        prepareVerification(table);
        QCOMPARE(takeScannedCode(table, first, {.mode = ScanMode::Verify}).row, 0);
        QCOMPARE(dump(table), "1|" + first + "|00" + sscc + "|" + rest + "||НАЙДЕН");
        QCOMPARE(table.SourceKind(), TableSource::Agregat);
    }

    void codeGoesIntoTheCurrentPackage()
    {
        const QString box = "00" + sscc;
        CodeTable table;
        table.load({{"", "a", box}, {"", "b", box}, {"", "c", "other"}},
                   codeLayout(TableContent::Packages), TableSource::Agregat);
        QCOMPARE(takeScannedCode(table, first, {}, 0).row, 2);
        QCOMPARE(takeScannedCode(table, second + rest, {}).row, 4);
        // The label of a box tells which one is meant; it isn't packed into itself.
        QCOMPARE(takeScannedCode(table, sscc, {}, 4).row, 2);
        QCOMPARE(table.SourceKind(), TableSource::Agregat);
        QCOMPARE(dump(table), "1|a|" + box + "\n2|b|" + box + "\n3|" + first + "|" + box +
                                  "\n4|c|other\n5|" + second + "|other|^91EE10^92dGVzdA==");
        QCOMPARE(table.unsavedRows(), QSet<int>({2, 4}));
        // No code lies in two packages, whatever the phone counts.
        QCOMPARE(takeScannedCode(table, first, {.taskActive = true}, 4).row, -1);
        QCOMPARE(table.rows(), 5);
    }

    void substituteGoesIntoThePackageOfTheDamagedOne()
    {
        CodeTable table;
        table.load({{"", first, "one"}, {"", "b", "two"}}, codeLayout(TableContent::Packages),
                   TableSource::Agregat);
        const ScanOutcome removed = takeScannedCode(table, first, {.mode = ScanMode::Delete}, 1);
        QVERIFY(removed.notices.first().text.endsWith("в упаковку one"));
        takeScannedCode(table, second, {.package = removed.package}, removed.row);
        QCOMPARE(dump(table), "1|b|two\n2|" + second + "|one");

        // Whoever has chosen a package goes on filling it.
        const FilledPackage chosen{{"two", {}}, true};
        const ScanRules remove{.mode = ScanMode::Delete, .package = chosen};
        QCOMPARE(takeScannedCode(table, second, remove).package.code, chosen.code);

        // The last code of all is no exception.
        const ScanOutcome last =
            takeScannedCode(table, "b", {.mode = ScanMode::Delete, .eanAllowed = true});
        QVERIFY(table.isEmpty());
        takeScannedCode(table, first, {.package = last.package});
        QCOMPARE(dump(table), "1|" + first + "|two");
    }

    void labelBeginsANewPackage()
    {
        using enum ScanRules::NewPackage;
        const QString box = "00" + sscc;
        CodeTable table;
        table.load({{"", "a", "one"}}, codeLayout(TableContent::Packages), TableSource::Agregat);
        const ScanOutcome begun = takeScannedCode(table, box, {});
        QCOMPARE(begun.package.code.identifier, box);
        takeScannedCode(table, first, {.package = begun.package}, 0);
        QCOMPARE(dump(table), "1|a|one\n2|" + first + "|" + box);

        // Boxes on a pallet: the label may be that of another box, or of another pallet.
        table.load({{"", "00046012345600000022", "pallet"}}, codeLayout(TableContent::Packages),
                   TableSource::Agregat);
        QVERIFY(takeScannedCode(table, box, {}).isNewPackageUnclear);
        QCOMPARE(table.rows(), 1);
        QCOMPARE(takeScannedCode(table, box, {.newPackage = Begins}).package.code.identifier, box);
        takeScannedCode(table, box, {.newPackage = IsContent});
        QCOMPARE(factsOf(table, 1).package, "pallet");
    }

    void reportsTakeNoOtherCodes()
    {
        CodeTable table;
        CodeFacts sale;
        sale.identifier = first;
        sale.price = "5,00";
        GridModel::Row row;
        setFacts(row, codeLayout(TableContent::Sales), sale);
        table.load({row}, codeLayout(TableContent::Sales), TableSource::WB);
        QCOMPARE(takeScannedCode(table, first + rest, {}).row, 0);
        const ScanOutcome refused = takeScannedCode(table, second + rest, {});
        QVERIFY(refused.notices.first().text.contains("очистите таблицу"));
        QCOMPARE(table.rows(), 1);
        QCOMPARE(factsOf(table, 0).price, "5,00");
        QCOMPARE(table.SourceKind(), TableSource::WB);

        table.clearCodes();
        takeScannedCode(table, second + rest, {});
        QCOMPARE(dump(table), "1|" + second + "|^91EE10^92dGVzdA==");
        QCOMPARE(table.SourceKind(), TableSource::CZ);
    }

    /// What a cash register has sold stands where codes have their check parts and statuses.
    void receiptsLoseNothing()
    {
        CodeTable table;
        table.load({{"", first, "01.02.2024", "17", "5,00", "Шина"}},
                   codeLayout(TableContent::Receipts), TableSource::CZ);
        prepareVerification(table);
        takeScannedCode(table, first, {.mode = ScanMode::Verify});
        takeScannedCode(table, second + rest, {});
        const CodeFacts sold = factsOf(table, 0);
        QCOMPARE(sold.receiptNumber + sold.receiptDate + sold.mark, "1701.02.2024НАЙДЕН");
        const CodeFacts added = factsOf(table, 1);
        QCOMPARE(added.receiptDate, "");
        QVERIFY(added.checkPart.contains("91EE10"));
    }

    void russianKeyboardIsPutRight()
    {
        QCOMPARE(typedInEnglish("0104601234567893215Ф.и,Ж?ю+="), "0104601234567893215A/b?:&.+=");
        QCOMPARE(typedInEnglish("0104601234567893215A.b,/"), "0104601234567893215A.b,/");
        // Caps Lock as well; the fourth is the key of the full stop.
        QCOMPARE(possibleCodes("0104601234567893215фИ1Ю").last(), "0104601234567893215Ab1.");
    }
};

REGISTER_TEST(TestScannedCode)

#include "test_scanned_code.moc"
