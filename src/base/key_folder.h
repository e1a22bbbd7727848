#pragma once

#include "openssl_handles.h"
#include "signer.h"

#include <QHash>
#include <QString>
#include <QTimer>

#include <optional>
#include <vector>

/// A certificate that has a private key.
struct KeyEntry {
    X509Handle certificate;
    X509ListHandle issuers; ///< as far as the file holds them
    KeyHandle key;          ///< null until KeyFolder::unlock()
    QString keyFile;
};

/// Reads certificates and keys from the files of a folder, and asks for their pass phrases.
class KeyFolder
{
public:
    enum class Asking { No, Yes };

    KeyFolder(QString folder, AskPassPhrase ask, OSSL_LIB_CTX *library);

    /// In the order of file names. Without asking, files that need a new pass phrase are left out.
    const QString &folder() const { return m_folder; }

    std::vector<KeyEntry> entries(Asking asking);

    /// Reads the entry's key if it isn't there yet.
    bool unlock(KeyEntry &entry, Asking asking);

    /// Why the last call left something out, for the user; empty when it did not.
    const QString &problem() const { return m_problem; }

    /// Whether the user has left some file closed, and given no pass phrase since.
    bool hasDeclined() const { return m_hasDeclined; }
    void retryDeclined();

private:
    using TryPassPhrase = std::function<bool(const QByteArray &passPhrase)>;

    std::optional<KeyEntry> readPem(const QString &file) const;
    std::optional<KeyEntry> readPkcs12(const QString &file, Asking asking);
    bool open(const QString &file, Asking asking, const TryPassPhrase &opens);
    void decline(const QString &file, const QString &problem);
    void checkCommandEnd();

    QString m_folder;
    AskPassPhrase m_ask;
    OSSL_LIB_CTX *m_library;
    QHash<QString, QByteArray> m_passPhrases;
    QHash<QString, QString> m_declined; // in the present command, with the reason
    bool m_hasDeclined = false;
    int m_commandLevel = 0; // of the event loop that it runs in
    QTimer m_commandEnd;
    QString m_problem;
};
