#include "date_typing.h"

#include "test_registry.h"

#include <QDateEdit>
#include <QTest>

class TestDateTyping : public QObject
{
    Q_OBJECT

private slots:
    void typedDateReplacesTheOldOne();
};

void TestDateTyping::typedDateReplacesTheOldOne()
{
    const DateTyping typing;
    QDateEdit field(QDate(2026, 12, 26));
    field.setDisplayFormat("dd.MM.yyyy");
    field.show();
    QVERIFY(QTest::qWaitForWindowActive(&field));
    field.setFocus();
    QTest::keyClick(&field, Qt::Key_A, Qt::ControlModifier);
    QTest::keyClicks(&field, "05.11.2025");
    QCOMPARE(field.date(), QDate(2025, 11, 5));
    QTest::keyClick(&field, Qt::Key_Home);
    QTest::keyClicks(&field, "17");
    QCOMPARE(field.date(), QDate(2025, 11, 17));
}

REGISTER_TEST(TestDateTyping)
#include "test_date_typing.moc"
