/*
 * Brings the values of a card that was read from a workbook to the spelling the group's fields
 * use. readAsChosen() goes through the fields in their order, gives ticks to tickValue() and
 * listed values to chosenValue(), and writes the answer back into the same card, so the conditions
 * and lists of later fields see it.
 */
#include "written_values.h"

#include "entry_value.h"

namespace
{
QString chosenValue(const EditorField &field, const QString &text, const QStringList &entries)
{
    const QString shortened = valueOfEntry(field.entryValue, text);
    QString alike;
    for (const QString &entry : entries) {
        const QString value = valueOfEntry(field.entryValue, entry);
        if (value == text)
            return text;
        const bool isChoice = field.control == FieldControl::Choice;
        // An exact entry ends the search; of mere likenesses the last one wins: "7" becomes "7.0"
        // if the list has that value.
        if (value == shortened || value == text + ".0" ||
            (isChoice && value.compare(text, Qt::CaseInsensitive) == 0))
            alike = value;
    }
    return alike.isEmpty() ? text : alike;
}

QString tickValue(const EditorField &field, const QString &text)
{
    const QString capitals = text.toUpper();
    // An empty cell turns into No only where that is the field's preset.
    if (text.isEmpty())
        return field.preset == No ? No : QString();
    return capitals == Yes || capitals == No ? capitals : text;
}
} // namespace

void readAsChosen(CatalogueCard &card, const WorkbenchGroup &group)
{
    for (const EditorField &field : group.fields) {
        if (field.isAid || !card.values.contains(field.field) || (field.when && !field.when(card)))
            continue;
        const QString text = card[field.field].trimmed();
        if (field.control == FieldControl::Tick)
            card.set(field.field, tickValue(field, text));
        else if (field.list && !text.isEmpty())
            card.set(field.field, chosenValue(field, text, field.list(card)));
    }
}
