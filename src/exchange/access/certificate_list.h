#pragma once

#include "signer.h"

class Session;

/// A certificate as the operator form offers it.
struct CertificateEntry {
    QString thumbprint = {};
    QString caption = {}; ///< owner and expiry date
    QString name = {};
    QString person = {};
    QString inn = {};
    bool isPersonal = false; ///< of a natural person, who may sign for others
};

struct CertificateList {
    QList<CertificateEntry> entries = {};
    int selected = -1;       ///< the one to sign in with; -1 when none fits
    bool hasExpired = false; ///< one that fits better, and is left out
};

/// Proposed is the one that has signed in for the company last, else one that bears its INN, else a
/// person's, who may have a power of attorney. Another company's never is; while nobody knows the
/// company, it is the first.
CertificateList listCertificates(const QList<Certificate> &certificates,
                                 const QString &storedThumbprint, const QString &inn = {});

/// Finds out whose the sign-in is that an older version has stored, if nobody has done so yet.
void checkOwner(Session &session, Signer &signer);
