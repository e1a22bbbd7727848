#include "product_group.h"

const QList<ProductGroup> &productGroups()
{
    static const QList<ProductGroup> groups = {
        {"ПРЕДМЕТЫ ОДЕЖДЫ, БЕЛЬЕ", "lp"}, {"ОДЕЖДА ( 1 СЛОЙ, ДЕТСКАЯ)", "lp"},
        {"ОБУВНЫЕ ТОВАРЫ", "shoes"},      {"ДУХИ И ТУАЛЕТНАЯ ВОДА", "perfumery"},
        {"ШИНЫ И ПОКРЫШКИ", "tires"},     {"БИОЛОГИЧЕСКИ АКТИВНЫЕ ДОБАВКИ", "bio"},
        {"ВЕЛОСИПЕДЫ И РАМЫ", "bicycle"}, {"МЕДИЦИНСКИЕ ИЗДЕЛИЯ", "wheelchairs"},
        {"АНТИСЕПТИКИ", "antiseptic"},    {"ИГРЫ И ИГРУШКИ ДЛЯ ДЕТЕЙ", "toys"},
        {"МОТОРНЫЕ МАСЛА", "autofluids"}, {"КОСМЕТИКА, БЫТОВАЯ ХИМИЯ", "chemistry", false},
    };
    return groups;
}

void CurrentGroup::select(const QString &name)
{
    const QList<ProductGroup> &groups = productGroups();
    for (int i = 0; i < groups.size(); ++i) {
        if (groups.at(i).name != name || i == m_index)
            continue;
        m_index = i;
        emit changed();
        return;
    }
}
