#include "counted.h"

QString counted(qint64 count, QStringView one, QStringView few, QStringView many)
{
    const qint64 last = count % 10;
    const bool isTeen = count / 10 % 10 == 1;
    const QStringView noun = isTeen || last == 0 || last > 4 ? many : last == 1 ? one : few;
    return QString::number(count) + ' ' + noun.toString();
}
