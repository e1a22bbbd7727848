#pragma once

#include "json.h"

#include <QDate>
#include <QString>

#include <optional>

class XmlDocument;

/// A permit document of the goods, as turnover documents name it.
struct PermitDocument {
    QString kind; ///< "Сертификат соответствия"
    QString number;
    QDate date;

    bool operator==(const PermitDocument &) const = default;
};

/// The service's word for the kind; "" for a text that is no kind.
QString CertificateTypeCode(const QString &kind);

/// What a user reads of it before he signs: "декларация о соответствии № RU 1 от 04.03.2025", or
/// that there is none.
QString permitText(const std::optional<PermitDocument> &permit);

/// Adds the permit to a product of a document; without one nothing is added.
void addPermit(Json &product, const std::optional<PermitDocument> &permit);
void addPermit(XmlDocument &xml, const std::optional<PermitDocument> &permit);

/// The countries of the union in the order of `cbTrans`; "" for another place.
QString CountryCodeEAEU(int place);
