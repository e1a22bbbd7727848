#include "participant.h"

#include "cades_signer.h"
#include "company_record.h"
#include "program_state.h"
#include "test_registry.h"
#include "test_state.h"

#include <QSignalSpy>

namespace
{
const QString alpha = "7700000016";
const QString beta = "7707083893";
} // namespace

class TestParticipant : public QObject
{
    Q_OBJECT

private slots:
    void eachCompanyComesBackWithWhatIsItsOwn()
    {
        TestState test;
        {
            const auto state = test.start();
            QSignalSpy others(&state->participant, &Participant::anotherCompany);
            state->participant.setUserName("Альфа"); // typed before the INN
            state->participant.setInn(alpha);
            state->session.setAccess("AA", {});
            state->session.accept("token of alpha");
            state->participant.setPerson("Иванова");
            for (const QChar digit : beta)
                state->participant.setInn(state->participant.inn().size() == 10
                                              ? QString(digit)
                                              : state->participant.inn() + digit);
            QCOMPARE(others.size(), 2);
            QCOMPARE(others.last().first().toString(), alpha);

            QCOMPARE(state->participant.userName(), "");
            QCOMPARE(state->participant.person(), "");
            QCOMPARE(state->session.thumbprint(), "");
            QVERIFY(!state->session.TokenValid());
            // A sign-in that has begun in the other company's time changes nothing here.
            state->session.accept("newer token of alpha", alpha);
            QVERIFY(!state->session.TokenValid());
            state->session.setAccess("BB", "7728168971");
            state->participant.setUserName("Бета");
            QCOMPARE(state->settings.ReadString("CRPT", "ThumbPrint"), "BB");
        }
        const auto state = test.start();
        QCOMPARE(state->participant.inn(), beta);
        QCOMPARE(state->session.organisationInn(), "7728168971");
        state->participant.setInn(alpha);
        QCOMPARE(state->participant.userName(), "Альфа");
        QCOMPARE(state->participant.person(), "Иванова");
        QCOMPARE(state->session.TokenGISMT(), "newer token of alpha");
        QCOMPARE(state->session.thumbprint(), "AA");
        // An older version starts as this company, too.
        QCOMPARE(state->settings.ReadString("CRPT", "ThumbPrint"), "AA");
        QCOMPARE(state->settings.ReadString("CRPT", "MCHdINN"), "");
        QCOMPARE(state->settings.ReadSecret("CRPT", "TokenCRPT"), "newer token of alpha");
        QCOMPARE(state->settings.ReadString("Ovner", "User"), "Альфа");
    }

    void olderSettingsGoToTheirCompany_data()
    {
        QTest::addColumn<QString>("organisation");
        QTest::addColumn<QString>("certificateInn");
        QTest::addColumn<QString>("signedIn");
        QTest::newRow("a single company") << "" << alpha << alpha;
        QTest::newRow("a certificate without an INN") << ""
                                                      << "" << alpha;
        QTest::newRow("another INN was typed since") << "" << beta << beta;
        QTest::newRow("a power of attorney") << beta << "770000000000" << beta;
    }
    void olderSettingsGoToTheirCompany()
    {
        QFETCH(const QString, organisation);
        QFETCH(const QString, certificateInn);
        QFETCH(const QString, signedIn);
        TestState test;
        {
            Settings settings(test.folder.filePath("Gondavel.ini"));
            settings.WriteString("Ovner", "INN", alpha);
            settings.WriteString("Ovner", "User", "Шины на Ленина");
            settings.WriteString(alpha, "short_name", "ООО \"Альфа\"");
            settings.WriteString("CRPT", "ThumbPrint", "AA");
            settings.WriteString("CRPT", "MCHdINN", organisation);
        }
        const auto state = test.start();
        settleOldSignIn(state->settings, alpha, certificateInn);
        QCOMPARE(readCompany(state->settings, signedIn, CompanyFact::Certificate), "AA");
        const QString other = signedIn == alpha ? beta : alpha;
        QCOMPARE(readCompany(state->settings, other, CompanyFact::Certificate), "");
        QCOMPARE(state->participant.inn(), alpha);
        if (signedIn == alpha)
            QCOMPARE(state->participant.userName(), "Шины на Ленина");
        // Once: afterwards the certificate that has signed in counts, whatever INN it bears.
        state->session.setAccess("CC", {});
        QVERIFY(!settleOldSignIn(state->settings, alpha, beta));
    }

    void aSignInWithoutAnInnBelongsToTheFirstOneTyped()
    {
        TestState test;
        const auto state = test.start();
        state->session.setAccess("AA", {});
        state->session.accept("token");
        state->participant.setInn(alpha);
        QCOMPARE(state->session.TokenGISMT(), "token");
        state->participant.setInn(beta);
        QCOMPARE(state->session.TokenGISMT(), "");
    }
};

REGISTER_TEST(TestParticipant)
#include "test_participant.moc"
