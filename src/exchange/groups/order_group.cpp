/*
 * Sorts the captions of the order table into kinds and turns them into the station's names.
 * Captions are compared whole with the shared constants, so a cell with other text is neither new
 * nor marked again and gets an empty name.
 */
#include "order_group.h"

#include "group_description.h"

using namespace ReleaseMethod;
using namespace CodeType;

QStringList ReleaseMethod::newGoodsAnd(const QStringList &further)
{
    // Production and Import take positions 0 and 1, so a group's own methods start at 2;
    // usualMethod relies on this.
    return QStringList{Production, Import} + further;
}

const OrderGroup &orderGroup(const ProductGroup &group)
{
    return descriptionOf(group).orders;
}

bool isMarkedAgain(const QString &releaseMethod)
{
    // Commission and Eaeu are neither marked again nor new goods.
    return releaseMethod == Remark || releaseMethod == Remains;
}

bool isNewGoods(const QString &releaseMethod)
{
    return releaseMethod == Production || releaseMethod == Import;
}

QString ReleaseMethodType(const QString &caption)
{
    if (caption == Production)
        return "PRODUCTION";
    if (caption == Import)
        return "IMPORT";
    if (caption == Remark)
        return "REMARK";
    if (caption == Commission)
        return "COMMISSION";
    if (caption == Remains)
        return "REMAINS";
    return {};
}

QString cisType(const QString &codeType)
{
    if (codeType == Unit)
        return "UNIT";
    if (codeType == GroupPack)
        return "GROUP";
    // The station has one name for both kinds of set, so the caption can't be told back from it.
    if (codeType == Set || codeType == SetWithContents)
        return "SET";
    if (codeType == Bundle)
        return "BUNDLE";
    return {};
}
