#include "code_fitness.h"

#include "code_statuses.h"
#include "code_table.h"
#include "test_registry.h"

#include <QTest>

class TestCodeFitness : public QObject
{
    Q_OBJECT

private slots:
    void questionCountsWhatDoesNotFit_data()
    {
        QTest::addColumn<TurnoverDocument::Type>("type");
        QTest::addColumn<QStringList>("statuses"); ///< of codes in the document
        QTest::addColumn<QString>("told");
        const QString &circulating = CodeStatus::Introduced;
        QTest::newRow("all fit") << TurnoverDocument::LK_RECEIPT
                                 << QStringList{circulating, CodeStatus::IntroducedReturned} << "";
        QTest::newRow("sold already")
            << TurnoverDocument::LK_RECEIPT
            << QStringList{circulating, CodeStatus::Retired, CodeStatus::Retired}
            << "Не подходит статус: 2 кода (ВЫБЫЛ)";
        QTest::newRow("sold, to be returned")
            << TurnoverDocument::LP_RETURN << QStringList{CodeStatus::Retired} << "";
        QTest::newRow("introduced twice")
            << TurnoverDocument::LP_INTRODUCE_GOODS << QStringList{circulating, CodeStatus::Applied}
            << "Не подходит статус: 1 код (В ОБОРОТЕ)";
        QTest::newRow("never asked")
            << TurnoverDocument::LK_RECEIPT << QStringList{"", ""} << "Статус кодов не проверен";
        QTest::newRow("some unknown")
            << TurnoverDocument::LK_REMARK
            << QStringList{CodeStatus::Error, "NEW_WORD", CodeStatus::NotFound}
            << "Не подходит статус: 1 код (НЕ НАЙДЕН). Статус не проверен: 2 кода";
        QTest::newRow("refused as labels")
            << TurnoverDocument::WRITE_OFF
            << QStringList{CodeStatus::WrongLength, CodeStatus::WrongSeparator}
            << "Статус кодов не проверен";
        QTest::newRow("any") << TurnoverDocument::CIS_INFORMATION_CHANGE
                             << QStringList{"", CodeStatus::Retired} << "";
    }
    void questionCountsWhatDoesNotFit()
    {
        QFETCH(TurnoverDocument::Type, type);
        QFETCH(QStringList, statuses);
        std::vector<GridModel::Row> rows;
        QStringList codes;
        const CodeLayout &layout = codeLayout(TableContent::Statuses);
        // One more than the document names.
        for (const QString &status : statuses + QStringList(CodeStatus::WrittenOff)) {
            CodeFacts facts;
            facts.identifier = "code " + QString::number(rows.size());
            facts.status = status;
            codes << facts.identifier;
            setFacts(rows.emplace_back(), layout, facts);
        }
        codes.removeLast();
        CodeTable table;
        table.load(std::move(rows), layout, TableSource::CZ);
        QTEST(codeFitness(table, codes, fittingStatuses(type)).text(), "told");
    }
};

REGISTER_TEST(TestCodeFitness)
#include "test_code_fitness.moc"
