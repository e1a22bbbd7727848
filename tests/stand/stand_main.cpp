#include "practice_server.h"
#include "sign_in_service.h"

#include "ini_file.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QFile>
#include <QTemporaryDir>
#include <QTextStream>

namespace
{
void print(const QString &text)
{
    QTextStream(stdout) << text << Qt::endl;
}
} // namespace

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    QCommandLineParser parser;
    parser.setApplicationDescription("Plays the operator's services for a developer's Gondavel.");
    parser.addHelpOption();
    parser.addOption({"port", "Port to listen on (any free one when missing).", "N", "0"});
    parser.process(application);

    PracticeServer server(parser.value("port").toUShort());
    if (server.port() == 0) {
        print("Port " + parser.value("port") + " is taken.");
        return 1;
    }

    SignInService signIn(server);

    const QTemporaryDir folder;
    IniFile settings(folder.filePath("hosts.ini"));
    server.writeHosts(settings);
    QFile lines(settings.fileName());
    lines.open(QIODevice::ReadOnly | QIODevice::Text);
    print("Put these lines into Gondavel.ini:\n\n" + QString::fromLatin1(lines.readAll()));

    QObject::connect(&server, &PracticeServer::answered, &application, print);
    return application.exec();
}
