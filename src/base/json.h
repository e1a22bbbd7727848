#pragma once

#include <nlohmann/json.hpp>

#include <QByteArray>
#include <QString>
#include <QStringList>

#include <optional>

/// Members keep their order: the peers fix it, and signatures cover it.
using Json = nlohmann::ordered_json;

/// The answer as a tree, or nothing when it is not JSON.
std::optional<Json> parseJson(const QByteArray &bytes);

/// The bytes to sign and send: UTF-8 without blanks.
QByteArray toBytes(const Json &json);

/// A node as text: a text itself, the digits of a number, "true" or "false", the compact JSON of
/// an object or array; "" for null.
QString textOf(const Json &node);

/// The same of a member; "" when the node has no such member or is no object.
QString textOf(const Json &node, const char *member);

/// A member, or null when the node has no such member or is no object.
const Json &memberOf(const Json &node, const char *member);

/// The answer's object, where some services send it bare and others as an array of one; null when
/// there is none.
const Json &firstObject(const Json &answer);

/// Lets a QString be put into a tree: Json{{"inn", inn}}.
template <>
struct nlohmann::adl_serializer<QString> {
    template <typename AnyJson>
    static void to_json(AnyJson &json, const QString &text)
    {
        json = text.toStdString();
    }
};

/// The texts as an array.
Json arrayOf(const QStringList &texts);
