/*
 * Sends HTTP requests with libcurl and has them and their answers logged. Both ways in wrap the
 * request in a LoggedRequest, which cleans and logs it, run exchange() and pass the answer back
 * through logged(). send() blocks its caller but keeps events going while a second thread does the
 * transfer; sendInBackground() returns at once and delivers through a future watcher. The log is
 * used outside the transfer threads, whereas the request's progress function is called inside
 * them.
 */
#include "http_client.h"

#include "activity.h"
#include "exchange_entries.h"
#include "exchange_log.h"
#include "text.h"

#include <curl/curl.h>

#include <QCoreApplication>
#include <QEventLoop>
#include <QFutureWatcher>
#include <QPromise>
#include <QRegularExpression>
#include <QThread>
#include <QThreadPool>
#include <QUrl>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <future>
#include <memory>
#include <new>
#include <optional>

// The first matching line wins, whatever its case. A missing header and one without a value both
// give an empty result.
QByteArray headerValue(const QList<QByteArray> &headers, const QByteArray &name)
{
    for (const QByteArray &line : headers) {
        const qsizetype colon = line.indexOf(':');
        if (line.left(colon).compare(name, Qt::CaseInsensitive) == 0)
            return line.mid(colon + 1).trimmed();
    }
    return {};
}

namespace
{
constexpr long connectSeconds = 30;

// Time limits in seconds: how long nothing may arrive, and how long the whole transfer may take. A
// request's own values above 0 go before these.
struct Patience {
    int silenceSeconds;
    int wholeSeconds;
};
constexpr Patience forQuestion{60, 180};
// The station may think for minutes before it hands out a large block of codes.
constexpr Patience forEffect{300, 1800};

// Whether the request changes nothing at the service. Unless the caller says so with Effect::None,
// only a GET counts; a POST that merely asks would otherwise get the long limits.
bool isQuestion(const HttpRequest &request)
{
    using Effect = HttpRequest::Effect;
    return request.effect == Effect::None ||
           (request.effect == Effect::ByMethod && request.method == "GET");
}

struct Answer {
    HttpReply reply;
    QByteArray statusLine;
};

/// What the library's callbacks work on.
struct Exchange {
    const HttpRequest &request;
    const std::function<bool()> &isStopped;
    Answer answer = {};
    bool isTooLong = false;
};

// An exception must not cross the C library: nothing taken makes it give up with an error.
template <typename Take>
size_t takeOrGiveUp(size_t size, Take take) noexcept
{
    try {
        take();
        return size;
    } catch (const std::bad_alloc &) {
        // Fewer bytes than were offered make libcurl end the transfer with a write error.
        return 0;
    }
}

// libcurl passes 1 as the unnamed size, so the other one is the number of bytes.
size_t takeBody(char *bytes, size_t, size_t size, void *target)
{
    auto &exchange = *static_cast<Exchange *>(target);
    QByteArray &body = exchange.answer.reply.body;
    // Checked before appending, so the body never grows beyond mostBytes. The bytes come unpacked,
    // so the limit holds for the text and not for its gzip form. The flag lets exchange() name the
    // reason.
    exchange.isTooLong = body.size() + qint64(size) > exchange.request.mostBytes;
    if (exchange.isTooLong)
        return 0;
    return takeOrGiveUp(size, [&] { body.append(bytes, qsizetype(size)); });
}

size_t takeHeader(char *bytes, size_t, size_t size, void *target)
{
    return takeOrGiveUp(size, [&] {
        Answer &answer = static_cast<Exchange *>(target)->answer;
        // Called for each line, the status line and the closing empty one included.
        const QByteArray line = QByteArray(bytes, qsizetype(size)).trimmed();
        if (line.startsWith("HTTP/")) {
            // An interim answer ("100 Continue") may have come before.
            answer.statusLine = line;
            answer.reply.headers.clear();
        } else if (!line.isEmpty()) {
            answer.reply.headers.append(line);
        }
    });
}

// Called by libcurl again and again, also while nothing arrives, in the thread of the transfer.
// Any result but 0 aborts it. The total is 0 as long as the size is unknown.
int tellProgress(void *target, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
{
    const auto &exchange = *static_cast<const Exchange *>(target);
    const auto &progress = exchange.request.progress;
    return exchange.isStopped() || (progress && !progress(received, total)) ? 1 : 0;
}

/// What the library is told to send, in its own notation.
QList<QByteArray> headerLines(const HttpRequest &request)
{
    QList<QByteArray> lines;
    if (request.keepAliveSeconds > 0)
        lines << "Connection: keep-alive"
              << "Keep-Alive: " + QByteArray::number(request.keepAliveSeconds);
    else
        lines << "Connection: close";
    if (headerValue(request.headers, "Content-Type").isEmpty())
        lines << "Content-Type: " + request.contentType;
    for (const QByteArray &line : request.headers) {
        const qsizetype colon = line.indexOf(':');
        // To libcurl "Name:" means leaving a header out, and "Name;" means sending it empty. So
        // "X-Test: " becomes "X-Test;".
        const bool hasValue = !line.mid(colon + 1).trimmed().isEmpty();
        lines << (hasValue ? line : line.left(colon) + ';');
    }
    // No "Expect: 100-continue": it costs a second where the service doesn't know it, and after a
    // refusal of it the library would send the request again.
    lines << "Expect:";
    return lines;
}

// The request has to stay alive and unchanged until the transfer is over, since libcurl keeps a
// pointer into its body.
void describe(CURL *curl, const HttpRequest &request)
{
    const QUrl url(request.url);
    // What the caller has encoded stays so: the class would make a dot of "%2E".
    static const QRegularExpression encoded("^[\\w\\-.~:/?#\\[\\]@!$&'()*+,;=%]+$");
    // Here "\w" matches ASCII only, so an address with Cyrillic letters is not taken as encoded
    // and goes through QUrl.
    const bool isEncoded = encoded.match(request.url).hasMatch();
    curl_easy_setopt(curl, CURLOPT_URL,
                     (isEncoded ? request.url.toLatin1() : url.toEncoded()).constData());
    curl_easy_setopt(curl, CURLOPT_DEFAULT_PROTOCOL, "https");
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    // Otherwise libcurl would resolve "/../" and "/./" in the path itself.
    curl_easy_setopt(curl, CURLOPT_PATH_AS_IS, 1L);
    curl_easy_setopt(curl, CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
    curl_easy_setopt(curl, CURLOPT_USERAGENT, "Gondavel");
    curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "gzip");
    // On a used connection the library would send a request again that got no answer.
    curl_easy_setopt(curl, CURLOPT_FRESH_CONNECT, 1L);
    curl_easy_setopt(curl, CURLOPT_FORBID_REUSE, 1L);
    // A redirect is returned as the answer, with its own code; the request is not repeated
    // elsewhere.
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 0L);
    curl_easy_setopt(curl, CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    // An empty proxy also overrules one from the environment, which could not reach this
    // computer's own servers.
    if (url.host() == "127.0.0.1" || url.host() == "localhost")
        curl_easy_setopt(curl, CURLOPT_PROXY, "");

    // Without limits of its own a GET gets 60 and 180 seconds, and a POST whose effect is left to
    // the method 300 and 1800.
    const Patience usual = isQuestion(request) ? forQuestion : forEffect;
    const long silence = request.silenceSeconds > 0 ? request.silenceSeconds : usual.silenceSeconds;
    const long whole = request.wholeSeconds > 0 ? request.wholeSeconds : usual.wholeSeconds;
    curl_easy_setopt(curl, CURLOPT_TIMEOUT, whole);
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, std::min(connectSeconds, silence));
    // Less than one byte per second throughout the silent time ends the transfer.
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, silence);
    // Transfers run in several threads, where libcurl must not use signals for its time limits.
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    // Whoever gives up while a name server is silent doesn't wait for it either.
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);

    // A POST without a body comes here too, so that its length is sent as 0. The size is given
    // because the body may contain zero bytes.
    if (request.method == "POST" || !request.body.isEmpty()) {
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.constData()); // not copied
    }
    // POSTFIELDS turns the request into a POST; this puts the wanted method's name back, so that a
    // PUT with a body works.
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.constData());
}

// Does one transfer and blocks until it ends. isStopped is called in this same thread, so it has
// to be fit for that.
Answer exchange(const HttpRequest &request, const std::function<bool()> &isStopped)
{
    // Run once, by the first transfer; C++ lets other threads wait until a static is initialised.
    static const CURLcode initialised = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(
        initialised == CURLE_OK ? curl_easy_init() : nullptr, curl_easy_cleanup);
    Exchange exchange{request, isStopped};
    Answer &answer = exchange.answer;
    if (!curl) {
        answer.reply.error = "libcurl does not start";
        return answer;
    }

    curl_slist *list = nullptr;
    for (const QByteArray &line : headerLines(request))
        list = curl_slist_append(list, line.constData());
    // libcurl doesn't copy the list, so it has to live until the transfer is over.
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(list,
                                                                              curl_slist_free_all);
    char reason[CURL_ERROR_SIZE] = "";
    describe(curl.get(), request);
    curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers.get());
    curl_easy_setopt(curl.get(), CURLOPT_HEADERFUNCTION, takeHeader);
    curl_easy_setopt(curl.get(), CURLOPT_HEADERDATA, &exchange);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, takeBody);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &exchange);
    // Without this libcurl would never call tellProgress(), and nothing could be stopped.
    curl_easy_setopt(curl.get(), CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl.get(), CURLOPT_XFERINFOFUNCTION, tellProgress);
    curl_easy_setopt(curl.get(), CURLOPT_XFERINFODATA, &exchange);
    curl_easy_setopt(curl.get(), CURLOPT_ERRORBUFFER, reason);

    const CURLcode result = curl_easy_perform(curl.get());
    // Only a failed transfer comes here. A status such as 404 is a complete answer and is returned
    // with its code.
    if (result != CURLE_OK) {
        // Drops what had arrived, so that nobody takes half a body for an answer.
        answer = {};
        answer.reply.error = exchange.isTooLong
                                 ? u"The answer is too long"_qs
                                 : QString::fromUtf8(*reason ? reason : curl_easy_strerror(result));
        // Tells a stop by the user from a failure. When the request's own progress function ended
        // the transfer, this stays false.
        answer.reply.isStopped = isStopped();
        return answer;
    }
    long code = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &code);
    answer.reply.code = int(code);
    return answer;
}

/// The exchange in a thread of its own while the windows go on painting.
Answer exchangeBehindWindows(const HttpRequest &request)
{
    const QCoreApplication *application = QCoreApplication::instance();
    // Without an application, or outside its main thread, there are no windows to keep alive, so
    // the transfer runs right here.
    if (!application || application->thread() != QThread::currentThread())
        return exchange(request, [] { return false; });

    const Activity::Mark mark;
    // Who has asked for the progress shows it himself.
    std::optional<Activity::Wait> wait;
    if (!request.progress)
        wait.emplace(request.awaited, isQuestion(request));
    QEventLoop loop;
    // The references to local variables hold because this function doesn't return before the
    // thread is done: even on an exception the future's destructor waits for it.
    std::future<Answer> answer = std::async(std::launch::async, [&request, &loop, &wait] {
        Answer arrived = exchange(request, [&wait] { return wait && wait->isStopped(); });
        // Queued, because the transfer may end before loop.exec() starts; a direct quit() would
        // then be lost and the loop would run on.
        QMetaObject::invokeMethod(&loop, &QEventLoop::quit, Qt::QueuedConnection);
        return arrived;
    });
    loop.exec();
    // The loop ends early when the program is told to quit. What has been sent may have been paid
    // for, so its answer is waited for all the same.
    while (answer.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready)
        QCoreApplication::processEvents();
    return answer.get();
}

// WhenFileExists goes by the file alone, even when the log is switched off.
bool isLogged(const ExchangeLog &log, HttpRequest::Logged when)
{
    switch (when) {
    case HttpRequest::Logged::WhenEnabled:
    case HttpRequest::Logged::OnlyAnswer:
        return log.isEnabled();
    case HttpRequest::Logged::WhenFileExists:
        return log.fileExists();
    case HttpRequest::Logged::Never:
        break;
    }
    return false;
}

/// A request as it is sent, and the entries that the log gets of the exchange.
class LoggedRequest
{
public:
    LoggedRequest(ExchangeLog &log, const HttpRequest &wanted)
        : m_log(log)
        , m_request(wanted)
        , m_isLogged(isLogged(log, wanted.logged))
    {
        for (QByteArray &line : m_request.headers) {
            // A pasted token brings its line break along, which would end the header there.
            line.replace('\r', "").replace('\n', "");
        }
        // Comes after the cleaning, so the entry is made from the headers that are really sent.
        if (m_isLogged && wanted.logged != HttpRequest::Logged::OnlyAnswer)
            m_log.printlog(requestEntry(m_request), true);
    }

    const HttpRequest &request() const { return m_request; }

    HttpReply logged(const Answer &answer) const
    {
        // Without a status code there was no answer to show; a failed transfer leaves only its
        // request in the log.
        if (m_isLogged && answer.reply.code != 0) {
            m_log.printlog(headersEntry(answer.statusLine, answer.reply.headers), false);
            m_log.printlog(bodyEntry(m_request, answer.reply), false);
        }
        return answer.reply;
    }

private:
    ExchangeLog &m_log;
    HttpRequest m_request;
    bool m_isLogged;
};
} // namespace

QString HttpReply::text() const
{
    // Where fromUtf8() yields nothing the text is empty, just as for an empty body; the bytes
    // themselves stay in body.
    return fromUtf8(body).value_or(QString());
}

QByteArray HttpReply::header(const QByteArray &name) const
{
    return headerValue(headers, name);
}

// Events are handled during the wait in the main thread, so other code, even another send(), can
// run before this returns.
HttpReply HttpClient::send(const HttpRequest &wanted)
{
    const LoggedRequest request(m_log, wanted);
    return request.logged(exchangeBehindWindows(request.request()));
}

// The answer is delivered in the context's thread, and not at all once the context is gone. The
// log is kept by reference and has to outlive the exchange.
void HttpClient::sendInBackground(const HttpRequest &wanted, QObject *context,
                                  std::function<void(const HttpReply &)> answered)
{
    const auto request = std::make_shared<const LoggedRequest>(m_log, wanted);
    // Shared, because the transfer may outlive the context whose end it has to notice. The next
    // progress call then aborts it.
    const auto isGone = std::make_shared<std::atomic_bool>(false);
    QObject::connect(context, &QObject::destroyed, [isGone] { *isGone = true; });

    auto *watcher = new QFutureWatcher<Answer>(context);
    QObject::connect(watcher, &QFutureWatcherBase::finished, context,
                     [request, watcher, answered = std::move(answered)] {
                         // Not deleted at once, since this runs inside the watcher's own signal.
                         watcher->deleteLater();
                         answered(request->logged(watcher->result()));
                     });
    QPromise<Answer> promise;
    // Comes after connecting, so that finished() cannot be missed.
    watcher->setFuture(promise.future());
    promise.start();
    QThreadPool::globalInstance()->start(
        [request, isGone, promise = std::make_shared<QPromise<Answer>>(std::move(promise))] {
            promise->addResult(exchange(request->request(), [isGone] { return isGone->load(); }));
            promise->finish();
        });
}

// The text is for the user and meant for refusals: 200 would also give the default.
QString HttpStatusText(int code)
{
    switch (code) {
    case 400:
        return "Ошибка в параметрах запроса";
    case 401:
        return "Не авторизован, в запросе отсутствует apikey/token";
    case 403:
        return "Нет доступа к запрашиваемой информации";
    case 404:
        return "Запрашиваемая информация не найдена";
    case 413:
        return "Размер запроса превышает лимит";
    case 429:
        return "Превышен лимит запросов к API";
    case 500:
        return "Внутренняя ошибка сервера";
    case 501:
        return "Метод не существует";
    case 503:
        return "Сервис недоступен, техническое обслуживание";
    default:
        return "Неизвестный ответ";
    }
}
