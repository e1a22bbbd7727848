#include "service_failure.h"

#include "http_client.h"
#include "station_orders.h"
#include "test_registry.h"

class TestServiceFailure : public QObject
{
    Q_OBJECT

private slots:
    void tellsWhatHappened_data()
    {
        QTest::addColumn<int>("code");
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QString>("text");
        const auto row = [](const char *name, int code, const QByteArray &answer,
                            const QString &text) { QTest::newRow(name) << code << answer << text; };
        row("silence", 0, "", "Сервер честного знака не отвечает или отсутствует интернет");
        row("message", 400, R"({"error_message":"Нет прав","code":"7"})", "Ошибка (400). Нет прав");
        row("description", 400, R"({"description":"100% занято"})", "Ошибка (400). 100% занято");
        row("lists", 400,
            R"({"fieldErrors":[{"fieldError":"Поле А","fieldName":"a"}],"globalErrors":["Всё"]})",
            "Ошибка (400). Поле А\r\nВсё");
        row("objects", 400, R"({"globalErrors":[{"error":"Всё","errorCode":3}]})",
            "Ошибка (400). Всё");
        row("unknown objects", 404, R"({"globalErrors":[{"errorCode":3}]})",
            "Ошибка (404). Запрашиваемая информация не найдена");
        row("page of a proxy", 503, "<html><body>nginx</body></html>",
            "Ошибка (503). Сервис недоступен, техническое обслуживание\r\nПовторите позже");
        row("page as success", 200, "<html><body>login</body></html>",
            "Получен непонятный ответ (Честный знак). Повторите позже");
    }
    void tellsWhatHappened()
    {
        QFETCH(int, code);
        QFETCH(QByteArray, answer);
        QFETCH(QString, text);
        HttpReply reply;
        reply.code = code;
        reply.body = answer;
        QCOMPARE(failureText(Service::Monitoring, reply), text);
    }

    void stationsRefusalIsNeverJson()
    {
        HttpReply reply;
        reply.code = 404;
        for (const char *answer : {R"({"globalErrors":[{"errorCode":3}]})", "<html></html>", ""}) {
            reply.body = answer;
            QCOMPARE(refusalText(reply), "Запрашиваемая информация не найдена");
        }
        reply.body = "нельзя";
        QCOMPARE(refusalText(reply), "нельзя");
        reply.body = R"({"fieldErrors":[],"description":"Нет заказа"})";
        QCOMPARE(firstRefusal(reply), "Нет заказа");
    }

    void callersWordsStay()
    {
        const FailureWords words{.unanswered = "Нет ответа", .refused = "Отказ %1: %2"};
        HttpReply reply;
        QCOMPARE(failureText(Service::Station, reply, words), "Нет ответа");
        reply.code = 404;
        reply.body = R"({"error_message":"Нет %1"})";
        QCOMPARE(failureText(Service::Station, reply, words), "Отказ 404: Нет %1");
    }
};

REGISTER_TEST(TestServiceFailure)
#include "test_service_failure.moc"
