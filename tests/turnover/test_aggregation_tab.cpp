#include "aggregation_tab.h"

#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>

class TestAggregationTab : public QObject
{
    Q_OBJECT

    static void loadPackages(ProgramState &state, AggregationTab &tab)
    {
        state.codeTable.load({{"", "code 1", "00123456789012345675"}, {"", "code 2", "group code"}},
                             codeLayout(TableContent::Packages), TableSource::Agregat);
        tab.showAvailability({true, true, TableSource::Agregat});
    }

private slots:
    void fieldsFollowTheChoices_data()
    {
        QTest::addColumn<int>("document");
        QTest::addColumn<int>("package");
        QTest::addColumn<bool>("packageTable");
        QTest::addColumn<QStringList>("shown");
        QTest::newRow("SSCC") << 0 << 1 << false
                              << QStringList{"cbTypeUpak", "edSSCC", "btnSSCCRnd", "sbTsdAgr"};
        QTest::newRow("group package") << 0 << 0 << false << QStringList{"cbTypeUpak", "edSSCC"};
        QTest::newRow("SSCC table")
            << 0 << 1 << true << QStringList{"cbTypeUpak", "edSSCC", "sbTsdAgr", "cbKillAll"};
        QTest::newRow("set table") << 0 << 3 << true << QStringList{"cbTypeUpak", "cbKillAll"};
        QTest::newRow("transformation")
            << 1 << 1 << false << QStringList{"cbATK", "cbTipOperaz", "sbTsdAgr"};
        QTest::newRow("disaggregation")
            << 2 << 1 << false << QStringList{"cbATK", "cbKillAll", "sbTsdAgr"};
    }
    void fieldsFollowTheChoices()
    {
        QFETCH(int, document);
        QFETCH(int, package);
        QFETCH(bool, packageTable);
        QFETCH(QStringList, shown);
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        AggregationTab tab(parts, [] { return false; });
        if (packageTable)
            loadPackages(*state, tab);
        tab.findChild<QComboBox *>("cbTypeUpak")->setCurrentIndex(package);
        tab.findChild<QComboBox *>("cbAgregat")->setCurrentIndex(document);
        for (const QString &name : QStringList{"cbTypeUpak", "edSSCC", "btnSSCCRnd", "sbTsdAgr",
                                               "cbATK", "cbTipOperaz", "cbKillAll"})
            QVERIFY2(tab.findChild<QWidget *>(name)->isVisibleTo(&tab) == shown.contains(name),
                     qPrintable(name));
    }

    void oneDocumentDoesNotBecomeDissolveAll()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        AggregationTab tab(parts, [] { return false; });
        loadPackages(*state, tab);
        auto *all = tab.findChild<QCheckBox *>("cbKillAll");
        all->setChecked(true);
        tab.findChild<QComboBox *>("cbAgregat")->setCurrentIndex(2);
        QVERIFY(!all->isChecked());
    }

    void takesThePackageOfARow()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        AggregationTab tab(parts, [] { return false; });
        auto *package = tab.findChild<QLineEdit *>("edSSCC");
        loadPackages(*state, tab);
        tab.rowChosen(0);
        QCOMPARE(package->text(), "123456789012345675");
        tab.rowChosen(1);
        QCOMPARE(package->text(), "");

        state->codeTable.load({{"", "123456789012345675"}}, codeLayout(TableContent::PackageCodes), TableSource::CZ);
        tab.showAvailability({true, true, TableSource::CZ});
        package->setText("typed");
        tab.rowChosen(0);
        QCOMPARE(tab.findChild<QComboBox *>("cbATK")->currentText(), "123456789012345675");
        QCOMPARE(package->text(), "typed");
    }
};

REGISTER_TEST(TestAggregationTab)
#include "test_aggregation_tab.moc"
