#pragma once

#include "http_client.h"

// What the exchange log shows of an exchange. Users send this log to support staff, so tokens, keys
// and sign-in signatures are replaced by "***" here, and only here.

/// The entry made before a request is sent.
QString requestEntry(const HttpRequest &request);

/// The answer's status line and header lines.
QString headersEntry(const QByteArray &statusLine, const QList<QByteArray> &headers);

/// The answer's body as text.
QString bodyEntry(const HttpRequest &request, const HttpReply &reply);
