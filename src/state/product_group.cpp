/*
 * One table describes all product groups, and CurrentGroup points into it by index. The rows are
 * put together from the shared lists of texts above them, and a field that a row leaves out keeps
 * its default from ProductGroup. The table is built once and never changed afterwards, so
 * references to its rows stay good. The order of the rows carries meaning, both for the selector
 * and for the index that CurrentGroup starts with.
 */
#include "product_group.h"

namespace
{
// Introduction kinds
const QString Russia = "Производство РФ";
const QString Contract = "Контрактное производство РФ";
// The six rows that have this kind, lp, lp3v, shoes, perfumery, tires and bicycle, are also the
// ones with ReturnedToPerson among their withdrawal reasons.
const QString Persons = "Получение от физических лиц";
const QString CrossBorder = "Трансграничная торговля";
const QString Import = "Импорт с ФТС";
// This kind is what sets the introduction kinds of lp3v apart from those of lp.
const QString Stock = "Маркировка остатков";
const QString OutsideEaeu = "Производство вне ЕАЭС";

// Constants of one file are made in the order in which they stand, so this list has to precede the
// one built from it.
const QStringList Permits = {"Сертификат соответствия", "Декларация о соответствии"};
// The registration is added at the end, so the first two permits have the same places, 0 and 1, in
// both lists.
const QStringList PermitsWithRegistration =
    Permits + QStringList{"Свидетельство о гос. регистрации"};

// For bio, wheelchairs and antiseptic, which have no reasons that speak of a return or a resale.
const QStringList ShortRemarkReasons = {"Испорчен или утерян", "Ошибки описания"};
// Begins with the short list, so places 0 and 1 mean the same in every group; the longer list goes
// on from 2 to 6.
const QStringList RemarkReasons =
    ShortRemarkReasons + QStringList{"Возврат по кассовому чеку", "Возврат интернет-продажи",
                                     "Возврат накладной от ЮЛ (ИП)",
                                     "Продажа приобретенного не для продажи", "Возврат из ЕАЭС"};

// From here on come reasons that only some groups have. They are handed to reasons() as the
// group's own and land behind the common ones.
const QString ReturnedToPerson = "Возврат физическому лицу";
const QString VendingMachine = "Реализация через вендинговый аппарат";
// Given to the same three groups that use ShortRemarkReasons.
const QString Expired = "Истечение срока годности";
const QString ForProduction = "Использование для производственных целей";
const QString ForMedicine = "Использование для медицинского применения";

/// The reasons that every group has, followed by the group's own.
/// The user's choice is stored as its place in this list: new ones go behind the group's own.
QStringList reasons(const QStringList &own = {})
{
    // The common reasons take the places 0 to 13, and the group's own start at 14. For perfumery
    // 14 is ReturnedToPerson and 15 VendingMachine, while for bio 14 is VendingMachine and 15
    // Expired, so a stored place means something only together with its group. One more common
    // reason would move all the own ones: VendingMachine of perfumery would go from 15 to 16, and
    // a stored 15 would then mean ReturnedToPerson.
    return QStringList{"Розничная реализация",
                       "Демонстрационные образцы",
                       "Дистанционная продажа",
                       "Использование для собственных нужд",
                       "Безвозмездная передача",
                       "Продажа по сделке с государственной тайной",
                       "Продажа по государственному контракту",
                       "Экспорт за пределы стран ЕАЭС",
                       "Трансграничная продажа в страны ЕАЭС",
                       "Утрата",
                       "Уничтожение",
                       "Конфискация",
                       "Другое",
                       "Утилизация"} +
           own;
}

// The fields of a row have to follow the order of their declaration in ProductGroup, as C++
// demands of designated initializers. Leaving out a Shown field is not the same as false: toys has
// no setsTab, so after tires, which hides that tab, it stays hidden, and after lp it stays shown.
// For a plain bool the default counts instead, so returnTab is true in every row but that of
// bicycle.
QList<ProductGroup> makeGroups()
{
    // A row put in above tires, which has index 4, moves it away from the initial m_index of
    // CurrentGroup, so that number has to change too. Keys must differ from row to row, because
    // customsTree() picks its file and its cached tree by them; codes need not, as lp and lp3v
    // show, so a code alone doesn't identify a row.
    return {
        {
            .name = "ПРЕДМЕТЫ ОДЕЖДЫ, БЕЛЬЕ",
            .key = "lp",
            .code = "lp",
            .introductionKinds = {Russia, Contract, Persons, CrossBorder, Import, OutsideEaeu},
            .permitKinds = PermitsWithRegistration,
            .withdrawalReasons = reasons({ReturnedToPerson}),
            .remarkReasons = RemarkReasons,
            .eaeuOnlyBelarus = true,
            .utilisationTab = false,
            .correctionTab = true,
            .setsTab = true,
            .correctionExpiry = false,
            .correctionVsd = false,
            .declaration = true,
        },
        {
            .name = "ОДЕЖДА ( 1 СЛОЙ, ДЕТСКАЯ)",
            .key = "lp3v",
            .code = "lp",
            .introductionKinds = {Russia, Contract, Persons, CrossBorder, Import, Stock,
                                  OutsideEaeu},
            .permitKinds = PermitsWithRegistration,
            .withdrawalReasons = reasons({ReturnedToPerson}),
            .remarkReasons = RemarkReasons,
            .eaeuOnlyBelarus = true,
            .utilisationTab = false,
            .correctionTab = true,
            .setsTab = true,
            .correctionExpiry = false,
            .correctionVsd = false,
            .declaration = true,
        },
        {
            .name = "ОБУВНЫЕ ТОВАРЫ",
            .key = "shoes",
            .code = "shoes",
            .introductionKinds = {Russia, Contract, Persons, CrossBorder, Import},
            .permitKinds = Permits,
            .withdrawalReasons = reasons({ReturnedToPerson}),
            .remarkReasons = RemarkReasons,
            .utilisationTab = false,
            .correctionTab = true,
            .setsTab = false,
            .correctionExpiry = false,
            .correctionVsd = false,
            .declaration = true,
        },
        {
            .name = "ДУХИ И ТУАЛЕТНАЯ ВОДА",
            .key = "perfumery",
            .code = "perfumery",
            .introductionKinds = {Russia, Contract, Persons, CrossBorder, Import},
            .permitKinds = PermitsWithRegistration,
            .withdrawalReasons = reasons({ReturnedToPerson, VendingMachine}),
            .remarkReasons = RemarkReasons,
            .eaeuShipment = false,
            .utilisationTab = false,
            .correctionTab = true,
            .setsTab = true,
            .correctionExpiry = false,
            .correctionVsd = false,
            .declaration = true,
        },
        {
            .name = "ШИНЫ И ПОКРЫШКИ",
            .key = "tires",
            .code = "tires",
            .introductionKinds = {Russia, Contract, Persons, CrossBorder, Import},
            .permitKinds = Permits,
            .withdrawalReasons = reasons({ReturnedToPerson}),
            .remarkReasons = RemarkReasons,
            .eaeuOnlyBelarus = true,
            .utilisationTab = false,
            .correctionTab = true,
            .setsTab = false,
            .correctionExpiry = false,
            .correctionVsd = false,
            .declaration = true,
        },
        {
            .name = "БИОЛОГИЧЕСКИ АКТИВНЫЕ ДОБАВКИ",
            .key = "bio",
            .code = "bio",
            .introductionKinds = {Russia, Contract, CrossBorder, Import, OutsideEaeu},
            .permitKinds = Permits,
            .permitAtIntroduction = false,
            .withdrawalReasons = reasons({VendingMachine, Expired}),
            .remarkReasons = ShortRemarkReasons,
            .eaeuShipment = false,
            .utilisationTab = true,
            .correctionTab = true,
            .setsTab = true,
            .utilisationExpiry = true,
            .utilisationFias = true,
            .utilisationWholeCodes = true,
            .correctionExpiry = true,
            .correctionVsd = true,
            .declaration = false,
        },
        {
            .name = "ВЕЛОСИПЕДЫ И РАМЫ",
            .key = "bicycle",
            .code = "bicycle",
            .introductionKinds = {Russia, Contract, Persons, CrossBorder, Import, Stock,
                                  OutsideEaeu},
            .permitKinds = Permits,
            .withdrawalReasons = reasons({ReturnedToPerson, ForProduction}),
            .remarkReasons = RemarkReasons,
            .eaeuShipment = false,
            .utilisationTab = true,
            .setsTab = false,
            .returnTab = false,
            .utilisationWholeCodes = true,
            .correctionExpiry = false,
            .correctionVsd = false,
            .declaration = true,
        },
        {
            .name = "МЕДИЦИНСКИЕ ИЗДЕЛИЯ",
            .key = "wheelchairs",
            .code = "wheelchairs",
            .introductionKinds = {Russia, Contract, CrossBorder, Import, Stock, OutsideEaeu},
            .permitKinds = PermitsWithRegistration,
            .withdrawalReasons = reasons({ForProduction, ForMedicine, VendingMachine, Expired}),
            .remarkReasons = ShortRemarkReasons,
            .eaeuShipment = false,
            .utilisationTab = true,
            .correctionTab = true,
            .setsTab = true,
            .utilisationExpiry = true,
            .utilisationNumbers = true,
            .correctionExpiry = true,
            .correctionVsd = false,
            .declaration = true,
        },
        {
            .name = "АНТИСЕПТИКИ",
            .key = "antiseptic",
            .code = "antiseptic",
            .introductionKinds = {Russia, Contract, CrossBorder, Import, Stock, OutsideEaeu},
            .permitKinds = PermitsWithRegistration,
            .withdrawalReasons = reasons({VendingMachine, Expired}),
            .remarkReasons = ShortRemarkReasons,
            .eaeuShipment = false,
            .utilisationTab = true,
            .correctionTab = true,
            .setsTab = true,
            .correctionExpiry = true,
            .correctionVsd = false,
            .declaration = true,
        },
        {
            .name = "ИГРЫ И ИГРУШКИ ДЛЯ ДЕТЕЙ",
            .key = "toys",
            .code = "toys",
            .introductionKinds = {Russia, Contract, CrossBorder, Import, Stock, OutsideEaeu},
            .permitKinds = Permits,
            .withdrawalReasons = reasons(),
            .remarkReasons = RemarkReasons,
            .utilisationTab = true,
            .correctionTab = false,
            .remarkTab = false,
            .utilisationExpiry = true,
        },
        {
            .name = "МОТОРНЫЕ МАСЛА",
            .key = "autofluids",
            .code = "autofluids",
            .introductionKinds = {Russia, Contract, CrossBorder, Import, Stock, OutsideEaeu},
            .permitKinds = Permits,
            .withdrawalReasons = reasons(),
            .remarkReasons = RemarkReasons,
            .utilisationTab = true,
            .remarkTab = false,
            .utilisationExpiry = true,
            .utilisationWholeCodes = true,
            .correctionExpiry = true,
        },
        {
            .name = "КОСМЕТИКА, БЫТОВАЯ ХИМИЯ",
            .key = "chemistry",
            .code = "chemistry",
            .isInSelector = false,
            .introductionKinds = {Russia},
            .permitKinds = Permits,
            .withdrawalReasons = reasons(),
            .remarkReasons = RemarkReasons,
        },
    };
}
} // namespace

const QList<ProductGroup> &productGroups()
{
    // Built at the first call, and C++ lets only one thread do it while others wait. The texts
    // above are made when the program starts, so no static object of another source file may call
    // this from its constructor: it could find them still empty, and the table would stay that
    // way.
    static const QList<ProductGroup> groups = makeGroups();
    return groups;
}

// The name has to match exactly, blanks and case included. isInSelector isn't looked at, so the
// chemistry group can be chosen by its name too.
void CurrentGroup::select(const QString &name)
{
    const QList<ProductGroup> &groups = productGroups();
    for (int i = 0; i < groups.size(); ++i) {
        // The present group is passed over like a wrong name, so choosing it again runs to the end
        // of the loop without a signal. A caller can't tell this from an unknown name.
        if (groups.at(i).name != name || i == m_index)
            continue;
        // Set before the signal, so that slots calling group() or GruppKod() already get the new
        // row.
        m_index = i;
        emit changed();
        return;
    }
}
