/*
 * Invoice numbers are handled as text, and the next free one is kept for each INN under NumberSF,
 * with its year under YearSF. Whatever lies below that number, with the same letters and in the
 * same year, counts as used. NewNamberSF stores a successor for good, while ClaimedInvoiceNumber
 * stores one until keep() or release() decides. Both look at the stored number inside the callback
 * that returns the changes.
 */
#include "invoice_number.h"

#include "dates.h"
#include "settings.h"
#include "text.h"

QString nextInvoiceNumber(const QString &number)
{
    // Digit by digit, so that a number of any length is carried right.
    QString next = number;
    // Goes from the right as long as there is a carry: "А-199" becomes "А-190", "А-100" and then
    // "А-200".
    qsizetype i = next.size() - 1;
    for (; i >= 0 && next.at(i) >= u'0' && next.at(i) <= u'9'; --i) {
        if (next.at(i) != u'9') {
            next[i] = QChar(next.at(i).unicode() + 1);
            return next;
        }
        next[i] = u'0';
    }
    // Only nines, or no digits at all, lead here: "А-99" is "А-00" by now and becomes "А-100", "А"
    // becomes "А1", and an empty text "1".
    return next.insert(i + 1, u'1');
}

namespace
{
// Both are views, so the text given to split() must outlive them.
struct SplitNumber {
    QStringView letters;
    QStringView digits; ///< without zeros in front
};

SplitNumber split(QStringView number)
{
    qsizetype first = number.size();
    while (first > 0 && number.at(first - 1) >= u'0' && number.at(first - 1) <= u'9')
        --first;
    const QStringView letters = number.first(first);
    while (first < number.size() && number.at(first) == u'0')
        ++first;
    return {letters, number.sliced(first)};
}

/// Of any length, so not as integers.
bool isLower(QStringView digits, QStringView others)
{
    // Without zeros in front the longer number is the higher one, and at equal length the order of
    // the text is that of the numbers.
    return digits.size() != others.size() ? digits.size() < others.size() : digits < others;
}

/// The year of the stored number. Older versions kept none, so that it may be this one or the last.
std::optional<int> storedYear(const Settings &settings, const QString &section)
{
    return toInteger(settings.ReadString(section, "YearSF"));
}
} // namespace

bool isUsedInvoiceNumber(const Settings &settings, const QString &inn, const QString &number)
{
    const QString section = trimmedText(inn);
    const QString next = settings.ReadString(section, "NumberSF");
    const int year = now().date().year();
    if (next.isEmpty() || storedYear(settings, section).value_or(year) != year)
        return false;
    const QString trimmed = trimmedText(number);
    const SplitNumber asked = split(trimmed);
    const SplitNumber free = split(next);
    // The stored number itself is still free: with "СФ-0010" stored, "СФ-9" is used, but "СФ-0010"
    // and "УП-0001" are not.
    return asked.letters == free.letters && isLower(asked.digits, free.digits);
}

QString NewNamberSF(Settings &settings, const QString &inn, const QString &currentNumber)
{
    const QString section = trimmedText(inn);
    if (section.isEmpty())
        return "1";
    QString next;
    settings.Revise([&]() -> QList<IniFile::Change> {
        next = nextInvoiceNumber(trimmedText(currentNumber));
        // Without a year the user was asked about the number, and a new series may begin with it.
        if (storedYear(settings, section) && isUsedInvoiceNumber(settings, section, next))
            next = settings.ReadString(section, "NumberSF");
        return {{section, "NumberSF", next},
                {section, "YearSF", QString::number(now().date().year())}};
    });
    return next;
}

ClaimedInvoiceNumber::ClaimedInvoiceNumber(Settings &settings, const QString &inn)
    : m_settings(settings)
    , m_section(trimmedText(inn))
    , m_next(settings)
{
}

bool ClaimedInvoiceNumber::claim(const QString &number)
{
    // A second look would find the number used by its own claim, since its successor is stored
    // already.
    if (number == m_number || m_section.isEmpty())
        return true;
    release();
    bool isFree = false;
    const bool isStored = m_next.claim([&]() -> QList<IniFile::Change> {
        isFree = !isUsedInvoiceNumber(m_settings, m_section, number);
        if (!isFree)
            return {};
        return {{m_section, "NumberSF", nextInvoiceNumber(number)},
                {m_section, "YearSF", QString::number(now().date().year())}};
    });
    m_failure = isStored ? QString() : m_settings.failure();
    if (!isFree || !isStored)
        return false;
    m_number = number;
    return true;
}

void ClaimedInvoiceNumber::release()
{
    m_number.clear();
    m_next.release();
}
