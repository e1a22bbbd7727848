#include "xml_document.h"

#include <QXmlStreamWriter>

XmlDocument::XmlDocument(int indent, Declaration declaration)
    : m_writer(std::make_unique<QXmlStreamWriter>(&m_bytes))
{
    m_writer->setAutoFormatting(true);
    m_writer->setAutoFormattingIndent(indent);
    if (declaration == Declaration::Yes)
        m_writer->writeStartDocument();
}

XmlDocument::~XmlDocument() = default;

void XmlDocument::open(const QString &element, const QList<std::pair<QString, QString>> &attributes)
{
    m_writer->writeStartElement(element);
    for (const auto &[name, value] : attributes)
        m_writer->writeAttribute(name, value);
}

void XmlDocument::close()
{
    m_writer->writeEndElement();
}

void XmlDocument::add(const QString &element, const QString &text)
{
    m_writer->writeTextElement(element, text);
}

void XmlDocument::addCode(const QString &element, const QString &code)
{
    m_writer->writeStartElement(element);
    m_writer->writeCDATA(code);
    m_writer->writeEndElement();
}

QByteArray XmlDocument::bytes()
{
    m_writer->writeEndDocument();
    QByteArray file = m_bytes;
    if (file.startsWith('\n'))
        file.remove(0, 1); // the writer begins an element's line itself
    return file.replace('\n', "\r\n");
}
