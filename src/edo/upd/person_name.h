#pragma once

#include "upd_document.h"

/// Surname, name and patronymic; a single word is the name.
PersonName splitFullName(const QString &fullName);

/// Documents need the surname and the name.
bool isWholeName(const PersonName &person);

/// An entrepreneur's own name, where nobody has told it in parts: "ИП Иванов Иван Иванович".
void completePerson(UpdParty &party);
