#pragma once

#include "http_client.h"

#include <functional>
#include <optional>

class Busy;

/// An answer that lists something. A page of HTML with code 200 would pass for an empty list.
bool isList(const HttpReply &reply, const char *member = "results");

/// Asks for a part of a long list, up to three times; reading twice does no harm. The text and the
/// numbers are for the progress window. Nothing when the user has stopped it.
std::optional<HttpReply> askPatiently(Busy &busy, const QString &text, int done, int total,
                                      const std::function<HttpReply()> &ask,
                                      const char *listMember = "results");
