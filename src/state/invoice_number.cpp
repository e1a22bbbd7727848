#include "invoice_number.h"

#include "settings.h"
#include "text.h"

QString nextInvoiceNumber(const QString &number)
{
    // Digit by digit, so that a number of any length is carried right.
    QString next = number;
    qsizetype i = next.size() - 1;
    for (; i >= 0 && next.at(i) >= u'0' && next.at(i) <= u'9'; --i) {
        if (next.at(i) != u'9') {
            next[i] = QChar(next.at(i).unicode() + 1);
            return next;
        }
        next[i] = u'0';
    }
    return next.insert(i + 1, u'1');
}

QString NewNamberSF(Settings &settings, const QString &inn, const QString &currentNumber)
{
    if (trimmedText(inn).isEmpty())
        return "1";
    const QString next = nextInvoiceNumber(trimmedText(currentNumber));
    settings.WriteString(trimmedText(inn), "NumberSF", next);
    return next;
}
