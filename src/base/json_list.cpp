#include "json_list.h"

QByteArray toBytes(Json object, const char *list, qsizetype count,
                   const std::function<Json(qsizetype)> &element)
{
    constexpr qsizetype atATime = 64;
    object[list]; // is there from now on
    QByteArray bytes;
    for (const auto &[name, value] : object.items()) {
        bytes += bytes.isEmpty() ? '{' : ',';
        bytes += toBytes(Json(name)) + ':';
        if (name != list) {
            bytes += toBytes(value);
            continue;
        }
        bytes += '[';
        Json some = Json::array();
        for (qsizetype first = 0; first < count; first += atATime) {
            some.clear(); // but keeps its room
            for (qsizetype index = first; index < qMin(first + atATime, count); ++index)
                some.push_back(element(index));
            if (first > 0)
                bytes += ',';
            const QByteArray written = toBytes(some);
            bytes.append(written.constData() + 1, written.size() - 2); // without its brackets
        }
        bytes += ']';
    }
    return bytes + '}';
}
