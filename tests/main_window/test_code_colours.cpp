#include "code_colours.h"

#include "test_registry.h"

class TestCodeColours : public QObject
{
    Q_OBJECT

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

    void letterThatNoSymbolHolds()
    {
        const auto colours = codeRowColours({"1", "0104С", ""});
        QVERIFY(colours && colours->background == QColor(255, 0, 0));
    }

    void rowColours()
    {
        QFETCH(QString, status);
        QFETCH(QString, extendedStatus);
        const auto colours = codeRowColours({"1", "0104", "", status, extendedStatus});
        QTEST(colours ? colours->background : QColor(), "background");
    }
};

REGISTER_TEST(TestCodeColours)
#include "test_code_colours.moc"
