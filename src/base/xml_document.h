#pragma once

#include <QByteArray>
#include <QList>
#include <QString>
#include <QStringList>

#include <memory>
#include <optional>
#include <utility>

class QXmlStreamWriter;

/// Makes an XML file as the operator's upload pages take it: UTF-8, an element a line, indented,
/// with CR LF at the end of each line. Texts and attributes are escaped.
class XmlDocument
{
public:
    enum class Declaration { No, Yes };

    explicit XmlDocument(int indent = 2, Declaration declaration = Declaration::Yes);
    ~XmlDocument();
    XmlDocument(const XmlDocument &) = delete;
    XmlDocument &operator=(const XmlDocument &) = delete;

    void open(const QString &element, const QList<std::pair<QString, QString>> &attributes = {});
    void close();
    void add(const QString &element, const QString &text);
    /// A marking code, which stands in a CDATA section.
    void addCode(const QString &element, const QString &code);
    /// Each code alone in an element of its own: `<packing><kitu>...</kitu></packing>`.
    void addCodes(const QString &element, const QString &codeElement, const QStringList &codes);

    /// All lines from now on begin at this column, whatever they lie in; without one they are
    /// indented again.
    void setColumn(std::optional<int> column) { m_column = column; }

    /// The whole file; what is still open is closed.
    QByteArray bytes();

private:
    void startLine();

    QByteArray m_bytes;
    std::unique_ptr<QXmlStreamWriter> m_writer;
    const int m_indent;
    int m_depth = 0;
    bool m_isInside = false; ///< something stands in the element opened last
    std::optional<int> m_column;
};
