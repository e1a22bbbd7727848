#pragma once

#include "upd_document.h"

#include <QXmlStreamWriter>

// What the program's own documents and those that a marketplace supplies have in common.

/// This program's name in the files that it makes.
inline const QString OwnProgram = QStringLiteral("Gondavel");

/// Elements a line each, into a text. Everything is escaped.
class UpdXml
{
public:
    using Attribute = std::pair<QString, QString>;

    UpdXml();

    void open(const QString &element, std::initializer_list<Attribute> attributes = {});
    void close() { m_writer.writeEndElement(); }
    /// To the element that was opened last.
    void attribute(const QString &name, const QString &value);
    /// The same, without blanks around the value, when there is one.
    void attributeIfFilled(const QString &name, const QString &value);
    void add(const QString &element, std::initializer_list<Attribute> attributes);
    void add(const QString &element, const QString &text);

    QString text();

private:
    QString m_text;
    QXmlStreamWriter m_writer;
};

/// What names the file, without ".xml".
QString updIdentifier(const UpdDocument &document, const QString &guid);

void writePerson(UpdXml &xml, const PersonName &person);

/// The service that carries the documents of the older format.
void writeOperator(UpdXml &xml, const UpdDocument &document);

/// The power by which the signer of the older format signs: that of his position, or one to sign
/// what somebody else has made.
enum class SigningPower { Position = 5, ForeignDocument = 3 };

void writeSigner(UpdXml &xml, const UpdDocument &document,
                 SigningPower power = SigningPower::Position);
