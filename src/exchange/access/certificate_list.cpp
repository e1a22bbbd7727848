#include "certificate_list.h"

#include "certificate_subject.h"
#include "dates.h"

CertificateList listCertificates(const QList<Certificate> &certificates,
                                 const QString &storedThumbprint)
{
    CertificateList list;
    for (const Certificate &certificate : certificates) {
        if (certificate.validTo <= now())
            continue;
        if (certificate.thumbprint == storedThumbprint)
            list.selected = int(list.entries.size());
        const CertificateOwner owner = certificateOwner(certificate.subjectName);
        list.entries.append({certificate.thumbprint,
                             owner.name + "   до " + dateText(certificate.validTo.date()),
                             owner.name, owner.person, owner.inn});
    }
    return list;
}
