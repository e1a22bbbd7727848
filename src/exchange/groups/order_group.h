#pragma once

#include "card_list.h"
#include "product_group.h"

// The captions of the order entry. They stand in the cells of the order table.

namespace ReleaseMethod
{
inline const QString Production = "Производство в РФ";
inline const QString Import = "Ввезен в РФ (Импорт)";
inline const QString Remark = "Перемаркировка";
inline const QString Commission = "Принят на комиссию";
inline const QString Remains = "Маркировка остатков";
inline const QString Eaeu = "Ввезен в РФ из стран ЕАЭС";

/// The ways that every group has, followed by the group's own.
QStringList newGoodsAnd(const QStringList &further);
} // namespace ReleaseMethod

namespace CodeType
{
inline const QString Unit = "Единица товара";
inline const QString GroupPack = "Групповая потреб. упаковка";
inline const QString Set = "Набор";
inline const QString SetWithContents = "Набор с вложениями";
inline const QString Bundle = "Комплект";
} // namespace CodeType

/// What else the order table tells of the goods: from their cards, or from the column of a workbook
/// with an order.
struct OrderDetail {
    QString title;
    CardRole role;
    int sheetColumn = -1;
};

/// How marking codes are ordered for a product group.
struct OrderGroup {
    QString templateId = {}; ///< how the station is to lay out the codes
    QStringList codeTypes = {CodeType::Unit};
    QStringList releaseMethods = {ReleaseMethod::Production, ReleaseMethod::Import,
                                  ReleaseMethod::Remark, ReleaseMethod::Commission,
                                  ReleaseMethod::Eaeu};
    int usualMethod = 0;
    /// How codes for technical cards may be released, the usual way first.
    QStringList technicalMethods = {ReleaseMethod::Remark};
    bool choosesCodeType = false; ///< `cbTipKM` is enabled
    bool choosesPayment = false;  ///< `cbOplata` is enabled
    bool tellsPayment = false;    ///< the station wants to know of payment on emission
    bool asksOwner = false;       ///< goods marked again may have another owner: `edProdInn`
    QList<OrderDetail> details = {};
    bool cardTellsCodeType = false; ///< orders from files take it from there

    // What the station tells of ordered goods besides their name. Code files can be named by it.
    bool tellsLook = false;    ///< colour, size, and whether it is a set
    bool tellsPackage = false; ///< package, weight and fat content
};

const OrderGroup &orderGroup(const ProductGroup &group);

/// Goods marked before, with codes of their own.
bool isMarkedAgain(const QString &releaseMethod);
/// New goods, which technical cards are not for.
bool isNewGoods(const QString &releaseMethod);

// What the station calls them; empty for a caption that it has no name for.
QString ReleaseMethodType(const QString &caption);
QString cisType(const QString &codeType);
