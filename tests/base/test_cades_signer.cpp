#include "test_registry.h"

#include "activity.h"
#include "cades_signer.h"
#include "certificate_subject.h"
#include "dates.h"
#include "practice_certificate.h"
#include "signature_check.h"

#include <QProcess>

#include <openssl/ssl.h>

namespace
{
const QString passPhrase = "пароль";

bool openssl(const QStringList &arguments)
{
    return QProcess::execute("openssl", arguments) == 0;
}

bool makePkcs12(const QString &pem, const QString &pkcs12, const QStringList &options = {})
{
    return openssl(QStringList{"pkcs12", "-engine", "gost", "-export", "-in", pem, "-out", pkcs12,
                               "-passout", "pass:" + passPhrase} +
                   options);
}

/// Answers with these texts one after the other, then declines.
struct Answers {
    QStringList texts;
    QStringList asked;

    AskPassPhrase ask()
    {
        return [this](const QString &fileName, bool wasWrong) -> std::optional<QString> {
            asked += wasWrong ? fileName + " again" : fileName;
            if (texts.isEmpty())
                return std::nullopt;
            return texts.takeFirst();
        };
    }
};

QByteArrayList tlsCiphers()
{
    QByteArrayList names;
    SSL_CTX *context = SSL_CTX_new(TLS_client_method());
    STACK_OF(SSL_CIPHER) *ciphers = SSL_CTX_get_ciphers(context);
    for (int i = 0; i < sk_SSL_CIPHER_num(ciphers); ++i)
        names += SSL_CIPHER_get_name(sk_SSL_CIPHER_value(ciphers, i));
    SSL_CTX_free(context);
    return names;
}
} // namespace

class TestCadesSigner : public QObject
{
    Q_OBJECT

    QTemporaryDir m_made;
    QString m_gost;
    QString m_rsa;

private slots:
    void initTestCase()
    {
        m_gost = makePracticeCertificate({m_made.path()});
        m_rsa = makePracticeCertificate({"--rsa", m_made.path(), "ООО Колесо", "7700000023"});
        QVERIFY(!m_gost.isEmpty() && !m_rsa.isEmpty());
    }

    // Stands first: once loaded, the engine stays in the process.
    void saysWhichPackageIsMissing()
    {
        const QTemporaryDir noEngines;
        qputenv("OPENSSL_ENGINES", noEngines.path().toUtf8());
        CadesSigner signer(m_made.path(), Answers().ask());
        const QList<Certificate> certificates = signer.certificates();
        QCOMPARE(certificates.size(), 2);
        for (const Certificate &certificate : certificates) {
            const bool isGost = certificate.subjectName.contains("Учебные шины");
            const Signature signature =
                signer.sign("data", certificate.thumbprint, Signer::Kind::Attached);
            QCOMPARE(signature.base64.isEmpty(), isGost);
            QCOMPARE(signature.error.contains("libengine-gost-openssl"), isGost);
        }
        QVERIFY(!signer.problem().isEmpty());
        qunsetenv("OPENSSL_ENGINES");
        QCOMPARE(signer.problem(), "");
    }

    void signs_data()
    {
        QTest::addColumn<QString>("pem");
        QTest::addColumn<QString>("form");
        QTest::addColumn<bool>("attached");
        for (const QString &form :
             QStringList{"PEM", "key beside", "PKCS#12", "old PKCS#12", "GOST PKCS#12"}) {
            for (const bool gost : {true, false}) {
                for (const bool attached : {true, false}) {
                    QTest::addRow("%s, %s, %s", gost ? "GOST" : "RSA", qPrintable(form),
                                  attached ? "attached" : "detached")
                        << (gost ? m_gost : m_rsa) << form << attached;
                }
            }
        }
    }
    void signs()
    {
        QFETCH(QString, pem);
        QFETCH(QString, form);
        QFETCH(bool, attached);
        const QTemporaryDir folder;
        if (form == "PEM") {
            QVERIFY(QFile::copy(pem, folder.filePath("both.pem")));
        } else if (form == "key beside") {
            QVERIFY(openssl({"x509", "-in", pem, "-out", folder.filePath("user.crt")}));
            QVERIFY(openssl({"pkey", "-engine", "gost", "-in", pem, "-aes256", "-passout",
                             "pass:" + passPhrase, "-out", folder.filePath("user.key")}));
        } else {
            const QStringList options = form == "old PKCS#12" ? QStringList{"-legacy"}
                                        : form == "GOST PKCS#12"
                                            ? QStringList{"-keypbe", "gost89",  "-certpbe",
                                                          "gost89",  "-macalg", "md_gost12_512"}
                                            : QStringList();
            QVERIFY(makePkcs12(pem, folder.filePath("user.PFX"), options));
        }

        Answers answers{{"не тот", passPhrase}, {}};
        CadesSigner signer(folder.path(), answers.ask());
        const QList<Certificate> certificates = signer.certificates();
        QCOMPARE(certificates.size(), 1);
        const QByteArray data("{\"имя\":\"\0\x1d\"}\n\r\n", 17);
        const Signature signature =
            signer.sign(data, certificates[0].thumbprint,
                        attached ? Signer::Kind::Attached : Signer::Kind::Detached);
        QCOMPARE(signature.error, "");
        QCOMPARE(answers.asked.size(), form == "PEM" ? 0 : 2); // remembered after that

        const CheckedSignature checked =
            attached ? checkAttached(signature.base64) : checkDetached(signature.base64, data);
        QCOMPARE(checked.fault, "");
        QCOMPARE(checked.content, data);
        QCOMPARE(checked.inn, certificateOwner(certificates[0].subjectName).inn);
        if (!attached) {
            QVERIFY(!checkDetached(signature.base64, data + ' ').fault.isEmpty());
            QVERIFY(!checkAttached(signature.base64).fault.isEmpty());
        }
    }

    void describesCertificates()
    {
        QProcess x509;
        x509.start("openssl", {"x509", "-in", m_gost, "-noout", "-fingerprint", "-serial"});
        QVERIFY(x509.waitForFinished());
        const QString expected =
            QString::fromLatin1(x509.readAllStandardOutput()).remove(u':').toUpper();

        const Certificate certificate =
            CadesSigner(m_made.path(), Answers().ask()).certificates().value(0);
        QCOMPARE(expected, "SHA1 FINGERPRINT=" + certificate.thumbprint +
                               "\nSERIAL=" + certificate.serialNumber + '\n');
        QCOMPARE(certificate.subjectName, "CN=\"ООО \"\"Учебные шины\"\"\", SN=Иванова, "
                                          "G=Анна Петровна, ИНН ЮЛ=7700000016, C=RU");
        constexpr double day = 24 * 60 * 60;
        QCOMPARE(qRound(double(now().secsTo(certificate.validTo)) / day), 365);

        const CertificateOwner owner = certificateOwner(certificate.subjectName);
        QCOMPARE(owner.name, "ООО \"Учебные шины\"");
        QCOMPARE(owner.person, "Иванова Анна Петровна");
        QCOMPARE(owner.inn, "7700000016");
    }

    void readsOwner_data()
    {
        QTest::addColumn<QString>("subject");
        QTest::addColumn<QString>("name");
        QTest::addColumn<QString>("inn");
        QTest::newRow("company before person")
            << "INN=770000000082, CN=\"А, Б\", OID.1.2.643.100.4=7700000016"
            << "А"
            << "7700000016";
        QTest::newRow("filled up") << "ИНН=007700000016, CN=\"\"\"А\"\" Б\""
                                   << "\"А\" Б"
                                   << "7700000016";
        QTest::newRow("person") << "CN=Б, INN=770000000082"
                                << "Б"
                                << "770000000082";
        QTest::newRow("none") << "O=В"
                              << ""
                              << "";
    }
    void readsOwner()
    {
        QFETCH(QString, subject);
        QTEST(certificateOwner(subject).name, "name");
        QTEST(certificateOwner(subject).inn, "inn");
    }

    void aDeclinedFileIsAskedForOnceInACommand()
    {
        const QTemporaryDir folder;
        QVERIFY(makePkcs12(m_gost, folder.filePath("user.p12")));
        const QString thumbprint =
            CadesSigner(m_made.path(), Answers().ask()).certificates().value(0).thumbprint;
        Answers answers;
        CadesSigner signer(folder.path(), answers.ask());
        const auto sign = [&] { return signer.sign("data", thumbprint, Signer::Kind::Attached); };
        QVERIFY(signer.certificates().isEmpty());
        QVERIFY(sign().error.contains("user.p12 не введён"));
        {
            // The command still runs: its progress lets the event loop turn.
            const Activity::Mark mark;
            QTest::qWait(300);
            QVERIFY(!sign().error.isEmpty());
        }
        QCOMPARE(answers.asked, QStringList{"user.p12"});
        QVERIFY(signer.isDeclined(thumbprint));

        QTest::qWait(300);
        answers.texts = {"не тот", "не тот", "не тот"};
        QVERIFY(sign().error.contains("user.p12 неверен"));
        QCOMPARE(answers.asked.mid(1),
                 QStringList({"user.p12", "user.p12 again", "user.p12 again"}));
        QVERIFY(signer.isDeclined(thumbprint));

        signer.retryDeclined();
        answers.texts = {passPhrase};
        QCOMPARE(sign().error, "");
        QVERIFY(!signer.isDeclined(thumbprint));
        // Nobody's certificate is no error but a setting to renew.
        QCOMPARE(signer.sign("data", "00", Signer::Kind::Attached).error, "");
    }

    void leavesTlsOfTheProcessAlone()
    {
        const QByteArrayList before = tlsCiphers();
        CadesSigner signer(m_made.path(), Answers().ask());
        const QString thumbprint = signer.certificates().value(0).thumbprint;
        QVERIFY(!signer.sign("data", thumbprint, Signer::Kind::Attached).base64.isEmpty());
        QCOMPARE(tlsCiphers(), before);
        QVERIFY(!before.isEmpty() && !before.join().contains("GOST"));
    }
};

REGISTER_TEST(TestCadesSigner)
#include "test_cades_signer.moc"
