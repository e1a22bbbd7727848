/*
 * Feeds small semicolon-separated texts to the code that adds extra label columns to a table of
 * codes, and checks where each value lands. One test calls addLabelFields directly; the other
 * writes a file and goes through openLabelFields, where a count of lines that differs from the
 * count of codes leads to a question.
 */
#include "product_columns.h"

#include "scripted_dialogs.h"
#include "test_registry.h"
#include "test_state.h"
#include "whole_file.h"

class TestLabelFields : public QObject
{
    Q_OBJECT

private slots:
    void aCorrectedFileReplacesWhatItGaveBefore()
    {
        TestState world;
        const auto state = world.start();
        CodeTable &table = state->codeTable;
        table.load({{"", "a"}, {"", "b"}}, codeLayout(TableContent::Codes), TableSource::CZ);
        addLabelFields(table, "Партия;Дата\r\n1;01.02\r\n2;02.02\r\n");
        // Columns are matched by title, not by place: "Партия" stays column 3 and "Дата" column 4,
        // and only "Смена" is new, which makes 3 + 3 = 6. The file has a single line, so the "2"
        // that row 1 had in column 3 must go.
        addLabelFields(table, "Дата;Смена;Партия\r\n;первая;7\r\n");
        QCOMPARE(table.columns(), 6);
        QCOMPARE(table.row(0), GridModel::Row({"1", "a", "", "7", "", "первая"}));
        QCOMPARE(table.text(1, 3), "");
    }

    void anotherNumberOfLinesIsAskedAbout_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<bool>("isAsked");
        QTest::newRow("as many") << QByteArray("A\r\n1\r\n2") << false;
        // Lines with nothing but separators count as empty, and empty ones at the end are left
        // out, so this is still two lines for two codes.
        QTest::newRow("empty ones at the end")
            << QByteArray("A;B\r\n1;1\r\n2;2\r\n;\r\n\r\n") << false;
        QTest::newRow("fewer") << QByteArray("A\r\n1\r\n") << true;
        // Dropping the empty line would move "2" to the wrong code, so it counts: three lines for
        // two codes.
        QTest::newRow("an empty one between") << QByteArray("A\r\n1\r\n\r\n2\r\n") << true;
    }
    void anotherNumberOfLinesIsAskedAbout()
    {
        QFETCH(QByteArray, file);
        QFETCH(bool, isAsked);
        TestState world;
        const auto state = world.start();
        state->codeTable.load({{"", "a"}, {"", "b"}}, codeLayout(TableContent::Codes),
                              TableSource::CZ);
        const QString path = world.folder.filePath("реквизиты.csv");
        QVERIFY(writeWholeFile(path, file));
        QList<ScriptedDialogs::Answer> answers = {{"дополнительными", QStringList(path)}};
        if (isAsked)
            answers << ScriptedDialogs::Answer("кодов в таблице: 2", QMessageBox::Cancel);
        const ScriptedDialogs dialogs(answers);
        openLabelFields(nullptr, *state);
        // Cancel must leave the table with its three own columns.
        QCOMPARE(state->codeTable.columns() > 3, !isAsked);
    }
};

REGISTER_TEST(TestLabelFields)
#include "test_label_fields.moc"
