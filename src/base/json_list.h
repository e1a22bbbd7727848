#pragma once

#include "json.h"

#include <functional>

/// The bytes of an object with a long list, whose elements are made and written one by one: a
/// tree of tens of thousands takes several times as long. The list stands where the object has a
/// null for it, else last.
QByteArray toBytes(Json object, const char *list, qsizetype count,
                   const std::function<Json(qsizetype index)> &element);

/// The same with elements that write themselves (see JsonObjectText).
QByteArray withList(Json object, const char *list, qsizetype count,
                    const std::function<void(QByteArray &bytes, qsizetype index)> &write);
