/*
 * Switches the current product group for the length of a scope and restores the user's by name at
 * its end, with signals blocked both times.
 */
#include "sale_group.h"

#include <QSignalBlocker>

#include <algorithm>

namespace
{
QList<ProductGroup>::const_iterator groupWithCode(const QString &code)
{
    return std::find_if(productGroups().begin(), productGroups().end(),
                        [&](const ProductGroup &group) { return group.code == code; });
}
} // namespace

SaleGroup::SaleGroup(CurrentGroup &current, const QString &code)
    : m_current(current)
    , m_chosen(current.group().name)
{
    const auto group = groupWithCode(code);
    // An unknown code leaves the user's group in place without a word, so ask isKnown()
    // beforehand.
    if (code == current.GruppKod() || group == productGroups().end())
        return;
    const QSignalBlocker quiet(m_current);
    m_current.select(group->name);
}

SaleGroup::~SaleGroup()
{
    const QSignalBlocker quiet(m_current);
    m_current.select(m_chosen);
}

bool SaleGroup::isKnown(const QString &code)
{
    return code.isEmpty() || groupWithCode(code) != productGroups().end();
}
