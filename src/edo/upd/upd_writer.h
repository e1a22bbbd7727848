#pragma once

#include "upd_document.h"

class QDateTime;

/// The document in its format, windows-1251. `guid` makes the file's name unique; `now` is when the
/// document was made.
UpdFile writeUpd(const UpdDocument &document, const QString &guid, const QDateTime &now);
