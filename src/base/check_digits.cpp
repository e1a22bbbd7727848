#include "check_digits.h"

#include <algorithm>
#include <initializer_list>

bool IsDigits(QStringView text)
{
    return std::all_of(text.begin(), text.end(), [](QChar c) { return c >= u'0' && c <= u'9'; });
}

bool CheckINN(QStringView text)
{
    if ((text.size() != 10 && text.size() != 12) || !IsDigits(text))
        return false;

    // The digit after as many others as there are weights is their check digit.
    const auto agrees = [text](std::initializer_list<int> weights) {
        int sum = 0;
        qsizetype position = 0;
        for (const int weight : weights)
            sum += weight * text[position++].digitValue();
        return sum % 11 % 10 == text[position].digitValue();
    };
    if (text.size() == 10)
        return agrees({2, 4, 10, 3, 5, 9, 4, 6, 8});
    return agrees({7, 2, 4, 10, 3, 5, 9, 4, 6, 8}) && agrees({3, 7, 2, 4, 10, 3, 5, 9, 4, 6, 8});
}

QChar CheckDigitGS1(QStringView digits)
{
    Q_ASSERT(IsDigits(digits));
    int sum = 0;
    int weight = 3;
    for (auto digit = digits.crbegin(); digit != digits.crend(); ++digit) {
        sum += weight * digit->digitValue();
        weight = 4 - weight;
    }
    return QChar('0' + (10 - sum % 10) % 10);
}
