#include "upd_operations.h"

const QList<UpdOperation> &updOperations(UpdFormat format)
{
    static const QList<UpdOperation> in501 = {{"Продажа", {}},
                                              {"Передача агенту", "4"},
                                              {"Возврат от агента", "5"},
                                              {"Закупка через агента", "6"},
                                              {"Возврат закупки через агента", "7"},
                                              {"Возврат от Покупателя Продавцу", "8"},
                                              {"Расчет по чеку ККТ", "10"}};
    static const QList<UpdOperation> operations = {{{}, {}},
                                                   {"Передача агенту", "00005"},
                                                   {"Возврат от агента", "00006"},
                                                   {"Возврат от покупателя Продавцу", "00009"},
                                                   {"Передача на хранение", "00030"},
                                                   {"Возврат с хранения", "00031"}};
    return format == UpdFormat::V501 ? in501 : operations;
}
