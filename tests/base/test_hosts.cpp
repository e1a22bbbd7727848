/*
 * Checks how the address of a service is made from its setting: an empty one gives the built-in
 * host, or no address at all where there is none, and a filled one replaces it. A missing scheme
 * becomes https, a final slash is not doubled, and Cyrillic names go out in their ASCII form.
 */
#include "hosts.h"

#include "ini_file.h"
#include "test_registry.h"

#include <QTemporaryDir>

class TestHosts : public QObject
{
    Q_OBJECT

private slots:
    void findsHosts_data()
    {
        QTest::addColumn<Service>("service");
        QTest::addColumn<QString>("setting");
        QTest::addColumn<QString>("url");
        QTest::newRow("usual") << Service::Monitoring << ""
                               << "https://markirovka.crpt.ru/api";
        QTest::newRow("cyrillic")
            << Service::Catalogue << ""
            << "https://xn--80aqu.xn----7sbabas4ajkhfocclk9d3cvfsa.xn--p1ai/api";
        QTest::newRow("none") << Service::Maker << ""
                              << "";
        QTest::newRow("practice server") << Service::Maker << "http://127.0.0.1:8080/"
                                         << "http://127.0.0.1:8080/api";
        QTest::newRow("cyrillic with port, without scheme") << Service::Station << "Пример:8443"
                                                            << "https://xn--e1afmkfd:8443/api";
    }

    void findsHosts()
    {
        QFETCH(Service, service);
        QFETCH(QString, setting);
        const QTemporaryDir folder;
        IniFile settings(folder.filePath("Gondavel.ini"));
        // Empty settings are written too, so a key that is there but blank counts as unset.
        settings.WriteString("Hosts", hostKey(service), setting);
        QTEST(serviceUrl(settings, service, "/api"), "url");
    }
};

REGISTER_TEST(TestHosts)
#include "test_hosts.moc"
