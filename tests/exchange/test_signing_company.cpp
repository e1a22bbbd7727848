#include "test_registry.h"

#include "certificate_list.h"
#include "practice_company.h"

namespace
{
const QString employee = "500100732259";
const QString typed = "7707083893";
const QByteArray document = "документ";
} // namespace

/// Only the certificate signs that has signed in for the company whose INN the document bears.
class TestSigningCompany : public QObject
{
    Q_OBJECT

private slots:
    void anotherInnIsNotSignedFor()
    {
        PracticeCompany company;
        company.signIn();
        QVERIFY(!company.exchange.CreateSign(document).base64.isEmpty());

        company.state.participant.setInn("770708"); // the user hasn't come to its end
        const QString fault = "Сертификат «ООО \"Учебные шины\"» не подходит для ИНН 770708";
        QCOMPARE(company.exchange.CreateSign(document).error, fault);
        HttpRequest order;
        QCOMPARE(company.exchange.signBody(order), fault);
        QVERIFY(order.headers.isEmpty());

        company.state.participant.setInn(typed); // which has never signed in
        QVERIFY(company.exchange.CreateSign(document).base64.isEmpty());
        company.state.participant.setInn(company.inn);
        QVERIFY(!company.exchange.CreateSign(document).base64.isEmpty());
    }

    void whatAnOlderVersionLeftSignsForItsOwnCompany_data()
    {
        QTest::addColumn<QString>("organisation"); // of a power of attorney
        QTest::addColumn<bool>("signs");
        QTest::newRow("another INN was typed beside the sign-in") << "" << false;
        QTest::newRow("power of attorney") << typed << true;
    }
    void whatAnOlderVersionLeftSignsForItsOwnCompany()
    {
        QFETCH(const QString, organisation);
        QFETCH(const bool, signs);
        PracticeCompany keys;
        const QTemporaryDir folder;
        {
            Settings settings(folder.filePath("Gondavel.ini"));
            settings.WriteString("Ovner", "INN", typed);
            settings.WriteString("CRPT", "ThumbPrint",
                                 keys.signer.certificates().value(0).thumbprint);
            settings.WriteString("CRPT", "MCHdINN", organisation);
        }
        ProgramState state(ProgramFolder(folder.path()), keys.signer);
        OperatorExchange exchange(state);
        const Signature signature = exchange.CreateSign(document);
        QCOMPARE(!signature.base64.isEmpty(), signs);
        QCOMPARE(signature.error,
                 signs ? QString()
                       : "Сертификат «ООО \"Учебные шины\"» не подходит для ИНН " + typed);
        state.participant.setInn(PracticeInn);
        QCOMPARE(!exchange.CreateSign(document).base64.isEmpty(), !signs);
    }

    void certificateIsProposedForTheCompany_data()
    {
        QTest::addColumn<QString>("stored");
        QTest::addColumn<QString>("inn");
        QTest::addColumn<QString>("proposed");
        QTest::newRow("has signed in last") << "alpha" << typed << "alpha";
        QTest::newRow("has ended since") << "ended" << typed << "beta";
        QTest::newRow("bears the INN") << "" << PracticeInn << "alpha";
        QTest::newRow("an employee's") << ""
                                       << "7728168971"
                                       << "employee";
        QTest::newRow("no company yet") << ""
                                        << ""
                                        << "trader";
    }
    void certificateIsProposedForTheCompany()
    {
        QFETCH(const QString, stored);
        QFETCH(const QString, inn);
        QFETCH(const QString, proposed);
        const QDateTime later = QDateTime::currentDateTime().addDays(1);
        QList<Certificate> certificates = {
            {"ended", "CN=Бета, ИНН ЮЛ=" + typed, "0", later.addDays(-2)},
            {"trader", "CN=ИП, ОГРНИП=304500116000157, ИНН=500100732259", "1", later},
            {"employee", "CN=Иванов, ИНН=" + employee, "2", later},
            {"alpha", "CN=Альфа, ИНН ЮЛ=" + PracticeInn + ", ИНН=" + employee, "3", later},
            {"beta", "CN=Бета, ИНН ЮЛ=" + typed, "4", later}};
        const CertificateList list = listCertificates(certificates, stored, inn);
        QCOMPARE(list.entries.value(list.selected).thumbprint, proposed);

        // Another company's never is.
        certificates.removeIf(
            [](const Certificate &certificate) { return certificate.thumbprint == "employee"; });
        QCOMPARE(listCertificates(certificates, {}, "7728168971").selected, -1);
    }
};

REGISTER_TEST(TestSigningCompany)
#include "test_signing_company.moc"
