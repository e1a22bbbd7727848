#include "document_tab.h"

#include "busy.h"
#include "company_lookup.h"
#include "document_checks.h"
#include "program_state.h"
#include "upload_file.h"

namespace
{
/// A table is also loaded anew when its codes are put into packages, or scanned ones join them.
bool areOtherCodes(const QStringList &before, const CodeTable &table)
{
    const qsizetype common = std::min<qsizetype>(before.size(), table.rows());
    for (int row = 0; row < common; ++row) {
        if (table.text(row, CodeTable::Identifier) != before.at(row))
            return true;
    }
    return common == 0;
}
} // namespace

DocumentTab::DocumentTab(const DocumentParts &parts, QWidget *parent)
    : QWidget(parent)
    , m_parts(parts)
    , m_state(parts.state)
    , m_fields(parts.state)
{
    connect(&m_fields, &DocumentFields::edited, this, &DocumentTab::edited);
    const CodeTable &table = m_state.codeTable;
    connect(&table, &CodeTable::modelAboutToBeReset, this,
            [this, &table] { m_replacedCodes = identifiers(table); });
    connect(&table, &CodeTable::modelReset, this, [this, &table] {
        const QStringList before = std::exchange(m_replacedCodes, {});
        if (m_fields.isEmpty() && !before.isEmpty() && areOtherCodes(before, table))
            startDocument();
    });
}

QString DocumentTab::companyName(const QString &inn)
{
    const Busy busy(this);
    return m_parts.companies.SearchNameFromINN(inn);
}

bool DocumentTab::saveFile(const UploadFile &file, const QByteArray &document)
{
    if (!saveUploadFile(this, file, document))
        return false;
    documentTried(true);
    return true;
}

void DocumentTab::documentTried(bool isGone)
{
    m_fields.tried(identifiers(m_state.codeTable), isGone);
    afterSending();
}
