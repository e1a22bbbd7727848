#pragma once

#include "json.h"

/// Whether a member says yes: services send true, 1, or either as a text.
inline bool isTrue(const Json &node, const char *member)
{
    const QString value = textOf(node, member);
    return value == "true" || value == "1";
}
