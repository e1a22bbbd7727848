#pragma once

#include <QString>

// The codes of the monitoring API as the user reads them. A code without a text comes back as it
// is, unless told otherwise.

/// Of a marking code: "ЭМИТИРОВАН", "В ОБОРОТЕ". The code table's colours and the builders of
/// documents go by these texts.
QString StatusKM(const QString &code);
QString StatusExKM(const QString &code);   ///< extended status; "" without a text
QString EmissionType(const QString &code); ///< with the code in brackets
QString PackageTypeKM(const QString &code); ///< the same; "Не определен (...)" without a text
QString CertDocType(const QString &code); ///< permit documents
QString TovarGruppa(const QString &code); ///< product groups; "Не определена" without a text
QString LK_Prichina(const QString &code); ///< why goods were withdrawn or written off
QString TypeDocument(const QString &code);
QString StatusDocument(const QString &code);

/// The end of the balance request's path that names the product group.
QString ProductGroupIdQuery(const QString &GruppKod);
/// The operator's own number of the group; 0 for an unknown one.
int productGroupNumber(const QString &GruppKod);
