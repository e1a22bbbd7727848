#include "introduction_kind.h"

#include <QList>

const IntroductionKind &introductionKind(const QString &name)
{
    static const QList<IntroductionKind> kinds = {
        {.name = "Производство РФ",
         .documentType = TurnoverDocument::LP_INTRODUCE_GOODS,
         .dateCaption = "Дата производства: ",
         .customsCode = true},
        {.name = "Контрактное производство РФ",
         .documentType = TurnoverDocument::LK_CONTRACT_COMMISSIONING,
         .dateCaption = "Дата производства:",
         .customsCode = true,
         .contract = true},
        {.name = "Получение от физических лиц",
         .documentType = TurnoverDocument::LK_INDI_COMMISSIONING,
         .dateCaption = "Дата получения: ",
         .goodsName = true},
        {.name = "Трансграничная торговля",
         .documentType = TurnoverDocument::CROSSBORDER,
         .dateCaption = "Дата импорта",
         .customsCode = true,
         .exporter = true,
         .asFile = false},
        {.name = "Импорт с ФТС",
         .documentType = TurnoverDocument::LP_FTS_INTRODUCE,
         .permits = IntroductionKind::NoPermits,
         .declaration = true},
        {.name = "Маркировка остатков",
         .documentType = TurnoverDocument::LP_INTRODUCE_OST,
         .permits = IntroductionKind::PermitsOnDemand,
         .split = true,
         .asFile = false},
        {.name = "Производство вне ЕАЭС",
         .documentType = TurnoverDocument::LP_GOODS_IMPORT,
         .customsCode = true,
         .declaration = true,
         .customsDecision = true,
         .asFile = false},
    };
    for (const IntroductionKind &kind : kinds) {
        if (kind.name == name)
            return kind;
    }
    return kinds.first();
}
