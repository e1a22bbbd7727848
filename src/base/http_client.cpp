#include "http_client.h"

#include "activity.h"
#include "exchange_entries.h"
#include "exchange_log.h"
#include "text.h"

#include <curl/curl.h>

#include <QCoreApplication>
#include <QEventLoop>
#include <QThread>
#include <QUrl>

#include <algorithm>
#include <chrono>
#include <future>
#include <memory>
#include <new>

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

struct Answer {
    HttpReply reply;
    QByteArray statusLine;
};

// An exception must not cross the C library: nothing taken makes it give up with an error.
template <typename Take>
size_t takeOrGiveUp(size_t size, Take take) noexcept
{
    try {
        take();
        return size;
    } catch (const std::bad_alloc &) {
        return 0;
    }
}

size_t takeBody(char *bytes, size_t, size_t size, void *answer)
{
    return takeOrGiveUp(
        size, [&] { static_cast<Answer *>(answer)->reply.body.append(bytes, qsizetype(size)); });
}

size_t takeHeader(char *bytes, size_t, size_t size, void *target)
{
    return takeOrGiveUp(size, [&] {
        auto &answer = *static_cast<Answer *>(target);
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

int tellProgress(void *request, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t)
{
    return static_cast<const HttpRequest *>(request)->progress(received, total) ? 0 : 1;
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
        const bool hasValue = !line.mid(colon + 1).trimmed().isEmpty();
        lines << (hasValue ? line : line.left(colon) + ';');
    }
    // No "Expect: 100-continue": it costs a second where the service doesn't know it, and after a
    // refusal of it the library would send the request again.
    lines << "Expect:";
    return lines;
}

void describe(CURL *curl, const HttpRequest &request)
{
    const QUrl url(request.url);
    curl_easy_setopt(curl, CURLOPT_URL, url.toEncoded().constData());
    curl_easy_setopt(curl, CURLOPT_DEFAULT_PROTOCOL, "https");
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_PATH_AS_IS, 1L);
    curl_easy_setopt(curl, CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
    curl_easy_setopt(curl, CURLOPT_USERAGENT, "Gondavel");
    curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "gzip");
    // On a used connection the library would send a request again that got no answer.
    curl_easy_setopt(curl, CURLOPT_FRESH_CONNECT, 1L);
    curl_easy_setopt(curl, CURLOPT_FORBID_REUSE, 1L);
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 0L);
    curl_easy_setopt(curl, CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    if (url.host() == "127.0.0.1" || url.host() == "localhost")
        curl_easy_setopt(curl, CURLOPT_PROXY, "");

    const long silence = std::max(1, request.silenceSeconds);
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, std::min(connectSeconds, silence));
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, silence);
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);

    if (request.progress) {
        curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
        curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, tellProgress);
        curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &request);
    }

    if (request.method == "POST" || !request.body.isEmpty()) {
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.constData()); // not copied
    }
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.constData());
}

Answer exchange(const HttpRequest &request)
{
    static const CURLcode initialised = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(
        initialised == CURLE_OK ? curl_easy_init() : nullptr, curl_easy_cleanup);
    Answer answer;
    if (!curl) {
        answer.reply.error = "libcurl does not start";
        return answer;
    }

    curl_slist *list = nullptr;
    for (const QByteArray &line : headerLines(request))
        list = curl_slist_append(list, line.constData());
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(list,
                                                                              curl_slist_free_all);
    char reason[CURL_ERROR_SIZE] = "";
    describe(curl.get(), request);
    curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers.get());
    curl_easy_setopt(curl.get(), CURLOPT_HEADERFUNCTION, takeHeader);
    curl_easy_setopt(curl.get(), CURLOPT_HEADERDATA, &answer);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, takeBody);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &answer);
    curl_easy_setopt(curl.get(), CURLOPT_ERRORBUFFER, reason);

    const CURLcode result = curl_easy_perform(curl.get());
    if (result != CURLE_OK) {
        answer = {};
        answer.reply.error = QString::fromUtf8(*reason ? reason : curl_easy_strerror(result));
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
    if (!application || application->thread() != QThread::currentThread())
        return exchange(request);

    const Activity::Mark mark;
    QEventLoop loop;
    std::future<Answer> answer = std::async(std::launch::async, [&request, &loop] {
        Answer arrived = exchange(request);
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
} // namespace

QString HttpReply::text() const
{
    return fromUtf8(body).value_or(QString());
}

QByteArray HttpReply::header(const QByteArray &name) const
{
    return headerValue(headers, name);
}

HttpReply HttpClient::send(const HttpRequest &wanted)
{
    HttpRequest request = wanted;
    for (QByteArray &line : request.headers) {
        // A pasted token brings its line break along, which would end the header there.
        line.replace('\r', "").replace('\n', "");
    }

    const bool logged = request.logged == HttpRequest::Logged::WhenEnabled      ? m_log.isEnabled()
                        : request.logged == HttpRequest::Logged::WhenFileExists ? m_log.fileExists()
                                                                                : false;
    if (logged)
        m_log.printlog(requestEntry(request), true);
    Answer answer = exchangeBehindWindows(request);
    if (logged && answer.reply.code != 0) {
        m_log.printlog(headersEntry(answer.statusLine, answer.reply.headers), false);
        m_log.printlog(bodyEntry(request, answer.reply), false);
    }
    return std::move(answer.reply);
}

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
