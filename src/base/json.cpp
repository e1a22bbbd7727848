#include "json.h"

namespace
{
const Json null;

/// Texts are made by functions that call themselves for each list within a list.
bool isTooDeep(const QByteArray &bytes)
{
    constexpr int deepest = 500;
    int depth = 0;
    bool inText = false;
    for (auto c = bytes.begin(); c != bytes.end(); ++c) {
        if (*c == '"')
            inText = !inText;
        else if (inText && *c == '\\' && c + 1 != bytes.end())
            ++c;
        else if (!inText && (*c == '[' || *c == '{') && ++depth > deepest)
            return true;
        else if (!inText && (*c == ']' || *c == '}'))
            --depth;
    }
    return false;
}

// Text that isn't well-formed UTF-8 is mended: an exception must not reach the event loop.
std::string dumped(const Json &json)
{
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}
} // namespace

std::optional<Json> parseJson(const QByteArray &bytes)
{
    if (isTooDeep(bytes))
        return std::nullopt;
    Json json = Json::parse(bytes.begin(), bytes.end(), nullptr, false);
    if (json.is_discarded())
        return std::nullopt;
    return json;
}

QByteArray toBytes(const Json &json)
{
    return QByteArray::fromStdString(dumped(json));
}

QString textOf(const Json &node)
{
    if (node.is_null())
        return {};
    return QString::fromStdString(node.is_string() ? node.get_ref<const std::string &>()
                                                   : dumped(node));
}

QString textOf(const Json &node, const char *member)
{
    return textOf(memberOf(node, member));
}

const Json &memberOf(const Json &node, const char *member)
{
    if (!node.is_object())
        return null;
    const auto found = node.find(member);
    return found == node.end() ? null : *found;
}

const Json &firstObject(const Json &answer)
{
    const Json &candidate = answer.is_array() && !answer.empty() ? answer.front() : answer;
    return candidate.is_object() ? candidate : null;
}

Json arrayOf(const QStringList &texts)
{
    Json array = Json::array();
    auto &elements = array.get_ref<Json::array_t &>();
    elements.reserve(std::size_t(texts.size()));
    for (const QString &text : texts)
        elements.emplace_back(text);
    return array;
}
