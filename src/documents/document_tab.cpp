#include "document_tab.h"

#include "busy.h"
#include "company_lookup.h"

QString DocumentTab::companyName(const QString &inn)
{
    const Busy busy(this);
    return m_parts.companies.SearchNameFromINN(inn);
}
