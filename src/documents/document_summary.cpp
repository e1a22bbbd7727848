#include "document_summary.h"

#include "counted.h"
#include "dates.h"
#include "operator_dictionaries.h"

QString DocumentSummary::text() const
{
    QStringList parts = {codes.isEmpty() ? QString()
                                         : counted(codes.size(), u"код", u"кода", u"кодов"),
                         title.isEmpty() ? TypeDocument(typeCode(type)) : title, purpose};
    if (date.isValid())
        parts << dateText(date);
    parts << details;
    parts.removeAll(QString());
    return parts.join(", ");
}
