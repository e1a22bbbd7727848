/*
 * Qt's meta-object supplies the enumerator's own spelling, so renaming an enumerator changes the
 * returned code.
 */
#include "turnover_document.h"

#include <QMetaEnum>

QString typeCode(TurnoverDocument::Type type)
{
    return QString::fromLatin1(QMetaEnum::fromType<TurnoverDocument::Type>().valueToKey(type));
}
