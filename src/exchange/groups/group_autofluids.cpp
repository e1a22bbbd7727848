/*
 * Describes a product group that, besides card columns and orders, has its own attributes for
 * labels. autofluidsGroup puts it all together and takes the attributes from labelAttributes.
 */
#include "all_groups.h"

namespace
{
// The numbers are attribute ids, and their order is that of the list. 15448 and 2440 stand twice,
// first for the attribute itself and then for its unit, titled "ЕИ". The attributes of permits go
// between the group's own and 2478; a default entry, none, comes last.
QList<LabelAttribute> labelAttributes()
{
    using Part = LabelAttribute::Part;
    const LabelAttribute none;
    return QList<LabelAttribute>{
               {12},    {15837},
               {15448}, {15448, Part::Unit, "ЕИ"},
               {2710},  {2713},
               {2673},  {2483},
               {13796}, {2630},
               {13933}, {3959},
               {3961},  {2503},
               {2482},  {13797},
               {2440},  {2440, Part::Unit, "ЕИ"},
               {13836},
           } +
           labelAttributesOfPermits() + QList<LabelAttribute>{{2478}, none};
}
} // namespace

GroupDescription autofluidsGroup()
{
    using namespace CardColumns;
    using namespace ReleaseMethod;
    using namespace CodeType;
    // The list is narrowed twice: by the product group id and, with ByCode, by the customs codes.
    // passedOver stays empty, so no code of the group is excepted. A new customs code therefore
    // has to be added here before its cards are listed.
    return {
        .key = "autofluids",
        .customsCodes = {"2710", "3403", "3819", "3820"},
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
                .filter = CardList::ByCode,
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
        .labelAttributes = labelAttributes(),
        .codeForms = CodeForms::WithShort,
    };
}
