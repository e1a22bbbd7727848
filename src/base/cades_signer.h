#pragma once

#include "signer.h"

#include <memory>

/// Signs with OpenSSL and its GOST R 34.10-2012 engine. Certificates and keys are files in one
/// folder: PEM (certificate and key in one file, or "name.crt"/"name.pem" beside "name.key") and
/// PKCS#12 ("*.p12", "*.pfx").
class CadesSigner : public Signer
{
public:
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
