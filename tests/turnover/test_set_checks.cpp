/*
 * Makes sure that a set for which the server gave no usable answer is reported as unanswered, not
 * taken for a single unit.
 */
#include "set_checks.h"

#include "test_registry.h"

#include <QTest>

class TestSetChecks : public QObject
{
    Q_OBJECT

private slots:
    /// "Удалите коды единиц" would cost the user a good set.
    void unansweredSetIsNoUnit_data()
    {
        QTest::addColumn<QByteArray>("element");
        // The elements bring their own comma, so the empty one leaves a valid array with the
        // answer on "A" alone. As "A" is a good set, the fault found comes from "B".
        QTest::newRow("refused") << QByteArray(R"(,{"errorMessage":"Сбой","cisInfo":{"cis":"B"}})");
        QTest::newRow("no description") << QByteArray(R"(,{"errorMessage":"Сбой"})");
        QTest::newRow("left out") << QByteArray();
    }
    void unansweredSetIsNoUnit()
    {
        QFETCH(QByteArray, element);
        const QByteArray ready =
            R"({"cisInfo":{"cis":"A","packageType":"SET","status":"APPLIED"}})";
        const QString found =
            CheckSetCodes({"A", "B"}, parseJson('[' + ready + element + ']').value());
        QVERIFY2(found.contains("Не удалось получить информацию"), qPrintable(found));
    }
};

REGISTER_TEST(TestSetChecks)
#include "test_set_checks.moc"
