#pragma once

#include "upd_document.h"

class IniFile;

/// A seller or buyer as the settings know him, in a section named by his INN.
struct KnownParty {
    UpdParty party;
    QString status; ///< at the tax service: "ACTIVE", "LIQUIDATED"
    QString geo;    ///< latitude and longitude with a comma between; may be empty
};

KnownParty readParty(const IniFile &settings, const QString &inn);
/// False when the settings can't be written; the user has been told by then.
bool writeParty(IniFile &settings, const KnownParty &known, PartyRole role);

/// The seller's registration number alone.
bool keepOgrn(IniFile &settings, const UpdParty &seller);

// What the suggestion service answers. False when there is nothing in the answer.

/// Of a company or entrepreneur: everything that the service tells replaces what was known.
bool takeCompany(KnownParty &known, const QByteArray &xml, PartyRole role);
/// Of an address as one text: its parts.
bool takeAddress(KnownParty &known, const QByteArray &xml, PartyRole role);
