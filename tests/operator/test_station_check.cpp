/*
 * Checks that a station connection is proved before its values are stored, and that each failure
 * reaches the operator or a signal. A check completes what is missing, the OMS ID from the profile
 * and the client token from the station sign-in, and then proves the result with a ping. Each test
 * gets a new company with its own practice server under a fixed clock. Results are read from the
 * checked and errorText signals, the stored settings and the requests that the server has
 * recorded.
 */
#include "test_registry.h"

#include "dates.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "station_check.h"

#include <QSignalSpy>

namespace
{
const QString pingPath = "/api/v3/ping";
const QString profilePath = "/api/v3/integration/profile";
const QString stationSignInPath = "/api/v3/true-api/auth/simpleSignIn";
} // namespace

class TestStationCheck : public QObject
{
    Q_OBJECT

    struct World : PracticeCompany {
        World()
        {
            signIn();
            station.setConnectionId(device);
        }

        bool check(CheckedFrom from = CheckedFrom::OperatorForm)
        {
            return checkStation(exchange, nullptr, from);
        }
        QString stored(const QString &key) const { return state.settings.ReadString(inn, key); }

        StationConnection &station = exchange.station();
        QSignalSpy checked{&station, &StationConnection::checked};
        QSignalSpy errors{&station, &StationConnection::errorText};
    };

    std::unique_ptr<World> m_world;

private slots:
    void init()
    {
        // The fixed time makes the token's expiry predictable. It is set before the world is built
        // and lifted only after the world is gone.
        setClock([] { return QDateTime({2026, 12, 31}, {18, 30, 41}); });
        m_world = std::make_unique<World>();
    }
    void cleanup()
    {
        m_world.reset();
        setClock({});
    }

    void missingValuesAreFetchedProvedAndStored()
    {
        const ScriptedDialogs dialogs;
        QVERIFY(m_world->check());
        QCOMPARE(m_world->checked, QList<QVariantList>{{true}});
        QCOMPARE(m_world->stored("OMS_ID"), StationService::omsId(m_world->inn));
        QCOMPARE(m_world->stored("IdConnect"), m_world->device);
        // The expiry lies ten hours after the fixed clock with the seconds dropped: 31.12.2026
        // 18:30:41 gives 01.01.2027 04:30:00.
        QCOMPARE(m_world->stored("TokDate"), "01.01.2027 04:30:00");
        QCOMPARE(m_world->state.settings.ReadSecret(m_world->inn, "Token"),
                 m_world->station.clientToken());

        // What stands is proved by one ping alone.
        m_world->stand.server.forgetRequests();
        QVERIFY(m_world->check());
        QCOMPARE(m_world->stand.server.requests().size(), 1);

        // An expired token is replaced, once.
        m_world->station.setClientToken("expired");
        QVERIFY(m_world->check());
        // Three checks, three signals: renewing the token within a check does not report an extra
        // result.
        QCOMPARE(m_world->checked.size(), 3);
        QVERIFY(m_world->station.clientToken() != "expired");

        // The token of one device proves nothing of another.
        m_world->station.setConnectionId("another device, 36 characters long !");
        m_world->stand.server.forgetRequests();
        QVERIFY(m_world->check());
        QCOMPARE(m_world->stand.server.requests(stationSignInPath).size(), 1);
    }

    /// Codes are also ordered where nobody has set up the exchange.
    void stationSignsInByItself()
    {
        // Session and access are both emptied, so the check has to sign in on its own, and the
        // empty script leaves no room for a dialog.
        m_world->state.session.drop();
        m_world->state.session.setAccess({}, {});
        m_world->station.setOmsId(StationService::omsId(m_world->inn));
        const ScriptedDialogs dialogs;
        QVERIFY(m_world->check());
        QVERIFY(!m_world->exchange.CreateSign("заказ").base64.isEmpty());
    }

    void connectionIdIsAskedFor()
    {
        QSignalSpy wanted(&m_world->station, &StationConnection::connectionIdWanted);
        QSignalSpy doubted(&m_world->station, &StationConnection::connectionIdDoubted);
        m_world->station.setClientToken("a token of before");
        m_world->station.setConnectionId(" ");
        {
            const ScriptedDialogs dialogs(
                {{"Необходимо заполнить идентификатор соединения", QMessageBox::Ok}});
            QVERIFY(!m_world->check());
            QCOMPARE(wanted.size(), 1);
        }
        // The device id has 36 characters; without its last one it has 35, which brings the
        // question. The answer No ends the check before a request goes out.
        m_world->station.setConnectionId(m_world->device.chopped(1));
        {
            const ScriptedDialogs dialogs({{"состоит из 36 символов", QMessageBox::No}});
            QVERIFY(!m_world->check());
            QCOMPARE(doubted.size(), 1);
        }
        QVERIFY(m_world->stand.server.requests().isEmpty());
        const ScriptedDialogs dialogs;
        // The same 35-character id passes without a question when the check comes from another
        // window.
        QVERIFY(m_world->check(CheckedFrom::OtherWindow));
    }

    void failuresAreTold_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<int>("code"); // 0: no answer
        QTest::addColumn<QString>("message");
        QTest::newRow("no answer")
            << profilePath << 0 << "Сервер честного знака не отвечает или отсутствует интернет";
        QTest::newRow("not signed in")
            << profilePath << 401 << "Не удалось получить OMS ID. Настройте связь с ГИС МТ";
        QTest::newRow("no token") << stationSignInPath << 500
                                  << "Не удалось получить динамический токен, попробуйте позже";
    }
    void failuresAreTold()
    {
        QFETCH(const QString, path);
        QFETCH(const int, code);
        QFETCH(const QString, message);
        QSignalSpy signIn(&m_world->station, &StationConnection::signInWanted);
        if (code == 0)
            m_world->stand.server.disturbNext(path, PracticeServer::Trouble::HangUp);
        else
            // After a refused token the program signs in anew and asks once more.
            m_world->stand.server.answerNext(path, {code, "{}"}, code == 401 ? 2 : 1);
        const ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
        QVERIFY(!m_world->check());
        QCOMPARE(signIn.size(), code == 401 ? 1 : 0);
        // The world sets the id on the connection only. It is stored once a check succeeds, so
        // after a failure it reads back empty.
        QCOMPARE(m_world->stored("IdConnect"), "");
    }

    void refusalNamesItsReason_data()
    {
        QTest::addColumn<QByteArray>("answer"); // empty: none comes
        QTest::addColumn<QString>("error");
        // The empty second entry has no fieldError and adds nothing to the description.
        QTest::newRow("field") << QByteArray(
                                      R"({"fieldErrors":[{"fieldError":"Неверный omsId"},{}]})")
                               << "Ошибка проверки (400) Описание: Неверный omsId";
        QTest::newRow("global") << QByteArray(R"({"fieldErrors":[],"globalErrors":["Закрыто"]})")
                                << "Ошибка проверки (400) Описание: Закрыто";
        // With no readable reason in the body, the text of the HTTP status takes its place.
        QTest::newRow("no JSON") << QByteArray("<html>")
                                 << "Ошибка проверки (400) Описание: " + HttpStatusText(400);
        QTest::newRow("nothing") << QByteArray()
                                 << "Сервер честного знака не отвечает или отсутствует интернет";
    }
    void refusalNamesItsReason()
    {
        QFETCH(const QByteArray, answer);
        QFETCH(const QString, error);
        // Either fault covers two pings, so that a repeat within the same check meets it too
        // instead of a normal answer.
        if (answer.isEmpty())
            m_world->stand.server.disturbNext(pingPath, PracticeServer::Trouble::HangUp, 2);
        else
            m_world->stand.server.answerNext(pingPath, {400, answer}, 2);
        const ScriptedDialogs dialogs;
        m_world->check();
        QCOMPARE(m_world->checked, QList<QVariantList>{{false}});
        // The reason travels by signal; the script above is empty because a refused ping opens no
        // message box.
        QCOMPARE(m_world->errors.last().first().toString(), error);
        QCOMPARE(m_world->stored("IdConnect"), "");
    }
};

REGISTER_TEST(TestStationCheck)
#include "test_station_check.moc"
