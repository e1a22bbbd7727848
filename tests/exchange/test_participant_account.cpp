#include "test_registry.h"

#include "operator_exchange.h"
#include "participant_account.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "test_state.h"

namespace
{
}

class TestParticipantAccount : public QObject
{
    Q_OBJECT

private slots:
    void balanceIsShownInRoubles_data()
    {
        QTest::addColumn<qint64>("kopecks");
        QTest::addColumn<QString>("text");
        QTest::newRow("none") << qint64(0) << "Баланс: 0,00 руб.";
        QTest::newRow("kopecks") << qint64(5) << "Баланс: 0.05 руб.";
        QTest::newRow("rouble") << qint64(100) << "Баланс: 1.00 руб.";
        QTest::newRow("more") << qint64(4567) << "Баланс: 45.67 руб.";
        QTest::newRow("debt") << qint64(-5) << "Баланс: -0.05 руб.";
    }
    void balanceIsShownInRoubles()
    {
        QFETCH(const qint64, kopecks);
        QFETCH(const QString, text);
        QCOMPARE(balanceText(kopecks), text);
    }

    void invoiceIsCheckedBeforeItIsAskedFor_data()
    {
        QTest::addColumn<QString>("contractId");
        QTest::addColumn<QString>("email");
        QTest::addColumn<QString>("amount");
        QTest::addColumn<InvoiceField>("field");
        QTest::newRow("right") << "1"
                               << "a.b@c"
                               << "120,00" << InvoiceField::None;
        QTest::newRow("no address") << "1"
                                    << ""
                                    << "120,00" << InvoiceField::Email;
        QTest::newRow("no point") << "1"
                                  << "a@b"
                                  << "120,00" << InvoiceField::Email;
        QTest::newRow("no account") << ""
                                    << "a@b.c"
                                    << "120,00" << InvoiceField::ContractId;
        QTest::newRow("nothing to pay") << "1"
                                        << "a@b.c"
                                        << "0,00" << InvoiceField::Amount;
    }
    void invoiceIsCheckedBeforeItIsAskedFor()
    {
        QFETCH(const QString, contractId);
        QFETCH(const QString, email);
        QFETCH(const QString, amount);
        QFETCH(const InvoiceField, field);
        QCOMPARE(faultOf({contractId, email, amount}).field, field);
    }

    void operatorIsAsked()
    {
        TestState folder;
        const auto state = folder.start();
        PracticeOperator stand;
        stand.server.writeHosts(state->settings);
        OperatorExchange exchange(*state);
        state->participant.setInn(PracticeInn);
        QVERIFY(askBalance(exchange).error.startsWith("Ошибка (401) "));

        state->session.accept(stand.signIn.giveBearerToken(PracticeInn));
        stand.books.setBalance(PracticeInn, 4567);
        const AccountBalance balance = askBalance(exchange);
        QCOMPARE(balance.error, "");
        QCOMPARE(balance.kopecks, 4567);
        QCOMPARE(balance.contractId, MonitoringService::contractId(PracticeInn));
        QVERIFY(stand.server.requests().last().target.endsWith("balance?productGroupId=5"));

        const Invoice invoice{balance.contractId, "a\"b@c.ru", "12,50"};
        const InvoiceOutcome sent = requestInvoice(exchange, invoice);
        QCOMPARE(sent.text, "Счет на сумму 12,50 руб. отправлен на E-Mail a\"b@c.ru");
        QCOMPARE(stand.server.requests().last().body,
                 "{\"contractId\":\"" + balance.contractId.toUtf8() +
                     R"(","sendto":"a\"b@c.ru","amount":"12.50"})");
        QVERIFY(requestInvoice(exchange, {"?", "a@b.c", "12,50"}).text.startsWith("Ошибка (400) "));

        QCOMPARE(askEdoId(exchange).id, "2LT-1100" + PracticeInn);
        stand.monitoring.setEdoId(PracticeInn, "2BM-other");
        QCOMPARE(askEdoId(exchange).id, "");
        QCOMPARE(askEdoId(exchange).error, "");

        const QString unreadable = "Получен непонятный ответ (Честный знак). Повторите позже";
        for (const char *answer : {"<html>Вход в сеть</html>", "[]", R"({"code":7})",
                                   R"({"contractId":"1","balance":"много"})"}) {
            stand.server.answerNext("/", {200, answer});
            QCOMPARE(askBalance(exchange).error, unreadable);
        }
        stand.server.answerNext("/", {200, "<html>Вход в сеть</html>"});
        QCOMPARE(requestInvoice(exchange, invoice).text, unreadable);

        stand.server.disturbNext("/", PracticeServer::Trouble::HangUp, 3);
        const QString away = "Сервер \"Честного знака\" не доступен или отсутствует интернет";
        QCOMPARE(askBalance(exchange).error, away);
        QCOMPARE(askEdoId(exchange).error, away);
        QVERIFY(!requestInvoice(exchange, invoice).answered);
    }
};

REGISTER_TEST(TestParticipantAccount)
#include "test_participant_account.moc"
