/*
 * Has the openssl command check a signature in two runs and gathers the fault, the signed content
 * and the signer's INN. The runs pass their results on through files in a temporary folder: the
 * first writes the signer's certificate, the second trusts that certificate and writes the
 * content. Attached and detached signatures take the same path, except that a detached one brings
 * its content along.
 */
#include "signature_check.h"

#include <openssl/pem.h>
#include <openssl/x509.h>

#include <QFile>
#include <QProcess>
#include <QStringList>
#include <QTemporaryDir>

namespace
{
void write(const QString &fileName, const QByteArray &bytes)
{
    QFile file(fileName);
    if (file.open(QIODevice::WriteOnly))
        file.write(bytes);
}

QByteArray read(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// Empty when the PEM can't be read or its subject has neither of the two types.
QString innOf(const QByteArray &pem)
{
    BIO *bio = BIO_new_mem_buf(pem.constData(), int(pem.size()));
    X509 *certificate = PEM_read_bio_X509(bio, nullptr, nullptr, nullptr);
    BIO_free(bio);
    char inn[32] = "";
    for (const char *type : {"1.2.643.100.4", "1.2.643.3.131.1.1"}) {
        ASN1_OBJECT *object = OBJ_txt2obj(type, 1);
        // The first type that is found wins, as the text then no longer starts with a zero. A type
        // that is missing leaves the buffer as it was.
        if (certificate && !*inn)
            X509_NAME_get_text_by_OBJ(X509_get_subject_name(certificate), object, inn, sizeof inn);
        ASN1_OBJECT_free(object);
    }
    X509_free(certificate);
    return QString::fromLatin1(inn);
}

CheckedSignature check(const QByteArray &base64, const QByteArray *detachedContent)
{
    // Strict decoding: a line break within the base64 is an error here, while the default would
    // skip it.
    const auto der =
        QByteArray::fromBase64Encoding(base64, QByteArray::AbortOnBase64DecodingErrors);
    if (!der || der.decoded.isEmpty())
        return {"not base64 in one line", {}, {}};

    // Removed with its files on return, so the results are read before that.
    const QTemporaryDir folder;
    const QString signature = folder.filePath("signature");
    const QString content = folder.filePath("content");
    const QString signer = folder.filePath("signer");
    write(signature, *der);
    QStringList verify = {"cms",     "-verify", "-engine", "gost",   "-binary",
                          "-inform", "DER",     "-in",     signature};
    if (detachedContent) {
        write(content, *detachedContent);
        verify << "-content" << content;
    }

    // The command checks the CAdES attributes only together with the certificate's issuer, so the
    // certificate is taken out first and then trusted.
    const QString verified = folder.filePath("verified");
    // The order matters: the second run reads the signer file that the first one writes.
    // -partial_chain lets that certificate end the chain although it isn't a root.
    for (const QStringList &options :
         {QStringList{"-noverify", "-signer", signer},
          QStringList{"-cades", "-partial_chain", "-CAfile", signer, "-out", verified}}) {
        QProcess openssl;
        openssl.start("openssl", verify + options);
        if (!openssl.waitForFinished() || openssl.exitCode() != 0)
            return {QString::fromUtf8(openssl.readAllStandardError()), {}, {}};
    }
    return {{}, read(verified), innOf(read(signer))};
}
} // namespace

CheckedSignature checkAttached(const QByteArray &base64)
{
    return check(base64, nullptr);
}

CheckedSignature checkDetached(const QByteArray &base64, const QByteArray &content)
{
    return check(base64, &content);
}
