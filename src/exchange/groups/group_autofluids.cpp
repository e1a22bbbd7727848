#include "all_groups.h"

GroupDescription autofluidsGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    return {
        .key = "autofluids",
        .cards =
            {
                .columns =
                    {
                        Name,
                        Brand,
                        Kind,
                        {"Марка продукции", "productBrand"},
                        {"Объем, вес", "volumeWeight"},
                        {"Тип упаковки", "packageType"},
                        {"Материал упаковки", "packMaterial"},
                        {"Назначение", "functionalPurpose"},
                        {"Состав продукта", "structure"},
                        CustomsCode,
                        CustomsGroup,
                        {"ОКПД2", "okpd2Group"},
                        {"Подакцизность", "exciseProductCode"},
                        Country,
                        CountryCode,
                        Producer,
                        Status,
                        CardKind,
                    },
                .productGroupId = "43",
                .customsCodes = {"2710", "3403", "3819", "3820"},
            },
        .orders =
            {
                .templateId = "61",
                .codeTypes = {Unit, Set, GroupPack},
                .releaseMethods = newGoodsAnd({Remains}),
                .usualMethod = 2,
                .choosesCodeType = true,
                .choosesPayment = true,
                .asksOwner = true,
            },
        .codeForms = CodeForms::WithShort,
    };
}
