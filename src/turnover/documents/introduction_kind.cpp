#include "introduction_kind.h"

#include <QList>

const IntroductionKind &introductionKind(const QString &name)
{
    static const QList<IntroductionKind> kinds = {
        {.name = "Производство РФ", .dateCaption = "Дата производства: ", .customsCode = true},
        {.name = "Контрактное производство РФ",
         .dateCaption = "Дата производства:",
         .customsCode = true,
         .contract = true},
        {.name = "Получение от физических лиц",
         .dateCaption = "Дата получения: ",
         .goodsName = true},
        {.name = "Трансграничная торговля",
         .dateCaption = "Дата импорта",
         .customsCode = true,
         .exporter = true,
         .asFile = false},
        {.name = "Импорт с ФТС", .permits = IntroductionKind::NoPermits, .declaration = true},
        {.name = "Маркировка остатков",
         .permits = IntroductionKind::PermitsOnDemand,
         .split = true,
         .asFile = false},
        {.name = "Производство вне ЕАЭС",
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
