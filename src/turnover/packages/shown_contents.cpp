#include "shown_contents.h"

#include "document_checks.h"
#include "operator_exchange.h"
#include "package_contents.h"
#include "program_state.h"

#include <QWidget>

#include <algorithm>

ShownContents::ShownContents(OperatorExchange &exchange, QWidget *asking)
    : QObject(asking)
    , m_exchange(exchange)
    , m_asking(asking)
{
    connect(&exchange.state().codeTable, &CodeTable::codesReplaced, this,
            [this] { m_shown.clear(); });
}

bool ShownContents::isReplaceable() const
{
    const QStringList codes = identifiers(m_exchange.state().codeTable);
    return std::all_of(codes.begin(), codes.end(),
                       [&](const QString &code) { return m_shown.contains(code); });
}

void ShownContents::show(const QString &package)
{
    if (!isReplaceable())
        return;
    CodeTable &table = m_exchange.state().codeTable;
    openPackage(m_asking, m_exchange, package);
    const QStringList codes = identifiers(table);
    if (codes == QStringList(package))
        table.clearCodes(); // nothing is known of it, and it doesn't lie in itself
    else
        m_shown = QSet<QString>(codes.begin(), codes.end());
}
