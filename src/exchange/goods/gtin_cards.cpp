/*
 * Keeps product cards in an INI file, with a section for each GTIN and a key for each field.
 * gtinCardFields ties grid columns to keys: read fills a row by it, and write stores what has
 * changed in one. Prices are kept without VAT beside their rate; writePrices also records an
 * agreed amount that holds VAT, and priceWithVat gives it back only while price and rate still fit
 * it. importedValue works apart from the file and picks a GTIN's value out of imported lines.
 */
#include "gtin_cards.h"

#include "check_digits.h"
#include "gtin_list.h"
#include "money.h"
#include "text.h"

#include <QHash>

#include <algorithm>

namespace
{
const QString otherVatKey = "pNDC"; // belongs to a price too
const QString withVatKey = "priceWithVat";

// The cards lie beside the GTIN list under the same name: "list.txt" leads to "list.ini". The
// list's name has to contain a dot.
QString cardFile(const ProgramState &state)
{
    const QString list = gtinListFile(state);
    return list.first(list.lastIndexOf('.')) + ".ini";
}

const QString &keyOf(int column)
{
    const QList<GtinCardField> &fields = gtinCardFields();
    const auto found =
        std::find_if(fields.begin(), fields.end(),
                     [column](const GtinCardField &field) { return field.column == column; });
    // Q_ASSERT does nothing in a release build, so a column passed here must have its entry in
    // gtinCardFields.
    Q_ASSERT(found != fields.end());
    return found->key;
}
} // namespace

GtinCards::GtinCards(const ProgramState &state)
    : GtinCards(cardFile(state))
{
}

GtinCards::GtinCards(const QString &fileName)
    : m_file(fileName)
{
}

QStringList GtinCards::gtins() const
{
    return m_file.ReadSections();
}

void GtinCards::read(const QString &gtin, GridModel::Row &row) const
{
    // At once: invoices and labels ask for thousands of cards, and each read looks at the disk.
    QHash<QString, QString> values;
    for (const QString &line : m_file.ReadSectionValues(gtin)) {
        const qsizetype sign = line.indexOf('=');
        const QString key = line.first(sign).toLower();
        // If a key occurs twice, its first line counts. Keys are put in lower case here and in the
        // lookup below, so their case in the file makes no difference.
        if (!values.contains(key))
            values.insert(key, line.sliced(sign + 1));
    }
    // Cells of card fields without a stored value become empty; cells that belong to no card field
    // keep what the caller put there.
    row.resize(GtinColumn::Count);
    for (const GtinCardField &field : gtinCardFields())
        row[field.column] = values.value(field.key.toLower());
}

// Falls back to the published name when the printed one is blank. write relies on this when it
// stores no printed name that equals the published one.
QString GtinCards::name(const QString &gtin) const
{
    const QString printed = m_file.ReadString(gtin, "nameprint");
    return trimmedText(printed).isEmpty() ? m_file.ReadString(gtin, "name") : printed;
}

// Stores only cells that differ from what was shown, so values that the user didn't touch stay as
// they are in the file. An empty shown row makes all cells count as changed.
bool GtinCards::write(const GridModel::Row &row, const GridModel::Row &shown)
{
    const QString gtin = row.value(GtinColumn::Gtin);
    const auto field = [&row](int column) { return trimmedText(row.value(column)); };
    const auto unlessPublished = [&](int printed, int published) {
        return field(printed) == field(published) ? QString() : field(printed);
    };
    const auto isChanged = [&](int column) {
        return shown.isEmpty() || field(column) != trimmedText(shown.value(column));
    };
    const QString price = fullAmount(field(GtinColumn::Price));
    // A price of zero counts as none and is stored as an empty field.
    const bool hasPrice = !price.isEmpty() && price != "0,00";
    // True when the user has emptied or zeroed the price, not when there was none to begin with.
    const bool losesPrice = !hasPrice && isChanged(GtinColumn::Price);

    QList<Field> fields;
    for (const GtinCardField &cardField : gtinCardFields()) {
        const int column = cardField.column;
        QString text = field(column);
        if (column == GtinColumn::VatRate) { // belongs to the price
            // Three cases: a lost price takes its rate along, even an untouched one; a changed
            // rate that isn't empty is stored if there is a price; otherwise the stored rate
            // stays.
            if (!losesPrice && (!hasPrice || text.isEmpty() || !isChanged(column)))
                continue;
            if (losesPrice)
                text.clear();
        } else if (!isChanged(column)) {
            continue;
        } else if (column == GtinColumn::NamePrint) {
            text = unlessPublished(column, GtinColumn::Name);
        } else if (column == GtinColumn::BrandPrint) {
            text = unlessPublished(column, GtinColumn::Brand);
        } else if (column == GtinColumn::Price) {
            text = hasPrice ? price : QString();
        } else if (column == GtinColumn::Description) {
            // A value has to fit on one line of the file: "a\r\nb" becomes "a b".
            text.remove('\r').replace('\n', ' ');
        }
        fields.append({gtin, column, text});
    }
    // The other VAT key goes only after the fields have been written; if that fails, it stays.
    return writeFields(fields) && (!losesPrice || m_file.DeleteKey(gtin, otherVatKey));
}

bool GtinCards::writePrices(const QList<AgreedPrice> &prices)
{
    QList<IniFile::Change> changes;
    for (const AgreedPrice &price : prices) {
        // Amounts are in kopecks. 12000 with 20 percent VAT inside holds 2000 of it, so 10000 is
        // stored as the price. A rate that vatPercent can't read counts as 0 and leaves the amount
        // whole.
        const qint64 vat =
            price.holdsVat ? vatWithin(price.amount, vatPercent(price.vatRate).value_or(0)) : 0;
        // All three keys are set together. A price without VAT passes no value for the third, so
        // that an amount agreed earlier doesn't stand beside the new price.
        changes << IniFile::Change{price.gtin, keyOf(GtinColumn::Price),
                                   moneyText(price.amount - vat)}
                << IniFile::Change{price.gtin, keyOf(GtinColumn::VatRate), price.vatRate}
                << IniFile::Change{price.gtin, withVatKey,
                                   price.holdsVat ? std::optional(moneyText(price.amount))
                                                  : std::nullopt};
    }
    return m_file.WriteAll(changes);
}

std::optional<qint64> GtinCards::priceWithVat(const QString &gtin) const
{
    const std::optional<qint64> agreed = toKopecks(m_file.ReadString(gtin, withVatKey));
    if (!agreed)
        return {};
    const int percent = vatPercent(m_file.ReadString(gtin, keyOf(GtinColumn::VatRate))).value_or(0);
    // Detects a price or rate changed since the agreement. With 12000 agreed at 20 percent, a
    // stored price of 10000 fits; after a change to 11000 the agreed amount no longer counts and
    // nothing is returned.
    const bool isItsPrice = toKopecks(m_file.ReadString(gtin, keyOf(GtinColumn::Price))) ==
                            *agreed - vatWithin(*agreed, percent);
    return isItsPrice ? agreed : std::nullopt;
}

bool GtinCards::writeFields(const QList<Field> &fields)
{
    QList<IniFile::Change> changes;
    for (const Field &field : fields) {
        // Empty text is passed on as no value, which is how write clears a field.
        changes.append({field.gtin, keyOf(field.column),
                        field.text.isEmpty() ? std::nullopt : std::optional(field.text)});
    }
    return m_file.WriteAll(changes);
}

bool GtinCards::erase(const QString &gtin)
{
    return m_file.EraseSection(gtin);
}

QString importedValue(const QStringList &lines, const QString &gtin, CardImport kind)
{
    // Without its first digit a 14-digit GTIN is also found in lines that give the 13-digit form:
    // "01234567890123" is looked for as "1234567890123".
    const QString key = gtin.size() == 14 ? gtin.sliced(1) : gtin;
    // An empty key would be found in any line.
    if (key.isEmpty())
        return {};
    for (const QString &line : lines) {
        if (!line.contains(key))
            continue;
        // The first line with the key decides, even if its second field proves unusable; later
        // lines are not tried.
        const QString value = trimmedText(separatedFields(line).value(1));
        // A line may begin with something else than the GTIN, which is no price then.
        if (kind != CardImport::Ean && value.contains(key))
            return {};
        if (kind == CardImport::Price)
            return fullAmount(value);
        // An EAN has to consist of digits, and other text gives an empty result. The remaining
        // kinds return the field as it stands.
        return kind == CardImport::Ean && !IsDigits(value) ? QString() : value;
    }
    return {};
}
