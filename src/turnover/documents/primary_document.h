#pragma once

#include <QDate>
#include <QString>

class XmlDocument;

/// The paper behind a withdrawal or a return.
struct PrimaryDocument {
    QString kind; ///< "Кассовый чек"
    QString number = {};
    QDate date = {};
    QString name = {}; ///< of one of the kind OtherDocument, which has a name of its own

    bool isOther() const;
    QString title() const; ///< "Кассовый чек № 15"
    /// The service's word for the kind.
    QString typeCode() const;
};

inline const QString OtherDocument = "Прочее";

/// Adds the document to a product of an upload file, whose kinds write dates in different ways.
void addPrimaryDocument(XmlDocument &xml, const PrimaryDocument &document, const QString &date);
