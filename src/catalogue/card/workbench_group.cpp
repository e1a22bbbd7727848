/*
 * Finds the descriptions of product groups by key and works out which attributes a feed sends, in
 * which order.
 */
#include "workbench_group.h"

#include "customs_codes.h"
#include "product_group.h"

#include <algorithm>

std::function<QStringList(const CatalogueCard &)> fixedList(const QStringList &entries)
{
    // The lambda keeps its own copy, so the list may be a temporary of the caller.
    return [entries](const CatalogueCard &) { return entries; };
}

QString wholeCustomsCode(const CatalogueCard &card)
{
    return card[CardFields::TariffCode].trimmed().left(CustomsCodeLength);
}

const WorkbenchGroup *workbenchOf(const QString &key)
{
    const QVector<WorkbenchGroup> &groups = workbenchGroups();
    const auto found = std::find_if(groups.begin(), groups.end(),
                                    [&](const WorkbenchGroup &group) { return group.key == key; });
    return found == groups.end() ? nullptr : &*found;
}

const ProductGroup &productGroupOf(const WorkbenchGroup &group)
{
    const QList<ProductGroup> &all = productGroups();
    const auto found = std::find_if(all.begin(), all.end(), [&](const ProductGroup &candidate) {
        return candidate.key == group.key;
    });
    // The result is a reference and can't say "none", so the key of each workbench has to be among
    // productGroups().
    Q_ASSERT(found != all.end());
    return *found;
}

QVector<CardAttribute> sentAttributes(const WorkbenchGroup &group, AttributeUse by)
{
    QVector<CardAttribute> sent;
    for (const CardAttribute &attribute : group.attributes) {
        if (attribute.use == AttributeUse::Sent || attribute.use == by)
            sent << attribute;
    }
    if (by != AttributeUse::ByEditor)
        return sent;
    for (qsizetype i = 0; i < sent.size(); ++i) {
        const int next = sent.at(i).editorBefore;
        // Only attributes already placed before this one are searched, so the named one has to
        // stand earlier. Without a match the place is the attribute's own and nothing moves. With
        // A, B, C and C naming A, the rotation gives C, A, B.
        const auto place = std::find_if(sent.begin(), sent.begin() + i, [&](const auto &attribute) {
            return next != 0 && attribute.id == next;
        });
        if (place != sent.begin() + i)
            std::rotate(place, sent.begin() + i, sent.begin() + i + 1);
    }
    return sent;
}
