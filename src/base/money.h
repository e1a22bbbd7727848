#pragma once

#include <QStringList>

#include <optional>

// Money is counted in whole kopecks: binary fractions would lose one here and there.

/// An amount in roubles as people type it and files hold it: "1250", "12.5", "1 250,50". Half a
/// kopeck counts as one. Nothing for any other text, negative amounts among them.
std::optional<qint64> toKopecks(QStringView typed);

/// The amount in roubles with both kopeck digits: "1250,50".
QString moneyText(qint64 kopecks);

/// What was typed with both kopeck digits, "7,5" as "7,50"; "" for what is no amount.
QString fullAmount(QStringView typed);

/// The percentage of a VAT rate such as "22%", and 0 of "без НДС"; nothing for any other text.
std::optional<int> vatPercent(QStringView rate);

/// The rates that goods can be sold at now, as invoices write them. The first is none.
const QStringList &vatRates();

/// The VAT that is added to a cost.
qint64 vatOnTop(qint64 cost, int percent);

/// The VAT that a sum contains.
qint64 vatWithin(qint64 sum, int percent);
