#pragma once

#include <QString>

#include <functional>
#include <optional>

class HttpClient;
class QObject;
class Settings;

enum class Suggestion { Company, Address };
/// What the suggestion service knows of a company (by INN) or an address (as people write it): its
/// XML answer, or nothing when it knows nothing or can't be asked; `failure` gets why it can't.
std::optional<QByteArray> suggest(HttpClient &http, Settings &settings, Suggestion kind,
                                  const QString &query, QString *failure = nullptr);
/// The same for what nobody has commanded: the user goes on typing, and the answer comes once no
/// command runs. It is broken off when the context goes.
void suggestBehind(HttpClient &http, Settings &settings, Suggestion kind, const QString &query,
                   QObject *context,
                   std::function<void(const std::optional<QByteArray> &answer)> answered);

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
    /// The same for what nobody has commanded, see suggestBehind(). A name that is kept is told at
    /// once.
    void findBehind(const QString &inn, QObject *context,
                    std::function<void(const QString &name)> found);

    /// What to tell the user while nobody has set up the service; "" when it can be asked.
    QString missingSetting() const;

private:
    QString knownName(const QString &inn) const;
    QString keepName(const QString &inn, const std::optional<QByteArray> &answer);

    HttpClient &m_http;
    Settings &m_settings;
};

/// The company's short name in the service's answer, or the full one where it has no short one.
QString companyName(const QByteArray &xml);
