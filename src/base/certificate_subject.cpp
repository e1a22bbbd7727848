#include "certificate_subject.h"

#include "text.h"

#include <QStringList>

#include <openssl/x509.h>

namespace
{
struct Label {
    const char *oid;
    const char *name;
};
constexpr Label labels[] = {
    {"2.5.4.3", "CN"},
    {"2.5.4.4", "SN"},
    {"2.5.4.42", "G"},
    {"2.5.4.6", "C"},
    {"2.5.4.7", "L"},
    {"2.5.4.8", "S"},
    {"2.5.4.9", "STREET"},
    {"2.5.4.10", "O"},
    {"2.5.4.11", "OU"},
    {"2.5.4.12", "T"},
    {"1.2.840.113549.1.9.1", "E"},
    {"1.2.643.100.1", "ОГРН"},
    {"1.2.643.100.3", "СНИЛС"},
    {"1.2.643.100.4", "ИНН ЮЛ"},
    {"1.2.643.100.5", "ОГРНИП"},
    {"1.2.643.3.131.1.1", "ИНН"},
};

QString labelOf(const ASN1_OBJECT *object)
{
    char oid[128];
    OBJ_obj2txt(oid, sizeof oid, object, 1);
    for (const Label &label : labels) {
        if (qstrcmp(label.oid, oid) == 0)
            return QString::fromUtf8(label.name);
    }
    return "OID." + QString::fromLatin1(oid);
}

QString valueOf(const ASN1_STRING *string)
{
    unsigned char *utf8 = nullptr;
    const int length = ASN1_STRING_to_UTF8(&utf8, string);
    if (length < 0)
        return {};
    const QString value = QString::fromUtf8(reinterpret_cast<const char *>(utf8), length);
    OPENSSL_free(utf8);
    return value;
}

QString quotedWhereNeeded(QString value)
{
    if (!value.contains(u'"') && !value.contains(u','))
        return value;
    return u'"' + value.replace("\"", "\"\"") + u'"';
}

QString valueAfter(QString subject, const QString &marker)
{
    SplitOff(subject, marker);
    return SplitOff(subject, ",");
}

QString withoutQuotes(QString value)
{
    value.replace("\"\"", "\"");
    if (value.startsWith(u'"'))
        value.remove(0, 1);
    if (value.endsWith(u'"'))
        value.chop(1);
    return value;
}
} // namespace

QString subjectText(const X509_name_st *subject)
{
    QStringList parts;
    for (int i = 0; i < X509_NAME_entry_count(subject); ++i) {
        const X509_NAME_ENTRY *entry = X509_NAME_get_entry(subject, i);
        parts += labelOf(X509_NAME_ENTRY_get_object(entry)) + u'=' +
                 quotedWhereNeeded(valueOf(X509_NAME_ENTRY_get_data(entry)));
    }
    return parts.join(", ");
}

CertificateOwner certificateOwner(const QString &subjectText)
{
    CertificateOwner owner;
    owner.name = withoutQuotes(valueAfter(subjectText, "CN="));
    owner.person = valueAfter(subjectText, "SN=") + u' ' + valueAfter(subjectText, "G=");
    for (const char *marker : {"OID.1.2.643.100.4=", "ИНН ЮЛ=", "ИНН=", "INN="}) {
        if (owner.inn.isEmpty())
            owner.inn = valueAfter(subjectText, QString::fromUtf8(marker));
    }
    // A company's INN used to be filled up to the twelve digits of a person's.
    if (owner.inn.size() == 12 && owner.inn.startsWith("00"))
        owner.inn.remove(0, 2);
    return owner;
}
