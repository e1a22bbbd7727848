/*
 * Makes a service's address from its host setting or, where that is empty, from a built-in
 * default: scheme, host name in ASCII, port or base path if given, then the caller's path.
 */
#include "hosts.h"

#include "ini_file.h"

#include <QRegularExpression>
#include <QUrl>

namespace
{
struct HostSetting {
    QString key;
    QString usual;
};

HostSetting hostSetting(Service service)
{
    switch (service) {
    case Service::Monitoring:
        return {"Monitoring", "https://markirovka.crpt.ru"};
    case Service::Station:
        return {"Station", "https://suzgrid.crpt.ru"};
    case Service::Catalogue:
        return {"Catalogue", "https://апи.национальный-каталог.рф"};
    case Service::EdoLite:
        return {"EdoLite", "https://elk.edo.crpt.tech"};
    case Service::Suggestions:
        return {"Suggestions", {}};
    case Service::Medical:
        return {"Medical", {}};
    case Service::Maps:
        return {"Maps", {}};
    case Service::Maker:
        return {"Maker", {}};
    }
    // The switch has no default branch, so that a compiler can warn about a service that was added
    // without a case.
    return {};
}
} // namespace

QString hostKey(Service service)
{
    return hostSetting(service).key;
}

QString serviceUrl(const IniFile &settings, Service service, const QString &path)
{
    const HostSetting setting = hostSetting(service);
    QString host = settings.ReadString("Hosts", setting.key).trimmed();
    if (host.isEmpty())
        host = setting.usual;
    // The caller's path may begin with "/", which would otherwise be doubled.
    while (host.endsWith('/'))
        host.chop(1);
    if (host.isEmpty())
        return {};

    QString scheme = "https://";
    if (const qsizetype end = host.indexOf("://"); end > 0) {
        scheme = host.first(end + 3);
        host.remove(0, end + 3);
    }
    // Only the name itself may be converted: "host:8080/api" is split at 4. The "$" matches at the
    // end, so nameEnd is never -1.
    const qsizetype nameEnd = host.indexOf(QRegularExpression("[:/]|$"));
    return scheme + QString::fromLatin1(QUrl::toAce(host.first(nameEnd))) + host.sliced(nameEnd) +
           path;
}
