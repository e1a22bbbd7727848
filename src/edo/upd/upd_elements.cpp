/*
 * Turns the text of an XML file into a flat list of elements in the order of their start tags. An
 * element's descendants follow it directly, up to its `last`, so a search within it is a plain run
 * over indices. The offsets count characters of the very text that was parsed.
 */
#include "upd_elements.h"

#include <QXmlStreamReader>

UpdElements::UpdElements(const QString &text)
{
    QXmlStreamReader reader(text);
    int open = -1;
    while (!reader.atEnd()) {
        const QXmlStreamReader::TokenType token = reader.readNext();
        if (token == QXmlStreamReader::StartElement) {
            UpdElement element;
            element.name = reader.qualifiedName().toString();
            element.attributes = reader.attributes();
            element.tagEnd = reader.characterOffset();
            // An attribute may hold ">" but never a bare "<", so the nearest "<" before the tag's
            // end is its beginning.
            element.begin = text.lastIndexOf('<', element.tagEnd - 1);
            element.parent = open;
            open = int(m_elements.size());
            m_elements.push_back(std::move(element));
        } else if (token == QXmlStreamReader::EndElement) {
            UpdElement &element = m_elements[std::size_t(open)];
            element.end = reader.characterOffset();
            element.last = int(m_elements.size()) - 1;
            open = element.parent;
        } else if (token == QXmlStreamReader::Characters && open >= 0) {
            m_elements[std::size_t(open)].text += reader.text();
        }
    }
    // Text that breaks off or is malformed leaves no elements at all, never a part of them.
    if (reader.hasError())
        m_elements.clear();
}

int UpdElements::find(const QString &name, int within, int after) const
{
    if (within < 0)
        return -1;
    // The search begins with `within` itself; given the previous hit as `after`, it goes on behind
    // it.
    for (int i = qMax(within, after + 1); i <= at(within).last; ++i) {
        if (at(i).name == name)
            return i;
    }
    return -1;
}

QString UpdElements::value(const QString &attribute, int within) const
{
    for (int i = within; i >= 0 && i <= at(within).last; ++i) {
        if (at(i).attributes.hasAttribute(attribute))
            return at(i).attributes.value(attribute).toString();
    }
    return {};
}
