#pragma once

#include "signer.h"

/// A certificate as the operator form offers it.
struct CertificateEntry {
    QString thumbprint = {};
    QString caption = {}; ///< owner and expiry date
    QString name = {};
    QString person = {};
    QString inn = {};
};

struct CertificateList {
    QList<CertificateEntry> entries = {};
    int selected = 0; ///< the stored one, or the first
};

/// Expired ones are left out.
CertificateList listCertificates(const QList<Certificate> &certificates,
                                 const QString &storedThumbprint);
