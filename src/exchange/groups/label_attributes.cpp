/*
 * Lists the catalogue attributes that fill the label columns, in the order of the columns. Label
 * templates name a column by its number, so an entry put in or taken out moves the ones after it
 * and changes what existing labels print.
 */
#include "label_attributes.h"

QList<LabelAttribute> labelAttributesOfClothes()
{
    using Part = LabelAttribute::Part;
    // The first entry is Pr5, so the third is Pr7 and the nineteenth Pr23. The permits then take
    // Pr24 to Pr29, and the last two entries Pr30 and Pr31.
    return QList<LabelAttribute>{
               {12},    {13914}, {13914, Part::Unit, "Тип"},
               {36},    {35},    {35, Part::Unit, "Тип размера"},
               {15435}, {14013}, {557},
               {14024}, {2483},  {13967},
               {23828}, {2630},  {13933},
               {3959},  {2503},  {2482},
               {13797},
           } +
           labelAttributesOfPermits() + QList<LabelAttribute>{{2478}, {13836}};
}

QList<LabelAttribute> labelAttributesOfPermits()
{
    using Part = LabelAttribute::Part;
    // Each id comes twice, so the date column needs a title of its own; otherwise both would bear
    // the attribute's name.
    return {
        {23561, Part::PermitNumber}, {23561, Part::PermitDate, "Дата СС"},
        {23557, Part::PermitNumber}, {23557, Part::PermitDate, "Дата ДС"},
        {23765, Part::PermitNumber}, {23765, Part::PermitDate, "Дата СГР"},
    };
}
