#include "product_group.h"

namespace
{
// Introduction kinds
const QString Russia = "Производство РФ";
const QString Contract = "Контрактное производство РФ";
const QString Persons = "Получение от физических лиц";
const QString CrossBorder = "Трансграничная торговля";
const QString Import = "Импорт с ФТС";
const QString Stock = "Маркировка остатков";
const QString OutsideEaeu = "Производство вне ЕАЭС";

const QStringList Permits = {"Сертификат соответствия", "Декларация о соответствии"};
const QStringList PermitsWithRegistration =
    Permits + QStringList{"Свидетельство о гос. регистрации"};

const QStringList ShortRemarkReasons = {"Испорчен или утерян", "Ошибки описания"};
const QStringList RemarkReasons =
    ShortRemarkReasons + QStringList{"Возврат по кассовому чеку", "Возврат интернет-продажи",
                                     "Возврат накладной от ЮЛ (ИП)",
                                     "Продажа приобретенного не для продажи", "Возврат из ЕАЭС"};

const QString ReturnedToPerson = "Возврат физическому лицу";
const QString VendingMachine = "Реализация через вендинговый аппарат";
const QString Expired = "Истечение срока годности";
const QString ForProduction = "Использование для производственных целей";
const QString ForMedicine = "Использование для медицинского применения";

/// The reasons that every group has, followed by the group's own.
QStringList reasons(const QStringList &own = {})
{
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

QList<ProductGroup> makeGroups()
{
    return {
        {
            .name = "ПРЕДМЕТЫ ОДЕЖДЫ, БЕЛЬЕ",
            .code = "lp",
            .catalogueForm = "NC_lp_frm",
            .codeTreeForm = "lp_OpisanieFRM",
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
            .code = "lp",
            .cardFiles = "lp3v",
            .catalogueForm = "NC_lp3v_frm",
            .codeTreeForm = "lp3v_OpisanieFRM",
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
            .code = "shoes",
            .catalogueForm = "NC_shoes_frm",
            .codeTreeForm = "shoes_OpisanieFRM",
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
            .code = "perfumery",
            .catalogueForm = "NC_perfum_frm",
            .codeTreeForm = "perfumery_OpisanieFRM",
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
            .code = "tires",
            .catalogueForm = "NC_tires_frm",
            .codeTreeForm = "tires_OpisanieFRM",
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
            .code = "bio",
            .catalogueForm = "NC_bio_frm",
            .codeTreeForm = "bio_OpisanieFRM",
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
            .code = "bicycle",
            .catalogueForm = "NC_bicycle_frm",
            .codeTreeForm = "bicycle_OpisanieFRM",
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
            .code = "wheelchairs",
            .catalogueForm = "NC_wheelchairs_frm",
            .codeTreeForm = "wheelchairs_OpisanieFRM",
            .hasCatalogue = false,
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
            .code = "antiseptic",
            .catalogueForm = "NC_antiseptic_frm",
            .codeTreeForm = "antiseptic_OpisanieFRM",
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
            .code = "toys",
            .catalogueForm = "NC_toys_frm",
            .codeTreeForm = "toys_OpisanieFRM",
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
            .code = "autofluids",
            .catalogueForm = "NC_autofluids_frm",
            .codeTreeForm = "autofluids_OpisanieFRM",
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
            .code = "chemistry",
            .isInSelector = false,
            .catalogueForm = "NC_chemistry_frm",
            .codeTreeForm = "",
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
    static const QList<ProductGroup> groups = makeGroups();
    return groups;
}

void CurrentGroup::select(const QString &name)
{
    const QList<ProductGroup> &groups = productGroups();
    for (int i = 0; i < groups.size(); ++i) {
        if (groups.at(i).name != name || i == m_index)
            continue;
        m_index = i;
        emit changed();
        return;
    }
}
