#include "person_name.h"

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

void completePerson(UpdParty &party)
{
    if (!party.isPerson() || !party.person.surname.isEmpty())
        return;
    QString name = party.name;
    for (const QString &title : {QString("Индивидуальный предприниматель"), QString("ИП")}) {
        if (name.startsWith(title + " ", Qt::CaseInsensitive))
            name.remove(0, title.size());
    }
    party.person = splitFullName(name);
}
