#pragma once

#include "json.h"

#include <QStringList>

class CodeTable;

// What stands in the way of sets, for the user; "" when they can be formed.

/// By the fresh status of the goods.
struct GoodsFault {
    QString text = {};
    bool needsIntroduction = false; ///< which is all that is missing
};
GoodsFault goodsFault(const CodeTable &goods);

/// By what the service tells of the codes of the sets. It may leave some out.
QString CheckSetCodes(const QStringList &codes, const Json &answers);
