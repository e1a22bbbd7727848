#include "test_registry.h"

#include "code_questions.h"
#include "code_table.h"
#include "scripted_dialogs.h"

using Answers = QList<QMessageBox::StandardButton>;
Q_DECLARE_METATYPE(Answers)

class TestCodeQuestions : public QObject
{
    Q_OBJECT

private slots:
    void removesRepeats_data()
    {
        QTest::addColumn<QString>("codes");
        QTest::addColumn<Answers>("answers");
        QTest::addColumn<QString>("left");
        QTest::addColumn<int>("count");
        QTest::newRow("no repeats") << "a b A" << Answers{} << "a b A" << 0;
        QTest::newRow("one deleted") << "a b a c" << Answers{QMessageBox::Yes} << "a b c" << 1;
        QTest::newRow("both stay") << "a b a c" << Answers{QMessageBox::No} << "a b a c" << 1;
        QTest::newRow("all at once") << "a b a b a" << Answers{QMessageBox::YesToAll} << "a b" << 3;
        QTest::newRow("cancelled after the first")
            << "a b a b a" << Answers{QMessageBox::Yes, QMessageBox::Cancel} << "a b b a" << 2;
    }
    void removesRepeats()
    {
        QFETCH(QString, codes);
        QFETCH(Answers, answers);
        CodeTable table;
        std::vector<GridModel::Row> rows;
        for (const QString &code : codes.split(' '))
            rows.push_back({"", code, "check"});
        table.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::CZ);
        table.setFirstNumber(1000); // numbers are for the eye, rows are found by their place

        QList<ScriptedDialogs::Answer> script;
        for (const QMessageBox::StandardButton answer : answers)
            script << ScriptedDialogs::Answer("обнаружен идентичный", answer);
        const ScriptedDialogs dialogs(script);
        QTEST(::SortKode(nullptr, table, true), "count");

        QStringList left;
        for (int row = 0; row < table.rows(); ++row)
            left << table.text(row, CodeTable::Identifier);
        QTEST(left.join(' '), "left");
    }

    /// They would take the place of what its withdrawal needs.
    void onlyACheckedReportRefusesProducts()
    {
        CodeTable table;
        table.load({{"", "a"}}, codeLayout(TableContent::Sales), TableSource::WB);
        QVERIFY(canTakeProducts(nullptr, table));
        table.load({{"", "a"}}, codeLayout(TableContent::CheckedSales), TableSource::WB);
        const ScriptedDialogs dialogs({{"отчет маркетплейса", QMessageBox::Ok}});
        QVERIFY(!canTakeProducts(nullptr, table));
    }
};

REGISTER_TEST(TestCodeQuestions)
#include "test_code_questions.moc"
