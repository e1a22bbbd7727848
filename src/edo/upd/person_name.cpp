#include "person_name.h"

#include "text.h"

PersonName splitFullName(const QString &fullName)
{
    QStringList words = fullName.split(' ', Qt::SkipEmptyParts);
    PersonName person;
    if (words.size() > 1)
        person.surname = words.takeFirst();
    if (!words.isEmpty())
        person.name = words.takeFirst();
    person.patronymic = words.join(' ');
    return person;
}

bool isWholeName(const PersonName &person)
{
    return !trimmedView(person.surname).isEmpty() && !trimmedView(person.name).isEmpty();
}

void completePerson(UpdParty &party)
{
    if (!party.isPerson() || isWholeName(party.person))
        return;
    QString name = party.name;
    for (const QString &title : {QString("Индивидуальный предприниматель"), QString("ИП")}) {
        if (name.startsWith(title + " ", Qt::CaseInsensitive))
            name.remove(0, title.size());
    }
    const PersonName person = splitFullName(name);
    if (isWholeName(person) || party.person.surname.isEmpty())
        party.person = person;
}
