#pragma once

#include <QString>

class IniFile;

/// The services that the program talks to. Each one's host is a setting (section "Hosts"), with
/// its scheme, so that a practice server can take its place.
enum class Service {
    Monitoring,  ///< "Monitoring": codes, documents, sign-in
    Station,     ///< "Station": code orders
    Catalogue,   ///< "Catalogue": product cards
    EdoLite,     ///< "EdoLite": electronic documents
    Suggestions, ///< "Suggestions": companies and addresses; no default
    Medical,     ///< "Medical": registry of medical devices; no default
    Maps,        ///< "Maps": where a company is; no default
    Maker,       ///< "Maker": updates of this program; no default
};

/// The settings key of the service's host in section "Hosts".
QString hostKey(Service service);

/// Scheme and host, in ASCII, with the path appended. Empty when the service has no host; the
/// caller then names the setting that is missing.
QString serviceUrl(const IniFile &settings, Service service, const QString &path);
