#pragma once

#include <QXmlStreamAttributes>

#include <vector>

/// An element and where it stands in the text, from its "<" to behind its last ">".
struct UpdElement {
    QString name;
    QXmlStreamAttributes attributes;
    QString text; ///< of the element itself, without that of its children
    qsizetype begin = 0;
    qsizetype tagEnd = 0; ///< behind the start tag
    qsizetype end = 0;
    int parent = -1;
    int last = 0; ///< the last element within this one, or this one
};

/// All elements of a УПД in their order, for reading it and for changing its text in place: no XML
/// library tells where an element begins and ends. Elements are meant by their index; -1 is none.
class UpdElements
{
public:
    explicit UpdElements(const QString &text);

    /// False when the text is no XML.
    bool isValid() const { return !m_elements.empty(); }

    const UpdElement &at(int index) const { return m_elements.at(std::size_t(index)); }
    /// The first element with the name within another one (0 is the whole document), or behind
    /// `after` there.
    int find(const QString &name, int within = 0, int after = -1) const;
    /// The value of the first attribute with the name, in an element or any within it; null when
    /// there is none.
    QString value(const QString &attribute, int within = 0) const;

private:
    std::vector<UpdElement> m_elements;
};
