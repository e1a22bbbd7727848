/*
 * Writes an object whose one long list is produced element by element straight into the bytes,
 * while its other members go through the ordinary tree writer. The toBytes() here only hands each
 * element's tree to appendJson() and leaves the framing to withList().
 */
#include "json_list.h"

#include "json_object_text.h"

QByteArray toBytes(Json object, const char *list, qsizetype count,
                   const std::function<Json(qsizetype)> &element)
{
    return withList(std::move(object), list, count,
                    [&](QByteArray &bytes, qsizetype index) { appendJson(bytes, element(index)); });
}

QByteArray withList(Json object, const char *list, qsizetype count,
                    const std::function<void(QByteArray &, qsizetype)> &write)
{
    object[list]; // is there from now on
    QByteArray bytes;
    for (const auto &[name, value] : object.items()) {
        bytes += bytes.isEmpty() ? '{' : ',';
        bytes += toBytes(Json(name)) + ':';
        // A value that the object already holds under the list's name is dropped; a count of 0
        // gives [].
        if (name != list) {
            bytes += toBytes(value);
            continue;
        }
        bytes += '[';
        for (qsizetype index = 0; index < count; ++index) {
            if (index > 0)
                bytes += ',';
            write(bytes, index);
        }
        bytes += ']';
    }
    return bytes + '}';
}
