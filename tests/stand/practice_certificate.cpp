#include "practice_certificate.h"

#include <QFileInfo>
#include <QProcess>

QString makePracticeCertificate(const QStringList &arguments)
{
    const QString here = QFileInfo(QString::fromUtf8(__FILE__)).absolutePath();
    QProcess script;
    script.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    script.start(here + "/../../tools/make-certificate", arguments);
    if (!script.waitForFinished() || script.exitCode() != 0)
        return {};
    return QString::fromUtf8(script.readAllStandardOutput()).trimmed();
}
