#include "all_groups.h"

GroupDescription bioGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    return {
        .key = "bio",
        .cards =
            {
                .columns =
                    {
                        Name,
                        Trademark,
                        {"Тип продукта", "productType"},
                        {"Тип упаковки", "packageType"},
                        {"Материал упаковки", "packMaterial"},
                        {"Форма выпуска", "releaseForm"},
                        {"Объем/вес единицы", "unitVolumeWeight"},
                        {"Срок годности", "expireDuration"},
                        Producer,
                        Country,
                        {"ТН ВЭД 10", "tnVedCode10"},
                        {"Состав продукта", "structure"},
                        {"Рекомендации", "recommendForUse"},
                        {"Область применения", "applicationArea"},
                        {"Условия хранения", "storageConditions"},
                        StatusCode,
                        Sign,
                    },
            },
        .orders =
            {
                .templateId = "30",
                .codeTypes = {Unit, GroupPack, Set},
                .releaseMethods = newGoodsAnd({Remark}),
                .choosesCodeType = true,
                .choosesPayment = true,
                .tellsPayment = true,
                .asksOwner = true,
            },
    };
}
