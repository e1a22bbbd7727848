#pragma once

#include <QString>

#include <optional>

class HttpClient;
class Settings;

enum class Suggestion { Company, Address };
/// What the suggestion service knows of a company (by INN) or an address (as people write it): its
/// XML answer, or nothing when it knows nothing or can't be asked; `failure` gets why it can't.
std::optional<QByteArray> suggest(HttpClient &http, Settings &settings, Suggestion kind,
                                  const QString &query, QString *failure = nullptr);

/// Finds the name of a company by its INN: in the settings, where every found name is kept, or at
/// the suggestion service.
class CompanyLookup
{
public:
    CompanyLookup(HttpClient &http, Settings &settings)
        : m_http(http)
        , m_settings(settings)
    {
    }

    /// The name, or "" when none was found.
    QString SearchNameFromINN(const QString &inn);

    /// What to tell the user while nobody has set up the service; "" when it can be asked.
    QString missingSetting() const;

private:
    HttpClient &m_http;
    Settings &m_settings;
};

/// The company's short name in the service's answer, or the full one where it has no short one.
QString companyName(const QByteArray &xml);
