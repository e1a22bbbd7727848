#include "list_request.h"

#include "busy.h"
#include "operator_exchange.h"
#include "service_failure.h"
#include "service_pause.h"

namespace
{
constexpr int attempts = 3;

bool isWorthAnotherTry(const HttpReply &reply, int done, const char *listMember)
{
    // A silent service takes minutes each time, which only a list half read is worth.
    if (reply.code == 0)
        return done > 0;
    return reply.code == 429 || reply.code >= 500 ||
           (reply.code == 200 && !isList(reply, listMember));
}
} // namespace

bool isList(const HttpReply &reply, const char *member)
{
    return reply.code == 200 && memberOf(readAnswer(reply), member).is_array();
}

std::optional<HttpReply> askPatiently(Busy &busy, const QString &text, int done, int total,
                                      const std::function<HttpReply()> &ask, const char *listMember)
{
    HttpReply reply;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        if (!waitForService(busy, retryAfter(reply).value_or(0), done, total))
            return std::nullopt;
        busy.progress(text, done, total);
        reply = ask();
        if (!isWorthAnotherTry(reply, done, listMember))
            break;
    }
    return reply;
}
