/*
 * Chooses the certificate to propose for signing in, and finds the INN behind a stored sign-in.
 * Certificates are scored against the stored thumbprint and the company's INN; valid ones are
 * listed, expired ones only compared.
 */
#include "certificate_list.h"

#include "certificate_subject.h"
#include "dates.h"
#include "session.h"

#include <algorithm>

namespace
{
/// How well a certificate fits the company; 0: it is another one's.
int fitness(const CertificateEntry &entry, const QString &storedThumbprint, const QString &inn)
{
    if (entry.thumbprint == storedThumbprint)
        return 3;
    // Without an INN everyone gets 2, so the first valid certificate is selected unless the stored
    // one is there.
    if (entry.inn == inn || inn.isEmpty())
        return 2;
    return entry.isPersonal ? 1 : 0;
}
} // namespace

CertificateList listCertificates(const QList<Certificate> &certificates,
                                 const QString &storedThumbprint, const QString &inn)
{
    CertificateList list;
    int best = 0;
    int bestExpired = 0;
    for (const Certificate &certificate : certificates) {
        const CertificateOwner owner = certificateOwner(certificate.subjectName);
        // A sole trader's names his registration, a company's has the shorter INN.
        const bool isPersonal = owner.inn.size() != 10 && !certificate.subjectName.contains("ОГРН");
        const QString caption = owner.name + "   до " + dateText(certificate.validTo.date());
        const CertificateEntry entry = {certificate.thumbprint, caption,   owner.name,
                                        owner.person,           owner.inn, isPersonal};
        // Being the stored one doesn't count for an expired certificate. One with the company's
        // INN (2) sets hasExpired when the best valid one is merely personal (1), but not when a
        // valid one has that INN too.
        if (certificate.validTo <= now()) {
            bestExpired = std::max(bestExpired, fitness(entry, {}, inn));
            continue;
        }
        const int fits = fitness(entry, storedThumbprint, inn);
        list.entries.append(entry);
        // Only a higher score replaces the selection, so the first of equals stays and a score of
        // 0 never selects.
        if (fits > best) {
            best = fits;
            list.selected = int(list.entries.size()) - 1;
        }
    }
    list.hasExpired = bestExpired > best;
    return list;
}

void checkOwner(Session &session, Signer &signer)
{
    if (!session.isOwnerUnchecked())
        return;
    const QList<Certificate> certificates = signer.certificates();
    const auto own =
        std::find_if(certificates.begin(), certificates.end(), [&](const Certificate &certificate) {
            return certificate.thumbprint == session.thumbprint();
        });
    if (own != certificates.end())
        session.checkOwner(certificateOwner(own->subjectName).inn);
}
