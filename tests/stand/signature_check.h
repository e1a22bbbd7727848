#pragma once

#include <QByteArray>
#include <QString>

struct CheckedSignature {
    QString fault;      ///< what is wrong with it; empty when it holds
    QByteArray content; ///< what was signed
    QString inn;        ///< the signer's: of the company, or else of the person
};

/// Checks a CAdES signature with the openssl command, which shares no code with the program's
/// signer. Who issued the certificate doesn't matter.
CheckedSignature checkAttached(const QByteArray &base64);
CheckedSignature checkDetached(const QByteArray &base64, const QByteArray &content);
