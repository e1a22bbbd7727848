/*
 * Runs a small HTTP server on a thread of its own, which answers through registered handlers and
 * fails when told to. Listener lives on that thread, gathers bytes into requests and passes them
 * to PracticeServer::answer(). That records the request, looks for an incident that applies and
 * otherwise runs the handler with the longest fitting path; send() then writes the reply or the
 * trouble. Routes, incidents and requests are shared with other threads and lie in Plan behind its
 * mutex. Sockets and held replies belong to the server's thread, so listening, letGo() and the
 * listener's end are carried out there by blocking calls.
 */
#include "practice_server.h"

#include "hosts.h"
#include "http_client.h"
#include "ini_file.h"

#include <QMutex>
#include <QMutexLocker>
#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <QUrl>

#include <exception>
#include <optional>

namespace
{
bool isAtOrBelow(const QString &path, const QString &root)
{
    // The slash keeps neighbours apart: "/api" covers "/api/x" but not "/apix".
    return path == root || path.startsWith(root.endsWith(u'/') ? root : root + u'/');
}

/// The request that the head announces, its body still missing.
PracticeRequest parseHead(const QByteArray &head)
{
    PracticeRequest request;
    request.headers = head.split('\n');
    for (QByteArray &line : request.headers) {
        if (line.endsWith('\r'))
            line.chop(1);
    }
    // takeFirst() also removes the request line, so that just header lines stay in headers.
    // value() gives empty parts when the line is too short.
    const QList<QByteArray> firstLine = request.headers.takeFirst().split(' ');
    request.method = firstLine.value(0);
    request.target = firstLine.value(1);
    const QUrl url = QUrl::fromEncoded(request.target);
    request.path = url.path(QUrl::FullyDecoded);
    request.query = QUrlQuery(url);
    return request;
}

QByteArray headOf(const PracticeReply &reply)
{
    QByteArray head = "HTTP/1.1 " + QByteArray::number(reply.code) + " Practice\r\n";
    for (const QByteArray &line : reply.headers)
        head += line + "\r\n";
    // The length is counted here, so handlers needn't give it, and the client knows where the
    // answer ends while the connection stays open.
    return head + "Content-Length: " + QByteArray::number(reply.body.size()) + "\r\n\r\n";
}

void trickle(QTcpSocket *socket, const QByteArray &bytes)
{
    // One piece every 100 ms, so a body takes two seconds. The socket is the timers' context: when
    // it is deleted, pieces still due are dropped.
    constexpr int pieces = 20;
    for (int i = 0; i < pieces; ++i) {
        // Both cuts are reckoned from the whole size, so rounding loses no byte: 50 bytes are cut
        // at 0, 2, 5, 7 and so on up to 50. A body of fewer than 20 bytes has some empty pieces.
        const qsizetype from = bytes.size() * i / pieces;
        const qsizetype to = bytes.size() * (i + 1) / pieces;
        // A coarse timer, as the last one would be, may come before the one before it.
        QTimer::singleShot(
            100 * (i + 1), Qt::PreciseTimer, socket,
            [socket, piece = bytes.sliced(from, to - from)] { socket->write(piece); });
    }
}

void send(QTcpSocket *socket, const PracticeReply &reply, PracticeServer::Trouble trouble)
{
    using Trouble = PracticeServer::Trouble;
    switch (trouble) {
    case Trouble::None:
        socket->write(headOf(reply));
        socket->write(reply.body);
        break;
    // Nothing is written and the connection stays open. For Held, Listener::answer() has already
    // put the reply aside for letGo().
    case Trouble::Stall:
    case Trouble::Held:
        break;
    case Trouble::HangUp:
        socket->disconnectFromHost();
        break;
    case Trouble::HangUpHalfway:
        socket->write(headOf(reply));
        socket->write(reply.body.left(reply.body.size() / 2));
        // What is still waiting gets sent before the connection closes, so the client has the full
        // Content-Length but half the body.
        socket->disconnectFromHost();
        break;
    case Trouble::Rubbish:
        socket->write("\x16\x03 neither head nor tail\r\n\r\n");
        socket->disconnectFromHost();
        break;
    case Trouble::Slow:
        socket->write(headOf(reply));
        trickle(socket, reply.body);
        break;
    case Trouble::Endless: {
        // Without a Content-Length the body lasts until the connection closes, and the blanks keep
        // a client from seeing silence. The timer is the socket's child and ends with it.
        socket->write("HTTP/1.1 200 Practice\r\n\r\n");
        auto *drops = new QTimer(socket);
        QObject::connect(drops, &QTimer::timeout, socket, [socket] { socket->write(" "); });
        drops->start(100);
        break;
    }
    }
}
} // namespace

QByteArray PracticeRequest::header(const QByteArray &name) const
{
    return headerValue(headers, name);
}

QString PracticeRequest::parameter(const QString &name) const
{
    // Servers read a bare plus as a blank.
    const QString value = query.queryItemValue(name, QUrl::FullyEncoded).replace('+', ' ');
    // Decoded after the replacement, so that a plus sent as %2B stays one: "a+b%2Bc" gives "a
    // b+c".
    return QUrl::fromPercentEncoding(value.toLatin1());
}

struct PracticeServer::Plan {
    struct Route {
        QByteArray method;
        QString path;
        Handler handler;
    };
    // An exception to the routes for the next requests at or below path. Without a reply it brings
    // trouble alone; with one it answers in the handler's place, or rewords the handler's answer
    // when isHandled is set.
    struct Incident {
        QString path;
        Trouble trouble;
        std::optional<PracticeReply> reply;
        int times;
        bool isHandled = false; ///< the reply gives another wording to the service's own
    };

    mutable QMutex mutex;
    QList<Route> routes;
    QList<Incident> incidents;
    QList<PracticeRequest> requests;
};

class PracticeServer::Listener : public QTcpServer
{
public:
    explicit Listener(PracticeServer &server)
        : m_server(server)
    {
        connect(this, &QTcpServer::newConnection, this, [this] {
            while (QTcpSocket *socket = nextPendingConnection())
                serve(socket);
        });
    }

    void letGo()
    {
        // The list is emptied first, so a reply isn't sent twice. The pointer is null when the
        // client has left meanwhile, as serve() has a socket deleted once it disconnects.
        for (const auto &[socket, reply] : std::exchange(m_held, {})) {
            if (socket)
                send(socket, reply, Trouble::None);
        }
    }

private:
    // What one connection has sent and not yet had answered. request is set as soon as the head is
    // complete and waits there for its body.
    struct Incoming {
        QByteArray bytes;
        std::optional<PracticeRequest> request;
        qsizetype bodySize = 0;
    };

    void serve(QTcpSocket *socket)
    {
        connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
        connect(socket, &QTcpSocket::readyRead, socket,
                [this, socket, incoming = std::make_shared<Incoming>()] {
                    incoming->bytes += socket->readAll();
                    // One signal may bring a part of a request or several at once. The loop
                    // answers the complete ones, and the exchange clears request so that the next
                    // round looks for a new head.
                    while (takeRequest(*incoming))
                        answer(socket, *std::exchange(incoming->request, std::nullopt));
                });
    }

    static bool takeRequest(Incoming &incoming)
    {
        if (!incoming.request) {
            const qsizetype end = incoming.bytes.indexOf("\r\n\r\n");
            if (end < 0)
                return false;
            incoming.request = parseHead(incoming.bytes.left(end));
            // Text that is no number reads as 0, and the request then has no body.
            incoming.bodySize = incoming.request->header("Content-Length").toLongLong();
            incoming.bytes.remove(0, end + 4);
        }
        if (incoming.bytes.size() < incoming.bodySize)
            return false;
        incoming.request->body = incoming.bytes.left(incoming.bodySize);
        // Bytes beyond the body belong to the next request: of 14 with a bodySize of 10, four
        // stay.
        incoming.bytes.remove(0, incoming.bodySize);
        return true;
    }

    void answer(QTcpSocket *socket, const PracticeRequest &request)
    {
        Trouble trouble = Trouble::None;
        const PracticeReply reply = m_server.answer(request, trouble);
        // The handler has run by now; just the sending waits for letGo().
        if (trouble == Trouble::Held)
            m_held.append({socket, reply});
        send(socket, reply, trouble);
        // Emitted on the server's thread, after held and spoiled replies too, with the code that
        // the reply has or would have had.
        emit m_server.answered(QString::fromLatin1(request.method + ' ' + request.target + ' ') +
                               QString::number(reply.code));
    }

    PracticeServer &m_server;
    QList<std::pair<QPointer<QTcpSocket>, PracticeReply>> m_held;
};

PracticeServer::PracticeServer(quint16 port)
    : m_plan(std::make_unique<Plan>())
{
    m_thread.setObjectName("practice server");
    m_listener = new Listener(*this);
    // Moved before the thread starts and without a parent, since an object with a parent can't be
    // moved.
    m_listener->moveToThread(&m_thread);
    m_thread.start();
    // Blocks until the listener listens, so url() has the port once the constructor is done. If
    // listening fails, m_port is left as it was.
    QMetaObject::invokeMethod(
        m_listener,
        [this, port] {
            if (m_listener->listen(QHostAddress::LocalHost, port))
                m_port = m_listener->serverPort();
        },
        Qt::BlockingQueuedConnection);
}

PracticeServer::~PracticeServer()
{
    // Its sockets are its children and go with it.
    QMetaObject::invokeMethod(
        m_listener, [this] { delete m_listener; }, Qt::BlockingQueuedConnection);
    // The loop may end only now, because the blocking call above needs it running to be carried
    // out.
    m_thread.quit();
    m_thread.wait();
}

QString PracticeServer::url(const QString &path) const
{
    return "http://127.0.0.1:" + QString::number(m_port) + path;
}

void PracticeServer::writeHosts(IniFile &settings) const
{
    for (const Service service :
         {Service::Monitoring, Service::Station, Service::Catalogue, Service::EdoLite,
          Service::Suggestions, Service::Medical, Service::Maker})
        settings.WriteString("Hosts", hostKey(service), url());
}

void PracticeServer::handle(const QByteArray &method, const QString &path, Handler handler)
{
    const QMutexLocker lock(&m_plan->mutex);
    // The same method and path registered again replace the earlier route, so a caller can put a
    // handler of its own over a service's.
    m_plan->routes.removeIf(
        [&](const Plan::Route &route) { return route.method == method && route.path == path; });
    m_plan->routes.append({method, path, std::move(handler)});
}

void PracticeServer::answerNext(const QString &path, PracticeReply reply, int times)
{
    const QMutexLocker lock(&m_plan->mutex);
    m_plan->incidents.append({path, Trouble::None, std::move(reply), times});
}

void PracticeServer::rewordNext(const QString &path, int code, const QByteArray &body, int times)
{
    const QMutexLocker lock(&m_plan->mutex);
    // The last member lets the handler run all the same; a "%1" in body then stands for what it
    // answered.
    m_plan->incidents.append({path, Trouble::None, PracticeReply{code, body}, times, true});
}

void PracticeServer::disturbNext(const QString &path, Trouble trouble, int times)
{
    const QMutexLocker lock(&m_plan->mutex);
    m_plan->incidents.append({path, trouble, std::nullopt, times});
}

void PracticeServer::letGo()
{
    // Returns once the replies are written. A handler must not call this: it runs on the server's
    // thread and would wait for itself.
    QMetaObject::invokeMethod(
        m_listener, [this] { m_listener->letGo(); }, Qt::BlockingQueuedConnection);
}

QList<PracticeRequest> PracticeServer::requests(const QString &path) const
{
    const QMutexLocker lock(&m_plan->mutex);
    QList<PracticeRequest> found = m_plan->requests;
    if (!path.isEmpty())
        found.removeIf([&](const PracticeRequest &r) { return !isAtOrBelow(r.path, path); });
    return found;
}

void PracticeServer::forgetRequests()
{
    const QMutexLocker lock(&m_plan->mutex);
    m_plan->requests.clear();
}

PracticeReply PracticeServer::answer(const PracticeRequest &request, Trouble &trouble)
{
    Handler handler;
    std::optional<PracticeReply> wording;
    {
        // The lock ends with this block, before the handler runs. The mutex isn't recursive, so a
        // handler that calls requests() or answerNext() would otherwise block itself.
        const QMutexLocker lock(&m_plan->mutex);
        m_plan->requests.append(request);

        for (auto incident = m_plan->incidents.begin(); incident != m_plan->incidents.end();
             ++incident) {
            if (!isAtOrBelow(request.path, incident->path))
                continue;
            trouble = incident->trouble;
            // Copied because erase() may destroy the incident. The loop is left right after, so
            // the dead iterator isn't used again, and one request meets one incident at most, the
            // oldest that fits.
            const Plan::Incident met = *incident;
            // An incident begun with 2 goes at its second request. One begun with 0 or less
            // doesn't come to 0 here and stays.
            if (--incident->times == 0)
                m_plan->incidents.erase(incident);
            if (met.reply && !met.isHandled)
                return *met.reply;
            // Empty when the incident is mere trouble; the handler's reply then goes to send()
            // unchanged.
            wording = met.reply;
            break;
        }

        // The longest path wins, whatever the order of registration: with "/api" and "/api/doc", a
        // request for "/api/doc/5" goes to the second.
        qsizetype longest = -1;
        for (const Plan::Route &route : std::as_const(m_plan->routes)) {
            if (route.method == request.method && route.path.size() > longest &&
                isAtOrBelow(request.path, route.path)) {
                longest = route.path.size();
                handler = route.handler;
            }
        }
    }
    if (!handler)
        return {404, R"({"error_message":"The practice server has no such request"})"};
    try {
        // Handlers run one after another on the server's thread, so a slow one holds up all
        // connections.
        PracticeReply reply = handler(request);
        if (wording) {
            reply.code = wording->code;
            // A body of {"old":%1} around an answer of [] becomes {"old":[]}.
            reply.body = wording->body.replace("%1", reply.body);
            if (reply.code == 204) // "No Content": a client would take a body for the next answer
                reply.body.clear();
        }
        return reply;
    } catch (const std::exception &fault) {
        // An exception must not escape into Qt's event loop, so the client gets its text as an
        // error 500.
        return {500, QByteArray("The practice server stumbled: ") + fault.what()};
    }
}
