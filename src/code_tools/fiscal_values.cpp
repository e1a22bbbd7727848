/*
 * Puts into Russian words the one-byte values of certain fiscal records, and the type number of a
 * product code. codedValue looks a tag up in codedTags, which pairs it with a label and a function
 * that words the byte. Those functions either look up a single number through textOf or read the
 * byte as a set of bits through flagNames. Nothing is kept between calls but constant tables, so a
 * new coded tag needs a row in codedTags and, where no present function fits, one more function.
 */
#include "fiscal_values.h"

#include <QStringList>

#include <span>

namespace
{
// Holds a plain pointer to a literal, so the tables can be constexpr; textOf makes the QString
// when one is asked for.
struct Value {
    int number;
    const char16_t *text;
};

// Searches from the front and compares numbers, so tables may have gaps and any order. The span
// takes its length from the array, and no count has to be kept in step with the rows. A number
// that is not listed gives the last argument, which is empty unless the caller names one.
QString textOf(std::span<const Value> values, int number, const QString &otherwise = {})
{
    for (const Value &value : values) {
        if (value.number == number)
            return QString::fromUtf16(value.text);
    }
    return otherwise;
}

/// The names of the bits that are set, the lowest first.
QStringList flagNames(const QStringList &names, quint8 flags)
{
    QStringList set;
    for (int bit = 0; bit < names.size(); ++bit) {
        // The position in the list is the number of the bit: 0x05 yields the first and the third
        // name. Names must therefore keep their order, and a bit beyond the last name is passed
        // over.
        if (flags & (1 << bit))
            set << names.at(bit);
    }
    return set;
}

QString YesNoText(quint8 value)
{
    static constexpr Value texts[] = {{0, u"0-Нет"}, {1, u"1-Да"}};
    // Other values give a single blank, not an empty text.
    return textOf(texts, value, " ");
}

QString PaymentKindText(quint8 value)
{
    static constexpr Value texts[] = {
        {1, u"Приход"},
        {2, u"Возврат прихода"},
        {3, u"Расход"},
        {4, u"Возврат расхода"},
    };
    // With no wording for unknown numbers, a 9 leaves only the label in the report.
    return textOf(texts, value);
}

QString ReregReasonText(quint8 value)
{
    static constexpr Value texts[] = {
        {0, u"Регистрация"},        {1, u"Замена ФН"},
        {2, u"Смена ОФД"},          {3, u"Смена реквизитов пользователя"},
        {4, u"Смена настроек ККТ"},
    };
    return textOf(texts, value, "Неизвестная причина");
}

QString CorrectionKindText(quint8 value)
{
    static constexpr Value texts[] = {
        {0, u"Самостоятельно"},
        {1, u"По предписанию"},
    };
    return textOf(texts, value);
}

// The byte is a running number and not the version itself: 2 stands for 1.05 and 4 for 1.2.
QString FfdVersionText(quint8 value)
{
    static constexpr Value texts[] = {
        {1, u"1.0"},
        {2, u"1.05"},
        {3, u"1.1"},
        {4, u"1.2"},
    };
    return textOf(texts, value, "Не известно");
}

QString VatRateText(quint8 value)
{
    static constexpr Value texts[] = {
        {1, u"НДС 20%"},    {2, u"НДС 10%"}, {3, u"НДС 20/120"},
        {4, u"НДС 10/110"}, {5, u"НДС 0%"},  {6, u"Без НДС"},
    };
    return textOf(texts, value, "Не известная ставка");
}

QString PaymentMethodText(quint8 value)
{
    static constexpr Value texts[] = {
        {1, u"Предоплата 100%"}, {2, u"Частичная предоплата"},      {3, u"Аванс"},
        {4, u"Полный расчет"},   {5, u"Частичный расчет и кредит"}, {6, u"Передача в кредит"},
        {7, u"Оплата кредита"},
    };
    return textOf(texts, value);
}

QString SubjectKindText(quint8 value)
{
    // The numbers 28 and 29 have no row and are worded as unknown, like 0 and those above 33.
    static constexpr Value texts[] = {
        {1, u"Товар"},
        {2, u"Подакцизный товар"},
        {3, u"Работа"},
        {4, u"Услуга"},
        {5, u"Ставка азартной игры"},
        {6, u"Выигрыш азартной игры"},
        {7, u"Ставка лотереи"},
        {8, u"Выигрыш лотереи"},
        {9, u"Предоставление РИД"},
        {10, u"Платеж/ выплата"},
        {11, u"Агентское вознаграждение"},
        {12, u"Составной предмет расчета"},
        {13, u"Иной предмет расчета"},
        {14, u"Имущественное право"},
        {15, u"Внереализационный доход"},
        {16, u"Страховые взносы"},
        {17, u"Торговый сбор"},
        {18, u"Курортный сбор"},
        {19, u"Залог"},
        {20, u"Расход, уменьшающий доход"},
        {21, u"Взносы на пенсионное страхование ИП"},
        {22, u"Взносы на пенсионное страхование"},
        {23, u"Взносы на медицинское страхование ИП"},
        {24, u"Взносы на медицинское страхование"},
        {25, u"Взносы на социальное страхование ИП"},
        {26, u"Взносы на социальное страхование"},
        {27, u"Выдача ДС банковским агентом"},
        {30, u"Подакцизный маркированный товар, без кода (АТНМ)"},
        {31, u"Подакцизный маркированный товар (АТМ)"},
        {32, u"Маркированный товар, без кода (ТНМ)"},
        {33, u"Маркированный товар (ТМ)"},
    };
    return textOf(texts, value, "Неизвестный предмет расчета");
}

// Several roles may be set at once: 0x41 has bits 0 and 6 and gives the first and the last name,
// each followed by a blank. Zero gives an empty text, and bit 7 has no name.
QString AgentFlagsText(quint8 value)
{
    static const QStringList names = {
        "Банковский агент", "Банковский субагент", "Платежный агент", "Платежный субагент",
        "Поверенный",       "Комиссионер",         "Другой агент"};
    QString text;
    for (const QString &name : flagNames(names, value))
        text += name + ' ';
    return text;
}

QString TaxSystemsText(quint8 value)
{
    static const QStringList names = {"Общая (ОСН)",
                                      "Упрощенная доход (6%)",
                                      "Упрощенная доход - расход (15%)",
                                      "Единый налог на вмененный доход (ЕНВД)",
                                      "Единый сельскохозяйственный налог (ЕСХН)",
                                      "Патент(ПСН)"};
    // The number stands in front of the names, so that bits 6 and 7, which have none, can still be
    // seen. A 3 gives "0x03", two blanks and the first two names with a comma between them.
    return QString("0x%1  ").arg(QString::number(value, 16).toUpper().rightJustified(2, '0')) +
           flagNames(names, value).join(", ");
}

// One row for each coded tag. The function sees only a single byte, so this suits no value whose
// meaning needs more of them.
struct CodedTag {
    int tag;
    const char16_t *label;
    QString (*text)(quint8 value);
};

constexpr CodedTag codedTags[] = {
    {1001, u"Торговый автомат (Тег 1001)", YesNoText},
    {1002, u"Автономный режим (Тег 1002)", YesNoText},
    {1054, u"Признак расчета:", PaymentKindText},
    {1055, u"Системы налогообложения:", TaxSystemsText},
    {1056, u"Шифрование данных(Тег 1056)", YesNoText},
    {1057, u"Признак агента (субагента):", AgentFlagsText},
    {1062, u"Системы налогообложения:", TaxSystemsText},
    {1101, u"Код причины перерегистрации:", ReregReasonText},
    {1108, u"Только Интернет  (Тег 1108)", YesNoText},
    {1109, u"ККТ для услуг    (Тег 1109)", YesNoText},
    {1110, u"Только АС БСО    (Тег 1110)", YesNoText},
    {1126, u"Проведение лотерей", YesNoText},
    {1173, u"Тип коррекции:", CorrectionKindText},
    {1189, u"Версия ФФД ККТ (Тег 1189)", FfdVersionText},
    {1190, u"Версия ФФД ФН  (Тег 1190)", FfdVersionText},
    {1193, u"Проведение азартных игр", YesNoText},
    {1199, u"Cтавка НДС", VatRateText},
    {1207, u"Торговля подакцизными товарами", YesNoText},
    {1209, u"Версия ФФД (Тег 1209)", FfdVersionText},
    {1212, u"Признак предмета расчета", SubjectKindText},
    {1214, u"Признак способа расчета", PaymentMethodText},
    {1221, u"Установлен в торговом автомате", YesNoText},
    {1222, u"Признак агента (субагента):", AgentFlagsText},
};
} // namespace

// Nothing is returned only when the tag is not in the table; FormatTagValue then decodes the
// record by its type. A listed tag with an unknown number still gives its label, with whatever its
// function says of that number.
std::optional<CodedValue> codedValue(int tag, quint8 value)
{
    for (const CodedTag &coded : codedTags) {
        if (coded.tag == tag)
            return CodedValue{QString::fromUtf16(coded.label), coded.text(value)};
    }
    return {};
}

// The number is made of the first two bytes of the product code, the first one highest, so 45 0D
// arrives as 0x450D. An unknown type is shown in decimal: 0x1234 appears as 4660.
QString CodeTypeText(int codeType)
{
    static constexpr Value texts[] = {
        {0, u"Не распознан"},
        {0x444D, u"GS1 Data Matrix (44 4D)"},
        {0x4508, u"EAN-8 или UPC-E (45 08)"},
        {0x450D, u"EAN-13 или UPC-A (45 0D"},
        {0x490E, u"ITF-14 (49 0E)"},
        {0x5246, u"Меховые изделия (52 46)"},
        {0xC514, u"ЕГАИС 2.0 PDF417 (C5 14)"},
        {0xC51E, u"ЕГАИС 3.0 Data Matrix (C5 1E)"},
    };
    return textOf(texts, codeType, "Неизвестно (" + QString::number(codeType) + ")");
}
