/*
 * Holds the kinds of operation for each format and finds them by code. A document stores only the
 * place in its format's list, so the order of entries carries meaning, and a place is worth
 * nothing without the format.
 */
#include "upd_operations.h"

#include <algorithm>

const QList<UpdOperation> &updOperations(UpdFormat format)
{
    // Both lists begin with an entry without code, so place 0, the default of a document, tells of
    // no operation.
    static const QList<UpdOperation> in501 = {{"Продажа", {}},
                                              {"Передача агенту", "4", true},
                                              {"Возврат от агента", "5"},
                                              {"Закупка через агента", "6"},
                                              {"Возврат закупки через агента", "7"},
                                              {"Возврат от Покупателя Продавцу", "8"},
                                              {"Расчет по чеку ККТ", "10"}};
    static const QList<UpdOperation> operations = {{{}, {}},
                                                   {"Передача агенту", "00005", true},
                                                   {"Возврат от агента", "00006"},
                                                   {"Возврат от покупателя Продавцу", "00009"},
                                                   {"Передача на хранение", "00030", true},
                                                   {"Возврат с хранения", "00031"}};
    return format == UpdFormat::V501 ? in501 : operations;
}

int operationWithCode(UpdFormat format, const QString &code)
{
    const QList<UpdOperation> &operations = updOperations(format);
    const auto found =
        std::find_if(operations.begin(), operations.end(),
                     [&code](const UpdOperation &operation) { return operation.code == code; });
    // "00009" gives 3 in the newer list and -1 in the old one. An empty code finds place 0.
    return found == operations.end() ? -1 : int(found - operations.begin());
}
