#include "document_summary.h"

#include "dates.h"
#include "operator_dictionaries.h"

namespace
{
QString countedCodes(qsizetype count)
{
    const qsizetype last = count % 10;
    const bool isTeen = count % 100 / 10 == 1;
    const QString noun = isTeen || last == 0 || last > 4 ? u" кодов"_qs
                         : last == 1                     ? u" код"_qs
                                                         : u" кода"_qs;
    return QString::number(count) + noun;
}
} // namespace

QString DocumentSummary::text() const
{
    QStringList parts = {codes.isEmpty() ? QString() : countedCodes(codes.size()),
                         title.isEmpty() ? TypeDocument(typeCode(type)) : title, purpose};
    if (date.isValid())
        parts << dateText(date);
    parts << details;
    parts.removeAll(QString());
    return parts.join(", ");
}
