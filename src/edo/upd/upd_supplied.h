#pragma once

#include "upd_document.h"

#include <QSet>

// A marketplace supplies the УПД of a shipment as a file of its own making. It goes out as it came:
// changed is only what must name the user's company. All take a file in windows-1251 or UTF-8 and
// give one in windows-1251 with exactly one declaration.

struct SuppliedUpd {
    UpdFile file;
    QString fault; ///< why the file can't be sent, for the user; there is no file then
};

/// The file with the identifier and the signer of `own`, which readUpd() has made of it and the
/// user has completed. `guid` makes the file's name unique; Ozon's newer files keep their own.
SuppliedUpd wildberriesUpd(const QByteArray &supplied, const UpdDocument &own, const QString &guid);
SuppliedUpd ozonUpd(const QByteArray &supplied, const UpdDocument &own, const QString &guid);

/// The file without these codes, which are identifiers. Empty when it is no XML.
QByteArray withoutCodes(const QByteArray &supplied, const QSet<QString> &identifiers);
