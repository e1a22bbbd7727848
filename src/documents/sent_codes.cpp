#include "sent_codes.h"

#include "dates.h"

#include <algorithm>

void SentCodes::add(const QString &document, const QStringList &codes, bool isInDoubt)
{
    if (!codes.isEmpty())
        m_sendings.prepend({document, QSet<QString>(codes.begin(), codes.end()), now(), isInDoubt});
}

QString SentCodes::question(const QStringList &codes) const
{
    for (const Sending &sending : m_sendings) {
        const auto again =
            std::count_if(codes.begin(), codes.end(),
                          [&sending](const QString &code) { return sending.codes.contains(code); });
        if (again == 0)
            continue;
        const QString which = again == codes.size() ? u"Эти коды"_qs
                                                    : "Коды (" + QString::number(again) + " из " +
                                                          QString::number(codes.size()) + ")";
        return which +
               (sending.isInDoubt ? u" могли быть отправлены в "_qs : u" уже отправлены в "_qs) +
               sending.time.toString("HH:mm") + ", " + sending.document + ". Отправить ещё раз?";
    }
    return {};
}
