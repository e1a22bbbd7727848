#pragma once

#include "claimed_setting.h"

class Settings;

/// The number after this one: "СФ-0009" gives "СФ-0010". A text without a number at its end gets
/// a 1.
QString nextInvoiceNumber(const QString &number);

/// Whether an invoice of this year has had the number, or a higher one with the same letters.
bool isUsedInvoiceNumber(const Settings &settings, const QString &inn, const QString &number);

/// The participant's next outgoing invoice number after this one was used; it is stored. It goes
/// down only with a new year, or with other letters in front.
QString NewNamberSF(Settings &settings, const QString &inn, const QString &currentNumber);

/// The number of an invoice that is being made. No other copy of the program offers or takes it
/// meanwhile, and it is free again when nothing has become of the invoice.
class ClaimedInvoiceNumber
{
public:
    ClaimedInvoiceNumber(Settings &settings, const QString &inn);

    /// False when an invoice has had it by now, or when it can't be stored: the next invoice would
    /// get it too.
    bool claim(const QString &number);
    /// Why it couldn't be stored, for the user; "" when it was, or needn't be.
    const QString &failure() const { return m_failure; }
    /// The invoice exists.
    void keep() { m_next.keep(); }
    /// Gives the number back, unless it is kept.
    void release();

private:
    Settings &m_settings;
    const QString m_section;
    ClaimedSetting m_next;
    QString m_number; ///< empty while there is none
    QString m_failure;
};
