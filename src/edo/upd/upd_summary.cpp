/*
 * Makes the one-line description that a user sees before signing, and compares a document with one
 * that came back. The summary takes its amounts from the stated totals, whereas the comparison
 * adds up the lines.
 */
#include "upd_summary.h"

#include "counted.h"
#include "dates.h"
#include "money.h"
#include "text.h"
#include "upd_lines.h"
#include "upd_operations.h"

#include <QLocale>

namespace
{
QString nameOf(const UpdParty &party)
{
    const QString name = trimmedText(party.name);
    // A party without a name is shown by surname and first name.
    return name.isEmpty() ? trimmedText(party.person.surname + ' ' + party.person.name) : name;
}
} // namespace

QString sumText(qint64 kopecks)
{
    // The locale groups the roubles, and the last three characters of moneyText add the comma and
    // kopecks: 1234560 gives "12 345" and ",60".
    return QLocale(QLocale::Russian).toString(kopecks / 100) + moneyText(kopecks).right(3);
}

QString updSummary(const UpdDocument &document, const UpdParty &partner)
{
    const UpdTotals &totals = document.totals; // as it is signed
    // Whoever gets the goods doesn't own them then.
    const UpdOperation operation = updOperations(document.format).value(document.operation);
    // The buyer can't deduct the VAT then. A document that was read may be an invoice alone.
    const bool lacksInvoice = totals.vat != 0 && document.function == UpdFunction::Deed &&
                              !document.kind.startsWith("СЧФ");
    // Parts that don't apply are empty strings and are removed before joining, so that no double
    // commas appear. The first part is never empty, which lets the date be appended to it.
    QStringList parts = {"УПД " + numberText(document.number),
                         operation.code.isEmpty() ? QString() : operation.caption,
                         nameOf(partner),
                         counted(document.lines.size(), u"позиция", u"позиции", u"позиций"),
                         sumText(totals.sum) + " ₽",
                         totals.vat == 0 ? u"без НДС"_qs : "НДС " + sumText(totals.vat) + " ₽",
                         lacksInvoice ? u"без счёт-фактуры"_qs : QString(),
                         document.withdrawalReason > 0 ? u"КОДЫ БУДУТ ВЫВЕДЕНЫ ИЗ ОБОРОТА"_qs
                                                       : QString()};
    if (document.date.isValid())
        parts.first() += " от " + dateText(document.date);
    parts.removeAll(QString());
    return parts.join(", ");
}

bool isSameUpd(const UpdDocument &document, const UpdDocument &other)
{
    // Number and sum have to agree; date and parties are not compared. Lines without a sum count
    // as 0 on both sides.
    return document.number == other.number &&
           totalsOf(document.lines).sum == totalsOf(other.lines).sum;
}
