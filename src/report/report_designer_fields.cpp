#include "report_designer_fields.h"

#include "report_designer_sample.h"

namespace
{
constexpr int lastColumnField = 97; // of the widest table, that of medicines and the like

const std::pair<QString, QString> namedFields[] = {
    {"Pr3", "Наименование товара"},
    {"GTIN", "GTIN (код товара)"},
    {"KM", "Серийный номер"},
    {"Nm", "Номер этикетки"},
    {"Vid", "Вид товара"},
    {"Prz", "Ввезена или произведена"},
    {"Ost", "Строка «МАРКИРОВКА ОСТАТКОВ»"},
    {"INN", "ИНН участника"},
    {"User", "Имя пользователя"},
    {"SSCC", "Код упаковки (SSCC)"},
    {"GTINW", "GTIN и начало серийного номера"},
    {"KMW", "Середина серийного номера"},
    {"KW", "Конец серийного номера"},
};
} // namespace

QList<LabelField> labelFields(DesignerSample &sample)
{
    QList<LabelField> fields;
    for (const auto &[variable, title] : namedFields)
        fields.append({variable, title, sample.recordValue(variable)});
    // Further columns are worth a line only where the table has something in them.
    for (int number = 1; number <= lastColumnField; ++number) {
        const QString variable = "Pr" + QString::number(number);
        const QString value = sample.recordValue(variable);
        if (number != 3 && !value.trimmed().isEmpty())
            fields.append({variable, QString("Столбец %1 таблицы").arg(number + 2), value});
    }
    return fields;
}
