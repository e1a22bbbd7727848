/*
 * Builds indented XML in memory, with lines broken by hand through startLine(). The depth gives
 * the indent unless a column is set, and m_isInside tells close() whether the end tag needs a line
 * of its own. The text is complete only after bytes(), which closes what is open.
 */
#include "xml_document.h"

#include <QXmlStreamWriter>

XmlDocument::XmlDocument(int indent, Declaration declaration)
    : m_writer(std::make_unique<QXmlStreamWriter>(&m_bytes))
    , m_indent(indent)
{
    if (declaration == Declaration::Yes)
        m_writer->writeStartDocument();
}

XmlDocument::~XmlDocument() = default;

void XmlDocument::startLine()
{
    m_isInside = true;
    // Without a declaration the first element finds no bytes yet and must not begin with an empty
    // line.
    if (!m_bytes.isEmpty())
        m_writer->writeCharacters('\n' + QString(m_column.value_or(m_depth * m_indent), ' '));
}

void XmlDocument::open(const QString &element, const QList<std::pair<QString, QString>> &attributes)
{
    startLine();
    m_writer->writeStartElement(element);
    for (const auto &[name, value] : attributes)
        m_writer->writeAttribute(name, value);
    ++m_depth;
    m_isInside = false;
}

void XmlDocument::close()
{
    // Lowered first, so that the end tag stands below its start tag.
    --m_depth;
    if (m_isInside)
        startLine();
    m_isInside = true;
    m_writer->writeEndElement();
}

void XmlDocument::add(const QString &element, const QString &text)
{
    startLine();
    m_writer->writeTextElement(element, text);
}

void XmlDocument::addCode(const QString &element, const QString &code)
{
    startLine();
    m_writer->writeStartElement(element);
    m_writer->writeCDATA(code);
    m_writer->writeEndElement();
}

void XmlDocument::addCodes(const QString &element, const QString &codeElement,
                           const QStringList &codes)
{
    for (const QString &code : codes) {
        open(element);
        addCode(codeElement, code);
        close();
    }
}

QByteArray XmlDocument::bytes()
{
    while (m_depth > 0)
        close();
    return QByteArray(m_bytes + '\n').replace('\n', "\r\n");
}
