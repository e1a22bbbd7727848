#pragma once

#include <QByteArray>
#include <QList>
#include <QString>

#include <functional>

class ExchangeLog;
class QObject;

/// The value of the first header with this name, whatever its case; empty when there is none.
QByteArray headerValue(const QList<QByteArray> &headers, const QByteArray &name);

struct HttpRequest {
    /// Where the log's request entry shows the body. Support staff know the entries by sight, so
    /// each kind of request keeps the place it has always had.
    enum class BodyInLog {
        None,
        AfterHeaders,         ///< bare
        AfterHeadersLabelled, ///< "Body: "
        AsDocument,           ///< "Document: ", before the headers
        AsFirstDocument,      ///< "Document: ", before the content type
        AsLastDocument,       ///< "Document: ", after the headers
    };
    /// When the exchange is logged: as the user chose, or whenever the log file exists.
    enum class Logged {
        WhenEnabled,
        WhenFileExists,
        OnlyAnswer, ///< as the user chose; the address itself has a secret in it
        Never,
    };
    /// Whether the service does something that can't be taken back: creates a document, hands out
    /// codes. Then the answer is waited for much longer, and the user can't break it off.
    enum class Effect {
        ByMethod, ///< GET is a question, everything else has an effect
        None,
        Lasting,
    };

    QByteArray method = "GET";
    QString url;
    QList<QByteArray> headers; ///< "Name: value", sent in this order; line breaks are taken out
    QByteArray contentType = "application/json; charset=UTF-8";
    QByteArray body;            ///< sent as it is, so a signature over it holds
    int keepAliveSeconds = 100; ///< 0 switches keep-alive off
    Effect effect = Effect::ByMethod;
    int silenceSeconds = 0; ///< given up when nothing moves for so long; 0: what the effect allows
    int wholeSeconds = 0;   ///< given up after so long, whatever moves; 0: what the effect allows
    qint64 mostBytes = 64 << 20; ///< of the answer, unpacked; given up when more come
    QString awaited = {};        ///< who answers, for the user: "Честный знак"
    BodyInLog bodyInLog = BodyInLog::AfterHeaders;
    QString noteInLog; ///< a further line of the request entry, before the headers
    Logged logged = Logged::WhenEnabled;
    /// Told how much of the answer has come, in bytes; the total is 0 while nobody knows it. False
    /// gives the request up. Called from the thread that does the exchange.
    std::function<bool(qint64 received, qint64 total)> progress = {};
};

struct HttpReply {
    int code = 0;              ///< 0: nothing came back
    QList<QByteArray> headers; ///< as they came, the status line left out
    QByteArray body;           ///< whole, whatever the code; empty when it broke off
    QString error;             ///< why nothing came back, in the library's words
    bool isStopped = false;    ///< the user has broken it off

    QString text() const; ///< the body as text; empty when it is not well-formed UTF-8
    QByteArray header(const QByteArray &name) const;
};

/// Whether the service says that it has done what was asked. Which of these codes it takes for that
/// is its own choice, so whoever waits for an id looks for it in the answer.
inline bool isSuccess(int code)
{
    return code >= 200 && code < 300;
}

/// Whether the service may have done what was asked without saying so: nothing came back, or it
/// or a gateway lost patience.
inline bool isUncertain(int code)
{
    return code == 0 || code == 408 || code >= 500;
}

/// Sends a request and waits for the answer, while the windows go on painting.
///
/// A request is sent once, never again by itself: the operator's services create (and charge for)
/// something with every one they receive. That is why this is libcurl and not
/// QNetworkAccessManager, which repeats a request, a POST too, when the connection breaks before
/// the answer. Redirects are not followed, certificates are verified.
class HttpClient
{
public:
    explicit HttpClient(ExchangeLog &log)
        : m_log(log)
    {
    }

    HttpReply send(const HttpRequest &request);

    /// Sends without keeping anybody waiting: the windows take input, and the answer comes through
    /// the event loop. It is broken off when the context goes.
    void sendInBackground(const HttpRequest &request, QObject *context,
                          std::function<void(const HttpReply &reply)> answered);

private:
    ExchangeLog &m_log;
};

/// The Russian text of an operator-side result code.
QString HttpStatusText(int code);
