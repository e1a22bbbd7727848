/*
 * Describes a product group with many customs headings and its own card columns, as data without
 * any logic.
 */
#include "all_groups.h"

GroupDescription bioGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // The customs codes don't narrow the card list, because filter keeps its default None.
    // StatusCode shows goodStatus as the card has it, whereas Status would put it into words. Sign
    // asks for technical first, then kit, then set; CardKind would ask for set first, so
    // exchanging them changes what a card with several flags is called. Of the roles, the columns
    // have Name and Brand.
    return {
        .key = "bio",
        .customsCodes = {"1204", "1208", "1210", "1212", "1302", "1504", "1515", "1516",
                         "1517", "1602", "1702", "1704", "1806", "1904", "2101", "2106",
                         "2202", "2922", "2923", "2936", "3001", "3002"},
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
