#pragma once

#include <QString>

// What the codes of the EDO Lite service mean, in words for the user.

/// "Неизвестный документ" for a type that is not known.
QString EDO_TipDok(int type);

/// "Неизвестный статус" for a status that is not known.
QString EDO_StatusDokInput(int status);
QString EDO_StatusDokOutput(int status);
