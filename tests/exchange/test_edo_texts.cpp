#include "edo_texts.h"

#include "test_registry.h"

#include <QTest>

class TestEdoTexts : public QObject
{
    Q_OBJECT

private slots:
    void typesAndStatuses()
    {
        QCOMPARE(EDO_TipDok(-10000), "Акт сверки взаимных расчетов");
        QCOMPARE(EDO_TipDok(503), "Неизвестный документ");
        // Some statuses differ by direction, some are the same, and some have one direction only.
        QCOMPARE(EDO_StatusDokInput(5), "Отклонен");
        QCOMPARE(EDO_StatusDokOutput(5), "Подписан с расхождениями");
        QCOMPARE(EDO_StatusDokOutput(4), "Подписан");
        QCOMPARE(EDO_StatusDokInput(9), "Неизвестный статус");
        QCOMPARE(EDO_StatusDokOutput(9), "Ошибка в подписи");
        QCOMPARE(EDO_StatusDokOutput(6), "Неизвестный статус");
    }
};

REGISTER_TEST(TestEdoTexts)
#include "test_edo_texts.moc"
