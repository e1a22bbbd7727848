#include "code_colours.h"

#include "test_registry.h"

class TestCodeColours : public QObject
{
    Q_OBJECT

    static QColor background(const GridModel::Row &row, bool isCompared = false)
    {
        CodeTable table;
        table.load({row}, codeLayout(TableContent::Statuses), TableSource::CZ);
        if (isCompared)
            table.needColumn(&CodeFacts::mark);
        const auto colours = codeRowColours(table, 0);
        return colours ? colours->background : QColor();
    }

private slots:
    void rowColours_data()
    {
        QTest::addColumn<QString>("status");
        QTest::addColumn<QString>("extendedStatus");
        QTest::addColumn<QColor>("background");

        const QColor usual;
        QTest::newRow("none") << ""
                              << "" << usual;
        QTest::newRow("other") << "ЭМИТИРОВАН"
                               << "" << usual;
        QTest::newRow("package") << ""
                                 << "КИТУ" << QColor(236, 226, 254);
        QTest::newRow("package on sale") << "В ОБОРОТЕ"
                                         << "КИТУ" << QColor(204, 255, 204);
        QTest::newRow("applied") << "НАНЕСЕН"
                                 << "" << QColor(255, 255, 170);
        QTest::newRow("wrong") << "ОШИБКА GS"
                               << "" << QColor(255, 0, 0);
        QTest::newRow("awaited") << "В ОБОРОТЕ"
                                 << "Ожидает приемку" << QColor(237, 239, 254);
        QTest::newRow("gone") << "ВЫБЫЛ"
                              << "Ожидает приемку" << QColor(255, 221, 221);
    }

    void letterThatNoSymbolHolds() { QCOMPARE(background({"1", "0104С", ""}), QColor(255, 0, 0)); }

    /// Green are the rows that have been found, whatever their status.
    void comparisonHasTheGreen()
    {
        QCOMPARE(background({"1", "0104", "", "В ОБОРОТЕ"}, true), QColor());
        CodeTable table;
        table.load({{"", "0104", "", "НАЙДЕН"}}, codeLayout(TableContent::Comparison),
                   TableSource::CZ);
        QCOMPARE(codeRowColours(table, 0)->background, QColor(204, 255, 204));
    }

    /// A file's text is not the operator's word.
    void otherColumnsGiveNoColour()
    {
        CodeTable table;
        table.load({{"", "0104"}}, codeLayout(TableContent::Codes), TableSource::CZ);
        table.setText(0, table.addColumns({{nullptr, "Партия"}}), "В ОБОРОТЕ");
        QVERIFY(!codeRowColours(table, 0));
    }

    void rowColours()
    {
        QFETCH(QString, status);
        QFETCH(QString, extendedStatus);
        QTEST(background({"1", "0104", "", status, extendedStatus}), "background");
    }
};

REGISTER_TEST(TestCodeColours)
#include "test_code_colours.moc"
