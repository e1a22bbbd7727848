#include "code_download.h"
#include "download_outcome.h"
#include "test_registry.h"

class TestDownloadOutcome : public QObject
{
    Q_OBJECT

private slots:
    void claimsSuccessOnlyWhenAllIsSaved()
    {
        DownloadReport report;
        report.files = {"/k/1.csv", "/k/2.csv"};
        QCOMPARE(outcomeOf(report).text, "Все заказы успешно сохранены\r\n"
                                         "Всего создано файлов 2 шт.\r\n\r\n"
                                         "Вы хотите продолжить работу с кодами?");
        report.failures << DownloadReport::Failure{"046", "нет\r\nместа"};
        QCOMPARE(outcomeOf(report).text, "Всего создано файлов 2 шт.\r\n\r\n"
                                         "Не получены подзаказы:\r\n046: нет места\r\n\r\n"
                                         "Вы хотите продолжить работу с кодами?");
        report.shortfalls << DownloadReport::Shortfall{0, "047", 12000, 30000};
        QVERIFY(outcomeOf(report).text.contains("ГТИН 047: 12000 из 30000"));
        report.shortfalls.clear();
        report.files.clear();
        QVERIFY(outcomeOf(report).kind == DownloadOutcome::Kind::Message);
        QVERIFY(outcomeOf(report).text.startsWith("Не удалось получить ни одного заказа"));
    }
};

REGISTER_TEST(TestDownloadOutcome)
#include "test_download_outcome.moc"
