#pragma once

#include <QString>

struct X509_name_st;

/// Whom a certificate belongs to.
struct CertificateOwner {
    QString name;   ///< the company, or the person again
    QString person; ///< surname and given names
    QString inn;
};

/// The subject in one line: "CN=..., SN=..., G=..., ИНН ЮЛ=...". A value with quotes or commas
/// stands in quotes, the quotes inside it doubled.
QString subjectText(const X509_name_st *subject);

/// Reads the owner out of such a line. A value ends at the next comma, even in quotes; the INN of
/// the company goes before that of the person.
CertificateOwner certificateOwner(const QString &subjectText);
