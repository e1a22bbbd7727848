#pragma once

#include "signer.h"

#include <functional>
#include <memory>
#include <optional>

/// Signs with OpenSSL and its GOST R 34.10-2012 engine. Certificates and keys are files in one
/// folder: PEM (certificate and key in one file, or "name.crt"/"name.pem" beside "name.key") and
/// PKCS#12 ("*.p12", "*.pfx").
class CadesSigner : public Signer
{
public:
    /// Asks the user for the pass phrase of a file; nothing when the user declines. `wasWrong`: he
    /// has just given another one, which doesn't open it.
    using AskPassPhrase =
        std::function<std::optional<QString>(const QString &fileName, bool wasWrong)>;

    /// Pass phrases are kept in memory for the run. A file that the user declined to open is left
    /// out until his command has ended, or until retryDeclined().
    CadesSigner(QString folder, AskPassPhrase ask);
    ~CadesSigner() override;

    QList<Certificate> certificates() override;
    QString problem() override;
    Signature sign(const QByteArray &data, const QString &thumbprint, Kind kind) override;
    bool isDeclined(const QString &thumbprint) override;
    void retryDeclined() override;
    QString folder() const override;

private:
    struct Private;
    std::unique_ptr<Private> d;
};
