#include "cades_signer.h"

#include "certificate_subject.h"
#include "gost_engine.h"
#include "key_folder.h"

#include <openssl/err.h>
#include <openssl/provider.h>

#include <algorithm>

namespace
{
/// OpenSSL settings of our own: the rest of the process, TLS above all, doesn't see them.
class Library
{
public:
    Library()
        : m_context(OSSL_LIB_CTX_new())
        , m_default(OSSL_PROVIDER_load(m_context, "default"))
        // PKCS#12 files that other programs wrote are often encrypted with what is outdated now.
        , m_legacy(OSSL_PROVIDER_load(m_context, "legacy"))
    {
        ERR_clear_error();
    }
    ~Library()
    {
        if (m_legacy)
            OSSL_PROVIDER_unload(m_legacy);
        if (m_default)
            OSSL_PROVIDER_unload(m_default);
        OSSL_LIB_CTX_free(m_context);
    }
    Library(const Library &) = delete;
    Library &operator=(const Library &) = delete;

    OSSL_LIB_CTX *context() const { return m_context; }

private:
    OSSL_LIB_CTX *m_context;
    OSSL_PROVIDER *m_default;
    OSSL_PROVIDER *m_legacy;
};

QString thumbprint(const X509 *certificate)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int length = 0;
    X509_digest(certificate, EVP_sha1(), digest, &length);
    const auto bytes = QByteArray::fromRawData(reinterpret_cast<const char *>(digest), length);
    return QString::fromLatin1(bytes.toHex().toUpper());
}

QString serialNumber(const X509 *certificate)
{
    const ASN1_INTEGER *number = X509_get0_serialNumber(certificate);
    const QByteArray bytes(reinterpret_cast<const char *>(ASN1_STRING_get0_data(number)),
                           ASN1_STRING_length(number));
    return QString::fromLatin1(bytes.toHex().toUpper());
}

QDateTime validTo(const X509 *certificate)
{
    tm time{};
    if (!ASN1_TIME_to_tm(X509_get0_notAfter(certificate), &time))
        return {};
    return QDateTime(QDate(time.tm_year + 1900, time.tm_mon + 1, time.tm_mday),
                     QTime(time.tm_hour, time.tm_min, time.tm_sec), Qt::UTC)
        .toLocalTime();
}

QString lastError()
{
    const char *reason = ERR_reason_error_string(ERR_peek_last_error());
    return QString::fromLatin1(reason ? reason : "unknown error");
}

Signature makeSignature(const KeyEntry &entry, const QByteArray &data, Signer::Kind kind,
                        OSSL_LIB_CTX *library)
{
    const GostEngine gost;
    ERR_clear_error();
    unsigned int flags = CMS_BINARY | CMS_CADES | CMS_NOSMIMECAP;
    if (kind == Signer::Kind::Detached)
        flags |= CMS_DETACHED;
    const BioHandle content(BIO_new_mem_buf(data.constData(), int(data.size())));
    const CmsHandle cms(CMS_sign_ex(entry.certificate.get(), entry.key.get(), entry.issuers.get(),
                                    content.get(), flags, library, nullptr));
    unsigned char *der = nullptr;
    const int length = cms ? i2d_CMS_ContentInfo(cms.get(), &der) : 0;
    if (length <= 0)
        return {{}, "Не удалось создать подпись: " + lastError()};
    const QByteArray base64 = QByteArray(reinterpret_cast<const char *>(der), length).toBase64();
    OPENSSL_free(der);
    return {base64, {}};
}
} // namespace

struct CadesSigner::Private {
    Private(QString folder, AskPassPhrase ask)
        : keys(std::move(folder), std::move(ask), library.context())
    {
    }

    std::optional<KeyEntry> find(const QString &wanted, KeyFolder::Asking asking)
    {
        std::vector<KeyEntry> entries = keys.entries(asking);
        const auto found =
            std::find_if(entries.rbegin(), entries.rend(), [&](const KeyEntry &entry) {
                return thumbprint(entry.certificate.get()) == wanted;
            });
        if (found == entries.rend())
            return {};
        return std::move(*found);
    }

    Library library;
    KeyFolder keys;
};

CadesSigner::CadesSigner(QString folder, AskPassPhrase ask)
    : d(std::make_unique<Private>(std::move(folder), std::move(ask)))
{
}

CadesSigner::~CadesSigner() = default;

QList<Certificate> CadesSigner::certificates()
{
    QList<Certificate> certificates;
    for (const KeyEntry &entry : d->keys.entries(KeyFolder::Asking::Yes)) {
        const X509 *certificate = entry.certificate.get();
        certificates.append({thumbprint(certificate),
                             subjectText(X509_get_subject_name(certificate)),
                             serialNumber(certificate), validTo(certificate)});
    }
    return certificates;
}

QString CadesSigner::folder() const
{
    return d->keys.folder();
}

QString CadesSigner::problem()
{
    return GostEngine::problem();
}

Signature CadesSigner::sign(const QByteArray &data, const QString &thumbprint, Kind kind)
{
    if (thumbprint.isEmpty())
        return {};
    // The pass phrases of other files are none of this signature's business.
    std::optional<KeyEntry> entry = d->find(thumbprint, KeyFolder::Asking::No);
    if (!entry)
        entry = d->find(thumbprint, KeyFolder::Asking::Yes);
    if (!entry)
        return {{}, d->keys.problem()};
    if (!X509_get0_pubkey(entry->certificate.get())) {
        const QString problem = GostEngine::problem();
        return {{}, problem.isEmpty() ? "Алгоритм сертификата не поддерживается" : problem};
    }
    if (!d->keys.unlock(*entry, KeyFolder::Asking::Yes))
        return {{}, d->keys.problem()};
    return makeSignature(*entry, data, kind, d->library.context());
}

bool CadesSigner::isDeclined(const QString &thumbprint)
{
    if (!d->keys.hasDeclined())
        return false;
    std::optional<KeyEntry> entry = d->find(thumbprint, KeyFolder::Asking::No);
    return !entry || !d->keys.unlock(*entry, KeyFolder::Asking::No);
}

void CadesSigner::retryDeclined()
{
    d->keys.retryDeclined();
}
