/*
 * Runs the MAKE_CERTIFICATE script, waits at most 30 seconds and returns its trimmed standard
 * output, or nothing after a failure.
 */
#include "practice_certificate.h"

#include <QProcess>

QString makePracticeCertificate(const QStringList &arguments)
{
    QProcess script;
    script.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    script.start(QStringLiteral(MAKE_CERTIFICATE), arguments);
    if (!script.waitForFinished() || script.exitCode() != 0)
        return {};
    return QString::fromUtf8(script.readAllStandardOutput()).trimmed();
}
