/*
 * Turns the code-order station's codes into Russian texts for the user, and a position in a list
 * into the station's own reason code. Each function is a lookup in a constant table built on its
 * first call, so nothing is shared between them and they can be called in any order. An unknown
 * report state still yields a visible text, whereas an unknown receipt result or reason yields an
 * empty string.
 */
#include "report_texts.h"

#include <QHash>
#include <QStringList>

QString ReportStatus(const QString &code)
{
    static const QHash<QString, QString> texts = {
        {"DRAFT", "Отчет получен СУЗ (Черновик)"},
        {"PENDING", "Отчет находится в ожидании"},
        {"READY_TO_SEND", "Отчет готов к отправке в РЭ"},
        {"IN_PROGRESS", "Отчет в обработке"},
        {"SUCCESS", "Отчет обработан успешно"},
        {"FAILED", "Отчет обработан с ошибкой"},
        {"PARTIALLY", "Отчет обработан частично"},
        {"REJECTED", "Отчет отклонен"},
        {"SENT", "Отчет отправлен"},
        {"PROCESSED", "Отчет обработан"},
        {"CHECK", "Выполняется проверка отчёта"},
        {"", "Ошибка в запросе"},
    };
    // An unlisted state is shown with its raw code, so "ARCHIVED" would read "Неизвестный статус
    // (ARCHIVED)".
    return texts.value(code, "Неизвестный статус (" + code + ")");
}

bool isFinalReportStatus(const QString &code)
{
    // A state that is not listed here, an unknown one included, counts as unfinished. A new final
    // state must therefore be added here as well as to the texts of ReportStatus().
    return QStringList{"PROCESSED", "SUCCESS", "FAILED", "PARTIALLY", "REJECTED"}.contains(code);
}

QString DropoutReason(int index)
{
    // The order is the contract: the index comes from a list elsewhere, so an entry inserted in
    // the middle would shift the reasons after it. Index 0 gives "DEFECT", 7 gives "OTHER" and 12,
    // the last, gives "OWN_USE_EXCISE".
    static const QStringList codes = {
        "DEFECT",          "EXPIRY",       "QA_SAMPLES",    "PRODUCT_RECALL", "COMPLAINTS",
        "PRODUCT_TESTING", "DEMO_SAMPLES", "OTHER",         "DAMAGE_LOSS",    "DESTRUCTION",
        "LIQUIDATION",     "CONFISCATION", "OWN_USE_EXCISE"};
    // value() gives an empty string for -1 or 13, where at() would assert.
    return codes.value(index);
}

QString KvitStatus(int code, const QString &description)
{
    // These codes mean several things, which only the description tells apart.
    static const QHash<std::pair<int, QString>, QString> described = {
        {{1, "Duplicate"},
         "Указанный код является дубликатом. Причины:\r\n"
         "1. Запрошена эмиссия одного и того же кода\r\n"
         "2. В отчете о нанесении один код указан несколько раз\r\n"
         "3. Получено несколько одинаковых отчетов"},
        {{1, "Code has already been utilised"}, "Код был нанесен ранее"},
        {{1, "CIS has already been dropped_out"}, "Код был списан ранее"},
        {{1, "Document processing was failed"}, "Обработка документов прервана"},
        {{2, "Not exists KM"},
         "Указанный код отсутствует в системе. Причины:\r\n"
         "1. Указана ТГ, которая не соответствует товарной группе кода маркировки\r\n"
         "2. Для кода отсутствует эмиссия\r\n"
         "3. Указан неверный формат кода"},
        {{2, "There is no emission for code"}, "Отсутствует эмиссия кода"},
        {{41, "Report not valid tag PATY"},
         "В отчете указан неверный (не валидный) тип платности биллинга"},
    };
    // These codes mean one thing each, so the description is ignored for them. No code may stand
    // both here and in the table above, since this one wins.
    static const QHash<int, QString> plain = {
        {0, "Обработка кода завершена успешно"},
        {3, "Указаны неверные (не валидные) данные для отчета"},
        {4, "Неверный статус кода (код был списан ранее)"},
        {6, "Недостаточно средств"},
        {7, "Лицевой счет не найден"},
        {8, "Указан неверный тип тарифа"},
        {9, "УОТ не является владельцем КМ"},
        {11, "Не указан вес (AI3103) товара"},
        {12, "Отсутствует карточка товара (GTIN) в НК"},
        {13, "Указан вес (AI3103) товара"},
        {14, "Не указан объем (AI335Y) товара"},
        {31, "В отчете указан неверный срок годности"},
        {34, "В отчете указан неверная дата производства"},
        {39, "В отчете указан неверный тип КМ"},
        {40, "В отчете указан неверный способ ввода в оборот"},
        {101, "Указана не валидная структура кода"},
        {102, "Указанный код отсутствует в БД ГИС МТ"},
        {103, "Ошибка при криптографической проверке кода"},
        {132, "В отчете указано неверное описание условий хранения товара"},
    };
    // Checked by a part of the description, because the exact match that the table above needs
    // would miss a text with more words around it.
    if (code == 41 && description.contains("is not supported by product group"))
        return "В отчете о нанесении указан тип тарифа, не поддерживаемый для данной ТГ";
    // Code 1 with "Duplicate" finds its text only when the description matches to the letter; code
    // 1 with another wording gives an empty string.
    return plain.value(code, described.value({code, description}));
}
