#include "sent_documents.h"

#include <QSet>

void SentDocuments::setStatus(const QString &id, const QString &status)
{
    for (SentDocument &document : m_documents) {
        if (document.id == id)
            document.status = status;
    }
}

std::optional<SentDocuments::Repeat>
SentDocuments::repeatOf(const QString &type, const QString &purpose, const QStringList &codes) const
{
    const QSet<QString> asked(codes.begin(), codes.end());
    QSet<QString> sent;
    Repeat repeat;
    for (const SentDocument &document : m_documents) {
        if (document.type != type || document.purpose != purpose)
            continue;
        bool isShared = asked.isEmpty() && document.codes.isEmpty();
        for (const QString &code : document.codes) {
            if (asked.contains(code)) {
                sent << code;
                isShared = true;
            }
        }
        if (isShared) {
            repeat.last = document;
            ++repeat.documents;
        }
    }
    repeat.codes = sent.size();
    return repeat.documents > 0 ? std::optional(repeat) : std::nullopt;
}
