#include "json_list.h"

#include "json_object_text.h"

namespace
{
/// The object with what `write` puts between the brackets of its list.
QByteArray objectWith(Json object, const char *list,
                      const std::function<void(QByteArray &bytes)> &write)
{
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
        write(bytes);
        bytes += ']';
    }
    return bytes + '}';
}
} // namespace

QByteArray toBytes(Json object, const char *list, qsizetype count,
                   const std::function<Json(qsizetype)> &element)
{
    return withList(std::move(object), list, count,
                    [&](QByteArray &bytes, qsizetype index) { appendJson(bytes, element(index)); });
}

QByteArray withList(Json object, const char *list, qsizetype count,
                    const std::function<void(QByteArray &, qsizetype)> &write)
{
    return objectWith(std::move(object), list, [&](QByteArray &bytes) {
        for (qsizetype index = 0; index < count; ++index) {
            if (index > 0)
                bytes += ',';
            write(bytes, index);
        }
    });
}
