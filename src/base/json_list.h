#pragma once

#include "json.h"

#include <functional>

/// The bytes of an object with a long list, whose elements are made and written a few at a time: a
/// tree of tens of thousands takes several times as long. The list stands where the object has a
/// null for it, else last.
QByteArray toBytes(Json object, const char *list, qsizetype count,
                   const std::function<Json(qsizetype index)> &element);
