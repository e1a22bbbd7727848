#include "exchange_entries.h"

#include "text.h"

#include <QRegularExpression>
#include <QStringList>

namespace
{
const QString mask = "***";

QString maskedUrl(QString text)
{
    static const QRegularExpression key("([?&]apikey=)[^&]+",
                                        QRegularExpression::CaseInsensitiveOption);
    return text.replace(key, "\\1" + mask);
}

/// "Authorization: Bearer ***": the kind of token stays readable.
QString maskedHeader(const QByteArray &line)
{
    // Without a token behind it the kind stays as it is: that tells why a service refused.
    static const QRegularExpression secret(
        "^((?:authorization:\\s*(?:(?:bearer|token|basic)\\b\\s*)?+)"
        "|(?:(?:clienttoken|apikey|x-api-key|cookie|set-cookie):\\s*))\\S.*$",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption);
    return maskedUrl(QString::fromUtf8(line).replace(secret, "\\1" + mask));
}

/// Invoices are in Windows-1251. Pictures and archives aren't for reading.
QString readable(const QByteArray &body)
{
    const std::optional<QString> text = fromUtf8(body);
    return text || !body.contains("<?xml") ? text.value_or(QString()) : fromWindows1251(body);
}

QString headerLines(const QList<QByteArray> &headers)
{
    QString lines;
    for (const QByteArray &line : headers)
        lines += maskedHeader(line) + "\r\n";
    return lines;
}

/// Sign-ins carry the signed challenge one way and the token the other.
QString maskedBody(const HttpRequest &request, QString text)
{
    // The quantifiers don't backtrack: a signature has thousands of characters. A text cut off
    // before its closing quote is masked all the same.
    static const QRegularExpression secret(R"re(("(?:data|\w*token)"\s*:\s*")(?:[^"\\]++|\\.)++)re",
                                           QRegularExpression::CaseInsensitiveOption |
                                               QRegularExpression::DotMatchesEverythingOption);
    if (request.url.contains("/auth/"))
        text.replace(secret, "\\1" + mask);
    return text;
}
} // namespace

QString requestEntry(const HttpRequest &request)
{
    using BodyInLog = HttpRequest::BodyInLog;
    const auto addBody = [&](QStringList &lines, BodyInLog place, const QString &label) {
        if (request.bodyInLog == place && !request.body.isEmpty())
            lines += label + maskedBody(request, readable(request.body));
    };

    QStringList lines{"Method: " + QString::fromLatin1(request.method),
                      "Request: " + maskedUrl(request.url)};
    addBody(lines, BodyInLog::AsFirstDocument, "Document: ");
    lines += "Content-Type: " + QString::fromLatin1(request.contentType);
    lines += "Connection: keep-alive";
    if (!request.noteInLog.isEmpty())
        lines += maskedBody(request, request.noteInLog);
    addBody(lines, BodyInLog::AsDocument, "Document: ");
    lines += "Headers: " + headerLines(request.headers);
    addBody(lines, BodyInLog::AfterHeaders, {});
    addBody(lines, BodyInLog::AfterHeadersLabelled, "Body: ");
    addBody(lines, BodyInLog::AsLastDocument, "Document: ");
    return lines.join("\r\n");
}

QString headersEntry(const QByteArray &statusLine, const QList<QByteArray> &headers)
{
    return QString::fromUtf8(statusLine) + "\r\n" + headerLines(headers);
}

QString bodyEntry(const HttpRequest &request, const HttpReply &reply)
{
    return maskedBody(request, readable(reply.body));
}
