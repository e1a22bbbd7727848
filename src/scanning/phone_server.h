#pragma once

#include "scanner_settings.h"

#include <QObject>
#include <QSet>
#include <QTcpServer>

/// Takes the codes of phones that run the scanner app. Phones are known by their address: all that
/// connect while the connection dialog is open, and the very first one unless its codes are typed
/// into other programs. Others are refused.
class PhoneServer : public QObject
{
    Q_OBJECT

public:
    explicit PhoneServer(Settings &settings, QObject *parent = nullptr);
    ~PhoneServer() override;

    /// Returns why it can't, or "".
    QString start(const QString &address, const QString &port);
    void stop();
    bool isActive() const { return m_server.isListening(); }

    /// While true, every phone may connect, and is known from then on.
    void welcomePhones(bool welcome);
    void forgetPhones();

signals:
    void connected();
    void refused(const QString &address); ///< once for each phone
    /// A message of a phone: a code as a rule.
    void received(const QByteArray &text, bool lineEnd);

private:
    void newConnection();
    bool isWelcome(const QString &address);

    ScannerSettings m_settings;
    QTcpServer m_server;
    QSet<QString> m_refused;
    bool m_welcome = false;
};
