#pragma once

#include <QString>

#include <pugixml.hpp>

#include <utility>

/// Takes values from an element's attributes, or puts them there: what a template holds is
/// described once for both ways. An absent attribute means the usual value. Writing leaves every
/// attribute alone that says the same already, so that a file keeps its own wording.
class TemplateAttributes
{
public:
    enum class Way { Read, Write };

    TemplateAttributes(pugi::xml_node element, Way way)
        : m_element(element)
        , m_way(way)
    {
    }

    void flag(const char *name, bool &value, bool usual);
    void text(const char *name, QString &value, const QString &usual);
    void integer(const char *name, int &value, int usual);
    /// The file has it in units of so many of ours.
    void number(const char *name, double &value, double usual, double unit = 1);
    void colour(const char *name, class QColor &value, const QColor &usual);

    template <class Value>
    void choice(const char *name, Value &value, Value usual,
                std::initializer_list<std::pair<const char *, Value>> choices)
    {
        const Value present = chosen(name, usual, choices);
        if (m_way == Way::Read)
            value = present;
        else if (value != present)
            for (const auto &[word, meaning] : choices)
                if (meaning == value)
                    put(name, word);
    }

    bool reads() const { return m_way == Way::Read; }
    pugi::xml_node element() const { return m_element; }
    /// Whether every number was one.
    bool areSound() const { return m_sound; }
    void setUnsound() { m_sound = false; }

private:
    template <class Value>
    Value chosen(const char *name, Value usual,
                 std::initializer_list<std::pair<const char *, Value>> choices) const
    {
        const QByteArrayView text(m_element.attribute(name).value());
        for (const auto &[word, meaning] : choices)
            if (text == word)
                return meaning;
        return usual;
    }
    double presentNumber(const char *name, double usual);
    void put(const char *name, const QByteArray &text);

    pugi::xml_node m_element;
    Way m_way;
    bool m_sound = true;
};
