#pragma once

#include <QString>

// A marking code as the code-order station issues it for tyres.
inline const QString kIdentifier = "010460000000001521aBcDeF%GhIjK\"";
inline const QString kKey = "\x1D"
                            "91EE06";
inline const QString kCheckPart = kKey + "\x1D"
                                         "92"
                                         "dGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGVzdGU=";
inline const QString kCode = kIdentifier + kCheckPart;

/// Another identifier of the same length.
inline QString identifier(int number)
{
    return "010460000000001521" + QString::number(number).rightJustified(13, u'0');
}
