#include "session.h"

#include "dates.h"
#include "settings.h"
#include "test_registry.h"

#include <QSignalSpy>
#include <QTemporaryDir>

class TestSession : public QObject
{
    Q_OBJECT

private:
    QDateTime m_now;

private slots:
    void init()
    {
        m_now = QDateTime(QDate(2026, 12, 25), QTime(14, 37, 52));
        setClock([this] { return m_now; });
    }
    void cleanup() { setClock({}); }

    void aTokenLivesTenHours()
    {
        const QTemporaryDir folder;
        Settings settings(folder.filePath("Gondavel.ini"));
        Session session(settings);
        QSignalSpy changes(&session, &Session::changed);
        QVERIFY(!session.restore());
        QVERIFY(!session.TokenValid());

        session.accept("abc");
        QCOMPARE(changes.size(), 1);
        QVERIFY(session.TokenValid());
        QCOMPARE(session.TokenGISMTDate(), "26.12.2026 00:37:00");
        QCOMPARE(settings.ReadString("CRPT", "TokenDate"), "26.12.2026 00:37:00");

        Session next(settings);
        m_now = QDateTime(QDate(2026, 12, 26), QTime(0, 36, 59));
        QVERIFY(next.restore());
        QCOMPARE(next.TokenGISMT(), "abc");
        m_now = m_now.addSecs(1);
        QVERIFY(!next.TokenValid());
        QVERIFY(!Session(settings).restore());
    }

    void aDroppedTokenIsGoneFromTheFile()
    {
        const QTemporaryDir folder;
        Settings settings(folder.filePath("Gondavel.ini"));
        Session session(settings);
        session.setAccess("AB12", {});
        session.accept("abc");
        QSignalSpy changes(&session, &Session::changed);
        session.drop();
        session.drop();
        QCOMPARE(changes.size(), 1);
        QCOMPARE(session.TokenGISMT(), "");
        QCOMPARE(settings.ReadSection("CRPT"), QStringList({"ThumbPrint", "MCHdINN"}));
    }

    void anUnreadableExpiryIsPast()
    {
        const QTemporaryDir folder;
        Settings settings(folder.filePath("Gondavel.ini"));
        settings.WriteString("CRPT", "TokenCRPT", "abc");
        settings.WriteString("CRPT", "TokenDate", "soon");
        QVERIFY(!Session(settings).restore());
    }
};

REGISTER_TEST(TestSession)
#include "test_session.moc"
