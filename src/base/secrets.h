#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

/// Keeps tokens, API keys and pass phrases unreadable in the settings file: AES-256-GCM with a key
/// that lies in a file of its own, readable by the owner only, or by those who may also write the
/// settings.
class Secrets
{
public:
    /// The key file is made when the first secret is sealed.
    explicit Secrets(QString keyFileName, QString settingsFileName = {});

    const QString &keyFileName() const { return m_keyFileName; }

    /// The text that may be stored. Nothing when the key file cannot be written or read.
    std::optional<QString> seal(const QString &secret);

    /// The secret behind a stored text. A text that was never sealed (an older installation wrote
    /// it) is the secret itself. Nothing when the key is another one or the text was damaged.
    std::optional<QString> open(const QString &stored) const;

    /// Whether the settings hold secrets whose key file is gone, as when they were copied without
    /// it. A new key takes its place, so that the user is told once.
    bool replaceLostKey() const;

private:
    QByteArray key(bool create) const;

    QString m_keyFileName;
    QString m_settingsFileName;
};
