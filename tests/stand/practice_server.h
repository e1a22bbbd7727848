#pragma once

#include <QByteArray>
#include <QList>
#include <QObject>
#include <QString>
#include <QThread>
#include <QUrlQuery>

#include <functional>
#include <memory>

class IniFile;

struct PracticeRequest {
    QByteArray method;
    QByteArray target;         ///< path and query as they came
    QString path;              ///< decoded, without the query
    QUrlQuery query;           ///< as it came; parameter() decodes
    QList<QByteArray> headers; ///< "Name: value", in the order they came
    QByteArray body;           ///< the very bytes, as a signature covers them

    QByteArray header(const QByteArray &name) const; ///< empty when missing
    QString parameter(const QString &name) const;    ///< of the query, decoded; empty when missing
};

struct PracticeReply {
    int code = 200;
    QByteArray body;
    QList<QByteArray> headers = {"Content-Type: application/json;charset=UTF-8"};
};

/// Plays the operator's services on 127.0.0.1, in a thread of its own.
///
///     PracticeServer server;
///     server.handle("GET", "/api/v3/ping", [](const PracticeRequest &) {
///         return PracticeReply{200, "{}"};
///     });
///
/// A service is a class or function that registers its handlers with the server. They run in the
/// server's thread, one at a time: what tests look at besides has to be guarded by the service.
class PracticeServer : public QObject
{
    Q_OBJECT

public:
    using Handler = std::function<PracticeReply(const PracticeRequest &)>;

    /// What befalls an answer on its way back. The handler has done its work by then, as a real
    /// service would have: the order exists although nobody was told.
    enum class Trouble {
        None,          ///< lets a request pass, so that a later one is hit
        Stall,         ///< no answer, the line stays open
        Held,          ///< the answer waits for letGo()
        HangUp,        ///< the line is closed without an answer
        HangUpHalfway, ///< the line is closed after half of the body
        Rubbish,       ///< something that isn't HTTP
        Slow,          ///< the body takes two seconds and trickles in all the while
        Endless,       ///< a byte of the body comes ten times a second, for ever
    };

    /// Listens at once; port 0 takes any free one.
    explicit PracticeServer(quint16 port = 0);
    ~PracticeServer() override;

    quint16 port() const { return m_port; }      ///< 0: the wanted port is taken
    QString url(const QString &path = {}) const; ///< "http://127.0.0.1:port" and the path

    /// Makes every service of the program (section "Hosts") this server.
    void writeHosts(IniFile &settings) const;

    /// For the path and everything below it. Of several that fit the longest path answers; a
    /// handler set again for the same path replaces the earlier one. Without any it's a 404.
    void handle(const QByteArray &method, const QString &path, Handler handler);

    /// The next requests for the path (or below it) get this answer; their handler isn't called.
    void answerNext(const QString &path, PracticeReply reply, int times = 1);
    /// The next requests for the path (or below it) are handled as ever, and answered in other
    /// words: with this code, and with this body, in which %1 stands for the one that it would be.
    void rewordNext(const QString &path, int code, const QByteArray &body = "%1", int times = 1);
    /// The next requests for the path (or below it) meet with trouble.
    void disturbNext(const QString &path, Trouble trouble, int times = 1);

    /// The held answers go.
    void letGo();

    /// All requests so far, or those for the path and below it, oldest first.
    QList<PracticeRequest> requests(const QString &path = {}) const;
    void forgetRequests();

signals:
    /// From the server's thread: a line such as "GET /api/v3/ping 200".
    void answered(const QString &line);

private:
    class Listener;
    struct Plan;

    PracticeReply answer(const PracticeRequest &request, Trouble &trouble);

    std::unique_ptr<Plan> m_plan;
    QThread m_thread;
    Listener *m_listener = nullptr; // lives in m_thread
    quint16 m_port = 0;
};
